/*
 * Runs a level out of moves, continues it with extra moves and boosters, and checks which special
 * pieces arrive and which state the board ends in.
 */
#include "board/grid/BoardScans.h"
#include "board/level/Level.h"
#include "foundation/economy/DiffInfo.h"
#include "support/BoardTest.h"

using Game::EventSystem::ProgressiveEvent::EventRewardType;

namespace {

using ContinueTest = BoardTest;

TEST_F(ContinueTest, AddsTheMovesAndPlacesAsManyBoostersAsFit) {
  using enum EventRewardType;
  // A booster needs a piece to replace. "GXXX" has one, so the first reward is placed and the
  // second dropped; "XXXX" has none, and the board goes straight back to the player. Gold stands
  // for a horizontal rocket here.
  const struct {
    std::string row;
    std::vector<EventRewardType> rewards;
    std::vector<PieceType> placed;
  } cases[] = {
      {"GGGG", {}, {}},
      {"GGGG",
       {BombBooster, ColorBlasterBooster, Gold},
       {PieceType::Bomb, PieceType::RainbowBlaster, PieceType::RocketHorizontal}},
      {"GXXX", {BombBooster, ColorBlasterBooster}, {PieceType::Bomb}},
      {"XXXX", {BombBooster}, {}},
  };
  for (const auto& [row, rewards, placed] : cases) {
    SCOPED_TRACE(row);
    Level& level = Build({row});
    level.SetRemainingMoveCount(0);
    Board().SwitchToOutOfMove();
    Board().ContinueWithExtraMove(5, rewards, DiffInfo{});
    EXPECT_EQ(level.RemainingMoveCount(), 5);
    EXPECT_EQ(Board().BoardState, placed.empty() ? BoardState::UserControl : BoardState::BoosterDistribution);
    ASSERT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::UserControl; }, 5));
    std::vector<PieceType> specials;
    // The places are not fixed, so the kinds of special pieces are compared in any order.
    for (const auto& piece : BoardUtils::GetAllSpecialPiecesInBoard()) specials.push_back(piece->GetPieceType());
    EXPECT_THAT(specials, testing::UnorderedElementsAreArray(placed));
  }
}

TEST_F(ContinueTest, ABoosterThatReplacesTheLastMissionPieceWinsTheLevel) {
  const auto level = MakeLevel({"G"});
  // The mission asks for one green piece, and the board has just that one. When the bomb takes its
  // place it counts as collected, so the level is won without a move.
  level->missions.push_back(std::make_shared<LevelMission>(1, static_cast<int>(PieceType::Green)));
  Build(level).SetRemainingMoveCount(0);
  World->Step(0);  // the level manager starts to count for the missions
  Board().SwitchToOutOfMove();
  Board().ContinueWithExtraMove(5, {EventRewardType::BombBooster}, DiffInfo{});
  EXPECT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::MissionCompleted; }, 5));
}

}  // namespace
