/*
 * Measures one loop step with 10,000 unfinished tweens, or as many waiting calls, and reports the
 * cost per item.
 */
#include "engine/tween/Tweens.h"

#include <benchmark/benchmark.h>

#include "engine/frame/Time.h"
#include "engine/objects/Objects.h"

using namespace Engine;

namespace {

constexpr int Many = 10'000;

struct Owner : Tracked {
  int Calls = 0;
  void Called() { ++Calls; }
};

// The time is that of one tween or call.
void PerItem(benchmark::State& state) {
  // Inverting the rate turns items per second into seconds per item: 20 µs for a step is 2 ns
  // each.
  state.counters["each"] =
      benchmark::Counter(Many, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void RunningTweens(benchmark::State& state) {
  Loop loop;
  for (int i = 0; i < Many; ++i) Tweens::MoveLocal(Object::New("moved"), {1, 2}, 1e9f);
  for (auto _ : state) loop.Step(1.0f / 60);
  PerItem(state);
}
BENCHMARK(RunningTweens)->Unit(benchmark::kMicrosecond);

void RunningCalls(benchmark::State& state) {
  Loop loop;
  Owner owner;
  // The delay far outlasts the run, so the waiting is measured and not the calling.
  for (int i = 0; i < Many; ++i) Tweens::Call(1e9f, &owner, &Owner::Called);
  for (auto _ : state) loop.Step(1.0f / 60);
  PerItem(state);
}
BENCHMARK(RunningCalls)->Unit(benchmark::kMicrosecond);

}  // namespace
