/*
 * Plays whole levels and checks what happens between their start and their end: repeatable
 * randomness, replay, the slide-in, shuffles, boosters, and the sequences after a win or a loss. A
 * test names a level or builds one as JSON, starts it and waits until the board takes input. Then
 * it draws links itself or lets Player play, and reads the board state, the move count and the
 * signals it has collected. Settings that a level needs from its start, such as
 * GlobalSaveData::_level, are written before Start.
 */
#include "board/pieces/Piece.h"
#include "board/replay/ErrorReport.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "player/GlobalSaveData.h"
#include "support/PlayTest.h"

using testing::ElementsAre;

namespace {

class PlayLevelsTest : public PlayTest {
 protected:
  // Each row has three greens, and only blue pieces spawn.
  static LevelJson Small(const std::string& missions, int moves) {
    LevelJson json;
    json.id = "T";
    json.boardSize = "4,4";
    json.maxMoveCount = moves;
    // The first four entries are the bottom row, so greens lie at (0, 0) to (2, 0) and at (0, 2)
    // to (2, 2). One link of three is enough for a mission of 3_G.
    json.boardCellMetas = "!G,G,G,R,R,B,B,Y,G,G,G,R,Y,R,Y,B";
    json.missions = missions;
    // Green has no weight, so drawn greens are not replaced by new ones and the six on the board
    // cannot complete 9_G.
    json.defaultPieceWeights = "P:1,Y:1,B:1,R:1";
    json.columnRules = "1,1,1,1";
    return json;
  }
};

TEST_F(PlayLevelsTest, TheSameSeedPlaysTheSameLevel) {
  const int audits = BoardAudit::Count();
  for (const char* level : {"DL2", "DL9", "DL13"}) {
    SCOPED_TRACE(level);
    std::vector<std::string> stories;
    // Seed 5 is played twice with seed 6 in between. Runs 0 and 2 must match in spite of the level
    // between them, and run 1 must differ, which shows that the seed has an effect.
    for (const std::uint64_t seed : {5, 6, 5}) {
      Start(level, seed);
      const BoardState end = Player->Play();
      EXPECT_TRUE(end == BoardState::GameSuccess || end == BoardState::OutOfMove) << static_cast<int>(end);
      // The exchange empties Story, so each entry holds one run only.
      stories.push_back(std::exchange(Player->Story, {}));
    }
    EXPECT_EQ(stories[0], stories[2]);
    EXPECT_NE(stories[0], stories[1]);
  }
  EXPECT_GT(BoardAudit::Count(), audits + 100);
}

TEST_F(PlayLevelsTest, LeavingALevelAtAnyMomentDoesNotAffectTheNextOne) {
  const auto play = [this] {
    LevelManager::Instance()->CreateLevel("DL2");  // ends the old level, which may still draw random numbers
    Start("DL2", 5);
    Player->Story.clear();
    const BoardState end = Player->Play();
    return std::pair(end, Player->Story);
  };
  const auto undisturbed = play();
  for (std::uint64_t seed = 1; seed <= 8; ++seed) {
    Start("DL1", seed);
    // Leaves DL1 at eight different points, from 1.7 with seed 1 to 13.6 with seed 8.
    Player->Play(1.7 * static_cast<double>(seed));
    EXPECT_EQ(play(), undisturbed) << seed;
  }
}

TEST_F(PlayLevelsTest, ARecordedLevelReplaysWithoutInput) {
  const auto pieces = [] {
    std::vector<int> ids;
    // An item is read from each cell without a check, so the board must have settled before this
    // is called.
    for (const auto& cell : BoardUtils::AllBoardCells) ids.push_back(cell->Cell->ItemId());
    return ids;
  };
  LevelJson json = Small("99_P", 9);
  json.defaultPieceWeights = "P:1";
  RemoteConfigs::IsReportingActive = true;
  Start(json);
  Player->Play(4);
  ASSERT_TRUE(Wait());
  const int moves = LevelManager::Instance()->CurrentLevel()->RemainingMoveCount();
  // At least three of the nine moves must have been spent, or the replay would have little to
  // prove.
  ASSERT_LT(moves, 7);
  const std::vector<int> played = pieces();

  // With this flag the same level plays itself from the record: nothing is drawn during the 15
  // seconds below, yet the move count and the pieces must come out the same.
  ErrorReport::IsActiveTest = true;
  const Level& again = Start(json);
  World->Run(15);
  ErrorReport::IsActiveTest = false;
  EXPECT_EQ(again.RemainingMoveCount(), moves);
  EXPECT_EQ(pieces(), played);
}

TEST_F(PlayLevelsTest, FromTheSecondLevelOnTheBoardSlidesInBeforeItCanBeTouched) {
  const auto cameraX = [] { return Board().boardCamera->GetTransform().Position().x; };
  GlobalSaveData::_level = 1;
  Start(Small("9_G", 5));
  const float framed = cameraX();
  EXPECT_TRUE(Wait(0.1));
  GlobalSaveData::_level = 2;
  Start(Small("9_G", 5));
  // The second level is still closed after 0.29, with the camera one board width to the left, and
  // also after 0.62 in all. It opens by 0.72, whereas the first level opened within 0.1.
  EXPECT_FALSE(Wait(0.29));
  EXPECT_NEAR(cameraX(), framed - Board().boardCamera->Bounds().Size().x, 1e-3f);
  EXPECT_FALSE(Wait(0.33));
  EXPECT_TRUE(Wait(0.1));
  EXPECT_FLOAT_EQ(cameraX(), framed);
}

TEST_F(PlayLevelsTest, TheLastMoveWinsWhenItCompletesTheLastMission) {
  std::vector<int> ends;
  struct Listener : Tracked {
  } listener;
  Signals::Get<LevelFinished>().AddListener(&listener, [&ends](bool isWon) { ends.push_back(isWon); });
  const struct {
    const char* Missions;
    // The only move draws three greens. That completes 3_G, which wins although no move is left;
    // 4_G lacks one green and ends in OutOfMove.
    BoardState End;
  } cases[] = {{"3_G", BoardState::GameSuccess}, {"4_G", BoardState::OutOfMove}};
  for (const auto& [missions, end] : cases) {
    SCOPED_TRACE(missions);
    ends.clear();
    const Level& level = Start(Small(missions, 1));
    ASSERT_TRUE(Wait());
    Player->Draw({{0, 0}, {1, 0}, {2, 0}});
    EXPECT_EQ(level.RemainingMoveCount(), 0);
    EXPECT_TRUE(WaitFor(end));
    // LevelFinished comes with the win, but has not been sent when OutOfMove is reached.
    EXPECT_EQ(ends.size(), end == BoardState::GameSuccess ? 1u : 0u);
  }
}

TEST_F(PlayLevelsTest, RemainingMovesBecomeSpecialPiecesThatAllFire) {
  std::vector<PieceType> fired;
  struct Listener : Tracked {
  } listener;
  Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().AddListener(
      &listener, [&fired](int, PieceType type, Vec3) { fired.push_back(type); });
  const Level& level = Start(Small("3_G", 6));
  ASSERT_TRUE(Wait());
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  ASSERT_TRUE(WaitFor(BoardState::MissionCompleted));
  // Six moves less the one drawn leave five. They are noted here because the conversion brings
  // RemainingMoveCount down to 0 while it fires one special piece for each.
  EXPECT_EQ(Board().MoveLeftCountOnMissionCompleted, 5);
  EXPECT_GT(LevelManager::LastWonLevelGoldGain(), LevelManager::Instance()->GetDefaultGoldGainOnLevel());
  ASSERT_TRUE(WaitFor(BoardState::MissionCompletedPieceConversion));
  ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
  World->Run(1);
  EXPECT_EQ(fired.size(), 5u);
  EXPECT_EQ(level.RemainingMoveCount(), 0);
}

TEST_F(PlayLevelsTest, ATapSkipsTheLevelEndSequence) {
  GlobalSaveData::_level = 3;
  int asked = 0;
  struct Listener : Tracked {
  } listener;
  Signals::Get<BoardManagerRequestTapToSkipPanel>().AddListener(&listener, [&asked] { ++asked; });
  Start(Small("3_G", 6));
  ASSERT_TRUE(Wait());
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  ASSERT_TRUE(WaitFor(BoardState::MissionCompleted));
  Player->Tap({0, 0});
  EXPECT_EQ(Board().BoardState, BoardState::MissionCompleted);  // too early to skip
  World->Run(1.2);
  // The panel has been requested by now, and from here on a tap skips.
  EXPECT_EQ(asked, 1);
  Player->Tap({0, 0});
  EXPECT_EQ(Board().BoardState, BoardState::GameSuccess);
  EXPECT_TRUE(Board().IsSkipActionTaken);
  World->Run(10);
  EXPECT_EQ(asked, 1);
  // The five moves are still there, since the skip went to GameSuccess without converting them.
  EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->RemainingMoveCount(), 5);
}

