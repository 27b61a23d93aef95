/*
 * Plays one randomly chosen level per seed and checks the board whenever the input has been let
 * go. Play sets the rules, starts the level, then alternates rounds of ChaosPlayer with LetGo, the
 * board audit and CheckThatNothingIsLeft until the level ends, something fails or a rare draw
 * stops it midway. Rules, level and round lengths come from one source seeded here, so the order
 * of the draws is part of what a seed means.
 */
#include "support/ChaosTest.h"

#include <set>

#include "board/effects/link/BoardLinkLine.h"
#include "board/grid/BoardGeometry.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "engine/data/EnumWords.h"
#include "engine/objects/Objects.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/GlobalSaveData.h"
#include "support/ChaosPlayer.h"
#include "support/LevelRows.h"
#include "support/RandomItems.h"
#include "support/RestingBoard.h"

namespace {

// A small board with many colours and special pieces, which causes frequent shuffles and explosions.
LevelJson MakeCrampedLevel(Engine::RandomSource& dice) {
  constexpr const char* oddities[] = {"RV", "RH", "Bo", "CBG", "RB", "Pr", "Bi", "G_SBu", "R_SC"};
  // The upper bounds are exclusive: 3 to 5 columns and 4 to 6 rows.
  const Vec2Int size{dice.Range(3, 6), dice.Range(4, 7)};
  LevelJson json;
  json.id = "T";
  json.boardSize = Format("{},{}", size.x, size.y);
  json.maxMoveCount = dice.Range(1, 20);
  json.missions = Format("{}_G", dice.Range(3, 30));
  json.defaultPieceWeights = "G:1,Y:1,B:1,R:1,P:1";
  std::string cells, rules = "1";
  for (int i = 0; i < size.x * size.y; ++i) {
    const bool isBox = i < size.x && dice.Chance(0.3f);  // in a higher row it would block the cells below
    // The list begins with "!" and separates the further cells by commas, as in "!X,RV,X".
    cells += i == 0 ? "!" : ",";
    cells += isBox ? "OB%2" : dice.Chance(0.2f) ? oddities[dice.Range(0, std::size(oddities))] : "X";
  }
  // One rule per column: three columns give "1,1,1".
  for (int x = 1; x < size.x; ++x) rules += ",1";
  json.boardCellMetas = cells;
  json.columnRules = rules;
  return json;
}

// A full board with items of every kind. Missions for collection obstacles keep those from retiring at once.
LevelJson MakeMixedLevel(Engine::RandomSource& dice) {
  const std::vector<std::string> rows(dice.Range(6, 10), "X X X X X X X");
  // Draws in a braced list run from left to right. As arguments of Format their order would be
  // unspecified, and a seed could give different levels with different compilers.
  const int counts[] = {dice.Range(3, 40), dice.Range(0, 4), dice.Range(0, 4)};
  const std::string missions = Format("{}_G,{}_OH,{}_ODCT", counts[0], counts[1], counts[2]);
  const auto level = LevelJson::DeserializeLevelFromLevelJson(LevelFromRows(rows, missions, "G:9,Y:9,B:9,R:5"));
  level->maxMoveCount = dice.Range(1, 15);
  AddRandomItems(*level, dice);
  // A mission whose obstacle is not on the board could not be completed.
  std::erase_if(level->missions, [&level](const auto& mission) {
    return !mission->IsBasicPieceMission() && std::ranges::none_of(level->boardCellMetas, [&mission](const auto& cell) {
      return cell->obstacleId == mission->metaId;
    });
  });
  return LevelJson::SerializeLevelToLevelJson(*level, BoardCellCompressDirection::Horizontal);
}

}  // namespace

