#include "foundation/delayed/MicroDelayedCallManager.h"

#include "engine/frame/Loop.h"
#include "foundation/delayed/MicroDelayedCall.h"

void MicroDelayedCallManager::OnStarted() {
  _startFrame = Time::Frame();
  Engine::Loop::Current().In(Engine::Phase::DelayedCalls).Add(this, &MicroDelayedCallManager::Run);
}

void MicroDelayedCallManager::Run() {
  if (Time::Frame() > _startFrame) MicroDelayedCall::Run();
}