TEST_F(PlayLevelsTest, MultiTapSkipNeedsTheTapsInQuickSuccession) {
  GlobalSaveData::_level = 3;
  const struct {
    int Taps;
    std::vector<double> Pauses;  // before each tap; only the last one skips
  } cases[] = {{2, {0, 0.55, 0.3}}, {3, {0, 0.4, 0.2, 0.1}}};
  // With two taps needed, those at 0 and 0.55 are too far apart, but 0.55 and 0.85 count. With
  // three needed, the taps at 0, 0.4 and 0.6 do not skip, and those at 0.4, 0.6 and 0.7 do. An
  // early tap therefore does not spoil the later ones.
  for (const auto& [taps, pauses] : cases) {
    RemoteConfigs::TapToSkipTapCount = taps;
    Start(Small("3_G", 6));
    ASSERT_TRUE(Wait());
    Player->Draw({{0, 0}, {1, 0}, {2, 0}});
    ASSERT_TRUE(WaitFor(BoardState::MissionCompleted));
    World->Run(1.2);
    for (const double pause : pauses) {
      World->Run(pause);
      EXPECT_FALSE(Board().IsSkipActionTaken) << taps;
      Player->Tap({0, 0});
    }
    EXPECT_EQ(Board().BoardState, BoardState::GameSuccess) << taps;
  }
}

