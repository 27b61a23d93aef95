/*
 * Drives the game by touches from its first start to the menu after level 20 and checks the
 * tutorial steps met on the way. PlayFirstLevels is the loop that three of the tests share: while
 * a tutorial is open it hands control to the callback, which has to move the game on, and
 * otherwise it answers popups, plays moves or lets time pass. The callbacks obey and record, touch
 * wrong things first, or kill the game and start it again. The remaining test leaves out the loop
 * and starts by debug command the levels that hold a board element not yet explained.
 */
#include <gmock/gmock.h>

#include <set>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/input/Script.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "engine/objects/Scenes.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialInfos.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "guidance/tutorials/kinds/LevelElementTutorial.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/scenes/MetaSceneSaveData.h"
#include "player/GlobalSaveData.h"
#include "support/TutorialTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

// A new player's first twenty levels, from the first start of the game.

namespace {

class NewPlayerTest : public TutorialTest {
 protected:
  static constexpr int LastLevel = 20;

  // Plays by touches until the menu is idle after the last level.
  void PlayFirstLevels(const std::function<void()>& onTutorial) {
    ASSERT_TRUE(BeginAsNewPlayer());
    // The bound turns a hang into a failure: 5000 rounds of pure waiting at 0.25 seconds are 1250
    // seconds of game time. A failed assertion in the callback only leaves the callback, so
    // HasFailure has to end the loop.
    for (int round = 0; round < 5'000 && !HasFailure(); ++round) {
      // Tutorials are asked for before the end condition, so a step that opens in the menu at
      // level 21 still reaches the callback.
      if (!OpenTutorial().empty())
        onTutorial();
      else if (GlobalSaveData::Level() > LastLevel && IsMenuIdle())
        return;
      else if (TutorialManager::IsRunning() || !UIFrameHelper::CanUserGiveInput() || !(AnswerPopup() || PlayOn()))
        World->Run(0.25);
    }
    // An earlier failure ends the loop and leads here too, so this message may follow another one
    // that tells the cause.
    FAIL() << "stuck at level " << GlobalSaveData::Level() << " in '" << OpenTutorial() << "'";
  }

  // Relies on the order of the GameState values: whatever is greater than Loading counts as
  // started. The kill tests call it again after Kill, when the level may already be above 1.
  bool BeginAsNewPlayer() {
    Engine::Scenes::Load(Engine::Scenes::Loading);
    return World->RunUntil([] { return GameStatus::CurrentGameState > GameState::Loading; }, 200);
  }

  // The level number is part of the key because a sentence can return: "Link 5 or more to make a
  // rocket" comes in level 2 and in level 10. A step without text gives just "2: ".
  static std::string Step() { return Format("{}: {}", GlobalSaveData::Level(), Sentence()); }

 private:
  static constexpr const char* StartPopup = "LevelStartPopup_WinStreak_Variant_New";

  // Taps the first active match that has a touchable point and then gives the game half a second
  // to react. Without such a match it returns false, and no time has passed.
  bool TapIfShown(const std::string& name) {
    for (const Object* button : Engine::FindActive(name))
      if (const std::optional<Vec2> point = Engine::TouchablePoint(*button)) {
        TapScreen(*point);
        World->Run(0.5);
        return true;
      }
    return false;
  }

  // Deals with one popup per call, the last active child of the layer. False means that none is
  // active, and only then does PlayFirstLevels go on to PlayOn.
  bool AnswerPopup() {
    const Object& popups = *UIFrameHelper::UIFrame->popupLayer;
    for (int i = popups.ChildCount(); i-- > 0;) {
      if (!popups.Child(i).IsActive()) continue;
      const std::string id = popups.Child(i).Name();
      // Counts as answered even if nothing could be tapped, so the general buttons and the blind
      // tap below are never tried on this popup.
      if (id == StartPopup) return TapIfShown(id + "/confirm") || true;
      // The order matters where a popup has several of these buttons: a reward is claimed rather
      // than closed.
      for (const char* button : {"/claim", "/close", "/continue", "/collect"})
        if (TapIfShown(id + button)) return true;
      TapScreen({540, 300});  // dialogues and rewards go on at a tap
      World->Run(0.5);
      return true;
    }
    return false;
  }

