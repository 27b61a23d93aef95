#include "support/EngineTest.h"

#include <cstdlib>

#include "engine/base/Random.h"
#include "engine/storage/Files.h"
#include "support/ScreenAudit.h"
#include "support/ScreenPictures.h"
#include "support/ShowsScreen.h"

namespace {
// Process ids come again, and a child of a test that was killed may still hold locks in a folder that has such a name.
std::filesystem::path NewDataFolder() {
  std::string folder = std::filesystem::temp_directory_path() / "knotwell-test-XXXXXX";
  if (!mkdtemp(folder.data())) throw std::runtime_error("Cannot make the folder " + folder);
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
