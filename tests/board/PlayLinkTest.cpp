/*
 * Drives the board with touches and follows what becomes of a link. Each touch is entered and
 * followed by one frame, the board turns it into LinkStack, and the release either spends a move
 * or leaves the count alone. Tests therefore compare the stack before the release and the move
 * count after it. Boards are written as text, and cells are given as column and row with (0, 0) at
 * the bottom left. Later tests go on to special pieces, interruptions, popups, the tutorial, hits
 * on neighbours and the last moves, often through local listeners that record signals.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintItems.h"
#include "board/hints/HintUtils.h"
#include "board/pieces/Piece.h"
#include "engine/base/Random.h"
#include "engine/device/Application.h"
#include "engine/input/Touches.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/GlobalSaveData.h"
#include "support/BoardTest.h"
#include "support/PlayTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Cells = std::vector<Vec2Int>;

class PlayLinkTest : public PlayTest {
 protected:
  // The rows are written top row first. Only purple pieces spawn.
  Level& Build(const std::vector<std::string>& rows) {
    LevelJson json;
    json.id = "T";
    json.boardSize = "5,4";
    json.maxMoveCount = 20;
    json.boardCellMetas = "!";
    // The rows are added backwards because the metas begin with the bottom row, so the last string
    // becomes row 0. A comma follows each row except the top one.
    for (std::size_t i = rows.size(); i-- > 0;) *json.boardCellMetas += rows[i] + (i > 0 ? "," : "");
    json.defaultPieceWeights = "P:1";
    // So many purples keep a test of a few moves from winning by accident.
    json.missions = "99_P";
    json.columnRules = "1,1,1,1,1";
    Level& level = Start(json);
    EXPECT_TRUE(Wait());
    return level;
  }

  // Press, Move and Release take one frame each, so successive calls reach the board as separate
  // positions of one finger.
  void Press(Vec2 cell) {
    Step([&](Engine::Touches& touches) { touches.Press(ToScreen(cell)); });
  }
  void Move(Vec2 cell) {
    Step([&](Engine::Touches& touches) { touches.Move(ToScreen(cell)); });
  }
  // Lifts the finger where it last was, so the release adds no movement of its own. A touch must
  // be down.
  void Release() {
    Step([&](Engine::Touches& touches) { touches.Release(touches.All().at(0).Position); });
  }

  // The cells come in the order in which they were linked; a cancelled link gives an empty list.
  static Cells Link() {
    Cells cells;
    for (const auto& piece : BoardLinkController::LinkStack) cells.push_back(piece->Location);
    return cells;
  }
  static int Moves() { return LevelManager::Instance()->CurrentLevel()->RemainingMoveCount(); }

 private:
  // The touch has to be entered before the frame runs, or the board would not see it in that
  // frame.
  template <class F>
  void Step(F touch) {
    touch(World->Get<Engine::Touches>());
    World->Step(1.0f / 60);
  }
  // Positions are in columns and rows, and may be fractional.
  static Vec2 ToScreen(Vec2 cell) { return Board().boardCamera->WorldToScreen(Vec3(cell * 1.024f)); }
};

// The bottom row is all green and the row above it is G,G,R,G,R, so greens also meet diagonally,
// as (2, 0), (1, 1) and (0, 2) do.
const std::vector<std::string> Meadow{"B,B,R,R,B", "G,R,B,B,R", "G,G,R,G,R", "G,G,G,G,G"};

// Each case is one drag. A leap within one frame must also link the cells between, so (0, 0) to
// (4, 0) gives five. Going back onto a linked piece drops those after it: from (4, 0) to (1, 0)
// leaves two. Column 1.3 is too far from the middle of column 1 to undo anything. Going far enough
// off the board, as to row -2.6, empties the link.
TEST_F(PlayLinkTest, DraggingLinksThePiecesAlongThePath) {
  const struct {
    const char* What;
    std::vector<Vec2> Way;  // one position per frame
    Cells Link;
  } cases[] = {
      {"a row in one leap", {{0, 0}, {4, 0}}, {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}}},
      {"no further than its kind", {{0, 2}, {4, 2}}, {{0, 2}}},
      {"diagonal", {{2, 0}, {1, 1}, {0, 2}}, {{2, 0}, {1, 1}, {0, 2}}},
      {"diagonal in one leap", {{2, 0}, {0, 2}}, {{2, 0}, {1, 1}, {0, 2}}},
      {"another colour is passed over", {{2, 0}, {2, 2}, {3, 0}}, {{2, 0}, {3, 0}}},
      {"back by one", {{0, 0}, {1, 0}, {2, 0}, {1, 0}}, {{0, 0}, {1, 0}}},
      {"back by three", {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {1, 0}}, {{0, 0}, {1, 0}}},
      {"beside the middle nothing is undone", {{0, 0}, {1, 0}, {2, 0}, {1.3f, 0}}, {{0, 0}, {1, 0}, {2, 0}}},
      {"a curl over its beginning", {{0, 0}, {1, 0}, {1, 1}, {0, 1}, {0, 0}}, {{0, 0}, {1, 0}, {1, 1}, {0, 1}}},
      {"off the board", {{0, 0}, {1, 0}, {1, -2.6f}}, {}},
      {"too far from its end", {{4, 3}, {-0.4f, 3}}, {}},
  };
  Build(Meadow);
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    Press(test.Way.front());
    for (std::size_t i = 1; i < test.Way.size(); ++i) Move(test.Way[i]);
    EXPECT_EQ(Link(), test.Link);
    // Cancelling before the release leaves the move unspent and the board unchanged, so one board
    // serves all cases.
    Board().CancelLink(true);
    Release();
  }
  EXPECT_EQ(Moves(), 20);
}

// Whoever looks for links finds only those that a player can draw, and finds one on every board that is not shuffled.
TEST_F(PlayLinkTest, HintsShuffleAndAutomaticPlayerFollowTheRulesOfThePlayer) {
  GlobalSaveData::_isHintDisplayActive = false;
  // The seed is fixed, so the same forty boards come up in each run.
  Engine::RandomSource dice(1);
  int shuffles = 0;
  Tracked listener;
  Signals::Get<BoardStateChanged>().AddListener(
      &listener, [&shuffles](BoardState, BoardState state) { shuffles += state == BoardState::Shuffle; });
  for (int board = 0; board < 40; ++board) {
    std::vector<std::string> rows(4);
    for (std::string& row : rows)
      for (int x = 0; x < 5; ++x) {
        row += x > 0 ? "," : "";
        // Boards use three, four or five colours in turn. More colours leave fewer links, which
        // brings up boards that need a shuffle.
        row += "GBRYP"[dice.Range(0, 3 + board % 3)];
        // About 28 percent of the cells get _SC and 12 percent get _SBu (0.4 times 0.7, and 0.4
        // times 0.3).
        if (dice.Chance(0.4f)) row += dice.Chance(0.7f) ? "_SC" : "_SBu";
      }
    SCOPED_TRACE(testing::PrintToString(rows));
    Build(rows);
    // Gathers the longest link of the automatic player and all hints; the loop below draws each of
    // them with the finger.
    std::vector<Cells> links{AutoPlayer::FindLongestLink()};
    EXPECT_GE(links.front().size(), 3u);
    Game::HintSystem::HintItems hints;
    hints.UpdateHintData();
    EXPECT_FALSE(hints.Links.empty());
    for (const BoardCells& hint : hints.Links) links.push_back(Places(hint));
    for (const Cells& link : links) {
      Press(Vec2(link.front()));
      for (const Vec2Int cell : link) Move(Vec2(cell));
      // Cells and order must both match. A link that breaks a rule for drawing would leave a
      // different stack.
      EXPECT_EQ(Link(), link);
      // This is far off the board and empties the link, so the release spends nothing and the next
      // link finds the same board.
      Move({-9, -9});
      Release();
    }
  }
  // At least one board must have needed a shuffle, or that path would have gone untried.
  EXPECT_GT(shuffles, 0);
}

// The finger lands between the cells, where only its direction counts.
TEST_F(PlayLinkTest, AStraightNeighbourIsPreferredUpToThirtyDegreesAndADiagonalOneTakenFromFifteen) {
  const struct {
    const char *Upper, *Lower;
    float Degrees, Distance;  // from the piece that was pressed
    Cells Link;
  } cases[] = {
      {"R,G", "G,G", 29, 2.75f, {{0, 0}, {1, 0}}}, {"R,G", "G,G", 31, 2.75f, {{0, 0}, {1, 1}}},
      {"R,G", "G,R", 16, 2.6f, {{0, 0}, {1, 1}}},  {"R,G", "G,R", 14, 2.6f, {{0, 0}}},
      {"R,R", "G,G", 29, 2.75f, {{0, 0}, {1, 0}}}, {"R,R", "G,G", 31, 2.75f, {{0, 0}}},
      {"R,G", "G,R", 32, 1.01f, {{0, 0}, {1, 1}}}, {"R,G", "G,R", 32, 0.99f, {{0, 0}}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(Format("{} over {}, {} degrees, {} away", test.Upper, test.Lower, test.Degrees, test.Distance));
    Build({"B,B,B,Y,Y", "Y,Y,B,Y,B", Format("{},Y,B,Y", test.Upper), Format("{},B,Y,B", test.Lower)});
    const float angle = test.Degrees / Engine::RadiansToDegrees;
    Press({0, 0});
    // Distances are in world units and cells are 1.024 apart, so 2.75 is about 2.69 columns.
    Move(Vec2(std::cos(angle), std::sin(angle)) * (test.Distance / 1.024f));
    EXPECT_EQ(Link(), test.Link);
    Release();
  }
}

TEST_F(PlayLinkTest, ReturningToTheFirstPieceCancelsWhenConfigured) {
  RemoteConfigs::IsLinkCancelOnReturnToFirstActive = true;
  Build(Meadow);
  Press({0, 0});
  Move({2, 0});
  Move({2, -3});  // leaving the board does nothing then
  EXPECT_EQ(Link().size(), 3u);
  // A position 0.2 columns beside the first piece is close enough to count as a return.
  Move({0.2f, 0});
  EXPECT_THAT(Link(), IsEmpty());
  Release();
  Press({2, 0});
  Move({3, 0});
  Move({0, 0});  // jumping back over it starts no new link
  EXPECT_THAT(Link(), IsEmpty());
}

TEST_F(PlayLinkTest, RainbowBlasterLinksWithOneBasicPieceOrWithSpecialPieces) {
  Build({"B,B,R,R,B", "G,R,B,B,R", "G,G,R,G,R", "RB,G,G,G,G"});
  Press({0, 0});
  Move({1, 0});
  Move({2, 0});
  // RB takes a single green, so the one at (2, 0) is not added. The pair spends a move, which the
  // two basic pieces drawn further down do not.
  EXPECT_THAT(Link(), ElementsAre(Vec2Int(0, 0), Vec2Int(1, 0)));
  Release();
  EXPECT_EQ(Moves(), 19);
  ASSERT_TRUE(Wait());
  Press({2, 0});
  Move({1, 0});
  EXPECT_EQ(Link().size(), 2u);
  Release();
  EXPECT_EQ(Moves(), 19);  // too short
}

TEST_F(PlayLinkTest, RainbowPairFiresAlsoWhenTheMinimumLinkLengthIsTwo) {
  // Now two pieces are also enough for a basic link. The pair must still be consumed as a special
  // combo, and only once.
  RemoteConfigs::MinAcceptedBasicPieceLinkCount = 2;
  Build({"B,B,R,R,B", "G,R,B,B,R", "G,G,R,G,R", "RB,G,G,G,G"});
  struct Listener : Tracked {
  } listener;
  int combos = 0;
  Signals::Get<SpecialComboPiecesConsumed>().AddListener(&listener, [&combos] { ++combos; });
  Player->Draw({{0, 0}, {1, 0}});
  EXPECT_EQ(combos, 1);
  EXPECT_TRUE(Wait());
}

TEST_F(PlayLinkTest, LinkAnnouncesTheSpecialPieceThatItWouldMake) {
  std::vector<std::pair<PieceType, int>> told;
  struct Listener : Tracked {
  } listener;
  Signals::Get<SpecialPieceTypeChangedForCurrentLink>().AddListener(
      &listener, [&told](PieceType, PieceType special, int index) { told.emplace_back(special, index); });
  Build(Meadow);
  Press({0, 0});
  Move({3, 0});
  // Four pieces make nothing. The fifth announces a rocket, going back to four withdraws it with
  // None, and the release adds no third message.
  EXPECT_THAT(told, IsEmpty());
  Move({4, 0});
  Move({3, 0});
  Release();
  EXPECT_THAT(told, ElementsAre(std::pair(PieceType::RocketHorizontal, 1), std::pair(PieceType::None, 0)));
}

// The lowest active threshold decides how many lengths make something: from 5 to 12 that is 8,
// from 4 to 12 it is 9. A threshold of 0 or -1 switches its kind off, or else a length of 3 would
// make something too.
TEST_F(PlayLinkTest, PreviewHintAndResultAgreeAtEveryLength) {
  const struct {
    int Propeller, Rocket, Bomb, Blaster;
    int Made;  // of the lengths from 3 to 12, those that make something
  } configurations[] = {{0, 5, 8, 11, 8}, {6, 4, -1, 9, 9}, {0, 7, 5, -1, 8}};
  PieceType preview{}, result{};
  struct Listener : Tracked {
  } listener;
  Signals::Get<SpecialPieceTypeChangedForCurrentLink>().AddListener(
      &listener, [&preview](PieceType, PieceType special, int) {
        if (special != PieceType::None) preview = special;  // the end of the link takes it back
      });
  Signals::Get<SpecialPieceCreated>().AddListener(&listener,
                                                  [&result](PieceType type, const Ref<Piece>&) { result = type; });
  // Types are compared by their priority value, so two types that share a value count as the same
  // result.
  const auto familyOf = BoardUtils::GetPieceTypePriorityValue;
  for (const auto& [propeller, rocket, bomb, blaster, expectedCount] : configurations) {
    RemoteConfigs::PropellerSpawnLinkCount = propeller;
    RemoteConfigs::RocketMinRequirement = rocket;
    RemoteConfigs::BombMinRequirement = bomb;
    RemoteConfigs::BlasterMinRequirement = blaster;
    // The link is a snake that grows by one cell per round: length 5 ends at (4, 0), length 6
    // climbs to (4, 1), and length 12 ends at (1, 2).
    Cells link{{0, 0}, {1, 0}};
    int made = 0;
    for (int length = 3; length <= 12; ++length) {
      SCOPED_TRACE(Format("{} cells with {}, {}, {}, {}", length, propeller, rocket, bomb, blaster));
      const int row = (length - 1) / 5, step = (length - 1) % 5;
      link.emplace_back(row % 2 == 0 ? step : 4 - step, row);
      Build({"G,G,G,G,G", "G,G,G,G,G", "G,G,G,G,G", "G,G,G,G,G"});
      // The preview listener skips None and the other hears nothing when nothing is made, so
      // without this reset a short link would show the piece of an earlier round.
      preview = result = PieceType::None;
      Player->Draw(link);
      EXPECT_TRUE(Wait());
      EXPECT_EQ(familyOf(preview), familyOf(result));
      EXPECT_EQ(familyOf(Game::HintSystem::HintUtils::GetSpecialPieceTypeForLength(length)), familyOf(result));
      made += result != PieceType::None;
    }
    EXPECT_EQ(made, expectedCount);
  }
}

// Each case breaks off a link of four in its own way. Whatever the cause, the link must finish
// once, spend no move and leave the pieces at rest, so the same board can serve the next case.
TEST_F(PlayLinkTest, LinkIsCancelledWhenTheBoardStopsTakingInput) {
  struct Listener : Tracked {
  } listener;
  int finished = 0;
  Signals::Get<LinkFinished>().AddListener(&listener, [&finished] { ++finished; });
  using Options = UI::Panels::Board::BoardOptionsStateChangeSignal;
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"options",
       [&] {
         World->Get<Engine::Touches>().Press(Engine::Key::Back);
         World->Step(1.0f / 60);
         EXPECT_EQ(Board().BoardState, BoardState::Options);
         // With the options open, the release must neither play the link nor close them.
         Release();
         EXPECT_EQ(Board().BoardState, BoardState::Options);
         Signals::Get<Options>().Dispatch(false);
       }},
      {"input is blocked",
       [&] {
         // The block covers only the frame of the release and is lifted under the same name.
         Board().SetInputBlocking("test", true);
         Release();
         Board().SetInputBlocking("test", false);
       }},
      {"the back key comes before the release of the same frame",
       [&] {
         // The key press runs no frame of its own, so the key and the release arrive in the same
         // one.
         World->Get<Engine::Touches>().Press(Engine::Key::Back);
         Release();
         Signals::Get<Options>().Dispatch(false);
       }},
      {"the focus goes",
       [&] {
         World->Get<Engine::Application>().ChangeFocus(false);
         World->Step(1.0f / 60);
       }},
      {"the game is paused",
       [&] {
         World->Get<Engine::Application>().Pause(true);
         World->Step(1.0f / 60);
       }},
  };
  Build(Meadow);
  for (const auto& [what, interrupt] : cases) {
    SCOPED_TRACE(what);
    finished = 0;
    Press({0, 0});
    Move({3, 0});
    EXPECT_EQ(Link().size(), 4u);
    interrupt();
    EXPECT_THAT(Link(), IsEmpty());
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(Board().IsTakingBoardInput);
    EXPECT_EQ(Moves(), 20);
    ASSERT_TRUE(Wait());
    for (const auto& cell : BoardUtils::AllBoardCells) EXPECT_EQ(cell->Piece()->PieceState, PieceState::Stationary);
    // A shift that was held back for the link must not stay held back after the link has ended.
    EXPECT_FALSE(Board().Gravity.IsShiftPostponed);
  }
}

TEST_F(PlayLinkTest, WhenAPopupHasClosedALinkCountsAtOnceButTheSecondTapOfADoubleTapDoesNot) {
  // A tap takes two frames, so those below come almost at once after the state change.
  const auto tap = [this](Vec2 cell) {
    Press(cell);
    Release();
  };
  Build({"RV,B,R,R,B", "G,R,B,B,R", "G,G,R,G,R", "G,G,G,G,G"});
  for (const BoardState popup : {BoardState::Options, BoardState::InGamePurchase}) {
    Board().ChangeBoardState(popup);
    Board().ChangeBoardState(BoardState::UserControl);
    // So soon after the popup, a tap on the RV cell spends nothing. The drag further down begins
    // just as early and does count.
    tap({0, 3});
    EXPECT_EQ(Moves(), 20);
  }
  Press({0, 0});
  Move({4, 0});
  Release();
  EXPECT_EQ(Moves(), 19);

  ASSERT_TRUE(Wait());
  Board().ChangeBoardState(BoardState::InGamePurchase);
  Board().SuperPowers.SuperPowerSelected(SuperPowerType::TileBreaker);
  tap({2, 2});
  EXPECT_EQ(Board().BoardState, BoardState::SuperPowerSelected);
  // The same tap is ignored right after the power is selected and accepted 0.4 later.
  World->Run(0.4);
  tap({2, 2});
  EXPECT_TRUE(Board().IsSuperPowerUsed);
}

TEST_F(PlayLinkTest, AHeldLinkDoesNotKeepAWonLevelFromEnding) {
  const Level& level = Build(Meadow);
  Player->Draw({{2, 2}, {3, 2}, {4, 3}});
  Press({0, 0});
  World->Run(3);
  // The finger still holds a link, which keeps the board in Shifting even after three seconds.
  ASSERT_EQ(Board().BoardState, BoardState::Shifting);
  // The count is read once at the start, so the loop does not depend on how the signals change it.
  for (int i = level.missions[0]->count; i > 0; --i)  // as by a hit after which nothing falls
    Signals::Get<ItemExploded>().Dispatch(static_cast<int>(PieceType::Purple), -1, DamageType::Link, {});
  // The win does not wait for the finger; it goes ahead and clears the held link.
  EXPECT_TRUE(WaitFor(BoardState::MissionCompleted, 1));
  EXPECT_THAT(Link(), IsEmpty());
}

TEST_F(PlayLinkTest, TheLastMoveWaitsUntilTheBoardHasSettled) {
  Build(Meadow).SetRemainingMoveCount(2);
  Player->Draw({{2, 2}, {3, 2}, {4, 3}});
  // One move is left and the first link has not settled, so this one is refused and the count
  // stays at 1. The same link is accepted after Wait.
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  EXPECT_EQ(Moves(), 1);
  ASSERT_TRUE(Wait());
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  EXPECT_EQ(Moves(), 0);
}

TEST_F(PlayLinkTest, TheLastMovesAreAnnouncedOnce) {
  struct Listener : Tracked {
  } listener;
  std::string told;
  Signals::Get<ShowLast5MoveFlagRequestSignal>().AddListener(&listener, [&] { told += Format("flag {} ", Moves()); });
  Signals::Get<RequestInGameCharacterPanicAnimation>().AddListener(&listener,
                                                                   [&] { told += Format("panic {}", Moves()); });
  // With a warning count of 5, flag and panic both come at five moves left. With 0 there is no
  // flag and the panic comes at three. The whole text is compared, so a repeated announcement
  // would fail.
  for (const auto& [warningCount, wanted] : {std::pair(5, "flag 5 panic 5"), std::pair(0, "panic 3")}) {
    RemoteConfigs::LastMovesWarningCount = warningCount;
    Level& level = Build(Meadow);
    level.SetRemainingMoveCount(7);
    // So many purples are out of reach in seven moves, which makes the level end in OutOfMove.
    level.missions[0]->SetMissionCount(999);
    EXPECT_EQ(Player->Play(), BoardState::OutOfMove);
    EXPECT_EQ(std::exchange(told, {}), wanted);
  }
}

TEST_F(PlayLinkTest, ATutorialShowsItsLinkAndAcceptsNoShorterOne) {
  Build(Meadow);
  auto& tutorial = Object::New("tutorials").Add<TutorialManager>();
  tutorial.IsInTutorial = true;
  tutorial.TutorialCellLocations = {{0, 0}, {1, 1}, {2, 0}, {3, 0}};
  Board().SetIsVirtualTutorialLinkPlaying(true);
  // The hand goes straight to the last cell. The cells it skips must come from the list of the
  // tutorial, since a straight way would lead over (1, 0) and not (1, 1).
  Board().SetVirtualTutorialLinkInputPosition(BoardUtils::GetWorldPositionFromLocation({3, 0}));
  World->Run(0.1);
  EXPECT_EQ(Link(), tutorial.TutorialCellLocations)
      << "what the hand has skipped is filled in, and no finger is missed";

  // The player's own touch ends the shown link. Three of the four cells are refused, although
  // three are enough outside a tutorial.
  Player->Draw({{0, 0}, {1, 1}, {2, 0}});
  EXPECT_FALSE(Board().IsVirtualTutorialLinkPlaying);
  EXPECT_EQ(Moves(), 20);
  Player->Draw(tutorial.TutorialCellLocations);
  EXPECT_EQ(Moves(), 19);
}

TEST_F(PlayLinkTest, CloudsEndALinkThatTheyCoverAndBubblesDoNotPileUp) {
  Build(Meadow);
  const auto at = [](int x) { return BoardUtils::TryGetBoardCellFromLocation({x, 0}); };
  Press({0, 0});
  Move({2, 0});
  // The cloud covers only the middle one of three linked pieces, yet the whole link ends.
  Signals::Get<CloudMakerActionRequested>().Dispatch({}, {at(1)}, {});
  EXPECT_THAT(Link(), IsEmpty());
  EXPECT_TRUE(at(1)->HasAnyHidingShield());
  // The cloud particle is loaded only for levels with a cloud maker.
  EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("ParticleSystem is not created")));
  Release();
  EXPECT_EQ(Moves(), 20);
  // The first cell already has its cloud and stays at one shield. The second gets its first
  // shield, which does not hide it.
  Signals::Get<BubbleSpawnerPieceExplodeFinished>().Dispatch({}, {}, {at(1), at(2)});
  EXPECT_EQ(at(1)->ShieldCount(), 1);
  EXPECT_EQ(at(2)->ShieldCount(), 1);
  EXPECT_FALSE(at(2)->HasAnyHidingShield());
}

TEST_F(PlayLinkTest, LinkedPiecesAreHitAtShrinkingIntervals) {
  Build({"G,G,R,B,R", "G,G,B,R,B", "G,G,G,B,R", "G,G,G,R,B"});
  struct Listener : Tracked {
  } listener;
  std::vector<double> times;
  Signals::Get<ItemExploded>().AddListener(&listener,
                                           [&times](int, int, DamageType, Vec3) { times.push_back(Time::Now()); });
  // The way leads up column 0, down column 1 and over two cells of column 2, ten greens in all.
  Player->Draw({{0, 0}, {0, 1}, {0, 2}, {0, 3}, {1, 3}, {1, 2}, {1, 1}, {1, 0}, {2, 0}, {2, 1}});
  EXPECT_EQ(Moves(), 19);
  ASSERT_TRUE(Wait());
  ASSERT_EQ(times.size(), 10u);
  // The first gap is 0.0775 and each later one is 0.0025 shorter, down to 0.06; the last two
  // pieces are hit together. The tolerance is slightly more than one frame of 1/60.
  const double wanted[] = {0, 0.0775, 0.1525, 0.225, 0.295, 0.3625, 0.4275, 0.49, 0.55, 0.55};
  for (std::size_t i = 0; i < times.size(); ++i) EXPECT_NEAR(times[i] - times[0], wanted[i], 0.018) << i;
  // A link of ten makes a bomb in the cell of its last piece.
  const auto bombs = BoardUtils::GetAllSpecialPiecesBoardCellsInBoard();
  ASSERT_EQ(bombs.size(), 1u);
  EXPECT_EQ(bombs[0]->Piece()->GetPieceType(), PieceType::Bomb);
}

// The box starts with a health of 2. Three linked greens touch it, but the link as a whole takes
// only 1, and OCBR keeps both because green is not its colour.
TEST_F(PlayLinkTest, NeighboursAreHitOnceByALinkAndOnlyByTheirColour) {
  const struct {
    const char* Box;
    int Health;  // after a green link of three
  } cases[] = {{"OB%2", 1}, {"OCBG%2", 1}, {"OCBR%2", 2}};
  for (const auto& [box, health] : cases) {
    SCOPED_TRACE(box);
    Build({"B,R,B,R,B", "R,B,R,B,R", Format("G,{},G,B,R", box), "R,G,R,R,B"});
    Player->Draw({{0, 1}, {1, 0}, {2, 1}});  // all three touch it
    ASSERT_TRUE(Wait());
    const auto& cells = BoardUtils::AllBoardCells;
    // The box is looked up by kind and not at (1, 1), so the check does not rely on where it ends
    // up.
    const auto left = std::find_if(cells.begin(), cells.end(), [](const auto& cell) { return cell->IsObstacle(); });
    ASSERT_NE(left, cells.end());
    EXPECT_EQ((*left)->Cell->CurrentHealth, health);
  }
}

// The green link passes below the box at (3, 1), which green can damage, and a red link is drawn
// while the board is still shifting. If the hits took the colour of the newest link, the box would
// keep its health of 2.
TEST_F(PlayLinkTest, ALinkKeepsItsColourWhileTheNextOneIsDrawn) {
  Build({"R,R,R,B,Y", "B,Y,B,Y,B", "B,Y,B,OCBG%2,Y", "G,G,G,G,G"});
  Player->Draw({{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}});
  EXPECT_EQ(Board().BoardState, BoardState::Shifting);
  Player->Draw({{0, 3}, {1, 3}, {2, 3}});
  EXPECT_EQ(Moves(), 18);
  // The item is taken before the board settles, so the same one is read afterwards even if it has
  // moved to another cell.
  const Ref<Item> box = BoardUtils::TryGetBoardCellFromLocation({3, 1})->Cell;
  ASSERT_TRUE(Wait());
  EXPECT_EQ(box->CurrentHealth, 1);
}

}  // namespace
