/*
 * Plays a level with the automatic player while it is being recorded, replays it and expects the
 * same course. A course is a list of texts: the board at each spent move, then the end of the
 * level. One listener collects both courses, and the first is moved away before the replay begins.
 * The recorded play uses uneven frames and the replay a frame length chosen by the caller, so the
 * result must not depend on timing.
 */
#include "support/ReplayTest.h"

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/Cell.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/base/Random.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/signals/BoardSignals.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// Writes each cell as id%health, with its shields appended: item 3 with health 1 under shield 12
// with health 2 becomes " 3%1_12%2". Locations are left out, so only boards with the same cell
// order can be compared.
std::string DescribeBoard() {
  std::string text = "missions";
  for (const auto& mission : LevelManager::Instance()->CurrentLevel()->missions) text += Format(" {}", mission->count);
  text += ", cells";
  for (const auto& cell : BoardUtils::AllBoardCells) {
    text += cell->Cell ? Format(" {}%{}", cell->Cell->ItemId(), cell->Cell->CurrentHealth) : " -";
    for (const auto& shield : cell->Shields) text += Format("_{}%{}", shield->ItemId(), shield->CurrentHealth);
  }
  return text;
}

std::string DescribeLevelEnd() {
  const BoardManager& board = *BoardManager::Instance();
  return Format("{}, {} moves left, {}", Engine::EnumName(board.BoardState), board.MoveLeftCountOnMissionCompleted,
                DescribeBoard());
}

}  // namespace

void ReplayTest::ExpectSameCourseWhenReplayed(const std::string& levelId, std::uint64_t seed, bool isHasty,
                                              float replayFrame, int moves) {
  SCOPED_TRACE(Format("{}, seed {}, hasty {}", levelId, seed, isHasty));
  for (const char* line :
       {"debug record on", "debug level 30", "debug win-streak 2", "debug add-boosters", "debug add-super-powers"})
    Do(line);
  // Seeded before the level is created, so that random choices made during creation are covered
  // too.
  Engine::Random().Seed(seed);
  GlobalSaveData::RocketBooster.isSelected = true;
  LevelManager::Instance()->CreateLevel(levelId);
  Level& level = *LevelManager::Instance()->CurrentLevel();
  level.SetRemainingMoveCount(level.maxMoveCount = moves);
  ASSERT_TRUE(StartLevel());

  BoardManager& board = *BoardManager::Instance();
  std::vector<std::string> course;  // the board at each move, and at the end
  Tracked listener;
  Signals::Get<MoveCountUpdated>().AddListener(&listener, [&](int change) {
    // Only spent moves count; extra moves raise the number and are ignored.
    if (change < 0 && !LevelEnd::HasBegun(board.BoardState)) course.push_back(DescribeBoard());
  });
  AutoPlayer player(*World);
  // Frames of uneven length, as in a window.
  Engine::RandomSource dice(seed);
  player.StepFrame = [&] { World->Step(dice.Range(0.01f, 0.03f)); };
  player.Strategy = Strategies::ForTheMissions(8);
  player.IsHasty = isHasty;
  ASSERT_TRUE(board.SuperPowers.SuperPowerSelected(SuperPowerType::RowBreaker));
  World->Run(0.5);
  // Uses the selected super power on a fixed cell, so the level needs at least 21 cells.
  player.Tap(BoardUtils::AllBoardCells[20]->Location());
  // Running out of moves is part of the test: the play goes on once with three extra moves and a
  // rocket booster, so the recording has to cover that as well.
  if (player.Play() == BoardState::OutOfMove) {
    ASSERT_TRUE(WaitFor("OutOfMovePanel"));
    UIFrameHelper::UIFrame->CloseWindow("OutOfMovePanel");  // its first offer has no booster
    board.ContinueWithExtraMove(3, {Game::EventSystem::ProgressiveEvent::EventRewardType::RocketBooster}, DiffInfo{});
    player.Play();
  }
  course.push_back(DescribeLevelEnd());
  // Empties the list that the listener still refers to, so the replay fills it from the start.
  const std::vector<std::string> recorded = std::exchange(course, {});
  if (board.BoardState == BoardState::GameSuccess) World->Run(1.1);  // the report is written when the win is announced

  Do("debug level 2");
  Do("debug replay");
  World->RunUntil(
      [&board] { return board.BoardState == BoardState::OutOfMove || board.BoardState == BoardState::GameSuccess; },
      300, replayFrame);
  course.push_back(DescribeLevelEnd());
  // Courses of different length fail too, although only the shared part is compared. The shorter
  // one ends with the text of a level end, which starts with the board state, while the longer one
  // has a plain board text at that index.
  for (std::size_t move = 0; move < std::min(course.size(), recorded.size()); ++move)
    ASSERT_EQ(course[move], recorded[move]) << "after " << move << " moves";
}
