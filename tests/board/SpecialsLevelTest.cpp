/*
 * Checks special pieces in whole levels, above all the sequence after a win, in which leftover
 * moves turn into special pieces that fire and pay gold. Win plays a level up to the start of that
 * sequence, and a signal handler then records the type, place and time of each shot. The tests
 * vary the moves left, the frame length and the pieces on the board, and wait for GameSuccess as
 * the end. Two tests fire pieces in a running level instead, to look at the effects they leave or
 * show.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialPieceManager.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/particles/Particles.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "player/GlobalSaveData.h"
#include "support/PlayTest.h"

namespace {

class SpecialsLevelTest : public PlayTest, public Tracked {
 protected:
  struct Shot {
    PieceType Type;
    Vec3 Position;
    double Time;
  };

  SpecialsLevelTest() {
    Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().AddListener(
        this, [this](int, PieceType type, Vec3 position) {
          Fired.push_back({type, position, Time::Now()});
        });
  }

  // The given cells start with the bottom row, whose three greens fulfil the whole mission. Green
  // has no weight among the falling pieces, so none comes in later.
  static LevelJson Small() {
    LevelJson json;
    json.id = "T";
    json.boardSize = "4,4";
    json.maxMoveCount = 8;
    json.boardCellMetas = "!G,G,G,R,R,B,B,Y,G,G,G,R,Y,R,Y,B";
    json.missions = "3_G";
    json.defaultPieceWeights = "P:1,Y:1,B:1,R:1";
    json.columnRules = "1,1,1,1";
    return json;
  }
  // Six given pieces, with the winning link above them.
  static LevelJson LastMove(const std::string& row) {
    LevelJson json = Small();
    json.boardSize = "6,2";
    json.maxMoveCount = 1;
    json.boardCellMetas = "!" + row + ",G,G,G,R,B,Y";
    json.columnRules = "1,1,1,1,1,1";
    return json;
  }
  // Links the three greens at the start of the row; the level-end sequence is then about to start.
  void Win(const LevelJson& json) {
    // The move count tells the two layouts apart: with one move the greens are in the top row,
    // otherwise in the bottom row. A level made by Small must therefore keep more than one move.
    Start(json);
    ASSERT_TRUE(Wait());
    const int row = json.maxMoveCount == 1 ? BoardUtils::GetRowCount() - 1 : 0;
    Player->Draw({{0, row}, {1, row}, {2, row}});
    ASSERT_TRUE(WaitFor(BoardState::MissionCompletedPieceConversion));
    // Drops whatever fired before, so that the list starts with the sequence.
    Fired.clear();
  }
  static void FireInPlaceOf(std::size_t which, PieceType type) {
    // The list is built anew on each call and holds basic pieces only, so a replaced piece drops
    // out and later indexes move down. Fire from the highest index to the lowest to hit the
    // intended places.
    Piece& piece = *BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield().at(which)->Piece();
    piece.ChangePieceType(type, false, true);
    SpecialPieceManager::Activate(piece, false, true, 7, -1);
  }

  std::vector<Shot> Fired;
};

TEST_F(SpecialsLevelTest, ANewLevelStopsRunningEffects) {
  GlobalSaveData::_isHintDisplayActive = false;  // a hint would play particles
  for (const double moment : {0.05, 0.5, 1.3, 1.7}) {
    SCOPED_TRACE(moment);
    Start("DL7");
    ASSERT_TRUE(Wait());
    FireInPlaceOf(20, PieceType::RainbowBlaster);
    FireInPlaceOf(10, PieceType::RocketVertical);
    FireInPlaceOf(0, PieceType::Bomb);
    // Each moment leaves the effects in a different phase when the next Start interrupts them.
    World->Run(moment);
  }
  Start("DL7");
  ASSERT_TRUE(Wait());
  World->Run(3);
  EXPECT_FALSE(PoolManager::IsAnyRocketActive());
  EXPECT_EQ(Engine::Particles::Current().AwakeCount(), 0);
  EXPECT_TRUE(BoardUtils::GetAllSpecialPiecesInBoard().empty());
}

TEST_F(SpecialsLevelTest, BlasterBeamsAreVisible) {
  Start("DL7");
  ASSERT_TRUE(Wait());
  FireInPlaceOf(20, PieceType::RainbowBlaster);
  // Just after 1.15 s, when a tapped blaster sends its first beam.
  World->Run(1.25);
  int particles = 0;
  for (const auto* system : PoolManager::GetParticleParentT()->GetAllInChildren<Engine::ParticleSystem>())
    particles += system->Count();
  EXPECT_GT(particles, 0);
}

TEST_F(SpecialsLevelTest, MovesConvertAtEvenIntervalsAndTheFiredPiecesMatchTheGoldPaid) {
  std::vector<double> moves;
  const struct {
    int Moves, Converted;
    // The values fit 2.5 s shared among the converted moves, with 0.5 s as the upper limit: 2.5 /
    // 10 = 0.25, while 2.5 / 3 would be above it.
    double Apart;
  } cases[] = {{3, 3, 0.5}, {10, 10, 0.25}, {20, 16, 2.5 / 16}};  // the last one has more moves than pieces
  Signals::Get<MoveCountUpdated>().AddListener(this, [&moves](int) { moves.push_back(Time::Now()); });
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Moves);
    LevelJson json = Small();
    // One move more, because the winning link uses it up.
    json.maxMoveCount = test.Moves + 1;
    Win(json);
    // The winning link changes the move count too, so the list starts afresh after it.
    moves.clear();
    ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
    ASSERT_EQ(std::ssize(moves), test.Converted);
    EXPECT_NEAR(moves.back() - moves.front(), test.Apart * (test.Converted - 1), 0.035);
    EXPECT_EQ(std::ssize(Fired), test.Converted);
    int gold = LevelManager::Instance()->GetDefaultGoldGainOnLevel();
    for (const Shot& shot : Fired) gold += BoardUtils::GetGoldGainPerHitForSpecialPieceType(shot.Type);
    // Sixteen pieces can take only 16 of the 20 moves. The other four fire nothing but still pay,
    // so the total must be above the sum of the shots.
    if (test.Converted == test.Moves)
      EXPECT_EQ(LevelManager::LastWonLevelGoldGain(), gold);
    else
      EXPECT_GT(LevelManager::LastWonLevelGoldGain(), gold);
  }
}

TEST_F(SpecialsLevelTest, LevelEndFiringFollowsTheElapsedTime) {
  for (const float frame : {1.0f / 60, 0.3f}) {
    SCOPED_TRACE(frame);
    Win(LastMove("RV,RV,RV,RV,RV,RV"));
    while (Fired.size() < 4 && Board().BoardState != BoardState::GameSuccess) World->Step(frame);
    ASSERT_EQ(Fired.size(), 4u);
    // Shots are due every 0.15 s. A frame of 0.3 s covers two of them, so they fire in pairs with
    // the same time, but the fourth still comes 0.3 s after the second.
    EXPECT_NEAR(Fired[1].Time - Fired[0].Time, frame < 0.135 ? 0.15 : 0, 0.001);
    EXPECT_NEAR(Fired[3].Time - Fired[1].Time, 0.3, 0.001);
    ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
    EXPECT_EQ(Fired.size(), 6u);
  }
}

TEST_F(SpecialsLevelTest, APieceThatWaitsForItsTurnDoesNotFall) {
  LevelJson json = LastMove("B,R,B,R,B,R,RV,RV,RV,RV,RV,RV");
  json.boardSize = "6,3";
  Win(json);
  const Ref<Piece> last = BoardUtils::TryGetBoardCellFromLocation({5, 1})->Piece();
  const Vec3 place = last->GetTransform().Position();
  // The cell below is cleared only after the piece has been marked for firing, since it is the
  // waiting that has to hold it in place.
  ASSERT_TRUE(World->RunUntil([last] { return last->IsLevelEndSpecialPiece; }, 1));
  BoardUtils::TryGetBoardCellFromLocation({5, 0})->Hit(DamageType::SpecialPieceBomb, -1, -1);
  ASSERT_TRUE(World->RunUntil([] { return !BoardUtils::TryGetBoardCellFromLocation({5, 0})->Cell; }, 0.3));
  Board().Shift();
  ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
  ASSERT_EQ(Fired.size(), 6u);
  EXPECT_EQ(Fired.back().Position, place);
}

TEST_F(SpecialsLevelTest, APieceThatNoTapReachesDoesNotHoldUpTheOthers) {
  Win(LastMove("RV,B,RV,R,RV,B"));
  // The cloud covers the first rocket, so two of three fire, and the level must end all the same.
  BoardUtils::TryGetBoardCellFromLocation({0, 0})->AddShieldToBoardCell(ShieldType::Cloud, {}, false);
  ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
  EXPECT_EQ(Fired.size(), 2u);
}

TEST_F(SpecialsLevelTest, APieceThatTheOthersUncoverFiresAfterThem) {
  Win(LastMove("RH,B,Y,R,B,RV_SC%1"));
  ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
  ASSERT_EQ(Fired.size(), 2u);
  EXPECT_EQ(Fired.back().Type, PieceType::RocketVertical);
}

TEST_F(SpecialsLevelTest, NoSpecialPieceFallsInThatWouldStay) {
  LevelJson json = Small();
  // Half of the total weight of 8 belongs to rockets and bombs, so they would soon appear if these
  // weights still applied.
  json.defaultPieceWeights = "P:1,Y:1,B:1,R:1,RV:2,Bo:2";
  Win(json);
  ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
  EXPECT_THAT(BoardUtils::GetAllSpecialPiecesInBoard(), testing::IsEmpty());
}

TEST_F(SpecialsLevelTest, ABlasterWithoutTargetsCountsForTheGoldToo) {
  RemoteConfigs::RainbowBlasterIsActive = false;
  // The link took the only greens, so the blaster finds no target and must still be reported as
  // fired.
  Win(LastMove("CBG,B,Y,R,B,B"));
  ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
  ASSERT_EQ(Fired.size(), 1u);
  EXPECT_EQ(Fired.front().Type, PieceType::ColorBlasterGreen);
}

TEST_F(SpecialsLevelTest, ASkipAtAnyMomentEndsTheSequenceAndPaysInFull) {
  GlobalSaveData::_level = 3;
  for (const double moment : {0.2, 1.5, 3.7, 4.1}) {
    SCOPED_TRACE(moment);
    Win(Small());
    // Read at the start of the sequence: the full sum is already fixed, and a skip must not change
    // it.
    const int gold = LevelManager::LastWonLevelGoldGain();
    World->Run(moment);
    ASSERT_EQ(Board().BoardState, BoardState::MissionCompletedPieceConversion);
    Player->Tap({0, 0});
    EXPECT_EQ(Board().BoardState, BoardState::GameSuccess);
    const int moves = LevelManager::Instance()->CurrentLevel()->RemainingMoveCount();
    World->Run(4);
    // The extra 4 s would reveal conversions that go on after the skip, because each of them
    // changes the move count.
    EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->RemainingMoveCount(), moves);
    EXPECT_EQ(Fired.empty(), moment < 4) << "only one that is under way may still set off others";
    EXPECT_EQ(LevelManager::LastWonLevelGoldGain(), gold);
    EXPECT_EQ(Board().BoardState, BoardState::GameSuccess);
  }
}

}  // namespace
