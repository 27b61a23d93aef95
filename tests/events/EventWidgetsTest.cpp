/*
 * Checks what event widgets show: the Rush button from its teaser to its claimed prize, rewards
 * that fly up, and the reward widget with its tooltip. The tests run in the started game, change
 * the race state or call the widgets directly, and then read texts, children and positions. The
 * event data and the button are joined by signals, so a changed state shows only after its signal
 * has been dispatched.
 */
#include "engine/assets/Templates.h"
#include "events/framework/AEventButton.h"
#include "events/rush/RushEventSaveData.h"
#include "events/widgets/EventRewardWidget.h"
#include "events/widgets/EventUIUtils.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "support/LiveEventTest.h"
#include "ui/framework/UIFrame.h"

namespace {

class EventWidgetsTest : public LiveEventTest {
 protected:
  static Object& Layer() { return *UIFrameHelper::UIFrame->animContainer; }
  static AEventButton& RushButton() {
    // Nothing on this path is checked, so the menu has to be open before the button is looked up.
    return *UIFrameHelper::UIFrame->FindScreen("MenuPanel")->GetObject().Find("left/RushButton")->Get<AEventButton>();
  }
};

TEST_F(EventWidgetsTest, AButtonTeasesThenCountsDownAndThenOffersItsPrize) {
  SetRemote("FloatingForeshadowingActive", "true");
  SetRemote("RushEventAutoPopType", "0");
  // Level 29 is one below the level that the teaser names.
  ASSERT_TRUE(BeginAtLevel(29, Day(0)) && RestartAt(Day(0)));
  AEventButton& button = RushButton();
  EXPECT_EQ(button.explanationText->text, "Level 30");
  // A button that is still locked ignores the time it is given; the countdown appears only after
  // level 30 is reached.
  button.UpdateView(75);
  EXPECT_EQ(button.remainingTimeText->text, "");

  Do("debug level 30");
  EXPECT_EQ(button.explanationText->text, "Blaster Rush");
  EXPECT_EQ(button.GetFloatingEventButtonPriority(), 27);
  // A time that has already run out is shown as zero and not as a negative time.
  button.UpdateView(-5);
  EXPECT_EQ(button.remainingTimeText->text, "00:00");

  int signChanges = 0;
  Signals::Get<AEventButtonExclamationStateChanged>().AddListener(this, [&signChanges] { ++signChanges; });
  // Kept for comparison, since the claim state is recognised by its different text material.
  const auto plainMaterial = button.explanationText->material;
  RushRace().rushEventState = RushEventState::Finished;
  RushRace().rushEventJointDateTime = Time::Utc();
  Signals::Get<RushEventDataUpdated>().Dispatch();
  EXPECT_NE(button.explanationText->material, plainMaterial);
  EXPECT_EQ(button.claimStateFxParent->ChildCount(), 1);
  // The finished race alters the look of the button but must not report a change of its
  // exclamation mark.
  EXPECT_EQ(signChanges, 0);

  RushRace().SetRewardClaimed();
  Signals::Get<RequestRushEventButtonUpdateView>().Dispatch();
  EXPECT_FALSE(button.IsActive());
  // The effect has to go as well, or it would pile up with the one of the next prize.
  EXPECT_EQ(button.claimStateFxParent->ChildCount(), 0);
}

TEST_F(EventWidgetsTest, RewardsFlyUpInTurnAndTheirItemsAreReused) {
  ASSERT_TRUE(BeginAtLevel(5, Day(5)));
  Object& parent = Object::New("flights", &Layer());
  RewardAnimationItems pool;
  const auto item = Engine::Templates::Find<BaseRewardAnimationUIItem>("rewards/RewardItem");
  const std::vector<EventTypeAmount> rewards(3, {EventRewardType::DoubleBoosterTimed, 1800});
  for (int round = 0; round < 2; ++round) {
    // The items start 0.2 seconds apart. After 0.3 seconds the first two are in the air, at 0 and
    // 0.2, and the third is due at 0.4. All have landed when 1.6 seconds are over.
    EventUIUtils::PlayItemEarnAnimation(parent, {}, pool, *item, rewards, 1, 0.2f);
    World->Run(0.3);
    const auto flying = parent.GetAllInChildren<BaseRewardAnimationUIItem>();
    ASSERT_EQ(flying.size(), 2);
    // The reward holds 1800 seconds and the item shows minutes: 1800 / 60 = 30.
    EXPECT_EQ(flying[0]->Amount(), 30);
    EXPECT_LT(flying[0]->GetTransform().Position().x, -0.29f);
    EXPECT_GT(flying[1]->GetTransform().Position().x, 0.29f);
    World->Run(1.3);
    // Still 3 after the second round: the items of the first round were used again instead of
    // three more being made.
    EXPECT_EQ(pool.size(), 3);
  }

  auto& widget = *Engine::Templates::Find("events/RewardWidget")->Copy(&parent).Get<EventRewardWidget>();
  widget.SetData({EventRewardType::BombBooster, 2});
  // The second reward must replace the container of the first one, and the tooltip must belong to
  // the new reward.
  widget.SetData({EventRewardType::DoubleBoosterTimed, 30});
  EXPECT_EQ(widget.GetObject().GetAllInChildren<BaseRewardItemContainer>().size(), 1);
  widget.tooltipButton->Click();
  EXPECT_TRUE(WaitFor("DoubleBoosterTooltip"));
}

}  // namespace
