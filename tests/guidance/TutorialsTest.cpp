/*
 * Plays tutorials in a running game and checks when they show, what they let the player do and
 * what they leave behind. Board tests begin the game at a level, start a board written as rows of
 * text with optional tutorial metas, wait for a popup by its name, and then obey it or act against
 * it. Other tests stay on the home page, where signals, landing steps or a restart bring the
 * tutorials up. Save data and remote values are static and outlast a round of a loop, so the loops
 * reset what their next case depends on.
 */
#include <gmock/gmock.h>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/NavigationMeta.h"
#include "board/level/LevelManager.h"
#include "board/pieces/GenericPiece.h"
#include "board/play/BoardManager.h"
#include "engine/assets/Templates.h"
#include "engine/data/Json.h"
#include "engine/device/DebugPanel.h"
#include "engine/input/Script.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "engine/text/Terms.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/TutorialInfos.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/TutorialPopupProperties.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "guidance/tutorials/adaptive/ComboForceTapTutorialController.h"
#include "guidance/tutorials/adaptive/DynamicSmartTutorialController.h"
#include "guidance/tutorials/screens/HighlighterPanel.h"
#include "guidance/tutorials/screens/TutorialBubble.h"
#include "guidance/tutorials/screens/TutorialHand.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "social/teams/TeamSaveData.h"
#include "support/LevelRows.h"
#include "support/RecordedAnalytics.h"
#include "support/ShowsScreen.h"
#include "support/TutorialTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/home/MainMenuPanel.h"
#include "ui/menu/rate_us/RateUsController.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* ForcedPopup = "ForcedMechanicsTutorialPopup";

class TutorialsTest : public TutorialTest {
 protected:
  using Rows = std::vector<std::string>;
  using Metas = std::vector<std::shared_ptr<TutorialBase::Meta>>;

  // Starts on the home page, without the landing steps.
  void BeginAtLevel(int level) {
    // Tutorials stay off until the game has begun, the level is set and the landing state is
    // reset. Switched on earlier, they could start on the way and get between the test and the
    // home page.
    TutorialManager::AreTutorialsDisabled = true;
    ASSERT_TRUE(Begin());
    Do(Format("debug level {}", level));
    MetaSceneLandingConfiguration::ResetStaticVariables();
    TutorialManager::AreTutorialsDisabled = false;
    ASSERT_TRUE(WaitFor("MenuPanel"));
  }

  // Returns in the frame in which the player's first turn begins.
  void Start(const Rows& rows, const Metas& metas = {}, const std::function<void(LevelJson&)>& change = {}) {
    // The rows are listed from the top of the board down while y counts up from the bottom, so the
    // last string is row 0 and its first word is the cell (0, 0).
    LevelJson json = LevelFromRows(rows, "900_P", "G:10,Y:10,B:10");
    json.tutorialMetas = metas;
    json.maxMoveCount = 20;
    // Runs after the defaults, so that a test can replace the twenty moves, the missions or any
    // other field before the level is written out.
    if (change) change(json);
    LevelManager::Instance()->isDebugMode = true;
    LevelManager::Instance()->testLevel = Engine::WriteJson(json);
    Do("debug start");
    ASSERT_TRUE(WaitForUserControl());
  }

  bool WaitForUserControl() {
    return World->RunUntil([] { return Board().BoardState == BoardState::UserControl; }, 20);
  }
  // Draws one link that has to cost exactly one move. The wait at the end lets the board settle,
  // so that the caller can look at the next tutorial or draw again at once. A link that a tutorial
  // refuses fails here, so tests of refused links use DrawCells directly.
  void MakeMove(const std::vector<Vec2Int>& cells) {
    ASSERT_TRUE(WaitForTurn());
    const int moves = MovesLeft();
    DrawCells(cells);
    ASSERT_EQ(MovesLeft(), moves - 1);
    ASSERT_TRUE(WaitForUserControl());
  }

  static BoardManager& Board() { return *BoardManager::Instance(); }
  static std::shared_ptr<ForcedMechanicTM> Link(std::vector<Vec2Int> cells) {
    auto meta = std::make_shared<ForcedMechanicTM>();
    meta->tutorialCellLocations = std::move(cells);
    return meta;
  }
  // Cells from the left edge to the right, in the order in which a link takes them: Row(2, 4) is
  // (0, 2), (1, 2), (2, 2), (3, 2).
  static std::vector<Vec2Int> Row(int y, int length = 3) {
    std::vector<Vec2Int> cells;
    for (int x = 0; x < length; ++x) cells.push_back({x, y});
    return cells;
  }

  // Moves are taken from the top down, so that the rows below stay in place.
  const Rows RedRows{"R R R R R", "R R R R R", "R R R R R", "R R R R R", "R R R R R"};
};

TEST_F(TutorialsTest, AForcedLinkTakesItsCellsInOrderAndBackwardsOnlyWhereTheLevelAllowsIt) {
  BeginAtLevel(3);
  const struct {
    bool CanReverse;
    std::vector<Vec2Int> Drawn;
    // Where an accepted link ends. Empty means that the link is refused, so the tutorial goes on
    // running and no move is spent.
    std::optional<Vec2Int> End;
  } cases[] = {{false, {{0, 0}, {1, 0}, {2, 0}}, Vec2Int(2, 0)},
               {false, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}, Vec2Int(2, 0)},  // the fourth cell is refused
               {true, {{2, 0}, {1, 0}, {0, 0}}, Vec2Int(0, 0)},
               {false, {{2, 0}, {1, 0}, {0, 0}}, {}},
               {true, {{1, 0}, {2, 0}}, {}},
               {true, {{0, 0}, {1, 0}}, {}},
               {true, {{0, 1}, {1, 1}, {2, 1}}, {}}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    Start(RedRows, {Link(Row(0))}, [&](LevelJson& json) { json.canReverseLinkOnTutorial = c.CanReverse ? "1" : "0"; });
    ASSERT_TRUE(WaitForTutorial(ForcedPopup));
    const int moves = MovesLeft();
    DrawCells(c.Drawn);
    EXPECT_EQ(TutorialManager::IsRunning(), !c.End);
    // has_value() counts as 1 or 0 here, so the same line expects one move less after an accepted
    // link and an unchanged count after a refused one.
    EXPECT_EQ(MovesLeft(), moves - c.End.has_value());
    if (c.End) EXPECT_EQ(Tutorials().LastLinkLocation, *c.End);
  }
}

