#include "foundation/signals/Signals.h"

#include <benchmark/benchmark.h>

#include <boost/signals2.hpp>

namespace {

struct Moved : ASignal<int> {};

struct Listener : Tracked {
  void Hear(int by) { Sum += by; }
  long Sum = 0;
};

// Both call a hundred listeners by owner and method; the bus is asked for the signal each time, as components do.
void DispatchToHundred(benchmark::State& state) {
  std::vector<Listener> listeners(100);
  Signals::RemoveAllSignals();
  for (Listener& listener : listeners) Signals::Get<Moved>().AddListener(&listener, &Listener::Hear);
  for (auto _ : state) Signals::Get<Moved>().Dispatch(1);
  benchmark::DoNotOptimize(listeners[99].Sum);
}
BENCHMARK(DispatchToHundred);

void DispatchToHundredWithBoostSignals2(benchmark::State& state) {
  std::vector<Listener> listeners(100);
  boost::signals2::signal<void(int)> signal;
  for (Listener& listener : listeners) signal.connect(std::bind_front(&Listener::Hear, &listener));
  for (auto _ : state) signal(1);
  benchmark::DoNotOptimize(listeners[99].Sum);
}
BENCHMARK(DispatchToHundredWithBoostSignals2);

// Boost skips destroyed listeners, as our bus does, only when it tracks them.
void DispatchToHundredWithBoostSignals2Tracked(benchmark::State& state) {
  std::vector<std::shared_ptr<Listener>> listeners;
  boost::signals2::signal<void(int)> signal;
  for (int i = 0; i < 100; ++i) {
    listeners.push_back(std::make_shared<Listener>());
    boost::signals2::signal<void(int)>::slot_type slot(std::bind_front(&Listener::Hear, listeners.back().get()));
    signal.connect(slot.track_foreign(listeners.back()));
  }
  for (auto _ : state) signal(1);
  benchmark::DoNotOptimize(listeners[99]->Sum);
}
BENCHMARK(DispatchToHundredWithBoostSignals2Tracked);

void DispatchToNobody(benchmark::State& state) {
  Signals::RemoveAllSignals();
  for (auto _ : state) Signals::Get<Moved>().Dispatch(1);
}
BENCHMARK(DispatchToNobody);

}  // namespace
