#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "foundation/Names.h"

// Plays one level without the rest of the game, for scripts and level designers.
class LevelAlone : public Component {
 public:
  static constexpr int Scene = 4;
  static inline std::string LevelId = "DL1";

  void OnFocusChanged(bool hasFocus) override;
  void OnStarted() override { StartRoutine(Play()); }

 private:
  Engine::Task<> Play();

  BOOST_DESCRIBE_CLASS(LevelAlone, (Component), (), (), ())
};