TEST_F(TutorialsTest, TheFirstLinkForARocketShowsItsIcons) {
  BeginAtLevel(3);
  Start(RedRows, {Link(Row(0, 5))});
  ASSERT_TRUE(WaitForTutorial(ForcedPopup));
  // The icons are for a piece that the player has not used yet, so the test makes sure that no
  // earlier use is on record.
  ASSERT_EQ(TutorialSaveData::GetSpecialPieceUseCount(PieceType::RocketHorizontal), 0);
  // The finger goes down on the first cell and is not lifted. The icons have to be on all five
  // pieces by then, although four of them are not linked yet.
  Engine::Touches::Current().Press(AutoPlayer::PlaceOf({0, 0}));
  World->Run(0.5);
  for (const Vec2Int cell : Row(0, 5)) {
    const auto& piece = dynamic_cast<const GenericPiece&>(*BoardUtils::TryGetBoardCellFromLocation(cell)->Piece());
    EXPECT_TRUE(piece.hintVisualSpriteRenderer->IsOn());
  }
}

TEST_F(TutorialsTest, OnlyALinkThatWasMadeShakesTheBoard) {
  RemoteConfigs::VariableBasicPieceDestroyAnimsActive = true;
  BeginAtLevel(3);
  std::vector<Vec2Int> link = Row(0, 5);
  // The link runs along row 0 to the right and comes back along row 1, from (4, 1) to (1, 1). That
  // makes nine cells, each next to the one before.
  link.insert(link.end(), {{4, 1}, {3, 1}, {2, 1}, {1, 1}});
  Start(RedRows, {Link(link)});
  ASSERT_TRUE(WaitForTutorial(ForcedPopup));
  const Transform& camera = Board().boardCamera->GetTransform();
  const Vec3 rest = camera.Position();
  // True as soon as the camera is more than 0.01 away from its resting place, false if the time
  // runs out first. The failing direction therefore has to run through all its seconds.
  const auto shakesWithin = [&](double seconds) {
    return World->RunUntil([&] { return Engine::Distance(camera.Position(), rest) > 0.01f; }, seconds);
  };
  EXPECT_FALSE(shakesWithin(10)) << "the hand draws the link again and again";
  // Eight of the nine cells, all in the right order. The link is refused because it is too short,
  // and that must not move the camera either.
  DrawCells({link.begin(), link.end() - 1});
  EXPECT_FALSE(shakesWithin(1)) << "one piece is missing";
  DrawCells(link);
  EXPECT_TRUE(shakesWithin(1));
}

TEST_F(TutorialsTest, QueuedLinksKeepTheirOwnCellsAndOneThatCannotBeDrawnIsDropped) {
  BeginAtLevel(3);
  RecordedAnalytics analytics;
  // The middle link jumps from (1, 0) to (4, 0), which no finger can draw. The loop below expects
  // the first and the third link directly after each other.
  Start(RedRows, {Link(Row(4)), Link({{0, 0}, {1, 0}, {4, 0}}), Link(Row(2, 4))});
  for (const auto& cells : {Row(4), Row(2, 4)}) {
    ASSERT_TRUE(WaitForTutorial(ForcedPopup));
    EXPECT_EQ(Tutorials().TutorialCellLocations, cells);
    Obey();
  }
  EXPECT_TRUE(Tutorials().IsTutorialFinishedForThisLevel());
  // The dropped link leaves no gap in the numbering: the third link is reported as step 2, and the
  // step names follow the lengths of three and four cells.
  EXPECT_THAT(
      analytics.Named("tutorial"),
      ElementsAre(HasMembers(R"({"tutorial_name": "forced_mechanic", "step": 1, "step_name": "link_3_pieces_1"})"),
                  HasMembers(R"({"tutorial_name": "forced_mechanic", "step": 2, "step_name": "link_4_pieces_1"})")));
}

TEST_F(TutorialsTest, TheFingerTakesOverFromTheHandAndAForcedEndCancelsTheHandsLink) {
  BeginAtLevel(3);
  Start(RedRows, {Link(Row(0))});
  // Two linked cells out of three mean that the hand is in the middle of its round, with nobody
  // touching the screen.
  const auto isHandLinking = [] { return BoardLinkController::LinkStack.size() == 2; };
  ASSERT_TRUE(World->RunUntil(isHandLinking, 5));
  Engine::Touches::Current().Press(AutoPlayer::PlaceOf({0, 0}));
  World->Run(6);  // longer than a round of the hand
  // Only the cell under the finger is left in the stack. Had the hand gone on drawing, its round
  // would have added further cells within the six seconds.
  EXPECT_EQ(BoardLinkController::LinkStack.size(), 1u);
  Engine::Touches::Current().Release(AutoPlayer::PlaceOf({0, 0}));

  // Once the finger is lifted the hand starts again, and the forced end has to come while its link
  // is half drawn. Otherwise there would be no link to cancel.
  ASSERT_TRUE(World->RunUntil(isHandLinking, 8));
  Tutorials().ForceQuitTutorial();
  EXPECT_TRUE(Board().IsLinkStackEmpty());
  EXPECT_FALSE(Board().IsVirtualTutorialLinkPlaying);
  EXPECT_FALSE(IsOpen("HighlighterPanel"));
  // An ordinary link in another row goes through, which shows that the board is no longer bound to
  // the cells of the tutorial.
  MakeMove(Row(3));

  // The duration is 0.25 for each unit of distance. The straight step is 1 long and gives 0.25,
  // the diagonal one is about 1.414 long and gives 0.3535.
  EXPECT_FLOAT_EQ(TutorialHand::GetMoveDuration({{0, 0, 0}, {1, 0, 0}, {2, 1, 0}}), 0.25f + 0.3535f);
}

TEST_F(TutorialsTest, TheHandAndTheTextFollowTheBoardWhenTheWindowChangesItsShape) {
  BeginAtLevel(12);
  const auto rocket = Link(Row(0, 5));
  // Adds a second step in which the new rocket itself is used, which is why the forced popup is
  // expected twice in the list below.
  rocket->isSpecialPieceLink = true;
  rocket->specialPieceId = static_cast<int>(PieceType::RocketHorizontal);
  const auto hammer = std::make_shared<SuperPowerTM>();
  hammer->cellPositions = {{0, 0}};
  Rows rows(9, "G Y G Y G Y G Y");
  rows.front() = "OB%1 Y G Y G Y G OB%1";
  rows.back() = "R R R R R Y G Y";
  // Puts the unlock far above level 12, so that no propeller tutorial gets into the expected
  // sequence.
  RemoteConfigs::PropellerUnlockLevel = 99;
  Start(rows, {rocket, hammer});
  bool isTall = false;
  for (const char* popup :
       {ForcedPopup, ForcedPopup, "SuperPowerTutorialPopup", "SuperPowerTutorialPopup", "LevelElement"}) {
    ASSERT_TRUE(WaitForTutorial(popup));
    const std::string sentence = Sentence();
    World->Run(1);
    // The shape flips with each popup: 2520 high at the first, 1920 at the second, and so on. Obey
    // then has to find its target at the new place, and a step that missed it would leave the same
    // sentence standing.
    SetWindow({1080, (isTall = !isTall) ? 2520 : 1920});
    Obey();
    ASSERT_NE(Sentence(), sentence);
  }
  EXPECT_FALSE(TutorialManager::IsRunning());
}

