/*
 * Checks the order in which menu rewards play, queue, complete and get interrupted, without any
 * real animation. The fixture registers a hand-operated controller per reward type with
 * MenuRewardsManager. A test then starts a pass through the level-end signals, or a request
 * through Show, and finishes controllers itself. Controllers, noted signals and completed requests
 * write into one shared Events list, so comparing that list also checks the order between them.
 */
#include "RewardsTest.h"
#include "board/level/LevelManager.h"
#include "engine/data/EnumWords.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "ui/framework/BasicWindowProperties.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A controller that completes when the test says so.
class ManualController : public MenuRewardControllerBase {
 public:
  using MenuRewardControllerBase::FinishController;

  // Points to the fixture's list. It has to be set before the first show, because OnShow and
  // OnHide use it without a null check.
  std::vector<std::string>* Events = nullptr;
  bool CompletesInsideShow = false;

 protected:
  void OnShow() override {
    Events->push_back(Format("{} {}", Engine::EnumName(cachedData->MenuRewardsType), cachedData->Amount));
    // The event is written before finishing: FinishController can start the next record inside
    // this call, and that record's event would otherwise come first.
    if (CompletesInsideShow) FinishController();
  }
  void OnHide() override { Events->push_back("hide " + Engine::EnumName(cachedData->MenuRewardsType)); }
};

// Holds the manual controllers and the helpers that play a level's end.
class RewardFlowTest : public RewardsTest {
 protected:
  using enum MenuRewardsType;

  void SetUp() override {
    RewardsTest::SetUp();
    // Relies on the enum running without gaps from 0 to PopupRewardEarn. ControllerOf uses the
    // same number as its index into _controllers, so the order of push_back matters.
    for (int type = 0; type <= static_cast<int>(PopupRewardEarn); ++type) {
      auto& controller = Object::New("controller").Add<ManualController>();
      controller.Events = &Events;
      MenuRewardsManager::Instance()->RegisterController(static_cast<MenuRewardsType>(type), controller);
      _controllers.push_back(&controller);
    }
    Note<MenuRewardsDataAnimationFinished>("finished");
    Note<OnMenuRewardsAreInterrupted>("interrupted");
  }

  ManualController& ControllerOf(MenuRewardsType type) { return *_controllers[static_cast<int>(type)]; }
  // With this set, a whole list plays within the call that starts it, so a test can read the
  // events without finishing controllers or waiting for frames.
  void CompleteAllInsideShow() {
    for (ManualController* controller : _controllers) controller->CompletesInsideShow = true;
  }
  // Uses HudRewardData for whatever type is asked for, which is enough here because
  // ManualController reads just the type and the amount.
  static std::shared_ptr<MenuRewardsData> Record(MenuRewardsType type, int amount = 1) {
    return std::make_shared<HudRewardData>(type, amount);
  }
  // Sets the level's gains first, since the signals that follow turn them into records.
  // OnMenuShown without a finished level before it plays nothing.
  static void ReturnFromLevel(bool isWon, int gold = 50, int stars = 1,
                              LevelDifficulty difficulty = LevelDifficulty::N) {
    LevelManager::SetLastWonLevelGoldGain(gold);
    LevelManager::SetLastWonLevelStarGain(stars);
    LevelManager::SetLastWonLevelDifficulty(difficulty);
    Signals::Get<MenuShownAfterLevelFinished>().Dispatch(isWon);
    Signals::Get<OnMenuShown>().Dispatch();
  }

 private:
  std::vector<ManualController*> _controllers;
};