TEST_F(PlayLevelsTest, ABoardOnWhichNothingCanBeLinkedIsShuffled) {
  LevelJson json = Small("9_G", 5);
  // Equal colours are two cells apart in both directions, so no two of them touch, not even
  // diagonally.
  json.boardCellMetas = "!G,B,G,B,R,Y,R,Y,G,B,G,B,R,Y,R,Y";
  std::vector<BoardState> states;
  struct Listener : Tracked {
  } listener;
  Signals::Get<BoardStateChanged>().AddListener(&listener,
                                                [&states](BoardState, BoardState to) { states.push_back(to); });
  Start(json);
  // UserControl is reported once before the shuffle already, so the size check keeps the wait from
  // ending there.
  ASSERT_TRUE(World->RunUntil(
      [&states] { return !states.empty() && states.back() == BoardState::UserControl && states.size() > 2; }, 10));
  EXPECT_THAT(states, ElementsAre(BoardState::NotInBoardPlay, BoardState::UserControl, BoardState::Shuffle,
                                  BoardState::UserControl));
  EXPECT_GE(AutoPlayer::FindLongestLink().size(), 3u);
}

TEST_F(PlayLevelsTest, AStarShapedGroupOfFourIsNotALinkOfFour) {
  LevelJson json = Small("9_G", 5);
  // The greens at (0, 0), (2, 0) and (0, 2) touch only the one at (1, 1). A link can pass that
  // middle once, so it joins three greens and never all four.
  json.boardCellMetas = "!G,B,G,B,R,G,R,Y,G,B,P,B,R,Y,R,Y";
  Start(json);
  EXPECT_TRUE(Board().Settling.AreThereAnyMergableBasicPieces());
  RemoteConfigs::MinAcceptedBasicPieceLinkCount = 4;
  EXPECT_FALSE(Board().Settling.AreThereAnyMergableBasicPieces());
}

TEST_F(PlayLevelsTest, BoostersWaitForRoomUntilTheFirstMoveHasSettled) {
  for (BoosterData* booster :
       {&GlobalSaveData::RocketBooster, &GlobalSaveData::BombBooster, &GlobalSaveData::ColorBlasterBooster}) {
    booster->isUnlocked = booster->isSelected = true;
    // The first level below uses one of each, which leaves one of each for the second.
    booster->boosterCount = 2;
  }
  const auto specials = [] {
    std::vector<PieceType> types;
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (const Piece* piece = cell->Piece(); piece && piece->IsSpecial) types.push_back(piece->GetPieceType());
    return types;
  };
  LevelJson json = Small("9_P", 5);
  Start(json);
  ASSERT_TRUE(Wait());
  EXPECT_EQ(specials().size(), 3u);

  // Only two cells can take a booster; pieces that spawn later count as well.
  json.nonBoosterAndWinStreakPlaceableCells = "0-0,1-0,2-0,3-0,0-1,1-1,2-1,3-1,0-2,1-2,2-2,3-2,0-3,1-3";
  // Only the cells 2-3 and 3-3 are left for three boosters. None is placed at the start; two go in
  // once the first move has settled, and the third keeps its count.
  Start(json);
  ASSERT_TRUE(Wait());
  EXPECT_TRUE(specials().empty());
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  ASSERT_TRUE(Wait());
  EXPECT_EQ(specials().size(), 2u);
  EXPECT_EQ(GlobalSaveData::RocketBooster.boosterCount, 1);  // the first one found no room
  EXPECT_EQ(GlobalSaveData::BombBooster.boosterCount, 0);
  EXPECT_EQ(GlobalSaveData::ColorBlasterBooster.boosterCount, 0);
}

}  // namespace