TEST_F(TutorialsTest, ALevelThatEndsDuringTheOpeningDelayLiftsTheBlockAndOpensNothing) {
  BeginAtLevel(3);
  Start(RedRows, {Link(Row(0))});
  // Start returns in the frame in which the turn begins. The tutorial already counts as running
  // and blocks the input, but its popup is not open yet, and this is the gap that the test needs.
  ASSERT_TRUE(TutorialManager::IsRunning());
  ASSERT_FALSE(UIFrameHelper::CanUserGiveInput());
  Signals::Get<LevelFinished>().Dispatch(false);
  World->Run(1);
  EXPECT_FALSE(TutorialManager::IsRunning());
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
  EXPECT_EQ(OpenTutorial(), "");
}

TEST_F(TutorialsTest, ThePropellerTutorialEndsWhenItsRocketWinsTheLevel) {
  BeginAtLevel(10);
  Start({"R R R", "G G G", "RH P P"}, {std::make_shared<PropellerTM>()},
        [](LevelJson& json) { json.missions = "2_P"; });
  ASSERT_TRUE(WaitForTutorial("PropellerTutorialPopup"));
  Obey();
  ASSERT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::MissionCompleted; }, 20));
  EXPECT_FALSE(TutorialManager::IsRunning());
  EXPECT_FALSE(IsOpen("PropellerTutorialPopup"));
}

TEST_F(TutorialsTest, ARocketMadeNextToABombLeadsToTheirComboWhereTheLevelAsksForIt) {
  BeginAtLevel(3);
  const struct {
    bool IsDynamic, IsTaughtLater, AreLinkable, IsShown;
  } cases[] = {{false, false, false, false},
               {true, false, false, true},
               {true, false, true, true},
               {false, true, false, true},
               {false, true, true, true}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    RemoteConfigs::AreSpecialPiecesLinkable = c.AreLinkable;
    // The cases share the save data. A combo that was shown in one of them would otherwise count
    // as known in the next.
    DynamicSmartTutorialSave::TutorialIsShown.clear();
    const auto rocket = Link(Row(0, 5));
    rocket->isDynamicSpecialComboTutorial = c.IsDynamic;
    rocket->isSpecialPieceLink = c.IsTaughtLater;
    rocket->specialPieceId = static_cast<int>(PieceType::RocketHorizontal);
    TutorialSaveData::ShownSpecialPieces = {rocket->specialPieceId};  // or the rocket would be tapped first
    // These cells are at the left of row 1, while the rocket is made at the right end of row 0,
    // beside the bomb. The counters below show that the combo step uses the real pair and not the
    // cells given here.
    const auto combo = Link(Row(1, 2));
    combo->isSpecialPieceComboLink = true;
    combo->specialPieceComboId = static_cast<int>(Game::SpecialPiece::SpecialComboPieceType::RocketWithBomb);
    Start({"G G G Y Y Y", "R R R R R Bo"}, c.IsTaughtLater ? Metas{rocket, combo} : Metas{rocket});
    ASSERT_TRUE(WaitForTutorial(ForcedPopup));
    MakeMove(Row(0, 5));
    // MakeMove has returned in the next turn, so by now it is decided whether a combo step
    // follows. Only the first case, with neither a dynamic flag nor a second meta, ends here.
    ASSERT_EQ(TutorialManager::IsRunning(), c.IsShown);
    if (!c.IsShown) continue;

    ASSERT_TRUE(WaitForTutorial(ForcedPopup));
    EXPECT_EQ(Sentence(), "A rocket and a bomb clear three rows and three columns");
    // The counters keep growing over the cases, so they are compared with their values just before
    // the combo. One combo has to raise its own counter and that of the bomb it uses up.
    const int combos = TutorialSaveData::GetSpecialComboPieceUseCount();
    const int bombs = TutorialSaveData::GetSpecialPieceUseCount(PieceType::Bomb);
    Obey();
    ASSERT_FALSE(TutorialManager::IsRunning());
    EXPECT_FALSE(Tutorials().IsActiveDynamicSpecialComboCheck);
    ASSERT_TRUE(WaitForUserControl());
    EXPECT_EQ(TutorialSaveData::GetSpecialComboPieceUseCount(), combos + 1);
    EXPECT_EQ(TutorialSaveData::GetSpecialPieceUseCount(PieceType::Bomb), bombs + 1);
  }
}

TEST_F(TutorialsTest, AnElementAndItsFamilyCountAsShownOnlyAfterAWin) {
  BeginAtLevel(3);
  const Rows rows{"R R R", "G G G", "OCBB%1 Y Y"};
  Start(rows);
  ASSERT_TRUE(WaitForTutorial("LevelElement"));
  EXPECT_TRUE(Tutorials().HasLevelElementTutorialInThisLevel(5001));
  EXPECT_FALSE(Tutorials().HasLevelElementTutorialInThisLevel(5002));
  Do("tap LevelElement/close");
  EXPECT_TRUE(IsOpen("LevelElement")) << "too early";
  // Without another tap this layout closes by itself within the eight seconds.
  World->Run(8);
  EXPECT_FALSE(TutorialManager::IsRunning());
  Signals::Get<LevelFinished>().Dispatch(false);
  // Having seen the text is not enough: after a lost level nothing is stored, so the same board
  // explains the element again.
  EXPECT_THAT(TutorialSaveData::ShownLevelElementIds, IsEmpty());

  Start(rows);
  ASSERT_TRUE(WaitForTutorial("LevelElement"));
  Obey();
  Signals::Get<LevelFinished>().Dispatch(true);
  // A win with a single OCBB on the board stores five ids. One of them covers OCBR, and so the
  // next board starts without a text.
  EXPECT_THAT(TutorialSaveData::ShownLevelElementIds, testing::UnorderedElementsAre(3008, 3009, 3010, 3011, 3012));
  Start({"R R R", "G G G", "OCBR%1 Y Y"});
  EXPECT_FALSE(TutorialManager::IsRunning());
}

TEST_F(TutorialsTest, ADragEndsTheTextOfAnElementAndTheNextOneIsALink) {
  BeginAtLevel(3);
  Start({"R R R", "G G G", "OCBB%1 Y Y"});
  ASSERT_TRUE(WaitForTutorial("LevelElement"));
  const int moves = MovesLeft();
  const auto drag = [this] {
    const Vec2 from = AutoPlayer::PlaceOf({0, 1}), way = AutoPlayer::PlaceOf({2, 1}) - from;
    Engine::Touches& touches = Engine::Touches::Current();
    touches.Press(from);
    // The finger moves in twenty steps with a frame between them, as a real one would. At step 10
    // it is half way, on the middle cell (1, 1), so that the link can pick up all three cells.
    for (int step = 1; step <= 20; ++step) {
      World->Step(Engine::Script::Frame);
      touches.Move(from + way * (step / 20.0f));
    }
    touches.Release(from + way);
    World->Step(Engine::Script::Frame);
  };
  drag();
  EXPECT_TRUE(IsOpen("LevelElement")) << "too early";
  World->Run(1.8);
  // The same gesture now comes late enough to close the text, but it is used up by that and costs
  // no move. The third drag is the first one to reach the board.
  drag();
  EXPECT_FALSE(TutorialManager::IsRunning());
  EXPECT_EQ(MovesLeft(), moves);
  drag();
  EXPECT_EQ(MovesLeft(), moves - 1);
}

