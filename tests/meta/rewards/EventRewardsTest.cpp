/*
 * Plays the rewards that fly to event buttons and fill progress bars, and checks the exact order
 * of what they report. A test registers a source or a fake view, shows reward data, lets the
 * game's time run, and compares the words collected in Events. The word "complete" marks the end
 * of a show and is expected once for each, also when the show is interrupted or its button is
 * gone. Taking the events empties the list, so each comparison covers only what happened since the
 * one before.
 */
#include "RewardsTest.h"
#include "board/level/LevelManager.h"
#include "engine/assets/Templates.h"
#include "engine/data/EnumWords.h"
#include "events/framework/AEventButton.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/controllers/IProgressiveEventRewardView.h"
#include "meta/rewards/floating/AFloatingRewardControllerBase.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "ui/menu/home/MainMenuPanel.h"
#include "ui/menu/pager/MainMenuPages.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Stands in for the event's progress view and writes each call into the test's own list, so that
// calls to the view and signals appear in one order. It never ends an animation by itself: the
// test does that through EndAnimation.
class FakeProgressiveView : public Tracked, public IProgressiveEventRewardView {
 public:
  // The rewards find the view through the static Current, so constructing the fake is enough to
  // install it.
  explicit FakeProgressiveView(std::vector<std::string>& events) : _events(events) { Current = this; }

  void AnimateProgress(EventMissionType, int amount, float, const Action<>& onComplete) override {
    _events.push_back(Format("progress {}", amount));
    // Kept instead of called, so the test can look at the state before the animation ends.
    // AnimateFromCenter uses the same member, and the later call replaces the earlier one.
    EndAnimation = onComplete;
  }
  void HideProgress() override { _events.push_back("hide progress"); }
  void AnimateFromTarget(EventTypeAmount reward) override { _events.push_back(Format("offer {}", reward.Amount)); }
  void AnimateFromCenter(EventTypeAmount nextReward, const Action<>& onComplete) override {
    _events.push_back(Format("next {}", nextReward.Amount));
    EndAnimation = onComplete;
  }
  void HideReward() override { _events.push_back("hide reward"); }

  Action<> EndAnimation;

 private:
  std::vector<std::string>& _events;
};

class EventRewardsTest : public RewardsTest {
 protected:
  // Static because the callbacks in Earned capture nothing. It keeps its value from one test to
  // the next, so a test that depends on the amount sets it first.
  static inline int Gain = 0;
  static constexpr FloatingRewardSource::Callbacks Earned{[] { return true; }, [] { return Gain; },
                                                          [] {
                                                            return FloatingRewardSource::DifficultyGains{1, 2, 4};
                                                          }};

  static AFloatingRewardControllerBase& AddButton(const std::string& kind) {
    Object& home = MainMenuPanel::Instance()->GetObject();
    // The copy becomes a child of the home panel and takes over its layer.
    Object& button = Engine::Templates::Find("rewards/floating/" + kind)->Copy(&home);
    button.SetLayer(home.Layer(), true);
    return *button.Get<AFloatingRewardControllerBase>();
  }
  void ShowFloating(MenuRewardsType type, bool isWon = true) {
    Show({std::make_shared<FloatingRewardsData>(type, 1, isWon)});
  }
  static void Interrupt() { Signals::Get<RequestMenuRewardsInterrupt>().Dispatch(); }

  // Steps until no icon of the controller has been out for a second, and counts how many have landed.
  int CountIcons(const AFloatingRewardControllerBase& controller) {
    // Counts each drop in the number of children as landings. With 0, 2, 3, 1 and 0 icons in
    // successive frames, the drops are 2 and 1, so 3 have landed. Icons that are removed before
    // the first step are not counted.
    int landed = 0, out = 0;
    for (int quietFrames = 0; quietFrames < 60;) {
      Wait(1.0 / 60);
      const int now = controller.itemsParent->ChildCount();
      landed += std::max(out - now, 0);
      out = now;
      // Any icon starts the second of quiet again, so a pause between two groups of icons does not
      // end the count early. Without icons the result is 0 after 60 frames.
      quietFrames = now == 0 ? quietFrames + 1 : 0;
    }
    return landed;
  }
};

