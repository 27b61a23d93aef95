#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"
#include "foundation/managers/DebugFlags.h"

// Connects the game to the debug panel: it fills the panel, allows it for administrators and pauses the game while it
// is open. The options themselves are declared beside their code with Engine::DebugOption.
class DebugOptions : public Component, public DebugFlags {
 public:
  // For the callbacks of debug options; see Engine::DebugOption::Require.
  static void RequireMenuOrLevel();
  static void RequirePlayersTurn();

  // Starts the level with this id, or the player's next one, without the start popup. A running level is dropped.
  static void StartLevel(const std::string& levelId);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnPanelOpenChanged(bool isOpen);
  static void AllowForAdministrators();
  static void OnLevelFinished(bool isSuccess);

  float _timeScaleBeforeOpening = 1;

  BOOST_DESCRIBE_CLASS(DebugOptions, (Component), (), (), ())
};
