/*
 * Draws the piggy bank's home page button and its gold, either at once or as a count-up.
 * PiggyBankDataUpdated with history first shows the amount from before the last level, then waits
 * for PiggyBankMenuAnimationEnded to count up to the present one. While this is pending,
 * _useHistory keeps plain refreshes from showing the final number early. An update without history
 * drops the wait and the count-up and shows the present amount.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/tween/Tweens.h"
#include "events/framework/AEventButton.h"
#include "foundation/signals/OfferSignals.h"
#include "store/piggy_bank/PiggyBankManager.h"
#include "ui/menu/floating/HomePageElement.h"

namespace {

// The piggy bank's button on the home page. It counts up after a level's gold has flown into it.
class PiggyBankFloatingButton : public AEventButton {
 public:
  Ref<Object> iconGoldTransformAnimationStartTransform;
  Engine::LocalisedText goldText;

  IBaseEventManager* BaseEventManager() const override { return PiggyBankManager::Instance().Get(); }
  Object* GetAnimationStartTransform() override { return iconGoldTransformAnimationStartTransform.Get(); }

  void CheckAndHandleVisibility() {
    // The state before Show or Hide is kept so that ActiveStateChanged runs only on a real change.
    const bool wasActive = IsActive();
    Piggy().CanShowInMainMenu(EventButtonShowType::Normal) ? Show(EventButtonShowType::Normal) : Hide();
    UpdateView();
    if (wasActive != IsActive()) ActiveStateChanged();
  }

 protected:
  using AEventButton::UpdateView;

  void AddListeners() override {
    Signals::Get<PiggyBankDataUpdated>().AddListener(this, [this](bool useHistory) { UpdateView(useHistory); });
    // The manager may be created after the home page.
    MarketingSDK::RemoteConfig().WhenLoadingCompleted({this, [this] {
                                                         if (!PiggyBankManager::Instance()) return;
                                                         Piggy().OnIAPItemUpdated.Add(this,
                                                                                      &AEventButton::CheckForShow);
                                                       }});
  }

  void OnGenericButtonClicked() override {
    Signals::Get<PiggyBankPopupRequested>().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::PiggyBank);
  }

  void UpdateView() override {
    if (!Piggy().PiggyBankSaveItem()) return;
    PlayIdleSpineAnimation();
    if (_useHistory) return ArrangeClaimStateChanges(false);
    isInClaimState = Piggy().IsClaimable();
    ChangeExclamationSignState(isInClaimState);
    ShowAmount(Piggy().CurrentPiggyBankAmount());
  }

 private:
  static PiggyBankManager& Piggy() { return *PiggyBankManager::Instance(); }

  void ShowAmount(std::int64_t amount) {
    UpdateView(Engine::Replace(goldText.Text(), "{[PIGGY_BANK_AMOUNT]}", Engine::ToText(amount)));
  }

  void UpdateView(bool useHistory) {
    isInClaimState = false;
    if (!Piggy().Available()) return CheckForShow();  // the last purchase has closed the piggy bank
    // An earning that cannot be animated leaves the view and a pending count-up as they are.
    if (!Piggy().PiggyBankSaveItem() || (useHistory && !Piggy().CanPlayEarnAnimationAfterLevelFinished())) return;
    auto& animationEnded = Signals::Get<PiggyBankMenuAnimationEnded>();
    // The former wait and count-up are ended first, so that two updates in a row do not leave two
    // listeners or two tweens writing the same text.
    animationEnded.RemoveListener(this, &PiggyBankFloatingButton::PlayTextAnim);
    _countUp.Kill();
    _useHistory = useHistory;
    if (!useHistory) return UpdateView();
    animationEnded.AddListener(this, &PiggyBankFloatingButton::PlayTextAnim);
    // With 1200 in the jar and 200 from the last level, the text reads 1000 until the animation
    // has ended.
    ShowAmount(Piggy().CurrentPiggyBankAmount() - Piggy().LastLevelGainAmount());
  }

  void PlayTextAnim() {
    // One animation end starts one count-up; the next update with history registers again.
    Signals::Get<PiggyBankMenuAnimationEnded>().RemoveListener(this, &PiggyBankFloatingButton::PlayTextAnim);
    if (!Piggy().PiggyBankSaveItem()) return;
    if (!GetObject().IsActive()) {
      // An inactive button skips the count-up, and clearing the flag lets the next UpdateView show
      // the amount.
      _useHistory = false;
      return;
    }
    const int end = Piggy().PiggyBankSaveItem()->amount, start = end - Piggy().LastLevelGainAmount();
    _countUp = Engine::Tweens::To(
                   this, [start] { return start; }, [this](int shown) { ShowAmount(shown); }, end, 1)
                   .OnComplete(this, [this] {
                     // The flag is cleared first, since UpdateView would otherwise return before
                     // it refreshes the claim state and the amount.
                     _useHistory = false;
                     UpdateView();
                   });
  }

  bool _useHistory = false;  // a count-up is pending
  Engine::Tween _countUp;

  BOOST_DESCRIBE_CLASS(PiggyBankFloatingButton, (AEventButton), (iconGoldTransformAnimationStartTransform, goldText),
                       (), ())
};
ENGINE_COMPONENT(PiggyBankFloatingButton);

const HomePageElement PiggyBankButton({HomeSlot::RightColumn, "store/PiggyBankButton"});

}  // namespace
