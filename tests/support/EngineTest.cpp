#include "support/EngineTest.h"

#include <unistd.h>

#include "engine/base/Random.h"
#include "engine/storage/Files.h"
#include "support/ScreenAudit.h"
#include "support/ScreenPictures.h"
#include "support/ShowsScreen.h"

namespace {
std::filesystem::path NewDataFolder() {
  static int count = 0;
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / Engine::Format("knotwell-test-{}-{}", getpid(), ++count);
  std::filesystem::remove_all(folder);  // process ids come again, and a test that was killed has left its saves
  return folder;
}
}  // namespace

EngineTest::EngineTest() : _data(NewDataFolder()) {
  Engine::Log::SetConsole(false);
  _listener = Engine::Log::AddListener([this](Engine::LogLevel level, const std::string& line) {
    if (level == Engine::LogLevel::Error) Errors.push_back(line);
  });
  Engine::Time::UseSteppedClock(Engine::DateTime(std::chrono::hours(24 * 365 * 50)));
  Engine::Random().Seed(1);
  Engine::VisualRandom().Seed(1);
  Engine::SetDataRoot(_data);
  World.emplace();
  ScreenAudit::BeginTest();
  ScreenPictures::Attach();
}

EngineTest::~EngineTest() {
  std::filesystem::remove_all(_data);
  Engine::Log::RemoveListener(_listener);
}

void EngineTest::TearDown() {
  World.reset();
  CheckShownScreens();
  EXPECT_THAT(Errors, testing::IsEmpty());
}

std::vector<std::string> EngineTest::TakeErrors() { return std::exchange(Errors, {}); }
