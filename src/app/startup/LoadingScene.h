#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "foundation/Names.h"

// Shows the loading screen while the SDK and the game scene are loaded.
class LoadingScene : public Component {
 public:
  void OnStarted() override { StartRoutine(Load()); }
  void OnDestroyed() override;

 private:
  Engine::Task<> Load();
  bool IsRemoteAwaited() const;

  static constexpr double Shortest = 2, LongestForRemote = 5;  // seconds

  bool _isFirstSession = false;
  bool _isOnline = false;

  BOOST_DESCRIBE_CLASS(LoadingScene, (Component), (), (), ())
};
