#pragma once
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/Signals.h"
#include "sdk/core/remote_config/RemoteConfigClasses.h"
#include "sdk/core/save/SaveClasses.h"
#include "support/EngineTest.h"

// A fixture whose loop runs delayed calls. It clears the signals and calls of earlier tests and resets save data and
// remote config to their defaults.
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