TEST_F(TutorialsTest, ADoubleTapThatEndsATextLeavesThePieceUnderIt) {
  BeginAtLevel(3);
  Start({"RV R R", "G G G", "OCBB%1 Y Y"});
  ASSERT_TRUE(WaitForTutorial("LevelElement"));
  World->Run(1.8);
  const int moves = MovesLeft();
  TapCell({0, 2});
  EXPECT_FALSE(TutorialManager::IsRunning());
  // The second tap follows so soon that it still belongs to the gesture that closed the text, and
  // the rocket must not fire. After another 0.4 seconds the same tap costs a move.
  World->Run(0.15);
  TapCell({0, 2});
  EXPECT_EQ(MovesLeft(), moves);
  World->Run(0.4);
  TapCell({0, 2});
  EXPECT_EQ(MovesLeft(), moves - 1);
}

TEST_F(TutorialsTest, TheFullScreenLayoutFliesTheElementToItsMission) {
  BeginAtLevel(3);
  // Chooses the layout that fills the screen instead of the text on the board, for all the levels
  // started in this test.
  RemoteConfigs::OnBoardNewLevelElementTutorialActive = false;
  std::vector<int> revealed;
  // Listens before the level starts, so that no signal is missed. The id should arrive once, after
  // the element has reached its mission.
  Signals::Get<RequestPlayMissionItemTutorialHitParticle>().AddListener(this, [&](int id) { revealed.push_back(id); });
  Start({"R R R", "G G G", "Y_SBu Y Y"}, {}, [](LevelJson& json) { json.missions = "1_SBu"; });
  ASSERT_TRUE(WaitForTutorial("LevelElement"));
  World->Run(9);  // this layout does not close by itself
  Obey();
  World->Run(2);
  EXPECT_THAT(revealed, ElementsAre(2001));

  for (const char* health : {"1", "3"}) {
    Start({"R R R", "G G G", Format("Y_SC%{} Y Y", health)});
    ASSERT_TRUE(WaitForTutorial("LevelElement"));
    // The number behind the percent sign decides the picture: Y_SC%3 has to be shown with
    // items/cloud-3 and not with the sprite of a cloud that is nearly gone.
    const Object& picture = *UIFrameHelper::UIFrame->FindScreen("LevelElement")->GetObject().Find("full/element");
    EXPECT_EQ(picture.Get<Engine::Image>()->sprite, Engine::Sprite::Find(Format("items/cloud-{}", health)));
  }
}

TEST_F(TutorialsTest, BonusAndConnectLevelsAreExplainedOnce) {
  ShowsScreen("ConnectItemsGameModeTutorialPopup");
  BeginAtLevel(3);
  const auto makeBonus = [](LevelJson& json) { json.difficulty = "B", json.missions = "0_CP"; };
  Start(RedRows, {}, makeBonus);
  ASSERT_TRUE(WaitForTutorial("BonusLevelTutorialPopup"));
  Obey();
  EXPECT_FALSE(TutorialManager::IsRunning());
  Start(RedRows, {}, makeBonus);
  EXPECT_FALSE(TutorialManager::IsRunning());

  // Start has switched debug mode on for its own test level. It has to be off before the level CI1
  // is started by name.
  LevelManager::Instance()->isDebugMode = false;
  Do("debug start CI1");
  ASSERT_TRUE(WaitFor("ConnectItemsGameModeTutorialPopup"));
  const int moves = MovesLeft();
  Obey();
  // Closing the explanation is not a move, and a second start of the same level opens no popup.
  EXPECT_EQ(MovesLeft(), moves);
  Do("debug start CI1");
  World->Run(2);
  EXPECT_FALSE(IsOpen("ConnectItemsGameModeTutorialPopup"));
}

TEST_F(TutorialsTest, TheBackKeyDoesNothingWhileATutorialPopupOpens) {
  BeginAtLevel(3);
  Do("debug start CI1");
  ASSERT_TRUE(WaitForTutorial("ConnectItemsGameModeTutorialPopup"));
  while (!UIFrameHelper::CanUserGiveInput()) Do("key back");
  // The loop above pressed the key for as long as the input was blocked. None of those presses may
  // open the question about quitting or close the tutorial.
  EXPECT_FALSE(IsOpen("QuitConfirmPopup"));
  EXPECT_EQ(OpenTutorial(), "ConnectItemsGameModeTutorialPopup");
}

TEST_F(TutorialsTest, TheDebugKeysShowAndResetTheReminderOnlyWhereDebuggingIsAllowed) {
  BeginAtLevel(3);
  Start(RedRows);
  ASSERT_TRUE(WaitForTurn());
  // Starts out as shown, so that the effect of the first key is visible: the flag stays true in
  // the round where debugging is forbidden and turns false in the other.
  TutorialSaveData::IsTargetMoveReminderTutorialShown = true;
  for (const bool isAllowed : {false, true}) {
    Engine::DebugPanel::Current().IsAllowed = isAllowed;
    Do("key f9");
    EXPECT_EQ(TutorialSaveData::IsTargetMoveReminderTutorialShown, !isAllowed);
    Do("key f7");
    EXPECT_EQ(TutorialManager::IsRunning(), isAllowed);
  }
  // The key starts the whole reminder, first the goals and then the moves. The ordinary move
  // afterwards shows that the board is free again.
  for (const char* popup : {"TargetPanelTutorialPopup", "MovePanelTutorialPopup"}) {
    ASSERT_TRUE(WaitForTutorial(popup));
    Obey();
  }
  MakeMove(Row(4));
}

