#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Measures the duration of a level and plays the haptic feedback for its result.
class GameplayController : public Component {
 public:
  bool IsActive = false;
  float LevelTime = 0;  // seconds; set when the level ends
  Event<bool> OnGameplayFinished;

  void StartGameplay();
  void RetryGameplay() { IsActive = true; }
  void FinishGameplay(bool success);

 private:
  double _startTime = 0;

  BOOST_DESCRIBE_CLASS(GameplayController, (Component), (), (), ())
};