TEST_F(EventRewardsTest, EachFloatingKindFliesItsGainAndCompletesOnce) {
  using enum MenuRewardsType;
  // Icons and Counter are separate because an icon can stand for more than one: a gain of 30 flies
  // as 5 icons but reads "+30". Signals lists what must come before "complete".
  const struct {
    const char* Template;
    MenuRewardsType Type;
    int Gain, Icons;
    std::string Counter;
    std::vector<std::string> Signals;
  } cases[] = {{"RushEvent", RushEventProgress, 30, 5, "+30", {}},
               {"BadgeRace", BadgeRaceEventProgress, 3, 3, "+3", {"badge"}},
               {"TeamBattle", TeamBattleEventProgress, 0, 4, "+4", {}},
               {"TeamProgressive", TeamProgressiveEventProgress, 0, 4, "+4", {}},
               {"JourneyPass", JourneyPassEvent, 0, 3, "+3", {"pass"}},
               {"PiggyBank", PiggyBank, 2, 2, "", {"piggy"}},
               {"PiggyBank", PiggyBank, 0, 0, "", {}},
               {"TriplePlane", TriplePlaneEvent, 9, 1, "", {"planes"}},
               {"DoubleColorBlaster", DoubleColorBlasterEvent, 9, 1, "", {"blasters"}},
               {"WinStreak", WinStreakEvent, 9, 1, "", {}},
               {"LevelRace", LevelRace, 9, 1, "", {}}};
  // Selects the 4 of the gains 1, 2 and 4 in Earned, which is why the team events expect "+4"
  // while Gain is 0.
  LevelManager::SetLastWonLevelDifficulty(LevelDifficulty::VH);
  Note<PiggyBankMenuAnimationEnded>("piggy");
  Note<RequestUpdateButtonProgressTriplePlaneEvent>("planes");
  Note<RequestUpdateButtonProgressDoubleColorBlasterEvent>("blasters");
  // The show waits for this callback, so a listener that did not call done would keep "complete"
  // from coming.
  Signals::Get<RequestShowBadgeRaceButtonMultiplierAnim>().AddListener(this, [this](bool, int, const Action<>& done) {
    Events.push_back("badge");
    done();
  });
  // The real button would answer first.
  MainMenuPanel::GetEventButton(KnotwellEventType::JourneyPassEvent)->GetObject().DestroyNow();
  Signals::Get<JourneyPassEventButtonEarnAnimationRequested>().AddListener(this, [this](const Action<>& done) {
    Events.push_back("pass");
    done();
  });
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Template);
    // Lives for one row only, so the rows do not play each other's rewards and PiggyBank can be
    // registered a second time with a gain of 0.
    const FloatingRewardSource source(each.Type, Earned);
    const AFloatingRewardControllerBase& controller = AddButton(each.Template);
    Gain = each.Gain;
    ShowFloating(FloatingRewards);
    EXPECT_EQ(CountIcons(controller), each.Icons);
    EXPECT_EQ(controller.amountText->text, each.Counter);
    std::vector<std::string> expected = each.Signals;
    expected.push_back("complete");
    EXPECT_EQ(TakeEvents(), expected);
  }
}

TEST_F(EventRewardsTest, ALostLevelWaitsForTheMultiplierOfTheBadgeRace) {
  const FloatingRewardSource source(MenuRewardsType::BadgeRaceEventProgress, Earned);
  const AFloatingRewardControllerBase& controller = AddButton("BadgeRace");
  Action<> endMultiplier;
  Signals::Get<RequestShowBadgeRaceButtonMultiplierAnim>().AddListener(
      this, [&](bool, int, const Action<>& done) { endMultiplier = done; });
  Grant({{EventRewardType::DoubleBoosterTimed, 30}});
  ShowFloating(MenuRewardsType::BadgeRaceEventProgress, false);
  // Besides counting, this lets at least a second pass, so the empty list below shows that the
  // reward is really waiting and not just slow.
  EXPECT_EQ(CountIcons(controller), 0);
  EXPECT_THAT(Events, IsEmpty());
  endMultiplier();
  EXPECT_THAT(Events, ElementsAre("complete"));
}

TEST_F(EventRewardsTest, TheBoostShowsTwoHalvesAndCanBeHiddenInEveryPhase) {
  const FloatingRewardSource source(MenuRewardsType::RushEventProgress, Earned);
  const AFloatingRewardControllerBase& controller = AddButton("RushEvent");
  // The boost is itself a reward with a show. It has to finish, and its events are dropped, before
  // the floating rewards are measured.
  Show(Grant({{EventRewardType::DoubleBoosterTimed, 30}}));
  ASSERT_TRUE(WaitForRewards());
  TakeEvents();
  // An odd gain shows the rounding: the first half is 3 icons and "+3", then 3 more icons bring
  // the counter to the full "+7".
  Gain = 7;
  const auto isShown = [&](int icons, const char* amount) {
    return controller.itemsParent->ChildCount() == icons && controller.amountText->text == amount;
  };

  ShowFloating(MenuRewardsType::FloatingRewards);
  ASSERT_TRUE(World->RunUntil([&] { return isShown(3, "+3"); }, 5));
  ASSERT_TRUE(World->RunUntil([&] { return isShown(6, "+7"); }, 5));
  EXPECT_EQ(CountIcons(controller), 6);
  EXPECT_THAT(TakeEvents(), ElementsAre("complete"));

  // Interrupts 14 shows, from 0.1 to 3.35 seconds after their start, to hit the flight of both
  // halves and the pauses around them.
  for (double seconds = 0.1; seconds < 3.5; seconds += 0.25) {
    SCOPED_TRACE(seconds);
    ShowFloating(MenuRewardsType::FloatingRewards);
    Wait(seconds);
    Interrupt();
    // A zero means that the interrupt removed the icons before the next frame. The second that
    // this takes would also reveal icons that start late.
    EXPECT_EQ(CountIcons(controller), 0);
    EXPECT_THAT(controller.GetObject().GetAllInChildren<Engine::Label>(), IsEmpty());
    EXPECT_THAT(MenuRewardsManager::Instance()->GetObject().GetAllInChildren<Engine::Graphic>(), IsEmpty());
    // The button may be interrupted in the middle of a bounce and must not stay enlarged.
    EXPECT_EQ(controller.GetTransform().LocalScale().x, 1);
    EXPECT_THAT(TakeEvents(), ElementsAre("complete"));
  }
}

