/*
 * Drives the level screens as the game does, by signals and game state, and reads what the player
 * would see: texts, colours, animations and open screens. Most tests start with Play(), which
 * loads a small level and enters gameplay, and then let World->Run() pass the time that flights,
 * flags and delays need. Expectations often stand just before and just after a moment, so changed
 * durations can fail them. Play() may be called again within a test to check what a new level
 * resets and what it leaves alone.
 */
#include "board/level/LevelManager.h"
#include "engine/assets/Templates.h"
#include "engine/objects/Objects.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "support/GameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/level/hud/BoardGameplayWindow.h"
#include "ui/manager/UIManager.h"
#include "ui/popups/BasePopupController.h"
#include "ui/popups/LoadingPopup.h"

using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::Ge;
using testing::Le;

namespace {

class LevelScreensTest : public GameTest {
 protected:
  LevelScreensTest() {
    Object::New("constants").Add<ConstantsManager>();  // or they depend on which tests ran before
    Engine::Templates::Find("board/Levels")->Copy();
    Engine::Templates::Find("screens/parts/Manager")->Copy();
    World->Run(0.5);
  }

  // Loads a level and announces gameplay, then waits 0.6 seconds so the screens can build. The
  // result belongs to the LevelManager and is the current level until the next Play(). Each
  // mission is a count and a code, such as 18_R.
  Level& Play(const std::string& missions, const std::string& difficulty = "N") {
    LevelJson json;
    json.id = "T1";
    json.difficulty = difficulty;
    json.boardSize = "8,8";
    json.maxMoveCount = 24;
    json.missions = missions;
    json.boardCellMetas = "64/X";
    json.defaultPieceWeights = "G:10,B:10,R:10";
    json.columnRules = "1,1,1,1,1,1,1,1";
    LevelManager::Instance()->GetLevelWithTestTxt(LevelJson::DeserializeLevelFromLevelJson(json));
    Signals::Get<GameStateChanged>().Dispatch(GameState::Menu, GameState::Gameplay);
    World->Run(0.6);
    return *LevelManager::Instance()->CurrentLevel();
  }
  // The count is changed before the signal goes out, so listeners find the new value in the
  // mission. A negative count adds to what is left.
  static void Collect(LevelMission& mission, int count) {
    mission.ChangeMissionCount(-count);
    Signals::Get<LevelMissionUpdate>().Dispatch(mission, false);
  }
  // Gives the state of one place in the mission panel: the tick image wins over the text, which
  // may still hold an old number.
  static std::string Shown(int mission) {
    const MissionItem& item = *MissionPanel::MissionItems.at(mission);
    return item.reachedTargetImageGo->IsActive() ? "done" : item.missionRemainingCountText->text;
  }
  // A screen that was never made counts as closed.
  static bool IsOpen(const std::string& screenId) {
    const UIScreen* screen = UIFrameHelper::UIFrame->FindScreen(screenId);
    return screen && screen->IsVisible();
  }
  // The screen must exist already, since the result of FindScreen() is used unchecked here, unlike
  // in IsOpen().
  template <class T>
  static T& Screen(const std::string& screenId) {
    return *UIFrameHelper::UIFrame->FindScreen(screenId)->GetObject().Get<T>();
  }
  static BoardGameplayWindow& Top() { return Screen<BoardGameplayWindow>("BoardGameplayWindow_Meta"); }
};

// A mission changes when what was collected lands: each flight shows the count it was sent with, the last the present
// one.
TEST_F(LevelScreensTest, MissionCountsChangeWhenThePiecesLand) {
  Level& level = Play("18_R,6_OB");
  LevelMission &hearts = *level.missions[0], &boxes = *level.missions[1];
  ASSERT_EQ(Shown(0), "18");
  Collect(hearts, 3);
  World->Run(0.3);
  // The first flight leaves with 15, the second 0.3 seconds later with 11. The change after it
  // makes 10 without a flight of its own.
  Collect(hearts, 4);
  hearts.ChangeMissionCount(-1);  // this change is not signalled
  EXPECT_EQ(Shown(0), "18");
  EXPECT_GT(MissionPanel::CurrentMissionAnimDelayAmount, 0);
  // Now 0.95 seconds have passed since the first flight left and 0.65 since the second, so one has
  // landed and the other has not.
  World->Run(0.65);
  EXPECT_EQ(Shown(0), "15");
  // The second flight was sent with 11, but as the last one it shows the present count, 10.
  World->Run(0.3);
  EXPECT_EQ(Shown(0), "10");

  Collect(boxes, 2);  // boxes have no flight
  EXPECT_EQ(Shown(1), "4");
  Collect(boxes, 4);
  EXPECT_EQ(Shown(1), "done");
  // A finished mission can be opened again: the tick goes and the number returns.
  Collect(boxes, -1);
  EXPECT_EQ(Shown(1), "1");
}

TEST_F(LevelScreensTest, MissionsOfOneLevelDoNotReachTheNext) {
  // A flight is still under way when the next level starts. Three seconds are enough for it to
  // land, and a late landing would alter one of the new numbers.
  Collect(*Play("18_R").missions[0], 3);
  Play("9_B,5_R,4_G");
  World->Run(3);
  EXPECT_EQ(MissionPanel::MissionItems.size(), 3u);
  // The texts are joined, so 9, 5 and 4 in the right order read as 954.
  EXPECT_EQ(Shown(0) + Shown(1) + Shown(2), "954");
}

TEST_F(LevelScreensTest, DestroyedInvadersCountAtOnceAndNewOnesAfterADelay) {
  LevelMission& invaders = *Play("5_OI").missions[0];
  const int count = invaders.Count();
  // Minus two means two new invaders. The old number stays for a moment and the higher one appears
  // within 0.1 seconds.
  Collect(invaders, -2);
  EXPECT_EQ(Shown(0), Engine::ToText(count));
  World->Run(0.1);
  EXPECT_EQ(Shown(0), Engine::ToText(count + 2));
  // A destroyed invader shows without any wait: two more and one less make count + 1.
  Collect(invaders, 1);
  EXPECT_EQ(Shown(0), Engine::ToText(count + 1));
}

TEST_F(LevelScreensTest, CountsAreDrawnOverFlyingPiecesUntilAScreenOpens) {
  LevelMission& hearts = *Play("18_R").missions[0];
  const Engine::Canvas& count = *MissionPanel::MissionItems[0]->missionRemainingCountCanvas;
  // The count stays on top for more than 2 but less than 2.7 seconds after a piece was sent.
  Collect(hearts, 1);
  World->Run(2);
  EXPECT_TRUE(count.OverridesSorting());
  World->Run(0.7);
  EXPECT_FALSE(count.OverridesSorting());
  Collect(hearts, 1);
  // Opening a panel ends the override at once, or the numbers would be drawn over the panel.
  UIFrameHelper::UIFrame->ShowPanel("TapToSkipPanel");
  EXPECT_FALSE(count.OverridesSorting());
}

TEST_F(LevelScreensTest, TheCharacterIgnoresRequestsAfterAWin) {
  using enum CharacterInGameSpineType;
  Play("18_R");
  const Engine::SkeletonGraphic& frog = *Top().characterInGameSpineController->skeleton;
  // Each step goes on from the animation the one before ended in. That is why the first Win is
  // played as WinFromScared, and why the Scared and Win after it change nothing: a win holds until
  // the next level.
  const struct {
    CharacterInGameSpineType Request;
    const char *AtOnce, *Later;
  } steps[] = {{None, "Wave", "Wave"},         {Wave, "Wave", "Idle"},   {Scared, "Scared", "ScaredIdle"},
               {Win, "WinFromScared", "Idle"}, {Scared, "Idle", "Idle"}, {Win, "Idle", "Idle"}};
  for (const auto& step : steps) {
    Signals::Get<RequestCharacterInGameAnimation>().Dispatch(step.Request);
    EXPECT_EQ(frog.Current().Name(), step.AtOnce);
    World->Run(2);
    EXPECT_EQ(frog.Current().Name(), step.Later);
  }
  // A new level lifts the block. The skeleton taken from the first level is still the one in use,
  // and from a calm state the win has its own animation.
  Play("18_R");
  Signals::Get<RequestCharacterInGameAnimation>().Dispatch(Win);
  EXPECT_EQ(frog.Current().Name(), "Win");
}

TEST_F(LevelScreensTest, TheLastMovesAreFlaggedButNotInABonusLevel) {
  const auto warn = [] {
    Signals::Get<ShowLast5MoveFlagRequestSignal>().Dispatch();
    Signals::Get<RequestInGameCharacterPanicAnimation>().Dispatch();
  };
  // Set before the level starts, because the text of the flag is expected to be ready right after
  // it, here in the singular.
  RemoteConfigs::LastMovesWarningCount = 1;
  Play("18_R");
  const Object& flag = *Top().last5MovesFlagTransform;
  EXPECT_EQ(Top().last5MovesText->text, "Last 1 move!");
  warn();
  World->Run(1.7);
  // The flag lasts between 1.7 and 2.2 seconds. A second request 1.7 seconds in restarts it,
  // otherwise it would be gone by 3.4 seconds.
  warn();
  World->Run(1.7);
  EXPECT_TRUE(flag.IsActive()) << "it has begun anew";
  World->Run(0.5);
  EXPECT_FALSE(flag.IsActive());
  warn();
  Signals::Get<MissionCompleted>().Dispatch();
  World->Run(0.3);
  EXPECT_FALSE(flag.IsActive());

  // The flag is raised just before the bonus level, so the level has to clear it as well as ignore
  // the request that follows.
  warn();
  Play("1_R", "B");
  warn();
  EXPECT_FALSE(flag.IsActive());
  EXPECT_EQ(Top().characterInGameSpineController->skeleton->Current().Name(), "Wave");
  EXPECT_TRUE(Top().rewardPanel->IsEnabled());
  EXPECT_FALSE(Top().missionPanel->IsEnabled());
}

TEST_F(LevelScreensTest, SpecialPiecesAddGoldAtTheLevelEnd) {
  Play("18_R");
  const InGameGoldCollectibleHud& gold = *Top().inGameGoldCollectibleHud;
  const std::pair<PieceType, int> cases[] = {{PieceType::RocketVertical, 1},
                                             {PieceType::Bomb, 3},
                                             {PieceType::Propeller, 5},
                                             {PieceType::ColorBlasterCoin, 0}};
  // Paying coin by coin or in one sum must lead to the same total. The amount grows from case to
  // case, so each compares with its own start, after five seconds for the coins to arrive.
  for (const bool isOneByOne : {true, false})
    for (const auto& [type, pay] : cases) {
      RemoteConfigs::MultipleGoldGainPerHitActive = isOneByOne;
      const auto before = gold.CurrentAmount();
      Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().Dispatch(4, type, Vec3());
      World->Run(5);
      EXPECT_EQ(gold.CurrentAmount() - before, pay) << static_cast<int>(type);
    }
}

TEST_F(LevelScreensTest, HidingTheOutOfMovesPanelDoesNotLoseTheLevel) {
  int losses = 0;
  // The listener counts any signal that the player gave up. Starting a level hides the panel,
  // which must not be taken for that choice.
  Signals::Get<UI::Panels::Board::LoseProgressQuitSignal>().AddListener(UIFrameHelper::UIFrame.Get(),
                                                                        [&] { ++losses; });
  UIFrameHelper::UIFrame->OpenWindow("OutOfMovePanel");
  Play("18_R");
  EXPECT_FALSE(IsOpen("OutOfMovePanel"));
  EXPECT_EQ(losses, 0);
}

TEST_F(LevelScreensTest, MovesWarnWhenFewAreLeft) {
  Play("18_R");
  MovePanel& moves = *Top().movePanel;
  // Tells whether the number is in the warning colour after the update.
  const auto look = [&](int left) {
    moves.UpdateView(left);
    return moves.remainingMoveCountText->color == moves.lessThanFiveMoveColor;
  };
  EXPECT_FALSE(look(0)) << "no warning is wanted";
  RemoteConfigs::LastMovesWarningCount = 5;
  // The limit itself belongs to the warning: 6 is calm, 5 warns. Going from 0 to 9 restores the
  // normal colour.
  EXPECT_FALSE(look(6));
  EXPECT_TRUE(look(5));
  EXPECT_TRUE(look(0));
  EXPECT_FALSE(look(9));
}

TEST_F(LevelScreensTest, CoinLanesStayOnTheScreen) {
  Play("18_R");
  // The second argument is how many lanes are wanted. Two are spread to 0 and 2, three fill 0 to
  // 2, and more have to share. With 1 or 6 as first argument one outer lane is dropped, and twenty
  // entries give a wrong lane many chances to show.
  const auto lanes = &BoardGameplayWindow::GetHudIndexes;
  EXPECT_THAT(lanes(4, 0), ElementsAre());
  EXPECT_THAT(lanes(4, 2), ElementsAre(0, 2));
  EXPECT_THAT(lanes(4, 3), ElementsAre(0, 1, 2));
  EXPECT_EQ(lanes(4, 5).size(), 5u);
  EXPECT_THAT(lanes(1, 20), Each(AllOf(Ge(1), Le(2))));
  EXPECT_THAT(lanes(6, 20), Each(AllOf(Ge(0), Le(1))));
}

TEST_F(LevelScreensTest, OnlyItsRequesterOrTheTimeoutClosesTheLoadingPopup) {
  const auto ask = [](const char* who) { Signals::Get<RequestLoadingPopup>().Dispatch(who); };
  const auto release = [](const char* who) { Signals::Get<RequestCloseLoadingPopup>().Dispatch(who); };
  // A asks twice and B asks in between, yet one release by A closes the popup: requests do not add
  // up, and B does not hold a popup that A opened.
  ask("A");
  ask("B");
  ask("A");
  EXPECT_TRUE(IsOpen("LoadingPopup"));
  release("A");
  EXPECT_FALSE(IsOpen("LoadingPopup"));
  release("B");
  ask("C");
  // Nobody releases C, so the popup closes by itself after about eight seconds and forgets its
  // requester too.
  World->Run(7.9);
  EXPECT_TRUE(IsOpen("LoadingPopup"));
  World->Run(0.3);
  EXPECT_FALSE(IsOpen("LoadingPopup"));
  EXPECT_TRUE(LoadingPopup::LoadingRequesters.empty());
}

TEST_F(LevelScreensTest, InputIsBlockedWhileAnyReasonIsHeld) {
  // Sends one change and gives back whether input is allowed right after it.
  const auto change = [](const char* who, bool blocks) {
    Signals::Get<UIManagerChangeUserInputBlocking>().Dispatch(who, blocks);
    return UIFrameHelper::CanUserGiveInput();
  };
  EXPECT_FALSE(change("X", true));
  EXPECT_FALSE(change("X", true)) << "once is enough";
  EXPECT_FALSE(change("Y", true));
  EXPECT_FALSE(change("X", false));
  EXPECT_TRUE(change("Y", false));
  // Releasing a reason that is not held does no harm.
  EXPECT_TRUE(change("Y", false));
  EXPECT_FALSE(change("Z", true));
  // This name is a command, not a reason: it drops all that is held, here Z, even though it is
  // sent with true.
  EXPECT_TRUE(change("RemoveAllReasons", true));
}

TEST_F(LevelScreensTest, PopupSkinsFollowTheDifficulty) {
  BasePopupController& frame = *Engine::Templates::Find("screens/parts/Popup")->Copy().Get<BasePopupController>();
  // The level has to be started before Show(), since the skin comes from the difficulty of the
  // current level. The calls build on each other: CI has no skin of its own and keeps the one VH
  // left.
  const auto skinOf = [&](const std::string& difficulty, bool isForcedNormal) {
    Play("18_R", difficulty);
    frame.Show(isForcedNormal, "text", false);
    return frame.backgroundImage->sprite == frame.veryHardLevelBgSprite ? "very hard"
           : frame.backgroundImage->sprite == frame.hardLevelBgSprite   ? "hard"
                                                                        : "normal";
  };
  EXPECT_STREQ(skinOf("H", false), "hard");
  EXPECT_STREQ(skinOf("VH", false), "very hard");
  EXPECT_STREQ(skinOf("CI", false), "very hard") << "it keeps what it has";
  EXPECT_STREQ(skinOf("VH", true), "normal");

  const Engine::RectTransform& body = frame.ContainerRectTransform();
  const float height = body.Height(), y = body.AnchoredY();
  // The body grows by 100 and moves down by half of that, which leaves its top edge in place if
  // the pivot is in the middle. The single button layout takes both changes back.
  frame.ArrangeContainerLengthForDoubleButton(100);
  EXPECT_EQ(body.Height(), height + 100);
  EXPECT_EQ(body.AnchoredY(), y - 50);
  frame.ArrangeContainerLengthForSingleButton();
  EXPECT_EQ(body.Height(), height);
  EXPECT_EQ(body.AnchoredY(), y);
}

TEST_F(LevelScreensTest, TheOutOfMovesBannerWaitsForTheLongestDelay) {
  Play("18_R");
  const auto outOfMoves = [] {
    Signals::Get<BoardStateChanged>().Dispatch(BoardState::UserControl, BoardState::OutOfMove);
  };
  // The longer delay wins although it came first: nothing at 1.9 seconds, the banner at 2.4.
  // Neither the last value nor the sum of 3 would fit both checks. The panel follows when the
  // banner has gone.
  Signals::Get<SetOutOfMovePanelDelay>().Dispatch(2);
  Signals::Get<SetOutOfMovePanelDelay>().Dispatch(1);
  outOfMoves();
  World->Run(1.9);
  EXPECT_FALSE(IsOpen("OutOfMoveFlag"));
  World->Run(0.5);
  EXPECT_TRUE(IsOpen("OutOfMoveFlag"));
  EXPECT_FALSE(IsOpen("OutOfMovePanel"));
  World->Run(2);
  EXPECT_FALSE(IsOpen("OutOfMoveFlag"));
  EXPECT_TRUE(IsOpen("OutOfMovePanel"));

  Play("18_R");
  // The next level starts while the banner is on its way, and three seconds would be enough for
  // the panel to follow it.
  outOfMoves();
  World->Run(0.5);
  Play("18_R");
  World->Run(3);
  EXPECT_FALSE(IsOpen("OutOfMovePanel")) << "the banner was cut short by the next level";

  Play("18_R");
  outOfMoves();
  // Finishing the delayed calls of the level at once must not bring up the banner that was waiting
  // among them.
  MicroDelayedCall::FinishGroupInstantly(LevelManager::LevelUniqueId);
  World->Run(1);
  EXPECT_FALSE(IsOpen("OutOfMoveFlag")) << "that level is over";
}

TEST_F(LevelScreensTest, UnknownIndependentPanelIsLogged) {
  // A name without a panel is reported in the log and nothing else is expected to happen.
  Signals::Get<RequestIndependentUIShow>().Dispatch("Nothing", nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre("Invalid independent ui show request. UI name: Nothing"));
}

}  // namespace
