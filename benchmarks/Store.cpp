/*
 * Measures saving, flushing, opening and loading in a record store on disk. Each benchmark has a
 * Folder, which opens the store and clears its files before and after. Declare the Folder before
 * the store: locals are destroyed in reverse order, so the store is gone before its files are
 * removed.
 */
#include <benchmark/benchmark.h>

#include "engine/storage/RecordStore.h"

using namespace Engine;

namespace {
// Member i holds value + i followed by 30 zeros: for value 1, SomeMember0 starts with 1 and
// SomeMember59 with 60. Raising the value by one changes every member, so no save repeats the one
// before.
StoredRecord RecordOf60(int value) {
  StoredRecord record;
  for (int i = 0; i < 60; ++i)
    record["SomeMember" + std::to_string(i)] = std::to_string(value + i) + std::string(30, '0');
  return record;
}

struct Folder {
  std::filesystem::path Path = std::filesystem::temp_directory_path() / "knotwell-benchmark";
  Folder() { remove_all(Path); }
  ~Folder() { remove_all(Path); }
  RecordStore Open() const { return RecordStore(Path / "saves.db", Path / "saves.key"); }
};
}  // namespace

// The main thread's cost of one save. The next benchmark includes the flush, as on a pause.
static void StoreSave(benchmark::State& state) {
  const Folder folder;
  RecordStore store = folder.Open();
  int value = 0;
  for (auto _ : state) {
    state.PauseTiming();
    // Finishes the previous round's save off the clock, so that the timed save does not meet its
    // leftovers.
    store.Flush();
    StoredRecord record = RecordOf60(++value);
    state.ResumeTiming();
    store.Save("Global", std::move(record));
  }
}
// The library adds iterations until the timed part is long enough. A fixed count keeps the untimed
// flushes from piling up.
BENCHMARK(StoreSave)->Iterations(100);

static void StoreSaveAndFlush(benchmark::State& state) {
  const Folder folder;
  RecordStore store = folder.Open();
  int value = 0;
  for (auto _ : state) {
    store.Save("Global", RecordOf60(++value));
    store.Flush();
  }
}
BENCHMARK(StoreSaveAndFlush)->Unit(benchmark::kMicrosecond);

// With as many records as the game has.
static void StoreOpen(benchmark::State& state) {
  const Folder folder;
  {
    // This store lives in its own block, so it is destroyed before the timed loop opens the same
    // files.
    RecordStore store = folder.Open();
    for (int i = 0; i < 80; ++i) store.Save("Record" + std::to_string(i), RecordOf60(i));
  }
  for (auto _ : state) {
    // The store also closes within the iteration, so the time covers both opening and closing.
    RecordStore store = folder.Open();
    benchmark::DoNotOptimize(store);
  }
}
BENCHMARK(StoreOpen)->Unit(benchmark::kMicrosecond);

static void StoreLoad(benchmark::State& state) {
  const Folder folder;
  RecordStore store = folder.Open();
  store.Save("Global", RecordOf60(1));
  for (auto _ : state) benchmark::DoNotOptimize(store.Load("Global"));
}
BENCHMARK(StoreLoad)->Unit(benchmark::kMicrosecond);