// A zero gain leaves its record out, a lost level ignores the gold and stars that were set, and
// difficulty CI gives a PiggyBank record in place of the star, progressive and floating ones.
TEST_F(RewardFlowTest, TheWaitingListHoldsWhatTheLevelEarned) {
  const MenuRewardsHook hook(
      {.CanPlayStarAnimation = [] { return true; },
       .ProgressiveRecords = [] { return MenuRewardsDatas{Record(LevelEndProgressiveEvent, 7)}; }});
  const struct {
    bool IsWon;
    int Gold, Stars;
    LevelDifficulty Difficulty;
    std::vector<std::string> Results;
  } cases[] = {{true,
                50,
                2,
                LevelDifficulty::H,
                {"LevelEndStar 2", "Gold 50", "LevelEndProgressiveEvent 7", "FloatingRewards 1"}},
               {true, 0, 0, LevelDifficulty::N, {"LevelEndProgressiveEvent 7", "FloatingRewards 1"}},
               {true, 50, 2, LevelDifficulty::CI, {"Gold 50", "PiggyBank 1"}},
               {false, 50, 2, LevelDifficulty::N, {"BadgeRaceEventProgress 1"}}};
  CompleteAllInsideShow();
  // The binding copies the case, so the inserts below change the copy and not the const table.
  for (auto [isWon, gold, stars, difficulty, expected] : cases) {
    // The post record is requested before the pre record, yet Health must play first and TeamGift
    // last: the signal decides the place, not the order of the requests. The first case therefore
    // gives Health 1, LevelEndStar 2, Gold 50, LevelEndProgressiveEvent 7, FloatingRewards 1,
    // TeamGift 1, finished.
    Signals::Get<RequestAddPostWaitingMenuRewardsData>().Dispatch(Record(TeamGift));
    Signals::Get<RequestAddPreWaitingMenuRewardsData>().Dispatch(Record(Health));
    ReturnFromLevel(isWon, gold, stars, difficulty);
    expected.insert(expected.begin(), "Health 1");
    expected.insert(expected.end(), {"TeamGift 1", "finished"});
    EXPECT_EQ(TakeEvents(), expected);
  }
  Signals::Get<OnMenuShown>().Dispatch();
  EXPECT_THAT(Events, IsEmpty()) << "no level has ended";
}

TEST_F(RewardFlowTest, RecordsPlayOneAtATimeAndTheListEndsOnce) {
  ReturnFromLevel(true, 50, 0);
  Signals::Get<RequestAddPreWaitingMenuRewardsData>().Dispatch(Record(Health));  // waits for the next level
  EXPECT_THAT(TakeEvents(), ElementsAre("Gold 50"));
  // A tutorial ending in the middle of a pass must neither advance nor restart it. FloatingRewards
  // appears just once below, after Gold has finished.
  Signals::Get<ProgressiveRewardsTutorialFinished>().Dispatch();
  ControllerOf(Gold).FinishController();
  EXPECT_THAT(TakeEvents(), ElementsAre("FloatingRewards 1"));
  ControllerOf(FloatingRewards).FinishController();
  EXPECT_THAT(TakeEvents(), ElementsAre("finished"));
}

TEST_F(RewardFlowTest, EventPopupsComeFirstAndALevelStartDropsThePass) {
  // Static, so that the lambda below can use them without a capture.
  static std::shared_ptr<BasicWindowProperties> first, second;
  first = std::make_shared<BasicWindowProperties>();
  second = std::make_shared<BasicWindowProperties>();
  const MenuRewardsHook hook({.PopupsBeforeRewards = [] {
    // The empty entry in the middle has to be skipped, or the chain would stop before the second
    // popup.
    return std::vector<MenuRewardsHook::Popup>{
        {"WinStreak_Info_PopUp_New", first}, {}, {"WinStreak_Info_PopUp_New", second}};
  }});
  Note<RequestShowPopup>("popup");
  CompleteAllInsideShow();

  ReturnFromLevel(false);
  EXPECT_THAT(TakeEvents(), ElementsAre("popup"));
  first->CloseAction();
  // Closing the same popup twice must count once. A second count would pass over the popup that
  // has just opened and let the rewards start too early.
  first->CloseAction();
  EXPECT_THAT(TakeEvents(), ElementsAre("popup"));
  second->CloseAction();
  EXPECT_THAT(TakeEvents(), ElementsAre("BadgeRaceEventProgress 1", "finished"));

  ReturnFromLevel(false);
  // The level start drops the rest of the pass, so closing the first popup now brings neither the
  // second popup nor the rewards. The one event comes from the return itself.
  Game().StartGameplay();
  first->CloseAction();
  EXPECT_THAT(TakeEvents(), ElementsAre("popup"));
}

TEST_F(RewardFlowTest, OverlappingRequestsCompleteInAnyOrderAndABusyControllerQueues) {
  // A request with no records completes inside the call, so its event comes before those of the
  // later requests.
  Show({}, "empty");
  Show({Record(Gold, 1), Record(Health)}, "older");
  Show({Record(TeamGift), Record(Gold, 2)}, "newer");
  // Both requests start their records side by side, but Gold 2 has to wait because the Gold
  // controller is still busy with Gold 1. Once that finishes, "older" completes first and then
  // Gold 2 starts.
  EXPECT_THAT(TakeEvents(), ElementsAre("empty", "Gold 1", "Health 1", "TeamGift 1"));
  ControllerOf(Health).FinishController();
  ControllerOf(Gold).FinishController();
  EXPECT_THAT(TakeEvents(), ElementsAre("older", "Gold 2"));
  ControllerOf(Gold).FinishController();
  EXPECT_TRUE(MenuRewardsManager::IsShowingAnyRewards());
  ControllerOf(TeamGift).FinishController();
  EXPECT_THAT(TakeEvents(), ElementsAre("newer"));
  EXPECT_FALSE(MenuRewardsManager::IsShowingAnyRewards());
}