TEST_F(EventRewardsTest, AButtonThatDisappearsDuringItsShowDoesNotHoldUpTheRewards) {
  const FloatingRewardSource source(MenuRewardsType::RushEventProgress, Earned);
  Gain = 7;
  for (const double seconds : {0.0, 0.3, 0.6}) {
    AFloatingRewardControllerBase& controller = AddButton("RushEvent");
    ShowFloating(MenuRewardsType::FloatingRewards);
    Wait(seconds);
    // Proves that the show is still running at this moment, so the "complete" below is caused by
    // the loss of the button.
    EXPECT_THAT(TakeEvents(), IsEmpty());
    controller.GetObject().Destroy();
    Wait(0.1);
    EXPECT_THAT(TakeEvents(), ElementsAre("complete")) << seconds;
  }
}

TEST_F(EventRewardsTest, ProgressEndsWhenTheBarHasFilled) {
  const auto progress = [](bool isAnimated) {
    return MenuRewardsDatas{std::make_shared<ProgressiveEventData>(MenuRewardsType::LevelEndProgressiveEvent, 12,
                                                                   EventMissionType::UseBomb, isAnimated)};
  };
  // Without a view there is nothing to animate, and the rewards must go on at once.
  IProgressiveEventRewardView::Current = nullptr;
  Show(progress(true), "no event");
  EXPECT_THAT(TakeEvents(), ElementsAre("no event"));

  FakeProgressiveView view(Events);
  Note<LevelEventProgressAnimFinished>("fill");
  Show(progress(true));
  view.EndAnimation();
  // The end of the flight starts the filling of the bar but does not complete the reward. That
  // takes OnFinishedFillAnim, raised next.
  EXPECT_THAT(TakeEvents(), ElementsAre("progress 12", "fill"));
  view.OnFinishedFillAnim.Raise();
  Show(progress(false));
  Interrupt();
  view.OnFinishedFillAnim.Raise();
  // The first "complete" belongs to the raise before the second show. That show is not animated,
  // so it has no "progress 12", and it completes once although it is both interrupted and told
  // that the bar has filled.
  EXPECT_THAT(TakeEvents(), ElementsAre("complete", "fill", "hide progress", "fill", "complete"));

  // The flight would cover another page of the menu.
  Show(progress(true));
  Signals::Get<MainMenuSelectedIndexChangedSignal>().Dispatch(MainMenuPages::Shop, true);
  EXPECT_THAT(TakeEvents(), ElementsAre("progress 12", "hide progress", "fill", "complete"));
  // The menu is still on the shop page, so this show skips the flight from the start.
  Show(progress(true));
  EXPECT_THAT(TakeEvents(), ElementsAre("hide progress", "fill", "complete"));
}

TEST_F(EventRewardsTest, AMissionRewardIsCollectedPlayedAndFollowedByTheNext) {
  const auto mission = [](std::optional<EventTypeAmount> next) {
    return MenuRewardsDatas{std::make_shared<ProgressiveEventEarnData>(
        MenuRewardsType::ProgressiveEventEarn, 1, EventTypeAmount{EventRewardType::RocketBooster, 2}, next)};
  };
  const EventTypeAmount gold{EventRewardType::Gold, 100};
  FakeProgressiveView view(Events);
  Note<RewardVisuallyFinished>("landed");
  Note<FinishedSingleProgressBarReward>("bar moves on");

  Show(mission(gold));
  view.OnCollect.Raise();
  // A second tap on the same reward must not collect it again: "landed" is expected once.
  view.OnCollect.Raise();
  Wait(2);
  // Only valid after the reward has landed, because the callback arrives with the call that shows
  // the next reward.
  view.EndAnimation();
  EXPECT_THAT(TakeEvents(), ElementsAre("offer 2", "landed", "next 100", "complete", "bar moves on"));

  Show(mission(std::nullopt));
  view.OnCollect.Raise();
  Wait(2);
  // With no next reward the view is hidden, and the bar moves on before "complete" instead of
  // after it.
  EXPECT_THAT(TakeEvents(), ElementsAre("offer 2", "landed", "hide reward", "bar moves on", "complete"));

  Show(mission(gold));
  view.OnCollect.Raise();
  Interrupt();
  // Gives a flight that survived the interrupt time to land, which would add "landed" or "next
  // 100" to the list.
  Wait(2);
  EXPECT_THAT(TakeEvents(), ElementsAre("offer 2", "hide reward", "bar moves on", "complete"));
}

}  // namespace
