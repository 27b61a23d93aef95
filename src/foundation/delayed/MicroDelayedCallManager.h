#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Runs the delayed calls every frame, starting with its second frame.
class MicroDelayedCallManager : public Component {
 public:
  void OnStarted() override;

  // A debugging aid: schedules some calls and logs how long they actually took.
  void MakeTest();
  void LogTimeScale();
  bool useTweenDelayCall = false;
  int makeTestDelayCallCount = 5;
  bool printEachMicroDelayCallbackResult = false;
  float delayDurationMin = 3, delayDurationMax = 10;
  float updatedTimeScale = 1;
  bool ignoreTimeScale = false;

 private:
  void Run();
  void OnTestCallFinished(float delay, double scheduledAt);

  std::int64_t _startFrame = 0;
  int _finishedMicroDelayCount = 0;

  BOOST_DESCRIBE_CLASS(MicroDelayedCallManager, (Engine::Component),
                       (MakeTest, LogTimeScale, useTweenDelayCall, makeTestDelayCallCount,
                        printEachMicroDelayCallbackResult, delayDurationMin, delayDurationMax, updatedTimeScale,
                        ignoreTimeScale),
                       (), ())
};
