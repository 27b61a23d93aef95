/*
 * Drives the piggy bank popup from the state held by PiggyBankManager. Opening it fills in the
 * price, the texts, the bar, the heap and the figure without animation, then subscribes to changes
 * of the price and of the claimable state. A finished ad or purchase goes through UpdateAllUI
 * again, this time with tweens, so the display is always read back from the manager and not
 * computed here. Closing removes the subscriptions made on opening. A second, much smaller popup
 * at the end just closes itself.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "guidance/audio/AudioManager.h"
#include "sdk/core/save/SaveManager.h"
#include "store/ads/AdManager.h"
#include "store/piggy_bank/PiggyBankManager.h"
#include "store/piggy_bank/PiggyBankWidgets.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"

namespace {

// Shows the jar, sells it, and offers a rewarded ad that adds gold to it.
class PiggyBankPopup : public AWindowController<> {
 public:
  // Both buttons sell the same jar. They sit in two containers of which UpdateAllUI activates one,
  // so price and interactable state are written to both, and the one that appears later is already
  // right.
  Ref<IAPPriceButton> purchaseButtonInWithRewarded, purchaseButton;
  Ref<Object> buttonContainerWithRewarded, buttonContainer, bestValueGo;
  Ref<GenericButton> rewardedButton, closeButton;
  Ref<ImagedProgressBar> progressBar;
  Ref<PiggyBankObject> figure;
  Ref<Object> heap;  // the gold behind the figure, which rises from `emptyHeapY` to 0 as the jar fills
  float emptyHeapY = 0;
  Ref<Engine::Label> rewardedAmountText, progressText, maxText, miniPopupAmountText, descriptionText;
  std::vector<Ref<Engine::Label>> titleTexts;
  // The two reach texts carry a placeholder that UpdateDescText replaces with an amount, while the
  // title and the full text are shown as they are.
  Engine::LocalisedText titleKey, reachMinDescKey, reachMaxDescKey, fullDescKey;

  void On_BackgroundClickClose() override { Dismiss(ClickButtonNames::ExitButtonBackground); }

 protected:
  void AddListeners() override {
    for (IAPPriceButton* each : PriceButtons()) each->Button().Clicked.Add(this, &PiggyBankPopup::OnPurchaseClicked);
    rewardedButton->Clicked.Add(this, &PiggyBankPopup::ShowRewardedAd);
    closeButton->Clicked.Add(this, &PiggyBankPopup::OnCloseButtonClicked);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // The exchange returns the old value, so the save is requested on the first opening and
    // skipped on later ones.
    if (!std::exchange(PiggyBankSaveData::isAutoPopupShownForUnlock, true))
      SaveManager::SaveClassAtFrameEnd<PiggyBankSaveData>();
    for (const Ref<Engine::Label>& title : titleTexts) title->text = titleKey.Text();
    OnPiggyBankIAPInfoUpdated();
    // Instant, because a popup that has just opened has no earlier fill to animate from.
    UpdateAllUI(true);
    Piggy().OnIAPItemUpdated.Add(this, &PiggyBankPopup::OnPiggyBankIAPInfoUpdated);
    Signals::Get<PiggyBankClaimableChanged>().AddListener(this, &PiggyBankPopup::OnPiggyBankClaimableChanged);
  }

  void On_UIClose() override {
    // Piggy() dereferences the instance without a check, so a manager that is already gone has to
    // be tested for here.
    if (PiggyBankManager::Instance()) Piggy().OnIAPItemUpdated.Remove(this, &PiggyBankPopup::OnPiggyBankIAPInfoUpdated);
    Signals::Get<PiggyBankClaimableChanged>().RemoveListener(this, &PiggyBankPopup::OnPiggyBankClaimableChanged);
  }

 private:
  static PiggyBankManager& Piggy() { return *PiggyBankManager::Instance(); }
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::PiggyBankPopup, button);
  }
  std::array<IAPPriceButton*, 2> PriceButtons() const {
    return {purchaseButtonInWithRewarded.Get(), purchaseButton.Get()};
  }

  void OnPiggyBankIAPInfoUpdated() {
    for (IAPPriceButton* each : PriceButtons())
      each->SetButtonPrice(Piggy().IAPPrice(), Piggy().IAPCurrencyCode(), Piggy().IsClaimable());
  }

  void OnPiggyBankClaimableChanged(bool claimable) {
    for (IAPPriceButton* each : PriceButtons()) each->SetInteractable(claimable);
  }

  void UpdateAllUI(bool isInstant) {
    const std::int64_t amount = Piggy().CurrentPiggyBankAmount(), max = Piggy().BreakableAmountMax();
    // The figures come from the manager at the time of the call, so a change such as
    // AddRewardedAmount has to be made before UpdateAllUI.
    rewardedAmountText->text = Format("+{0}", Piggy().AddibleRvAmount());
    UpdateDescText();
    miniPopupAmountText->text = progressText->text = Engine::ToText(amount);
    maxText->text = Engine::ToText(max);
    // A maximum of 0 would divide by zero, so the bar then stays empty. With 1500 of 2000 the fill
    // is 0.75.
    ShowFill(max > 0 ? static_cast<float>(amount) / static_cast<float>(max) : 0, isInstant);
    // Init has to come before UpdateCoins, which compares the amount with the limits set here.
    figure->Init(Piggy().BreakableAmountMin(), max);
    figure->UpdateCoins(amount);
    // The ad is offered while the jar has room and the remote config allows it. A full jar
    // switches to the container without the ad button.
    const bool offersAd = amount < max && PiggyBankRemoteConfig::PiggyBankRewardedAdActive;
    buttonContainerWithRewarded->SetActive(offersAd);
    buttonContainer->SetActive(!offersAd);
    OnPiggyBankClaimableChanged(Piggy().IsClaimable());
    bestValueGo->SetActive(amount >= max);
  }

  void ShowFill(float fill, bool isInstant) {
    progressBar->SetFill(fill, isInstant);
    // With emptyHeapY at -200, a fill of 0.75 gives -50 and a full jar gives 0. The limit of 1
    // keeps the heap from rising above 0 when the amount exceeds the maximum.
    const float y = emptyHeapY * (1 - std::min(fill, 1.0f));
    // A tween from an earlier call would go on moving the heap and overwrite the new position.
    _heapTween.Kill();
    // The animated case borrows the duration and the ease of the bar, so that heap and bar move in
    // step.
    if (isInstant)
      heap->GetRect().SetAnchoredY(y);
    else
      _heapTween = Engine::Tweens::AnchorY(heap->GetRect(), y, progressBar->duration).SetEase(progressBar->ease);
  }

  void UpdateDescText() {
    const std::int64_t amount = Piggy().CurrentPiggyBankAmount();
    const std::int64_t min = Piggy().BreakableAmountMin(), max = Piggy().BreakableAmountMax();
    // With limits of 1000 and 3000, an amount of 400 asks for 1000, 1000 asks for 3000, and 3000
    // shows the full text. When both limits are equal the first text is skipped and the maximum is
    // named at once.
    if (amount < min && min != max)
      descriptionText->text = Engine::Replace(reachMinDescKey.Text(), "{[PIGGY_BREAKABLE_MIN]}", Engine::ToText(min));
    else if (amount < max)
      descriptionText->text = Engine::Replace(reachMaxDescKey.Text(), "{[PIGGY_BREAKABLE_MAX]}", Engine::ToText(max));
    else
      descriptionText->text = fullDescKey.Text();
  }

  void OnPurchaseClicked() {
    // Both buttons are disabled before the purchase starts, so a second tap can't start another.
    // UpdateAllUI later sets them from IsClaimable again.
    OnPiggyBankClaimableChanged(false);
    Piggy().Purchase({this, &PiggyBankPopup::OnPurchaseResult});
    SendClick(ClickButtonNames::FirstPurchase);
  }

  void OnPurchaseResult(const std::string& /*productId*/) {
    UpdateAllUI(false);
    UI_Close();
  }

  void ShowRewardedAd() {
    // An ad that was not watched to its end changes nothing. Otherwise the gold is added first,
    // because UpdateAllUI reads the new amount from the manager.
    const auto onFinished = [this](bool isWatched) {
      if (!isWatched) return;
      Piggy().AddRewardedAmount();
      UpdateAllUI(false);
      AudioManager::Play(Game::Audio::AudioEnum::GoldSpawn);
      Engine::Tweens::PunchScale(figure->GetObject(), {0.14f, -0.12f, 0}, 0.5f, 5, 1);
    };
    Signals::Get<RequestRewardedAd>().Dispatch({RewardedAdOrigin::piggy_bank_add_coin, ScreenId(), {this, onFinished}});
  }

  void OnCloseButtonClicked() { Dismiss(ClickButtonNames::ExitButton); }

  // Shared by the close button and the background, which differ just in the name sent to
  // analytics. A purchase closes the popup through UI_Close directly and so does not report a
  // dismissal to the manager.
  void Dismiss(const char* button) {
    UI_Close();
    Piggy().OnAutoUIDismissed();
    SendClick(button);
  }

  // Kept so that ShowFill can stop a movement that is still running.
  Engine::Tween _heapTween;

  BOOST_DESCRIBE_CLASS(PiggyBankPopup, (AWindowController<>),
                       (purchaseButtonInWithRewarded, purchaseButton, buttonContainerWithRewarded, buttonContainer,
                        rewardedButton, rewardedAmountText, closeButton, progressBar, figure, heap, emptyHeapY,
                        progressText, maxText, miniPopupAmountText, bestValueGo, titleTexts, titleKey, descriptionText,
                        reachMinDescKey, reachMaxDescKey, fullDescKey),
                       (), ())
};
ENGINE_COMPONENT(PiggyBankPopup);

const ScreenRoute PiggyBankRoute = ScreenRoute::Open<PiggyBankPopupRequested>("PiggyBankPopup");

// Announces a new, empty piggy bank. It is opened by its id; no part of the game's flow does so.
class NewPiggyBankPopup : public AWindowController<> {
 public:
  Ref<GenericButton> continueButton;

 protected:
  void AddListeners() override { continueButton->Clicked.Add(this, &NewPiggyBankPopup::UI_Close); }

 private:
  BOOST_DESCRIBE_CLASS(NewPiggyBankPopup, (AWindowController<>), (continueButton), (), ())
};
ENGINE_COMPONENT(NewPiggyBankPopup);

}  // namespace