TEST_F(TutorialsTest, TheReminderShowsGoalsThenMovesOnceWithinItsLevelsAndMoves) {
  BeginAtLevel(11);
  const auto startsWith = [this](int level, int moves) {
    // The board comes from the test level, but the reminder goes by the level of the player, so
    // that is set apart from it.
    GlobalSaveData::_level = level;
    Start({"RH RH G", "G G G", "Y Y Y"}, {}, [moves](LevelJson& json) { json.maxMoveCount = moves; });
    return TutorialManager::IsRunning();
  };
  // The limits are tried one at a time. Level 10 is too low, eleven moves are too many, and level
  // 13 is above the maximum of 12 set below; level 12 with ten moves fits. The last call of the
  // test fits too but comes after the reminder was shown.
  EXPECT_FALSE(startsWith(10, 10));
  EXPECT_FALSE(startsWith(11, 11));
  RemoteConfigs::TargetMoveReminderTutorialsMaxLevel = 12;
  EXPECT_FALSE(startsWith(13, 10));
  ASSERT_TRUE(startsWith(12, 10));
  for (const char* popup : {"TargetPanelTutorialPopup", "MovePanelTutorialPopup"}) {
    ASSERT_TRUE(WaitForTutorial(popup));
    TapCell({0, 2});
    ASSERT_TRUE(IsOpen(popup)) << "too early";
    World->Run(1.8);
    // The cell under the finger holds a rocket. Press and release are apart by 0.2 seconds, and
    // neither of them may fire it while the text closes.
    Engine::Touches::Current().Press(AutoPlayer::PlaceOf({0, 2}));
    World->Run(0.2);
    Engine::Touches::Current().Release(AutoPlayer::PlaceOf({0, 2}));
    World->Run(0.1);
    EXPECT_FALSE(IsOpen(popup));
  }
  EXPECT_FALSE(TutorialManager::IsRunning());
  EXPECT_EQ(MovesLeft(), 10) << "the tap that closes the text does not fire the rocket under it";
  EXPECT_FALSE(startsWith(11, 10));
}

TEST_F(TutorialsTest, AnIgnoredRocketIsExplainedAfterThreeMovesAndAUsedOneIsNot) {
  // Like the other tests that set remote values by name, this one does so before the game begins.
  SetRemote("SmartTutorialConfigs", R"({"RocketActive": true})");
  BeginAtLevel(3);
  // The empty column splits the board. The moves on the left can go on without touching the rocket
  // that waits on the right.
  const Rows rows{"R R R . R R R", "R R R . R R R", "R R R . R R R"};
  const auto makeRocket = [&] {
    Start(rows);
    // Five cells make a rocket where the link ends, at (6, 0).
    MakeMove({{4, 2}, {5, 2}, {6, 2}, {6, 1}, {6, 0}});
  };
  makeRocket();
  // No tutorial may run before the first, second or third move. It has to be there after the
  // third, which is checked below the loop.
  for (int y = 2; y >= 0; --y) {
    ASSERT_FALSE(TutorialManager::IsRunning());
    MakeMove(Row(y));
  }
  ASSERT_TRUE(WaitForTutorial(ForcedPopup));
  EXPECT_THAT(Tutorials().TutorialCellLocations, ElementsAre(Vec2Int(6, 0)));
  EXPECT_FALSE(DynamicSmartTutorialController::IsPossibleShowTutorial()) << "at most one per level";
  Obey();
  EXPECT_TRUE(DynamicSmartTutorialSave::IsShown(DynamicSmartTutorialType::Rocket));

  DynamicSmartTutorialSave::TutorialIsShown.clear();
  DynamicSmartTutorialSave::TutorialCheckCount.clear();
  makeRocket();
  // This time the rocket is tapped at once and counts as used. From here on neither the level's
  // own link for a rocket nor the dynamic controller may explain it.
  MakeMove({{6, 0}});
  const auto teachRocket = Link(Row(0, 5));
  teachRocket->specialPieceId = static_cast<int>(PieceType::RocketHorizontal);
  Start(RedRows, {teachRocket});
  EXPECT_FALSE(TutorialManager::IsRunning()) << "the level's own tutorial is skipped too";
  EXPECT_FALSE(DynamicSmartTutorialController::IsPossibleShowTutorial());
}

TEST_F(TutorialsTest, TheBiggestIgnoredSpecialPieceIsExplainedUnlessTheLevelRulesItOut) {
  SetRemote("SmartTutorialConfigs", R"({"RocketActive": true, "BombActive": true, "BlasterActive": true})");
  BeginAtLevel(3);
  // Marks these two tutorials as done, so that they do not open in the bonus cases or between the
  // moves.
  TutorialSaveData::_isBonusLevelTutorialShown = TutorialSaveData::IsPropellerTutorialCompleted = true;
  constexpr const char *Bomb = "Tap the bomb to clear all around it",
                       *Blaster = "Tap the colour blaster. It clears all pieces of one colour!";
  // Links of 5, 8 and 11 cells make a rocket, a bomb and a blaster. With two pieces on the board
  // the bigger one has to be explained: the bomb before the rocket and the blaster before the
  // bomb. An empty sentence means that no tutorial is expected.
  const struct {
    std::vector<int> LinkLengths;  // each makes a special piece in a block of its own
    int Moves;
    const char *Difficulty, *Sentence;
  } cases[] = {{{8}, 10, "N", Bomb}, {{11}, 10, "N", Blaster}, {{8}, 9, "N", ""},  // only five moves are left by then
               {{8}, 20, "B", ""},   {{8, 5}, 20, "N", Bomb},  {{11, 8}, 20, "N", Blaster}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    DynamicSmartTutorialSave::TutorialIsShown.clear();
    DynamicSmartTutorialSave::TutorialCheckCount.clear();
    DynamicSmartTutorialSave::TutorialSkipCount.clear();
    Start(Rows(6, "R R . R R . R R"), {}, [&](LevelJson& json) {
      json.maxMoveCount = c.Moves;
      json.difficulty = c.Difficulty;
      if (json.difficulty == "B") json.missions = "0_CP";
    });
    // Takes cells of two columns in a zigzag from the top down.
    const auto zigzag = [](int x, int top, int length) {
      std::vector<Vec2Int> cells;
      // zigzag(0, 5, 4) gives (0, 5), (1, 5), (0, 4), (1, 4): two cells in a row, then a diagonal
      // step down to the next one.
      for (int i = 0; i < length; ++i) cells.push_back({x + i % 2, top - i / 2});
      return cells;
    };
    int moves = 0;
    // The count is raised first, so the special pieces go to columns 3 and 4 and then 6 and 7.
    // Columns 0 and 1 stay free for the moves that follow.
    for (const int length : c.LinkLengths) MakeMove(zigzag(3 * ++moves, 5, length));
    // Fills up to four moves in total. After one special piece there are three, at the tops 5, 3
    // and 1, which use up the six rows of the first block. Ten moves then leave six, which is
    // still enough for a tutorial.
    for (int top = 5; moves < 4; ++moves, top -= 2) {
      ASSERT_FALSE(TutorialManager::IsRunning());
      MakeMove(zigzag(0, top, 4));
    }
    // Looks at the first character, which is zero just for the empty sentence.
    ASSERT_EQ(TutorialManager::IsRunning(), *c.Sentence != 0);
    if (!TutorialManager::IsRunning()) continue;
    ASSERT_TRUE(WaitForTutorial(ForcedPopup));
    EXPECT_EQ(Sentence(), c.Sentence);
    Obey();
    ASSERT_TRUE(WaitForTurn());
    EXPECT_FALSE(TutorialManager::IsRunning()) << "at most one per level";
    EXPECT_EQ(DynamicSmartTutorialSave::TutorialIsShown.size(), 1u);
  }
}

