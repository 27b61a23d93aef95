#include "foundation/delayed/MicroDelayedCallManager.h"

#include "engine/data/RegisterComponent.h"
#include "engine/frame/Loop.h"
#include "foundation/delayed/MicroDelayedCall.h"

ENGINE_COMPONENT(MicroDelayedCallManager);

void MicroDelayedCallManager::OnStarted() {
  _startFrame = Time::Frame();
  Engine::Loop::Current().In(Engine::Phase::DelayedCalls).Add(this, &MicroDelayedCallManager::Run);
}

void MicroDelayedCallManager::Run() {
  if (Time::Frame() > _startFrame) MicroDelayedCall::Run();
}
