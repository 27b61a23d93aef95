/*
 * Plays the two progressive event steps of the reward flow through the view that the event
 * provides. One controller sends a level's progress to the bar and finishes when the bar reports
 * that it has filled. The other waits for the player to collect a finished mission's reward, has
 * that reward played as a record of its own, and then brings in the next mission's reward. Both
 * take the current view when shown, finish at once without one, and drop their subscription to it
 * when hidden.
 */
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "guidance/haptics/HapticManager.h"
#include "meta/rewards/MenuRewardControllerBase.h"
#include "meta/rewards/RewardGrants.h"
#include "meta/rewards/controllers/IProgressiveEventRewardView.h"
#include "ui/menu/pager/MainMenuPages.h"

namespace {

// Flies a level's progress into the bar of the progressive event, and waits until the bar has filled.
class LevelEndProgressiveEventController : public MenuRewardControllerBase {
 public:
  // The flight darkens the whole screen, so it is left out on another page that the player has opened meanwhile.
  void OnCreated() override {
    MenuRewardControllerBase::OnCreated();
    Signals::Get<MainMenuSelectedIndexChangedSignal>().AddListener(this, [this](int page, bool) {
      _isAtHome = page == MainMenuPages::Home;
      if (!_isAtHome && IsShown()) Hide();
    });
  }

 protected:
  void OnShow() override {
    // Kept for the whole show, so that OnHide unsubscribes from the same view even if Current has
    // changed since.
    _view = IProgressiveEventRewardView::Current;
    if (!_view) return FinishController();
    // Subscribed before anything can start the fill, or a bar that fills at once would go
    // unnoticed. The listener removes itself, so one show finishes once.
    _fillListener = _view->OnFinishedFillAnim.Add(this, [this] {
      _view->OnFinishedFillAnim.Remove(_fillListener);
      FinishController();
    });
    if (!_isAtHome) return Hide();
    const ProgressiveEventData& data = DataAs<ProgressiveEventData>();
    // Without the flight only the signal is sent, and the listener above still waits for the bar.
    if (!data.ShouldPlayInitialAnimation) return FillBar();
    _view->AnimateProgress(data.EventMissionType, data.Amount, 0.25f, {this, [] { FillBar(); }});
  }

  void OnHide() override {
    if (_view) {
      _view->OnFinishedFillAnim.Remove(_fillListener);
      _view->HideProgress();
    }
    // The bar still has to fill when the flight is cut short. The listener is gone by now, so this
    // fill cannot finish the controller again.
    FillBar();
  }

 private:
  static void FillBar() { Signals::Get<LevelEventProgressAnimFinished>().Dispatch(); }

  Ref<IProgressiveEventRewardView> _view;
  Engine::Subscription _fillListener;
  bool _isAtHome = true;

  BOOST_DESCRIBE_CLASS(LevelEndProgressiveEventController, (MenuRewardControllerBase), (), (), ())
};
ENGINE_COMPONENT(LevelEndProgressiveEventController);

// Three kinds have records of their own, made from type and amount. Any other reward travels as
// the single entry of a board element record.
std::shared_ptr<MenuRewardsData> RecordOfMissionReward(EventTypeAmount reward) {
  switch (reward.EventRewardType) {
    case EventRewardType::Gold:
    case EventRewardType::UnlimitedHealthBooster:
    case EventRewardType::DoubleBoosterTimed:
      return Game::Common::Utils::GetMenuRewardsData(reward.EventRewardType, reward.Amount);
    default: return std::make_shared<BoardElementEarnData>(MenuRewardsType::BoardElementEarn, 0, std::vector{reward});
  }
}

// Lets the player collect the reward of a finished mission, plays that reward, and then shows the next mission's.
class ProgressiveEventEarnController : public MenuRewardControllerBase {
 protected:
  void OnShow() override {
    _view = IProgressiveEventRewardView::Current;
    if (!_view) return FinishController();
    // Subscribed before the animation starts, so that no collect is missed.
    _collectListener = _view->OnCollect.Add(this, &ProgressiveEventEarnController::OnCollect);
    _view->AnimateFromTarget(DataAs<ProgressiveEventEarnData>().FinishedMission);
  }

  void OnHide() override {
    if (_view) {
      _view->OnCollect.Remove(_collectListener);
      _view->HideReward();
    }
    // Sent with or without a view, so that a listener waiting for the end of this reward also
    // hears of an early hide.
    Signals::Get<FinishedSingleProgressBarReward>().Dispatch();
  }

 private:
  void OnCollect() {
    // Unsubscribing first keeps a second tap from requesting the same reward again.
    _view->OnCollect.Remove(_collectListener);
    HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonClick);
    Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(
        {RecordOfMissionReward(DataAs<ProgressiveEventEarnData>().FinishedMission)},
        WhileShown([this] { ShowNextReward(); }));
  }

  void ShowNextReward() {
    const std::optional<EventTypeAmount> next = DataAs<ProgressiveEventEarnData>().NextMission;
    // After the last mission there is nothing to bring in, and the view may have gone while the
    // collected reward played.
    if (!next || !_view) return Hide();
    _view->AnimateFromCenter(*next, WhileShown([this] {
      FinishController();
      Signals::Get<FinishedSingleProgressBarReward>().Dispatch();
    }));
  }

  Ref<IProgressiveEventRewardView> _view;
  Engine::Subscription _collectListener;

  BOOST_DESCRIBE_CLASS(ProgressiveEventEarnController, (MenuRewardControllerBase), (), (), ())
};
ENGINE_COMPONENT(ProgressiveEventEarnController);

}  // namespace