TEST_F(TutorialsTest, AnIgnoredComboIsExplainedAndBiggerPiecesCountForSmallerOnes) {
  SetRemote("SmartTutorialConfigs", R"({"ComboActive": true})");
  BeginAtLevel(5);
  Start({"R R R . G", "R R R . G", "R R R . Y", "R R R . RH", "R R R . Bo"});
  for (int y = 4; y >= 0; --y) {  // the combo is first seen after a move
    ASSERT_FALSE(TutorialManager::IsRunning()) << y;
    MakeMove(Row(y));
  }
  ASSERT_TRUE(WaitForTutorial(ForcedPopup));
  // The rocket and the bomb stand above each other in the last column, beyond the gap, so the five
  // moves on the left have left them alone.
  EXPECT_THAT(Tutorials().TutorialCellLocations, ElementsAre(Vec2Int(4, 0), Vec2Int(4, 1)));
  Obey();
  using enum DynamicSmartTutorialType;
  EXPECT_TRUE(DynamicSmartTutorialSave::IsShown(Combo));

  DynamicSmartTutorialSave::TutorialSkipCount.clear();
  // With true the skip also counts for the smaller pieces, so rocket, bomb and blaster go to 1
  // each. With false the bomb counts alone and goes to 2.
  DynamicSmartTutorialSave::IncrementSkipCountForSpecialPiece(PieceType::RainbowBlaster, true);
  DynamicSmartTutorialSave::IncrementSkipCountForSpecialPiece(PieceType::Bomb, false);
  EXPECT_THAT(DynamicSmartTutorialSave::TutorialSkipCount,
              ElementsAre(std::pair(Rocket, 1), std::pair(Bomb, 2), std::pair(Blaster, 1)));
}

TEST_F(TutorialsTest, AForcedComboTapComesOnceWithinItsLevelsAndMoves) {
  SetRemote("ComboForceType", "1");
  BeginAtLevel(7);
  const auto startsWith = [this](int level, int moves) {
    GlobalSaveData::_level = level;
    Start({"G G G", "Y Y Y", "RH RV B"}, {}, [moves](LevelJson& json) { json.maxMoveCount = moves; });
    return TutorialManager::IsRunning();
  };
  // Level 6 is too low, four moves are too few and eleven too many, while level 7 with five moves
  // fits. The same values are refused at the end because the tap has been shown once.
  EXPECT_FALSE(startsWith(6, 5));
  EXPECT_FALSE(startsWith(7, 4));
  EXPECT_FALSE(startsWith(7, 11));
  ASSERT_TRUE(startsWith(7, 5));
  ASSERT_TRUE(WaitForTutorial(ForcedPopup));
  Obey();
  ASSERT_TRUE(WaitForUserControl());
  EXPECT_EQ(Game::ComboForceTapTutorial::ComboForceTapTutorialSave::ActivatedComboCount, 1);
  EXPECT_FALSE(startsWith(7, 5));
}

TEST_F(TutorialsTest, AForcedRocketGoesNextToTheBestSpecialPieceAndItsComboIsDroppedWhenOneIsGone) {
  SetRemote("ComboForceType", "2");
  BeginAtLevel(7);
  const auto withTenMoves = [](LevelJson& json) { json.maxMoveCount = 10; };
  Start({"R R R R R", "RH G Y G RV"}, {}, withTenMoves);
  EXPECT_FALSE(TutorialManager::IsRunning()) << "rockets are no partners";

  // Both ends of the lower row hold a possible partner. The propeller is preferred to the bomb, so
  // the rocket has to be made above it, at (4, 1).
  Start({"R R R R R", "Bo G Y G Pr"}, {}, withTenMoves);
  ASSERT_TRUE(WaitForTutorial(ForcedPopup));
  EXPECT_EQ(Sentence(), "Make a rocket next to the propeller");
  Obey();
  ASSERT_TRUE(WaitForTutorial(ForcedPopup));
  EXPECT_THAT(Tutorials().TutorialCellLocations, ElementsAre(Vec2Int(4, 0), Vec2Int(4, 1)));
  Tutorials().ForceQuitTutorial();

  // The rocket step is cut short and the bomb is fired, so no pair is left.
  Start({"R R R R R", "Bo G Y G B"}, {}, withTenMoves);
  ASSERT_TRUE(WaitForTutorial(ForcedPopup));
  Tutorials().ForceQuitTutorial();
  MakeMove({{0, 0}});
  EXPECT_FALSE(TutorialManager::IsRunning());
}

TEST_F(TutorialsTest, TheHighlighterJoinsStraightNeighboursAndConsecutiveDiagonalOnes) {
  BeginAtLevel(3);
  Start(RedRows);
  // Lists the images below the shade, the shade included, by name. The string thus shows which
  // cells got a hole and which joining parts were added to them.
  const auto holesOf = [](std::vector<Vec2Int> cells) {
    TutorialBoardUtils::ShowHighlighter(std::move(cells));
    std::string names;
    const Object& shade = *UIFrameHelper::UIFrame->FindScreen("HighlighterPanel")->GetObject().Find("shade");
    for (const auto* image : shade.GetAllInChildren<Engine::Image>()) names += image->GetObject().Name() + " ";
    return names;
  };
  // Straight neighbours open towards each other: the left cell gets its two right corners and the
  // right cell its two left ones.
  EXPECT_EQ(holesOf({{2, 3}, {3, 3}}), "shade cell topRight bottomRight cell topLeft bottomLeft ");
  EXPECT_EQ(holesOf({{2, 3}, {3, 4}}), "shade cell corner cell ");
  // The two diagonal cells are the same as before, but another cell comes between them in the
  // list, so no corner joins them.
  EXPECT_EQ(holesOf({{2, 3}, {0, 0}, {3, 4}}), "shade cell cell cell ");
  EXPECT_EQ(holesOf({}), "shade ");
}

TEST_F(TutorialsTest, ThePointerPopupLetsOnlyItsTargetBePressedUnlessItIsCancelable) {
  BeginAtLevel(3);
  int closings = 0;
  const auto show = [&](Object* target, bool isCancelable) {
    const auto properties =
        std::make_shared<TutorialPopupProperties>(std::vector<TutorialPopupTransformData>{{target, 1, 0, 0}},
                                                  isCancelable, "Here", Action<>(this, [&] { ++closings; }));
    Signals::Get<RequestShowTutorial>().Dispatch(properties);
    return properties;
  };
  show(MainMenuPanel::PlayButtonContainerRectTransform(), true);
  // A point away from the target. It closes a popup that can be cancelled, and the same tap has no
  // effect on the next one.
  TapScreen({540, 1000});
  EXPECT_EQ(closings, 1);

  show(MainMenuPanel::GetStarIconTransform(), false);  // high on the screen, and without a button
  TapScreen({540, 1000});
  Do("key back");
  // Do throws if the control cannot be pressed, and here the popup points at something else. The
  // count of closings still stands at 1 until Obey presses the target.
  EXPECT_THROW(Do("tap MenuPanel/play"), std::runtime_error);
  Obey();
  EXPECT_EQ(closings, 2);

  show(MainMenuPanel::PlayButtonContainerRectTransform(), false);
  // The press closes the popup and also reaches the button below it, which opens the start popup
  // of the level.
  Obey();
  EXPECT_EQ(closings, 3);
  EXPECT_TRUE(WaitFor("LevelStartPopup_WinStreak_Variant_New"));
}