  // The rewards and what follows them come first.
  bool IsMenuIdle() {
    const auto isBusy = [] {
      return GameStatus::CurrentGameState != GameState::Menu || !UIFrameHelper::CanUserGiveInput() ||
             MenuRewardsManager::IsShowingAnyRewards() || !OpenTutorial().empty();
    };
    // Idle means free now and still free half a second later, which catches popups that open with
    // a delay. The call therefore uses up game time, except when the menu is busy at once.
    return !isBusy() && !World->RunUntil(isBusy, 0.5);
  }

  // Does one thing for the current screen: starts a level, leaves the success panel or makes one
  // move. False tells the caller that nothing was done and that time has to pass.
  bool PlayOn() {
    if (GameStatus::CurrentGameState == GameState::Menu) return IsMenuIdle() && TapIfShown("MenuPanel/play");
    if (IsOpen("GameSuccessPanel")) return TapIfShown("GameSuccessPanel/continue");
    if (BoardManager::Instance()->BoardState != BoardState::UserControl) return false;
    // Asked before each move, so the help arrives while one move is still left.
    if (MovesLeft() == 1) Do("debug moves 5");  // how hard the levels are is measured elsewhere
    AutoPlayer player(*World);
    player.Strategy = Strategies::ForTheMissions(6);
    return player.Move();
  }
};

// Adds the window size as a parameter. StubbornPlayerTest derives from the plain fixture instead,
// so its long runs are not repeated for each shape.
class NewPlayerInAWindowTest : public NewPlayerTest, public testing::WithParamInterface<Vec2Int> {};

TEST_P(NewPlayerInAWindowTest, FollowingTheHandAndTheArrowTeachesEverythingOnce) {
  SetWindow(GetParam());
  std::vector<std::string> steps;
  PlayFirstLevels([&] {
    // Recorded before Obey, which may close the step and so change its text.
    steps.push_back(Step());
    Obey();
  });

  // The reminder comes in whichever level the moves first run low.
  EXPECT_EQ(std::erase_if(steps, [](const std::string& step) { return step.ends_with("Keep an eye on your goals"); }),
            1u);
  // Removing and counting in one go demands the text exactly once in whatever level, and keeps it
  // out of the ordered list below.
  EXPECT_EQ(std::erase_if(steps, [](const std::string& step) { return step.ends_with("Make each one count!"); }), 1u);
  EXPECT_THAT(steps, testing::ElementsAreArray({"1: Drag to link 3 or more pieces of one colour",
                                                "1: Collect your goals to win the level",
                                                "2: You won a star! Use it to brighten up the town.",
                                                "2: ",  // the arrow at the first task
                                                "2: Ready for the next one?",
                                                "2: Link 5 or more to make a rocket",
                                                "2: Tap the rocket to clear its row",
                                                "4: Link 8 or more to make a bomb",
                                                "4: Tap the bomb to clear all around it",
                                                "6: Link 11 or more to make a colour blaster",
                                                "6: Tap the colour blaster. It clears all pieces of one colour!",
                                                "7: Link next to a box to break it",
                                                "9: Special pieces side by side go off together. Tap one!",
                                                "10: Link 5 or more to make a rocket",
                                                "10: Tap the rocket. Special pieces fill your propeller meter!",
                                                "10: The meter is full, so a propeller joins your board!",
                                                "10: Tap the propeller. It flies to what you need!",
                                                "11: Boosters give you special pieces right from the start!",
                                                "11: To pop a bubble, link the piece that is inside",
                                                "12: Tap the hammer. It hits any one tile!",
                                                "12: Now tap this box. It won't cost a move!",
                                                "14: Link pieces on the grass to mow it",
                                                "15: Tap the row rope. It clears a whole row!",
                                                "15: Now tap any tile of this row",
                                                "17: Tap the column rope. It clears a whole column!",
                                                "17: Now tap any tile of this column",
                                                "18: To break a coloured box, link its colour next to it",
                                                "19: Link pieces next to a cloud to blow it away",
                                                "21: Teams are open! Join one here and share lives"}));
  EXPECT_EQ(MetaSceneSaveData::CompletedTaskIds().size(), 1u);
  EXPECT_TRUE(TutorialSaveData::IsPlayButtonTutorialShown());
}

// Walks through the levels in order with the set of elements not yet explained. Only a level that
// holds one of them is started; its tutorial must then appear and leave none of its elements
// unexplained.
TEST_P(NewPlayerInAWindowTest, EveryBoardElementIsExplainedInTheLevelWhereItFirstAppears) {
  SetWindow(GetParam());
  ASSERT_TRUE(BeginAsNewPlayer());
  std::set<int> unseen;
  // Starts from the tutorial's own entries, so an entry whose element occurs in no level stays in
  // the set and fails the check at the end.
  for (const LevelElementInfo& info : Tutorials().LevelElementInfos->levelElementInfos) unseen.insert(info.cellId);
  LevelManager& levels = *LevelManager::Instance();
  for (int number = 1; number <= levels.GetLevelCount() && !unseen.empty(); ++number) {
    const std::string id = Format("DL{}", number);
    SCOPED_TRACE(id);
    std::set<int> items;
    for (const auto& cell : levels.GetCachedLevelForPoolDataCoverage(id)->boardCellMetas) {
      // An absent id becomes 0, which has an effect only if an entry has 0 as its cellId. Shield
      // types go into the same set and are compared with the same ids.
      items.insert({cell->pieceId.value_or(0), cell->obstacleId.value_or(0), cell->navigationId.value_or(0)});
      for (const ShieldInfo& shield : cell->shieldInfos) items.insert(static_cast<int>(shield.shieldType));
    }
    const auto isNew = [&](int item) { return unseen.contains(item); };
    if (std::none_of(items.begin(), items.end(), isNew)) continue;

    Do("debug start " + id);
    ASSERT_TRUE(WaitForTutorial("LevelElement"));
    // Copied before Obey, which may end the tutorial that owns the list. The cast throws if the
    // current tutorial is of another kind.
    const std::vector<int> shown =
        dynamic_cast<LevelElementTutorial&>(*Tutorials().GetCurrentTutorialBase()).ElementsToShow;
    Obey();
    if (!Tutorials().LevelTutorialQueue.empty()) {  // the first bonus level is explained after the first move
      ASSERT_TRUE(AutoPlayer(*World).Move());
      ASSERT_TRUE(WaitForTutorial("BonusLevelTutorialPopup"));
      Obey();
    }
    // The saved list and unseen are updated together, so the game and the test enter the next
    // level with the same elements counted as shown.
    Game::Common::AddRangeIfNotExists(TutorialSaveData::ShownLevelElementIds, shown);
    for (const int item : shown) unseen.erase(item);
    // If a level holds 5 and 9, both unseen, and its tutorial shows only 5, then 9 is still in the
    // set and the check fails.
    EXPECT_TRUE(std::none_of(items.begin(), items.end(), isNew)) << "a level explains only one element";
  }
  EXPECT_THAT(unseen, testing::IsEmpty());
  EXPECT_TRUE(TutorialSaveData::IsBonusLevelTutorialShown());
}

// Tests are named by width, as in Width810, so two shapes of equal width would clash.
INSTANTIATE_TEST_SUITE_P(Shapes, NewPlayerInAWindowTest,
                         testing::Values(Vec2Int(810, 1890), Vec2Int(1080, 1920), Vec2Int(1260, 1680)),
                         [](const auto& info) { return Format("Width{}", info.param.x); });

class StubbornPlayerTest : public NewPlayerTest {
 protected:
  // The length of the ordered list in the test above, without the two reminders that it counts
  // separately.
  static constexpr std::size_t StepCount = 29;

