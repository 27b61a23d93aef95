#include "support/EngineTest.h"

#include "engine/base/Random.h"

EngineTest::EngineTest() {
  Engine::Log::SetConsole(false);
  _listener = Engine::Log::AddListener([this](Engine::LogLevel level, const std::string& line) {
    if (level == Engine::LogLevel::Error) Errors.push_back(line);
  });
  Engine::Time::UseSteppedClock(Engine::DateTime(std::chrono::hours(24 * 365 * 50)));
  Engine::Random().Seed(1);
  Engine::LooksRandom().Seed(1);
  World.emplace();
}

EngineTest::~EngineTest() { Engine::Log::RemoveListener(_listener); }

void EngineTest::TearDown() {
  World.reset();
  EXPECT_THAT(Errors, testing::IsEmpty());
}

std::vector<std::string> EngineTest::TakeErrors() { return std::exchange(Errors, {}); }
