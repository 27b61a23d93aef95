/*
 * Drives MicroDelayedCall from the DelayedCalls phase of the frame loop, where OnStarted registers
 * Run. For measurements, MakeTest schedules a batch of random delays, either as tweens or as
 * delayed calls. Their callbacks lead to OnTestCallFinished, which counts them until the batch is
 * complete.
 */
#include "foundation/delayed/MicroDelayedCallManager.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/frame/Loop.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/MicroDelayedCall.h"

ENGINE_COMPONENT(MicroDelayedCallManager);

void MicroDelayedCallManager::OnStarted() {
  _startFrame = Time::Frame();
  Engine::Loop::Current().In(Engine::Phase::DelayedCalls).Add(this, &MicroDelayedCallManager::Run);
}

void MicroDelayedCallManager::Run() {
  // A component started in frame 10 first advances the timers in frame 11.
  if (Time::Frame() > _startFrame) MicroDelayedCall::Run();
}

void MicroDelayedCallManager::LogTimeScale() { Log::Info("TimeScale : {0}", Time::Scale()); }

void MicroDelayedCallManager::MakeTest() {
  Time::SetScale(updatedTimeScale);
  _finishedMicroDelayCount = 0;
  Log::Info("MakeTest is started !");
  for (int i = 0; i < makeTestDelayCallCount; ++i) {
    const float delay = Engine::VisualRandom().Range(delayDurationMin, delayDurationMax);
    // The start time is captured when the call is scheduled, so that the callback can log the real
    // time elapsed in milliseconds.
    const Action<> finished(this, [this, delay, now = Time::Real()] { OnTestCallFinished(delay, now); });
    if (useTweenDelayCall)
      Engine::Tweens::Call(delay, finished).SetUnscaled(ignoreTimeScale);
    else
      MicroDelayedCall::DelayedCall(delay, finished, ignoreTimeScale);
  }
}

void MicroDelayedCallManager::OnTestCallFinished(float delay, double scheduledAt) {
  ++_finishedMicroDelayCount;
  if (printEachMicroDelayCallbackResult)
    Log::Info("Finished MicroDelay with Delay : {0}, Elapsed : {1}, Finished MicroDelay Count : {2}", delay,
              std::lround((Time::Real() - scheduledAt) * 1000), _finishedMicroDelayCount);
  if (_finishedMicroDelayCount == makeTestDelayCallCount)
    Log::Info("All Finished MicroDelay Count : {0}", _finishedMicroDelayCount);
}