  // A link of other cells, single taps on other cells, the level's buttons, and a part of the right link.
  void TouchTheWrongThingsInALevel() {
    const std::vector<Vec2Int> wanted = Tutorials().TutorialCellLocations;
    const auto isWanted = [&](Vec2Int cell) { return Game::Common::Contains(wanted, cell); };
    // Drawn only if it shares no cell with the wanted ones. none_of is also true for an empty
    // link, hence the second condition.
    if (const std::vector<Vec2Int> link = AutoPlayer::FindLongestLink();
        std::none_of(link.begin(), link.end(), isWanted) && !link.empty())
      DrawCells(link);
    for (const auto& cell : {BoardUtils::AllBoardCells.front(), BoardUtils::AllBoardCells.back()})
      if (!isWanted(cell->Location())) TapCell(cell->Location());
    TapScreen({956, 144});  // the options
    if (!BoardManager::Instance()->SuperPowers.IsSelectionForced()) TapScreen({382, 148});
    // Leaves out the last cell. Of five wanted cells four are drawn, enough for an ordinary link
    // of three or more, yet the test expects no move to be spent.
    if (wanted.size() > 2 && !Tutorials().IsSingleTapTutorial) DrawCells({wanted.begin(), wanted.end() - 1});
  }

  // The focus goes between press and release, so the release arrives for a touch that began before
  // the interruption.
  void LoseFocusWhileTouching(Vec2 point) {
    Engine::Touches::Current().Press(point);
    World->Run(0.1);
    Do("away 30");
    Engine::Touches::Current().Release(point);
    World->Run(0.1);
  }
};

TEST_F(StubbornPlayerTest, WrongTouchesTheBackKeyAndLostFocusLeaveEveryStepPlayable) {
  std::set<std::string> steps;
  PlayFirstLevels([&] {
    const std::string id = OpenTutorial(), step = Step();
    SCOPED_TRACE(step);
    // One Obey must finish a step for good; a step that returns under the same level and text
    // fails here.
    ASSERT_TRUE(steps.insert(step).second) << "the step came again";
    const bool isInLevel = TutorialManager::IsRunning();
    const bool isOnlyText = id == "LevelElement" || id.find("Panel") != id.npos || id.starts_with("Booster");
    const int moves = MovesLeft();

    Do("key back");
    EXPECT_FALSE(IsOpen("GameQuitPopup") || IsOpen("BoardOptionsPopup"));
    Do("away 30");
    if (isInLevel) TouchTheWrongThingsInALevel();
    if (isInLevel && !Tutorials().TutorialCellLocations.empty())
      LoseFocusWhileTouching(AutoPlayer::PlaceOf(Tutorials().TutorialCellLocations.front()));
    if (!isInLevel && !isOnlyText)
      for (const Vec2 point : {Vec2(100, 90), Vec2(540, 1000), Vec2(990, 1840)}) TapScreen(point);

    EXPECT_EQ(MovesLeft(), moves);
    if (isOnlyText) {
      // Such a text gets no Obey. The wait also succeeds at once if the touches above have already
      // ended it.
      EXPECT_TRUE(World->RunUntil([&] { return OpenTutorial() != id; }, 9)) << "a text leaves by itself";
      return;
    }
    // Obey may only follow if the very same step is still open after all the wrong input.
    ASSERT_EQ(Step(), step);
    Obey();
  });
  EXPECT_GE(steps.size(), StepCount);
}

TEST_F(StubbornPlayerTest, TheGameGoesOnAfterItWasKilledOrClosedAtEveryStep) {
  std::set<std::string> steps;
  PlayFirstLevels([&] {
    // The step is noted before the kill, so when it returns after the restart it is obeyed instead
    // of killed again, and the run advances.
    if (!steps.insert(Step()).second) return Obey();
    World->Run(1.5);
    // Alternates the two endings: the first, third and fifth new step quit before the kill, the
    // second and fourth are killed outright.
    if (steps.size() % 2) Do("quit");
    Kill();
    SetWindow({1080, 1920});
    ASSERT_TRUE(BeginAsNewPlayer());
    if (GlobalSaveData::Level() > 1) Do("debug lives 5");  // each level that was left cost one
  });
  // The first task, the pointer at the play button and the move reminder only follow a step that was finished.
  EXPECT_GE(steps.size(), StepCount - 3);
}

TEST_F(StubbornPlayerTest, TheGameGoesOnAfterItWasKilledAtTheStepsThatFollowAnotherOne) {
  std::set<std::string> killedAt;
  PlayFirstLevels([&] {
    const std::string id = OpenTutorial();
    const bool followsAnother = id == "MovePanelTutorialPopup" || id == "MetaSceneTaskPopup";
    // All other steps are obeyed, because these two appear only after a finished step. Each is
    // killed once and obeyed when it comes again.
    if (!followsAnother || !killedAt.insert(id).second) return Obey();
    Kill();
    SetWindow({1080, 1920});
    ASSERT_TRUE(BeginAsNewPlayer());
  });
  EXPECT_EQ(killedAt.size(), 2u);
}

}  // namespace
