#include "support/ReplayTest.h"

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/Cell.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/base/Random.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/economy/DiffInfo.h"
#include "player/GlobalSaveData.h"

namespace {

std::string DescribeLevelEnd() {
  const Level& level = *LevelManager::Instance()->CurrentLevel();
  const BoardManager& board = *BoardManager::Instance();
  std::string text = Format("{} {}, missions", level.id, Engine::EnumName(board.BoardState));
  for (const auto& mission : level.missions) text += Format(" {}", mission->count);
  // The celebration of a win goes on to change the board.
  if (board.BoardState == BoardState::GameSuccess)
    return text + Format(", {} left", board.MoveLeftCountOnMissionCompleted);
  for (const auto& cell : BoardUtils::AllBoardCells) text += Format(" {}", cell->Cell ? cell->Cell->ItemId() : 0);
  return text;
}

}  // namespace

void ReplayTest::ExpectSameEndWhenReplayed(const std::string& levelId, std::uint64_t seed, bool isHasty,
                                           float replayFrame) {
  SCOPED_TRACE(Format("{}, seed {}, hasty {}", levelId, seed, isHasty));
  for (const char* line :
       {"debug record on", "debug level 30", "debug win-streak 2", "debug add-boosters", "debug add-super-powers"})
    Do(line);
  Engine::Random().Seed(seed);
  GlobalSaveData::RocketBooster.isSelected = true;
  LevelManager::Instance()->CreateLevel(levelId);
  Level& level = *LevelManager::Instance()->CurrentLevel();
  level.SetRemainingMoveCount(level.maxMoveCount = 4);
  ASSERT_TRUE(StartLevel());

  BoardManager& board = *BoardManager::Instance();
  AutoPlayer player(*World);
  player.Strategy = Strategies::ForTheMissions(8);
  player.IsHasty = isHasty;
  ASSERT_TRUE(board.SuperPowers.SuperPowerSelected(SuperPowerType::RowBreaker));
  World->Run(0.5);
  player.Tap(BoardUtils::AllBoardCells[20]->Location());
  if (player.Play() == BoardState::OutOfMove) {
    MicroDelayedCall::FinishGroupInstantly(LevelManager::LevelUniqueId);  // keeps the out-of-moves panel away
    board.ContinueWithExtraMove(3, {Game::EventSystem::ProgressiveEvent::EventRewardType::RocketBooster}, DiffInfo{});
    player.Play();
  }
  const std::string recorded = DescribeLevelEnd();
  if (board.BoardState == BoardState::GameSuccess) World->Run(1.1);  // the report is written when the win is announced

  Do("debug level 2");
  Do("debug replay");
  World->RunUntil(
      [&board] { return board.BoardState == BoardState::OutOfMove || board.BoardState == BoardState::GameSuccess; },
      120, replayFrame);
  EXPECT_EQ(DescribeLevelEnd(), recorded);
}
