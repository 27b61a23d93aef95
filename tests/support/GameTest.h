#pragma once
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/Signals.h"
#include "sdk/core/remote_config/RemoteConfigClasses.h"
#include "sdk/core/save/SaveClasses.h"
#include "support/EngineTest.h"

// A loop in which delayed calls run. Signals and calls of earlier tests are gone, and everything that is saved or can
// be changed from afar has its first value again.
class GameTest : public EngineTest {
 protected:
  GameTest() {
    Signals::RemoveAllSignals();
    StaticReset::RunAll();
    SaveClasses::ResetStaticVariables();
    RemoteConfigClasses::ResetStaticVariables();
    World->In(Engine::Phase::DelayedCalls).Add(Action<>(&MicroDelayedCall::Run));
  }
};
