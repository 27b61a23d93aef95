/*
 * Measures tweens and delayed calls in bulk: the cost per frame while they run, and the cost of
 * making and finishing them. Each benchmark handles 10,000 items per iteration, and PerItem
 * divides the time by that number. Change the two together, or the counter is off.
 */
#include <benchmark/benchmark.h>

#include "engine/frame/Time.h"
#include "engine/objects/Objects.h"
#include "engine/tween/Tweens.h"

using namespace Engine;

namespace {

constexpr int Many = 10'000;

struct Owner : Tracked {
  int Calls = 0;
  void Called() { ++Calls; }
};

// The time is that of one tween or call.
void PerItem(benchmark::State& state) {
  // The rate is items times iterations per second, and inverting it gives seconds per item: an
  // iteration of 50 µs shows as 5 ns.
  state.counters["each"] =
      benchmark::Counter(Many, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void RunningTweens(benchmark::State& state) {
  Loop loop;
  // So long a duration that none finishes during the run, which keeps the load the same in each
  // step.
  for (int i = 0; i < Many; ++i) Tweens::MoveLocal(Object::New("moved"), {1, 2}, 1e9f);
  for (auto _ : state) loop.Step(1.0f / 60);
  PerItem(state);
}
BENCHMARK(RunningTweens)->Unit(benchmark::kMicrosecond);

void RunningCalls(benchmark::State& state) {
  Loop loop;
  Owner owner;
  for (int i = 0; i < Many; ++i) Tweens::Call(1e9f, &owner, &Owner::Called);
  for (auto _ : state) loop.Step(1.0f / 60);
  PerItem(state);
}
BENCHMARK(RunningCalls)->Unit(benchmark::kMicrosecond);

void MakeAndFinish(benchmark::State& state) {
  Loop loop;
  Owner owner;
  Object& moved = Object::New("moved");
  for (auto _ : state) {
    for (int i = 0; i < Many; ++i) Tweens::MoveLocal(moved, {1, 2}, 0.1f).OnComplete(&owner, &Owner::Called);
    // The step is longer than the 0.1 of the tweens, so they end in the iteration that made them.
    loop.Step(0.2f);
  }
  PerItem(state);
}
BENCHMARK(MakeAndFinish)->Unit(benchmark::kMicrosecond);

void MakeAndFinishSequences(benchmark::State& state) {
  Loop loop;
  Owner owner;
  Object& moved = Object::New("moved");
  for (auto _ : state) {
    // 1,000 sequences of 9 tweens and a call are again 10,000 items, which PerItem relies on.
    for (int i = 0; i < Many / 10; ++i) {
      Sequence sequence = Tweens::NewSequence();
      for (int item = 0; item < 9; ++item) sequence.Append(Tweens::Scale(moved, 2, 0.1f));
      sequence.AppendCall(&owner, &Owner::Called);
    }
    // Nine tweens of 0.1 in a row take 0.9; ten steps cover 1.0 and leave one to spare for
    // rounding and the closing call.
    for (int frame = 0; frame < 10; ++frame) loop.Step(0.1f);
  }
  PerItem(state);
}
BENCHMARK(MakeAndFinishSequences)->Unit(benchmark::kMicrosecond);

}  // namespace
