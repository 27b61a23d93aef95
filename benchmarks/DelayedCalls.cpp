#include <benchmark/benchmark.h>

#include "engine/frame/Loop.h"
#include "foundation/delayed/MicroDelayedCall.h"

namespace {

struct Owner : Tracked {};

void RunTenThousandPendingCalls(benchmark::State& state) {
  Engine::Log::SetConsole(false);
  Engine::Loop world;
  MicroDelayedCall::ResetStaticVariables();
  Owner owner;
  for (int i = 0; i < 10'000; ++i) MicroDelayedCall::DelayedCall(1e9f, {&owner, [] {}});
  world.Step(1.0f / 60);
  for (auto _ : state) MicroDelayedCall::Run();
}
BENCHMARK(RunTenThousandPendingCalls);

// A tenth of them ends in every frame and is scheduled again.
void RunAndRenewAThousandCalls(benchmark::State& state) {
  Engine::Log::SetConsole(false);
  Engine::Loop world;
  MicroDelayedCall::ResetStaticVariables();
  Owner owner;
  world.Step(1);
  const auto schedule = [&](int count) {
    for (int i = 0; i < count; ++i) MicroDelayedCall::DelayedCall(static_cast<float>(i % 10), {&owner, [] {}});
  };
  schedule(10'000);
  for (auto _ : state) {
    MicroDelayedCall::Run();
    for (int i = 0; i < 1000; ++i) MicroDelayedCall::DelayedCall(9.5f, {&owner, [] {}});
  }
}
BENCHMARK(RunAndRenewAThousandCalls);

}  // namespace
