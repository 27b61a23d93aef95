/*
 * Exercises propellers on small boards drawn as text: which cell they choose, what they hit on
 * take-off and landing, and how the spawn meter turns points into new propellers. Most tests set
 * the static remote values first, build a board, tap or launch, let it settle, and then compare
 * recorded hits, meter points or the board state. PropellerConfiguration derives its values from
 * the remote ones, so a changed flag needs a new InitWithConfiguration before it counts. The later
 * tests place propellers at awkward moments, such as the last move or the end of a level.
 */
#include <set>

#include "SpecialsTest.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/items/DamageType.h"
#include "board/level/LevelManager.h"
#include "board/level/LevelMission.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/propeller/PropellerAnimationController.h"
#include "board/specials/propeller/PropellerAnimationType.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"

using testing::ElementsAre;

namespace {

class SpecialsPropellerTest : public SpecialsTest {
 protected:
  using Type = PropellerAnimationType;

  // Setting the flag alone would leave the values of the previous preset in place; the second step
  // derives them again.
  static void Configure(bool& remoteKey) {
    remoteKey = true;
    PropellerConfiguration::InitWithConfiguration();
  }
  // Equally good cells may be picked in a different order from call to call, so one call proves
  // little. Forty calls gather the distinct answers in a sorted set. The board must offer a
  // target, because the result is dereferenced unchecked.
  static std::set<Vec2Int> PossibleTargets(Type type) {
    std::set<Vec2Int> targets;
    for (int i = 0; i < 40; ++i)
      targets.insert(PropellerUtils::GetBestBoardCellToExplodeForPropeller(type, false).TargetedBoardCell->Location());
    return targets;
  }
  // Skips the piece and its take-off, so just the projectile is tested. The start {3, 0} need not
  // be a cell of the board: some callers build boards that are one or three cells wide.
  static void Launch(Type type = Type::SinglePropeller) {
    PropellerUtils::FireProjectileWithoutPropellerAnimator({3, 0}, type, false, 1, -1);
    Board().Shift();
  }
  // Without the completed tutorial the meter earns nothing, as the locked case of the combo test
  // shows.
  void StartMeter() {
    TutorialSaveData::IsPropellerTutorialCompleted = true;
    PropellerSpawnController::Initialize();
  }
};

TEST_F(SpecialsPropellerTest, PresetsApplyInOrder) {
  using C = PropellerConfiguration;
  struct Case {
    int ComboType;
    bool Weak, BigPair, TripleWeak, Triple;
    // Single count and neighbours; cross; bomb radius; converted at take-off and landing; wave and its multiplier.
    std::tuple<int, bool, bool, int, bool, bool, bool, float> Expected;
  };
  // The order of the rows matters, since the static configuration is carried from one to the next.
  // The last row repeats the first to show that the weak and triple presets before it are undone.
  const Case cases[] = {{1, false, false, false, false, {1, true, true, 2, false, false, true, 0.3f}},
                        {2, false, false, false, false, {1, true, true, 2, false, true, true, 0.3f}},
                        {0, false, false, false, false, {1, true, true, 2, true, true, true, 0.3f}},
                        {0, true, false, false, false, {1, false, false, 2, false, false, false, 0.3f}},
                        {1, true, true, false, false, {1, false, false, 2, false, false, true, 0.3f}},
                        {1, true, false, true, false, {3, false, false, 1, false, false, true, 0.3f}},
                        {1, true, false, true, true, {3, true, true, 1, false, true, true, 0.4f}},
                        {1, false, false, false, false, {1, true, true, 2, false, false, true, 0.3f}}};
  for (const Case& c : cases) {
    std::tie(RemoteConfigs::PropellerBlasterComboType, RemoteConfigs::WeakPropellerIsActive,
             RemoteConfigs::WeakPropellerBigDoubleCombo, RemoteConfigs::TripleWeakPropellerIsActive,
             RemoteConfigs::TriplePropellerIsActive) = std::tie(c.ComboType, c.Weak, c.BigPair, c.TripleWeak, c.Triple);
    // Runs once per case without a reset in between, so each preset has to overwrite what the one
    // before it set.
    C::InitWithConfiguration();
    EXPECT_EQ(std::tuple(C::SinglePropeller.ProjectileCount, C::SinglePropeller.ProjectileHitsNearby,
                         C::ComboWithRocketConfiguration.ProjectileHitsCrossForRocket,
                         C::ComboWithBombConfigurationMeta.GetBombRadius(),
                         C::ComboWithColorBlasterConfigurationMeta.ConvertedProjectileDamageNearbyOnStart,
                         C::ComboWithColorBlasterConfigurationMeta.ConvertedProjectileHitsNearby,
                         C::ComboWithPropellerConfigurationMeta.PlayDefaultAnimation,
                         C::ComboWithPropellerConfigurationMeta.PropellerPropellerFireMultiplier),
              c.Expected)
        << "case " << &c - cases;
  }
  // The raw field still holds the 1 of the triple presets, although GetBombRadius() gave 2 in the
  // last case. Read the radius through the getter.
  EXPECT_EQ(C::ComboWithBombConfigurationMeta.BombExplosionRadius, 1) << "kept from an earlier preset";
  EXPECT_EQ(C::ComboWithPropellerConfigurationMeta.GeneratedProjectileCount, 3);
}

TEST_F(SpecialsPropellerTest, TheTargetIsTheBestCellForWhatIsCarried) {
  RemoteConfigs::AboveObstacleHasHigherPriority = false;
  Build({"X#####X#",  //
         "#####XXX",  //
         "X#####X#",  //
         "########",  //
         "X#######",  //
         "X#X#X#G#"});
  // The cell {6, 4} is the middle of a plus of five boxes, so a hit that also takes the four
  // neighbours does the most there.
  EXPECT_THAT(PossibleTargets(Type::SinglePropeller), ElementsAre(Vec2Int(6, 4)));
  EXPECT_THAT(PossibleTargets(Type::WithBomb), testing::Each(testing::Field(&Vec2Int::x, testing::Ge(5))));
  // Both crosses cover six boxes: from {0, 0} four in the column and two more in the row, from {6,
  // 0} three in the column and three in the row. The cross at {6, 4} has five.
  EXPECT_THAT(PossibleTargets(Type::WithVerticalRocket), ElementsAre(Vec2Int(0, 0), Vec2Int(6, 0)))
      << "the best crosses";

  Configure(RemoteConfigs::WeakPropellerIsActive);
  // The weak preset drops the cross, so the column alone counts. Column 0 has four boxes and
  // column 6 has three, and the four boxes of column 0 are equally good.
  EXPECT_THAT(PossibleTargets(Type::WithVerticalRocket),
              ElementsAre(Vec2Int(0, 0), Vec2Int(0, 1), Vec2Int(0, 3), Vec2Int(0, 5)));
  // Rows 0 and 4 have three boxes each, but row 0 also has a piece. That piece at {6, 0} is not
  // chosen as the target itself.
  EXPECT_THAT(PossibleTargets(Type::WithHorizontalRocket), ElementsAre(Vec2Int(0, 0), Vec2Int(2, 0), Vec2Int(4, 0)));
  // Under the weak preset a single propeller does not hit neighbours by configuration, so these
  // two calls show the last argument deciding.
  EXPECT_EQ(PropellerUtils::GetProjectileEffectType(Type::SinglePropeller, false, true),
            ProjectileEffectType::Neighbour);
  EXPECT_EQ(PropellerUtils::GetProjectileEffectType(Type::SinglePropeller, false, false), ProjectileEffectType::Single);
}

TEST_F(SpecialsPropellerTest, APropellerHitsItsNeighboursAndThenTheCrossAroundItsTarget) {
  Build({"#G###X#", "GpG#XXX", "#G###X#"});
  // With one health everywhere a single hit removes what it strikes, so no cell needs a second
  // one.
  for (const auto& cell : BoardUtils::AllBoardCells) cell->Cell->UpdateHealth(1);
  // Read before the tap, because the take-off takes the next id and the landing the one after it.
  // That separates the 4 hits around the start from the 5 around the target.
  const int firstId = Level::DamageID + 1;
  Tap(1, 1);
  ExpectCleanBoard();
  EXPECT_THAT(HitsUnder(firstId), ElementsAre(Vec2Int(0, 1), Vec2Int(1, 0), Vec2Int(1, 2), Vec2Int(2, 1)));
  EXPECT_THAT(HitsUnder(firstId + 1),
              ElementsAre(Vec2Int(4, 1), Vec2Int(5, 0), Vec2Int(5, 1), Vec2Int(5, 2), Vec2Int(6, 1)));
  EXPECT_EQ(HitsOf(DamageType::SpecialPiecePropeller).size(), 9u);
}

TEST_F(SpecialsPropellerTest, TripleProjectilesAvoidEachOthersTargetsAndEachHitsOnce) {
  Configure(RemoteConfigs::TriplePropellerIsActive);
  Build({"p#X#X"});
  // The boxes need 1 + 2 = 3 hits together. If two projectiles chose the weaker box, one hit would
  // be lost and the other box would remain.
  At(2, 0).Cell->UpdateHealth(1);
  At(4, 0).Cell->UpdateHealth(2);
  Tap(0, 0);
  ExpectCleanBoard();
  EXPECT_EQ(Rows()[0], ".#.#.");
}

TEST_F(SpecialsPropellerTest, AProjectileWhoseTargetIsDestroyedChoosesAnother) {
  Build({"X#####G"});
  At(0, 0).Cell->UpdateHealth(1);
  Launch();
  ASSERT_TRUE(At(0, 0).IsTargetedFromPropeller());
  // Destroys the target while the projectile is in the air. The check below filters by damage
  // type, so this removal is not mistaken for a propeller hit.
  Remove(0, 0);
  ExpectCleanBoard();
  EXPECT_THAT(HitsOf(DamageType::SpecialPiecePropeller), ElementsAre(Vec2Int(6, 0)));
}

TEST_F(SpecialsPropellerTest, ALandingOnAnEmptyBoardStillEndsTheTurn) {
  for (const Type type : {Type::SinglePropeller, Type::WithBomb, Type::WithVerticalRocket}) {
    // There is nothing to aim at here, so this covers a flight without a target. A turn left open
    // would keep the board from settling.
    Build({"...", "..."});
    Launch(type);
    ExpectCleanBoard();
  }
}

TEST_F(SpecialsPropellerTest, AProjectileThatIsRecalledReleasesItsTargetOnceAndHitsNothing) {
  Build({"G"});
  Launch();
  // Takes the projectile back in mid-flight, before it can land and release its target in the
  // usual way.
  PoolManager::ReturnActiveRocketsAndPropellersToPool();
  EXPECT_FALSE(At(0, 0).IsTargetedFromPropeller());
  // Marks the cell once more to expose a surplus release: a count that had dropped to -1 would
  // only come back to 0, and the cell would not read as targeted.
  At(0, 0).SetTargetedFromPropeller(true, ProjectileEffectType::Single);
  EXPECT_TRUE(At(0, 0).IsTargetedFromPropeller()) << "it was released twice";
  Build({"G"});
  // The condition is never true, so the whole time passes. A landing still scheduled by the
  // recalled projectile would strike the new piece in this span.
  World->RunUntil([] { return false; }, 8);
  EXPECT_THAT(Hits, testing::IsEmpty());
}

TEST_F(SpecialsPropellerTest, TwoPropellersLaunchAWaveThatIsSizedByTheBoard) {
  int landings = 0;
  Signals::Get<SpecialPieceDestroyedCell>().AddListener(this,
                                                        [&landings](int, Vec3, const BoardCells&) { ++landings; });
  // Ten rows give 18 landings. The second pair stands for the smallest board, a single row, where
  // the wave launches none.
  for (const auto& [rows, projectiles] : {std::pair(10u, 18), std::pair(0u, 0)}) {
    std::vector<std::string> board(rows, "GYBRGY");
    // An empty vector has no last row to put the propellers in, so zero rows are replaced by one
    // short row.
    if (rows == 0) board = {"GGG"};
    board.back().replace(0, 2, "pp");
    Build(board, AllColors);
    // Starting at -1 cancels the report of the take-off, which leaves the number of projectiles.
    landings = -1;  // the take-off reports too
    Tap(0, 0);
    ExpectCleanBoard();
    EXPECT_EQ(landings, projectiles);
  }
}

TEST_F(SpecialsPropellerTest, TheStandAloneLauncherOnlyReportsTheCellThatItReached) {
  Build({"G#####X"});
  Ref<BoardCell> reached;
  // Used directly, the controller hands the reached cell to the callback and leaves the damage to
  // its caller, which is why no hit is recorded below.
  PoolManager::Get<PropellerAnimationController>().FirePropeller(
      {0, 0}, Type::SinglePropeller, false, {this, [&reached](const Ref<BoardCell>& cell) { reached = cell; }});
  ExpectCleanBoard();
  EXPECT_EQ(reached, &At(6, 0));
  EXPECT_THAT(Hits, testing::IsEmpty());
}

TEST_F(SpecialsPropellerTest, TheMeterCountsEveryPieceOfAComboButNotTheConvertedOnes) {
  struct Case {
    const char* Row;
    bool IsUnlocked;
    int LinkCount, Points;
  };
  // A rocket earns 1 and a combo of two earns 2, also where the second piece turns the three
  // greens into special pieces. With a link count of 1 the rocket earns nothing, while 0 and -1
  // let it count.
  const Case cases[] = {{"v#G", true, 0, 1},  {"vbG", true, 0, 2}, {"v*GGG", true, 0, 2},
                        {"v#G", false, 0, 0}, {"v#G", true, 1, 0}, {"v#G", true, -1, 1}};
  StartMeter();
  for (const Case& c : cases) {
    TutorialSaveData::IsPropellerTutorialCompleted = c.IsUnlocked;
    RemoteConfigs::PropellerSpawnLinkCount = c.LinkCount;
    // Building a board starts the meter at zero again; the expected points are those of one case,
    // not a running sum.
    Build({c.Row}, {PieceType::Purple});
    Tap(0, 0);
    ExpectCleanBoard();
    EXPECT_EQ(PropellerSpawnController::GetTotalPoint(), c.Points) << "case " << &c - cases;
  }
}

TEST_F(SpecialsPropellerTest, InBasicFillModeLongLinksCountSeveralTimes) {
  RemoteConfigs::PropellerSpawnBasicFill = true;
  StartMeter();
  // The count is multiplied by count / constant, rounded up: 5 / 5 gives 1 and 5 points, 6 / 5
  // gives 2 and 12, 11 / 5 gives 3 and 33. A constant of 0 acts like 1, so 3 pieces give 3 * 3 =
  // 9.
  for (const auto& [constant, count, points] : {std::tuple(5, 5, 5), {5, 6, 12}, {5, 11, 33}, {0, 3, 9}}) {
    RemoteConfigs::BarFillConstant = constant;
    Build({"G"});
    Signals::Get<LinkFinishedWithBasicPieces>().Dispatch(0, {}, count, {});
    EXPECT_EQ(PropellerSpawnController::GetTotalPoint(), points);
  }
}

TEST_F(SpecialsPropellerTest, AFullMeterPutsPropellersOnTheBoardAlsoWithoutItsDisplay) {
  StartMeter();
  // The rocket earns 7 points and the meter pays out as often as the score fits: 7 = 1 * 5 + 2 and
  // 7 = 2 * 3 + 1. A score of 0 acts like 1 and gives seven propellers.
  for (const auto& [score, propellers, rest] : {std::tuple(5, 1, 2), {3, 2, 1}, {0, 7, 0}}) {
    RemoteConfigs::PropellerSpawnScore = score;
    RemoteConfigs::RocketSpawnPoint = 7;
    Build({"GGGGGG", "GGGGGG", "vGGGGG"}, {PieceType::Green});
    Tap(0, 0);
    ExpectCleanBoard();
    EXPECT_EQ(BoardUtils::GetItemCountByItemId(static_cast<int>(PieceType::Propeller)), propellers);
    EXPECT_EQ(PropellerSpawnController::GetTotalPoint(), rest);
  }
}

TEST_F(SpecialsPropellerTest, APropellerThatReplacesTheLastMissionPieceWinsTheLevelOnTheLastMove) {
  const auto level = MakeLevel({"GGG"});
  // With no moves left, the green piece replaced by the propeller is the last chance to fulfil the
  // mission.
  level->maxMoveCount = 0;
  level->missions.push_back(std::make_shared<LevelMission>(1, static_cast<int>(PieceType::Green)));
  Build(level);
  PropellerSpawnController::FillPropellerScore();
  Board().Shift();
  EXPECT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::MissionCompleted; }, 2));
}

