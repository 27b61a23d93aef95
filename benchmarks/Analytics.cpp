#include <benchmark/benchmark.h>

#include <optional>

#include "analytics/service/TallymetricPlatform.h"
#include "engine/base/Log.h"
#include "engine/storage/Files.h"

namespace {

// The time that one event takes of a frame: it is built, encrypted and appended to a file.
void SendAnalyticsEvent(benchmark::State& state) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "knotwell-analytics-benchmark";
  std::filesystem::remove_all(folder);
  Engine::SetDataRoot(folder);
  Engine::Log::SetConsole(false);
  std::optional<Engine::Loop> loop(std::in_place);
  {
    TallymetricPlatform platform;
    for (auto _ : state) platform.SendClickEvent("main_menu", "play");
  }
  loop.reset();
  std::filesystem::remove_all(folder);
}
BENCHMARK(SendAnalyticsEvent)->Unit(benchmark::kMicrosecond);

}  // namespace
