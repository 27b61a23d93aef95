#include <benchmark/benchmark.h>

#include <optional>

#include "analytics/service/TallymetricPlatform.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/storage/Files.h"

namespace {

// The time that one event takes: it is built, encrypted and appended to a file. With the device's clock another thread
// would do most of it, and still write when the folder is deleted.
void SendAnalyticsEvent(benchmark::State& state) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "knotwell-analytics-benchmark";
  std::filesystem::remove_all(folder);
  Engine::SetDataRoot(folder);
  Engine::Log::SetConsole(false);
  Engine::Time::UseSteppedClock(Engine::DateTime(std::chrono::hours(24 * 365 * 50)));
  std::optional<Engine::Loop> loop(std::in_place);
  {
    TallymetricPlatform platform;
    for (auto _ : state) platform.SendClickEvent("main_menu", "play");
  }
  loop.reset();
  std::filesystem::remove_all(folder);
  Engine::Time::UseDeviceClock();
}
BENCHMARK(SendAnalyticsEvent)->Unit(benchmark::kMicrosecond);

}  // namespace
