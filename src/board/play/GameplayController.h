#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Times one level and lets the hand feel how it ends.
class GameplayController : public Component {
 public:
  bool IsActive = false;
  float LevelTime = 0;  // seconds, when it has ended
  Event<bool> OnGameplayFinished;

  void StartGameplay();
  void RetryGameplay() { IsActive = true; }
  void FinishGameplay(bool success);

 private:
  double _startTime = 0;

  BOOST_DESCRIBE_CLASS(GameplayController, (Component), (), (), ())
};
