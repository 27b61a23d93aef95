/*
 * Runs the popup from opening to reward display. Opening it copies the saved offer into the window
 * and starts the effects, and update signals either redraw it for a new product or close it when
 * the offer is over. A purchase goes out as a signal, and its callback leads through the success
 * popup to the reward bundle. That last step needs the window's own copy, because the save no
 * longer holds the offer by then.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/particles/ParticleGraphic.h"
#include "foundation/signals/OfferSignals.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/save/SaveManager.h"
#include "store/offers/limited/LimitedOfferUIHelper.h"
#include "store/offers/limited/LimitedTimeOffersEventManager.h"
#include "store/offers/limited/LimitedTimeOffersEventPopupProperties.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

// Shows and sells the running limited-time offer.
class LimitedTimeOffersEventPopup : public AWindowController<LimitedTimeOffersEventPopupProperties>,
                                    public LimitedOfferLayouts {
 public:
  std::vector<Ref<Engine::Label>> titleTexts, badgeTexts;
  Ref<Engine::Label> explanationText, costText;
  Ref<GenericButton> buyButton, closeButton;
  Ref<TimerWidget> timerWidget;
  Engine::LocalisedText menuRewardsTitleLocalizedString;
  Ref<Engine::ParticleGraphic> backgroundParticle, foregroundParticle, characterParticle;
  Ref<Engine::Image> diamondImage;

  void On_BackgroundClickClose() override { Leave(ClickButtonNames::ExitButtonBackground); }

 protected:
  void AddListeners() override {
    buyButton->Clicked.Add(this, &LimitedTimeOffersEventPopup::OnBuyButtonClicked);
    closeButton->Clicked.Add(this, [this] { Leave(ClickButtonNames::ExitButton); });
    // The manager sends this every second while an offer runs, so the handler has to be cheap when
    // nothing has changed.
    Signals::Get<LimitedTimeOffersEventDataUpdated>().AddListener(this, &LimitedTimeOffersEventPopup::OnOfferUpdated);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // The exchange gives back the old value, so the save is written at the first opening only.
    if (!std::exchange(LimitedTimeOffersEventSaveData::IsPopupEverOpened, true))
      SaveManager::SaveClassAtFrameEnd<LimitedTimeOffersEventSaveData>();
    // Opening needs a saved offer, since value() throws on an empty optional.
    ShowOffer(LimitedTimeOffersEventSaveData::limitedTimeOffersEventData.value());
    PlayParticles();
  }

  void On_UIClose() override { ResetParticles(); }

 private:
  static constexpr float DiamondAlpha = 0.55f;

  static LimitedTimeOffersEventManager& Manager() { return *LimitedTimeOffersEventManager::Instance(); }
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::LimitedTimeOfferPopup, button);
  }

  void ShowOffer(const LimitedTimeOffersEventData& offer) {
    _currentLimitedTimeOffersEventData = offer;
    // Cleared for each offer shown, or the flag of an earlier purchase would make OnOfferUpdated
    // ignore every update.
    _isBought = false;
    for (const Ref<Engine::Label>& title : titleTexts) title->text = offer.title;
    explanationText->text = offer.description;
    const auto& handler = Manager().IAPPurchaseHandler();
    // The badge from the handler's product data comes first. The text stored with the offer is
    // used if there is no handler or its badge gives no title.
    const std::string badge =
        StoreUtils::GetBadgeTitleFromContent(StoreUtils::GetFirstBadge(handler ? handler->IAPProductData() : nullptr))
            .value_or("");
    for (const Ref<Engine::Label>& text : badgeTexts) text->text = badge.empty() ? offer.badge : badge;
    StoreRewards::ShowOfferTimer(*timerWidget, offer.expireDateTime);
    costText->text = StoreUtils::GetIAPCostText(offer.iapProductMeta);
    LimitedOfferUIHelper::ArrangeRewards(*this);
  }

  // The buy button sells the saved offer, so the popup must not go on showing one that has ended or was replaced.
  void OnOfferUpdated() {
    // Granting clears the saved offer and announces it, which would close the popup before the
    // rewards are shown. The purchase check covers the time until the result, and _isBought the
    // time after it.
    if (!IsVisible() || _isBought || Manager().IsPurchasing()) return;
    if (!LimitedTimeOffersEventManager::IsOfferRunning()) return Dismiss();
    const LimitedTimeOffersEventData& saved = *LimitedTimeOffersEventSaveData::limitedTimeOffersEventData;
    // Only another product causes a redraw. The offer can be dereferenced here because a running
    // offer is always a saved one.
    if (saved.iapKeyInfo.androidKey != _currentLimitedTimeOffersEventData.iapKeyInfo.androidKey) ShowOffer(saved);
  }

  std::array<Engine::ParticleGraphic*, 3> Particles() const {
    return {backgroundParticle.Get(), foregroundParticle.Get(), characterParticle.Get()};
  }

  void PlayParticles() {
    // Stops what still plays, so the effects start from the beginning and no second tween works on
    // the diamond.
    ResetParticles();
    for (Engine::ParticleGraphic* particle : Particles()) {
      particle->GetObject().SetActive(true);
      particle->Play();
    }
    // Fades from the 0.55 just restored towards 0.1 and back, without end, until ResetParticles
    // kills it.
    _diamondTween = Engine::Tweens::Fade(*diamondImage, 0.1f, 2.5f).SetLoops(-1, Engine::LoopType::Yoyo);
  }

  void ResetParticles() {
    for (Engine::ParticleGraphic* particle : Particles()) {
      particle->StopAndClear();
      particle->GetObject().SetActive(false);
    }
    // Killed before the alpha is restored, or a running tween could overwrite it.
    _diamondTween.Kill();
    diamondImage->SetAlpha(DiamondAlpha);
  }

  void OnBuyButtonClicked() {
    const auto onComplete = [this](bool isSuccess) {
      // Set before anything else, as OnOfferUpdated tests it. A failure stores false, so the check
      // on the next line can still close or redraw the popup.
      _isBought = isSuccess;
      if (!isSuccess) return OnOfferUpdated();  // it may have ended meanwhile
      StoreRewards::ShowSuccessPopup({this, &LimitedTimeOffersEventPopup::ShowRewards});
    };
    Signals::Get<RequestLimitedTimeOffersEventIAPBuyOperation>().Dispatch(Properties().popupTriggerSource,
                                                                          {this, onComplete});
    // Sent for each press of the button, whatever the purchase comes to.
    SendClick(ClickButtonNames::FirstPurchase);
  }

  void ShowRewards() {
    // Closes without Dismiss, because the automatic popups are to go on through the
    // ResumeAutoPopups argument given to the bundle, not already at this point.
    UI_Close();
    ShowBundle(Game::Common::Utils::GetMenuRewardsDatas(_currentLimitedTimeOffersEventData.GetRewards(), true),
               StoreRewards::PurchaseLook(MenuRewardsAcquireType::ChestGold, menuRewardsTitleLocalizedString),
               StoreRewards::ResumeAutoPopups(Manager()));
  }

  void Dismiss() {
    UI_Close();
    // Tells the manager that the popup went without a purchase. Both the exit buttons and the end
    // of the offer come through here.
    Manager().OnAutoUIDismissed();
  }

  void Leave(const char* button) {
    Dismiss();
    SendClick(button);
  }

  LimitedTimeOffersEventData _currentLimitedTimeOffersEventData;  // The manager clears the saved one when it grants.
  bool _isBought = false;
  Engine::Tween _diamondTween;

  using Base = AWindowController<LimitedTimeOffersEventPopupProperties>;
  BOOST_DESCRIBE_CLASS(LimitedTimeOffersEventPopup, (Base, LimitedOfferLayouts),
                       (titleTexts, explanationText, badgeTexts, buyButton, closeButton, timerWidget, costText,
                        menuRewardsTitleLocalizedString, backgroundParticle, foregroundParticle, characterParticle,
                        diamondImage),
                       (), ())
};
ENGINE_COMPONENT(LimitedTimeOffersEventPopup);

const ScreenRoute LimitedOfferRoute =
    ScreenRoute::Open<RequestShowLimitedTimeOffersEventPopup>("LimitedTimeOffersEventPopup");

}  // namespace