TEST_F(TutorialsTest, OneAnnouncementFollowsTheRewardsByPriority) {
  SetRemote("RateUsPopUpLevels", "15");
  SetRemote("MetaActiveStepsForceOpenCount", "0");
  BeginAtLevel(3);
  std::vector<SuperPowerType> announced;
  Signals::Get<RequestShowSuperPowerUnlockedPopup>().AddListener(
      this, [&](SuperPowerType type) { announced.push_back(type); });
  // Level 15 has both a rating and a power waiting. The rating wins, and the power follows at 16.
  // At 17 the rating is put off and gives way to the next power, so it comes at 18.
  const struct {
    int Level;
    bool IsRatingPutOff;
    std::vector<std::string> Expected;
  } cases[] = {{12, false, {"SuperPowerUnlockedPopup"}},
               {13, false, {}},
               {15, false, {"RateUs_PopUp"}},
               {16, false, {"SuperPowerUnlockedPopup"}},  // it has lost its turn at level 15
               {17, true, {"SuperPowerUnlockedPopup"}},
               {18, false, {"RateUs_PopUp"}},
               {21, false, {"TeamUnlockedTutorialPopup"}},
               {22, false, {"TeamUnlockedTutorialPopup"}}};
  for (const auto& [level, isRatingPutOff, expected] : cases) {
    GlobalSaveData::_level = level;
    // Only ever sets the flag. Once put off at level 17, the rating stays due until the game
    // itself clears it.
    RateUsSaveData::IsDue |= isRatingPutOff;
    TutorialSaveData::_isTeamTutorialShown = false;  // as if something else had come first
    // The forecast has to agree with what the first flow really opens.
    EXPECT_EQ(TutorialManager::WillShowAnyUIAfterRewardsAnimationFinished(), !expected.empty());
    Signals::Get<LevelChanged>().Dispatch();
    for (int flow = 0; flow < 2; ++flow) {  // only the first flow after a level counts
      Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch();
      World->Run(1);
      std::vector<std::string> open;
      for (const char* id : {"SuperPowerUnlockedPopup", "RateUs_PopUp", "TeamUnlockedTutorialPopup"})
        if (IsOpen(id)) open.push_back(id), UIFrameHelper::UIFrame->CloseWindow(id);
      EXPECT_EQ(open, flow == 0 ? expected : std::vector<std::string>()) << level;
      World->Run(1);
    }
  }
  using enum SuperPowerType;
  // Three powers for the levels 12, 16 and 17: none is lost or announced twice, although one had
  // to wait.
  EXPECT_THAT(announced, ElementsAre(TileBreaker, RowBreaker, ColumnBreaker));
}

TEST_F(TutorialsTest, APowerThatWasUnlockedWhenTheGameClosedIsAnnouncedAtTheNextStart) {
  BeginAtLevel(11);
  // Raises the level to 12, where a power is unlocked, and quits before the home page could
  // announce it.
  GlobalSaveData::IncrementLevel();
  Do("quit");
  for (const bool isMissed : {true, false}) {
    // The second round kills the game without quitting it, and the popup must stay away all the
    // same.
    Kill();
    ASSERT_TRUE(Begin());
    EXPECT_EQ(WaitFor("SuperPowerUnlockedPopup"), isMissed);
  }
}

TEST_F(TutorialsTest, APlayerPastTheTeamUnlockIsLedToTheTeamPageAtTheNextFreeLevelAndFindsTheWayBack) {
  SetRemote("MetaActiveStepsForceOpenCount", "0");
  SetRemote("ProgressiveEventStartLevel", "23");
  // The window gets its first shape back, since the test changes it on the way.
  const auto restart = [this] {
    Do("quit");
    Kill();
    SetWindow({1080, 1920});
    ASSERT_TRUE(Begin());
  };
  BeginAtLevel(21);
  restart();
  EXPECT_EQ(Tutorials().TeamTutorialLevel, 22) << "the game was closed before the announcement";
  GlobalSaveData::_level = 22;
  restart();
  ASSERT_EQ(Tutorials().TeamTutorialLevel, 25) << "levels 23 and 24 belong to the progressive event";

  GlobalSaveData::_level = 25;
  Signals::Get<LevelChanged>().Dispatch();
  Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch();
  ASSERT_TRUE(WaitForTutorial("TeamUnlockedTutorialPopup"));
  SetWindow({768, 1024});  // which moves the tab
  World->Run(0.1);
  Obey();
  World->Run(1);
  EXPECT_THROW(Do("tap MenuPanel/play"), std::runtime_error) << "the team page is shown";
  Do("tap tab2");
  World->Run(1);
  Do("tap MenuPanel/play");
  EXPECT_TRUE(WaitFor("LevelStartPopup_WinStreak_Variant_New"));

  // The tutorial has been shown by now, so no level may be planned for it, whichever server the
  // player enters.
  for (const char* server : {"https://first.test", "https://other.test"}) {
    SaveManager::EnterServer(server);
    restart();
    EXPECT_EQ(Tutorials().TeamTutorialLevel, 0) << server;
  }
  // Either of the two flags is enough: with the first one cleared, the one in the team data alone
  // keeps the tutorial away.
  TutorialSaveData::_isTeamTutorialShown = false;
  TeamSaveData::_isTutorialShown = true;  // as an older build has saved it
  restart();
  EXPECT_EQ(Tutorials().TeamTutorialLevel, 0);
}

TEST_F(TutorialsTest, ALandingStepAfterTheCutSceneStartsWhenTheCutSceneCloses) {
  using enum MetaSceneLandingStepType;
  BeginAtLevel(1);
  // Replaces the landing steps and lets the manager look at them at once, without a restart of the
  // game.
  const auto land = [](std::vector<MetaSceneLandingStepType> steps) {
    MetaSceneLandingConfiguration::ResetStaticVariables();
    MetaSceneLandingConfiguration::metaSceneLandingStepTypes = std::move(steps);
    TutorialManager::CheckForMetaLandingTutorial();
  };
  land({CutScene, MetaTutorialForceEnter, ForceBuyMetaStep1, ForcePressLevel1});
  ASSERT_TRUE(WaitFor("CutSceneWindow"));
  // The steps behind the cut scene have to wait, even though they are already in the list.
  EXPECT_EQ(OpenTutorial(), "");
  ASSERT_TRUE(World->RunUntil([] { return !IsOpen("CutSceneWindow"); }, 120));
  for (const char* step : {"TutorialPopup", "MetaSceneTaskPopup"}) {
    ASSERT_TRUE(WaitForTutorial(step));
    Obey();
  }
  ASSERT_TRUE(WaitFor("MetaSceneNotEnoughStarPopup"));
  Do("tap MetaSceneNotEnoughStarPopup/close");
  ASSERT_TRUE(WaitForTutorial("TutorialPopup"));
  EXPECT_EQ(Sentence(), "Let's play!");
  // Closes the last popup, so that the second list starts with no tutorial open.
  Signals::Get<RequestHideTutorial>().Dispatch();

  land({CutScene, LandIntoLevel1});  // a cut scene that was seen closes at once
  EXPECT_TRUE(WaitForTutorial(ForcedPopup));
  // Both steps are used up, so nothing is left to start when the player comes back to the home
  // page.
  EXPECT_EQ(MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType(), None);
}

