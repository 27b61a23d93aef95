#pragma once
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/Signals.h"
#include "support/EngineTest.h"

// A loop in which delayed calls run; signals and calls of earlier tests are gone.
class GameTest : public EngineTest {
 protected:
  GameTest() {
    Signals::RemoveAllSignals();
    MicroDelayedCall::ResetStaticVariables();
    World->In(Engine::Phase::DelayedCalls).Add(Action<>(&MicroDelayedCall::Run));
  }
};
