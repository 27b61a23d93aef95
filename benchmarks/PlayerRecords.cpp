#include <benchmark/benchmark.h>

#include "engine/base/Log.h"
#include "engine/storage/Files.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"

namespace {

// The frame cost of saving the player's data: serializing its fields as JSON and queueing the write.
void SaveThePlayersRecord(benchmark::State& state) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "knotwell-benchmark-player";
  Engine::Log::SetConsole(false);
  Engine::SetDataRoot(folder);
  {
    Engine::Loop world;
    SaveManager::Start();
    for (auto _ : state) {
      ++GlobalSaveData::_playerGold;
      SaveManager::SaveClass<GlobalSaveData>();
    }
  }
  remove_all(folder);
}
BENCHMARK(SaveThePlayersRecord)->Iterations(300)->Unit(benchmark::kMicrosecond);

}  // namespace