TEST_F(TutorialsTest, TheProgressiveEventPointerLeadsToItsPopupAndStaysAwayWithoutABar) {
  // A fixed day keeps the result independent of the day on which the test runs.
  Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 6));
  BeginAtLevel(3);
  Signals::Get<RequestProgressiveRewardsTutorial>().Dispatch();
  World->Run(1);
  EXPECT_EQ(OpenTutorial(), "") << "the bar is not there at this level";
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());

  Do("debug level 28");
  Do("quit");
  Kill();
  SetWindow({1080, 2340});
  ASSERT_TRUE(Begin());
  World->Run(3);
  // The event's popup may have opened by itself at the start. It is closed first, so that finding
  // it open at the end proves that the pointer led there.
  UIFrameHelper::UIFrame->CloseWindow("ProgressiveEvent_PopUp", true);
  Signals::Get<RequestProgressiveRewardsTutorial>().Dispatch();
  ASSERT_TRUE(WaitForTutorial("TutorialPopup"));
  // Neither the back key nor the time away may remove the pointer, as Obey still needs it.
  Do("key back");
  Do("away 900000");  // the event of the bar ends meanwhile
  Obey();
  EXPECT_TRUE(WaitFor("ProgressiveEvent_PopUp"));
  EXPECT_EQ(OpenTutorial(), "");
}

TEST_F(TutorialsTest, TheBoosterTutorialLeavesTheStartPopupOpen) {
  BeginAtLevel(11);
  // Stores the level before the kill, so that the next start finds the player at level 11.
  SaveManager::SaveAll();
  Kill();  // the tutorial is planned at start-up
  ASSERT_TRUE(Begin());
  Do("tap MenuPanel/play");
  ASSERT_TRUE(WaitForTutorial("BoosterUnlockTutorialPopup"));
  Obey();
  World->Run(1);
  EXPECT_EQ(OpenTutorial(), "");
  EXPECT_TRUE(WaitFor("LevelStartPopup_WinStreak_Variant_New"));
}

TEST_F(TutorialsTest, TheWinStreakTutorialLeadsToItsExplanation) {
  SetRemote("WinStreakUnlockLevel", "13");
  BeginAtLevel(13);
  Do("tap MenuPanel/play");
  ASSERT_TRUE(WaitForTutorial("WinStreakUnlockTutorialPopup_New"));
  World->Run(1);
  // The key, the time away and the tap beside the target are all meant to have no effect. Only
  // Obey leads on to the explanation.
  Do("key back");
  Do("away 30");
  TapScreen({540, 100});
  Obey();
  EXPECT_TRUE(WaitFor("WinStreak_Info_PopUp_New"));
  EXPECT_EQ(OpenTutorial(), "");
  EXPECT_TRUE(TutorialSaveData::IsWinStreakTutorialShown());
}

TEST_F(TutorialsTest, EverySentenceHasATextThatFitsInTwoReadableLines) {
  BeginAtLevel(3);
  const TutorialManager& tutorials = Tutorials();
  std::vector<std::string> keys{tutorials.ForcedMechanicsInfos->comboLinkTranslationKey,
                                tutorials.ForcedMechanicsInfos->comboTapTranslationKey};
  // Each name that a level can use for a cell or a combo must lead to an entry with a sentence.
  // The keys themselves are gathered afterwards from the entries.
  for (const auto& [name, id] : ForcedMechanicTM::GetCellNames()) {
    const auto* info = FindTutorialInfo(tutorials.ForcedMechanicsInfos->infos, &ForcedMechanicsTutorialInfo::cellId,
                                        static_cast<PieceType>(id));
    ASSERT_TRUE(info) << name;
  }
  for (const auto& [name, id] : ForcedMechanicTM::GetComboNames()) {
    const auto* info = FindTutorialInfo(tutorials.ForcedSpecialComboMechanicsInfos->infos, &SpecialComboPieceInfo::type,
                                        static_cast<Game::SpecialPiece::SpecialComboPieceType>(id));
    ASSERT_TRUE(info) << name;
  }
  EXPECT_THAT(ForcedMechanicTM::GetCellNames(), testing::SizeIs(11));
  EXPECT_THAT(ForcedMechanicTM::GetComboNames(), testing::Contains(testing::Pair("RocketWithBomb", 4011)));
  for (const auto& info : tutorials.ForcedMechanicsInfos->infos) keys.push_back(info.TranslationKey);
  for (const auto& info : tutorials.ForcedSpecialMechanicsInfos->infos) keys.push_back(info.TranslationKey);
  for (const auto& info : tutorials.ForcedSpecialComboMechanicsInfos->infos) keys.push_back(info.TranslationKey);
  for (const auto& info : tutorials.SuperPowerTutorialInfos->infos)
    keys.insert(keys.end(), {info.translationKeyFirst, info.translationKeySecond});
  for (const auto& info : tutorials.LevelElementInfos->levelElementInfos) {
    keys.push_back(info.properties.TranslationKey);
    // This id has no cell name to be found by, so only its text is checked.
    if (info.cellId == static_cast<int>(NavigationType::TeleportIn)) continue;
    EXPECT_THAT(LevelElementInfos::GetCellNames(), testing::Contains(testing::Pair(testing::_, info.cellId)));
  }

  Engine::Label& label = *Engine::Templates::Find("screens/tutorials/parts/Bubble")
                              ->Copy(UIFrameHelper::GetUIFrameAnimContainer())
                              .Get<TutorialBubble>()
                              ->label;
  // With automatic sizing a long text would shrink until it fits. A fixed size of 46 makes the
  // number of lines tell whether it is too long.
  label.hasAutoSize = false;
  label.size = 46;
  for (const std::string& key : keys) {
    ASSERT_TRUE(Engine::Terms::Current().Has(key)) << key;
    label.text = Engine::Terms::Current().Text(key);
    // Puts a number with two digits in place of the parameter, brackets included: "Win {[N]} now"
    // has it at 4 to 8, so five characters are replaced and "Win 11 now" is measured.
    if (const auto open = label.text.find("{["); open != std::string::npos)
      label.text.replace(open, label.text.find("]}") + 2 - open, "11");
    EXPECT_LE(label.Lines().size(), 2u) << label.text;
  }
}

}  // namespace