TEST_F(RewardFlowTest, ARecordWithoutControllerOrWithAnInterruptedOneCompletesAtOnce) {
  ControllerOf(Gold).Destroy();
  // An interrupted controller lets its record complete unshown. The second request below shows
  // that this no longer holds for the next record.
  ControllerOf(Health).ToggleInterrupted(true);
  Show({Record(Gold), Record(Health)});
  EXPECT_THAT(TakeEvents(), ElementsAre("complete"));
  EXPECT_THAT(TakeErrors(), ElementsAre("There is no controller for rewards of type Gold"));
  Show({Record(Health)});
  EXPECT_THAT(TakeEvents(), ElementsAre("Health 1"));
}

TEST_F(RewardFlowTest, AnInterruptionHidesEverythingAndCompletesRequestsNewestFirst) {
  ReturnFromLevel(true, 50, 0);
  Show({Record(Health)}, "older");
  // The Gold controller is still showing the level's 50, so this record is queued behind it. That
  // is why the interruption logs a single "hide Gold".
  Show({Record(Gold)}, "newer");
  TakeEvents();
  Signals::Get<RequestMenuRewardsInterrupt>().Dispatch();
  EXPECT_THAT(TakeEvents(), ElementsAre("hide Gold", "hide Health", "newer", "older", "interrupted"));
  EXPECT_FALSE(MenuRewardsManager::IsShowingAnyRewards());
}

TEST_F(RewardFlowTest, TappingHurriesOnlyBlockedRewardsAndALevelStartUndoesBoth) {
  const auto tapTenTimes = [this] {
    for (int i = 0; i < 10; ++i) Do("tap 540 700");
  };
  Do("debug level 2");
  ReturnFromLevel(true);
  Wait(0.1);
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput()) << "a tutorial follows the first level";
  Signals::Get<RequestMenuRewardsInterrupt>().Dispatch();
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());

  // A lost level does not block input here, so the taps must leave the time scale alone.
  ReturnFromLevel(false);
  tapTenTimes();
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
  EXPECT_EQ(Time::Scale(), 1);
  Signals::Get<RequestMenuRewardsInterrupt>().Dispatch();

  static int operated;
  operated = 0;
  const MenuRewardsHook::Callbacks event{.ShouldBlockMenuRewardsUI = [] { return true; },
                                         .OperateBeforeMenuRewardsShowing = [] { ++operated; }};
  // Two hooks share the callbacks: both are operated, giving 2, yet the scroll state below is
  // still switched off and on just once.
  const MenuRewardsHook firstEvent(event), secondEvent(event);
  std::vector<bool> scrollable;
  Signals::Get<MainMenuChangeScrollableStateRequest>().AddListener(this, [&](const std::string& reason, bool state) {
    if (reason == "ShowingReward") scrollable.push_back(state);
  });
  ReturnFromLevel(false);
  EXPECT_EQ(operated, 2);
  Do("tap 540 700");
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  EXPECT_EQ(Time::Scale(), 1) << "the menu is still moving in";
  Wait(0.5);
  // Taps count once the menu has settled. Ten of them bring the scale to about 1.5, which then
  // sinks slowly, to about 1.44 after the next wait.
  tapTenTimes();
  EXPECT_NEAR(Time::Scale(), 1.5, 0.01);
  Wait(2);
  EXPECT_NEAR(Time::Scale(), 1.44, 0.02);

  EXPECT_TRUE(StartLevel());
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_THAT(scrollable, ElementsAre(false, true));
}

TEST_F(RewardFlowTest, NothingWaitsForTheTaskPopupThatTheTutorialsOpen) {
  Do("debug stars 50");
  // The block is expected while tutorials are enabled and not when they are disabled, with the
  // same stars and the same won level.
  for (const bool areTutorialsDisabled : {false, true}) {
    TutorialManager::AreTutorialsDisabled = areTutorialsDisabled;
    ReturnFromLevel(true);
    EXPECT_EQ(MenuRewardsManager::ShouldBlockUIForOfflineCases(), !areTutorialsDisabled);
  }
}

}  // namespace