void ChaosTest::ChooseRules(Engine::RandomSource& dice) {
  // The reset has to come first: the flags below are flipped rather than set, so the settings of
  // an earlier run would otherwise change what this seed means.
  RemoteConfigClasses::ResetStaticVariables();
  for (BoosterData* booster :
       {&GlobalSaveData::RocketBooster, &GlobalSaveData::BombBooster, &GlobalSaveData::ColorBlasterBooster}) {
    booster->isUnlocked = booster->isSelected = dice.Chance(0.5f);
    booster->boosterCount = 1;
  }
  GlobalSaveData::_level =
      dice.Range(1, 6);  // level 1 has no entry animation, and the end of later levels can be skipped
  TutorialSaveData::IsPropellerTutorialCompleted = true;
  RemoteConfigs::PropellerSpawnScore = dice.Range(3, 6);
  RemoteConfigs::WinStreakUnlockLevel = 0;
  GlobalSaveData::_boosterWinStreakCount = dice.Chance(0.3f) ? dice.Range(1, 4) : 0;
  // Added only once, so repeated calls share the one instance.
  if (!DoubleColorBlasterEventManager::Instance()) Object::New("event").Add<DoubleColorBlasterEventManager>();
  DoubleColorBlasterEventManager::Instance()->HasLevelStartedWithActiveEvent = dice.Chance(0.2f);
  // Four seeds in ten skip these changes. In the others each of the 13 flags flips with a chance
  // of 0.3, about four on average.
  if (dice.Chance(0.6f)) {
    for (bool* rule :
         {&RemoteConfigs::AreSpecialPiecesLinkable, &RemoteConfigs::LinkInstantDestroy, &RemoteConfigs::LongLinkVfx,
          &RemoteConfigs::LinkAoeActive, &RemoteConfigs::IsUnlinkRadiusAmplified,
          &RemoteConfigs::IsLinkCancelOnReturnToFirstActive, &RemoteConfigs::IsLinkCancelOnlyForOuterCells,
          &RemoteConfigs::IsRecursiveLinkActive, &RemoteConfigs::RainbowBlasterIsActive,
          &RemoteConfigs::WeakPropellerIsActive, &RemoteConfigs::TriplePropellerIsActive,
          &RemoteConfigs::ComboConsumesAllSpecials, &RemoteConfigs::SingleHitBlasterBombCombo})
      if (dice.Chance(0.3f)) *rule = !*rule;
    RemoteConfigs::MinAcceptedBasicPieceLinkCount = dice.Range(2, 5);
  }
  // Runs last, when the propeller settings above are final.
  PropellerConfiguration::InitWithConfiguration();
}

// Expects a board that LetGo has brought to rest and that is not won, since Play leaves its loop
// on success before calling this. Hence a mission must still be open.
void ChaosTest::CheckThatNothingIsLeft() {
  CheckRestingBoard();
  EXPECT_FALSE(Board().IsTakingBoardInput);
  for (const auto* line : Engine::Objects::Current().Root().GetAllInChildren<BoardLinkLine>())
    EXPECT_FALSE(line->IsEnabled()) << "a line is still drawn";
  const BoardState state = Board().BoardState;
  const int moves = LevelManager::Instance()->CurrentLevel()->RemainingMoveCount();
  // OutOfMove requires exactly 0 remaining moves, and any other state at least 1.
  EXPECT_TRUE(state == BoardState::OutOfMove ? moves == 0 : moves > 0) << moves << " moves";
  EXPECT_TRUE(LevelManager::Instance()->HasOpenMission());
  if (state != BoardState::UserControl) return;
  // Gravity on a settled board must find nothing to do. The state is read at once, without a frame
  // in between, so a shift that begins here is noticed.
  Board().Shift();
  EXPECT_EQ(Board().BoardState, BoardState::UserControl) << "a piece could still fall";
}

void ChaosTest::Play(std::uint64_t seed) {
  Engine::RandomSource dice(seed);
  SCOPED_TRACE(Format("seed {}", seed));
  ChooseRules(dice);
  // This level always starts first. For three kinds out of four another one replaces it right
  // away, so starting over a running level is exercised too: kind 1 is cramped, 2 and 3 are mixed.
  Start(Format("DL{}", dice.Range(1, 21)), seed);
  const int kind = dice.Range(0, 4);
  if (kind > 0) Start(kind == 1 ? MakeCrampedLevel(dice) : MakeMixedLevel(dice));
  Tracked listener;
  std::set<int> finishedTurns;
  Signals::Get<OnTurnFinished>().AddListener(&listener, [&finishedTurns](int turnId) {
    // A repeated turn id is not inserted, which makes second false and fails the test.
    EXPECT_TRUE(finishedTurns.insert(turnId).second) << "turn " << turnId << " finishes twice";
  });
  // The player has a random source of its own from the same seed, so its draws do not shift those
  // made here.
  ChaosPlayer player(*World, seed);
  while (!HasFailure()) {
    player.Play(dice.Range(1, 600));
    if (dice.Chance(0.03f)) break;  // the next level starts while this one is running
    // A board that does not settle ends the test here, as the checks below only make sense at
    // rest.
    ASSERT_TRUE(player.LetGo()) << DescribeHang();
    if (Board().BoardState == BoardState::GameSuccess) break;
    BoardAudit::Run();
    CheckThatNothingIsLeft();
    // Logged errors end the loop early and are reported after it.
    if (Board().BoardState == BoardState::OutOfMove || !Errors.empty()) break;
  }
  // Obstacles may leave a mixed board without any basic piece.
  if (kind > 1) std::erase_if(Errors, [](const std::string& error) { return error.starts_with("Can't shuffle!"); });
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}
