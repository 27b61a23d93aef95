/*
 * Loads the board into the game world, puts an automatic player on it and starts levels there, by
 * id or from JSON. Both ways of starting seed the shared random numbers before the level is made,
 * so that a seed can repeat a course. The level then belongs to the LevelManager, and callers get
 * a reference to its current one.
 */
#include "support/PlayTest.h"

#include "app/debug/autoplay/LevelTrials.h"
#include "board/pool/PoolDataCalculator.h"
#include "engine/base/Random.h"
#include "engine/device/Application.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/GameFlowSignals.h"
#include "sdk/core/MarketingSDK.h"

PlayTest::PlayTest() {
  EXPECT_TRUE(LevelTrials::LoadBoard(*World));
  Player.emplace(*World);
  // The SDK forwards these events in the whole game.
  auto& application = World->Get<Engine::Application>();
  application.FocusChanged.Add(&application,
                               [](bool hasFocus) { MarketingSDK::OnApplicationPreFocus.Raise(hasFocus); });
  application.PauseChanged.Add(&application,
                               [](bool isPaused) { MarketingSDK::OnApplicationPrePause.Raise(isPaused); });
}

// Runs before Player and the base fixture are destroyed, so the static state is reset while the
// world still exists.
PlayTest::~PlayTest() { StaticReset::RunAll(); }

Level& PlayTest::Start(const std::string& levelId, std::uint64_t seed) {
  Engine::Random().Seed(seed);
  LevelManager::Instance()->CreateLevel(levelId);
  Level& level = *LevelManager::Instance()->CurrentLevel();
  Board().CreateLevel(level, false);
  return level;
}

Level& PlayTest::Start(const LevelJson& json) {
  Board().PreCreateLevel();
  Board().ResetColumnManagers();
  // There is no seed parameter here: a level from JSON starts from seed 1, the default of the
  // other overload.
  Engine::Random().Seed(1);
  LevelManager::Instance()->GetLevelWithTestTxt(LevelJson::DeserializeLevelFromLevelJson(json));
  PoolDataCalculator::UpdatePoolDataContainerForNextLevels();
  Signals::Get<LevelCreated>().Dispatch();
  Level& level = *LevelManager::Instance()->CurrentLevel();
  Board().CreateLevel(level, false);
  return level;
}

bool PlayTest::WaitFor(BoardState state, double atMost) {
  return World->RunUntil([state] { return Board().BoardState == state; }, atMost);
}