TEST_F(SpecialsPropellerTest, AReplayedPropellerIsCountedBeforeTheBoardRunsOutOfMoves) {
  const auto level = MakeLevel({"GGGG"});
  level->maxMoveCount = 0;
  level->missions.push_back(std::make_shared<LevelMission>(2, static_cast<int>(PieceType::Green)));
  Build(level);
  Board().ChangeBoardState(BoardState::Shifting);
  ErrorReport::IsActiveTest = true;
  // The replacement comes from the recorded list here, so the meter is not filled first.
  ErrorReport::ErrorReportJson.propellerChangeInfos = {{0, 0, 0}};
  // The second call stands for a late effect that settles the board again during the conversion.
  for (int call = 0; call < 2; ++call) Board().Settling.TryGeneratingPropeller(BoardState::OutOfMove);
  EXPECT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::OutOfMove; }, 2));
  // Down from 2 by exactly one: the repeated call must not convert or count the piece a second
  // time. Reaching OutOfMove shows that the state passed in is entered after the conversion.
  EXPECT_EQ(level->missions.back()->Count(), 1);
  ErrorReport::IsActiveTest = false;
}

TEST_F(SpecialsPropellerTest, DuePropellersArePlacedAndFiredAtTheEndOfTheLevel) {
  Level& level = Build({"G#X"});
  // More health than one hit removes, so the final value tells how many hits landed: 3 - 1 = 2.
  At(2, 0).Cell->UpdateHealth(3);
  Board().End.Reset();
  level.SetIsAllMissionsCompleted(true);
  // Brings the remaining moves to zero, which leaves the due propeller as the one thing that can
  // damage the box.
  level.ChangeRemainingMoveCount(-level.RemainingMoveCount(), nullptr, false);
  PropellerSpawnController::FillPropellerScore();
  Board().ChangeBoardState(BoardState::Shifting);
  Board().End.MissionComplete(0);
  // The box survives, so nothing falls after the landing.
  EXPECT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::GameSuccess; }, 20));
  EXPECT_EQ(At(2, 0).Cell->CurrentHealth, 2);
}

// On a board without a link the propeller comes while input is taken, and it counts for the mission a moment later.
TEST_F(SpecialsPropellerTest, APropellerThatIsTappedAsItAppearsIsNotInterruptedByAShuffle) {
  const auto level = MakeLevel({"GRG", "BYB"});
  // Every colour on the board has a mission, so whichever piece the propeller replaces counts for
  // one.
  for (const PieceType color : {PieceType::Green, PieceType::Red, PieceType::Blue, PieceType::Yellow})
    level->missions.push_back(std::make_shared<LevelMission>(9, static_cast<int>(color)));
  Build(level);
  PropellerSpawnController::FillPropellerScore();
  Board().Shift();
  ASSERT_EQ(Board().BoardState, BoardState::Shifting);
  // The replaced piece is not known in advance, so the propeller is looked up; at(0) throws if
  // none has appeared.
  const Vec2Int propeller = BoardUtils::GetAllSpecialPiecesInBoard().at(0)->Location;
  Tap(propeller.x, propeller.y);
  World->Run(0.5);
  // Without a possible link the board would go on to a shuffle, which must wait until the tapped
  // propeller is done.
  EXPECT_EQ(Board().BoardState, BoardState::Shifting);
  ExpectCleanBoard();
}

}  // namespace
