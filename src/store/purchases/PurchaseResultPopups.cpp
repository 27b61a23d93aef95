/*
 * Holds the popups that accompany a purchase: one while it runs, one for success, one for failure,
 * and one for boosters bought before they can be used. The routes at the end tie the last three to
 * the signals that request them, while the waiting popup has no route because it is opened and
 * closed directly. The success popup gathers follow-up actions until the player confirms, and the
 * others only display something.
 */
#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/StoreSignals.h"
#include "guidance/audio/AudioManager.h"
#include "player/BoosterUtils.h"
#include "store/purchases/StoreSuccessProps.h"
#include "store/purchases/WarningProps.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

namespace {

// Covers the screen while the platform store handles a purchase. StorePurchaseWait opens and closes it.
class WaitingForPurchasePopup : public AWindowController<> {
 public:
  Ref<Object> loadingCircleTransform, loadingCircleChildTransform;
  std::vector<Ref<Engine::ParticleGraphic>> innerGlowParticles;

  void OnEnabled() override {
    // Resetting the angle gives each opening the same start. A full turn ends where it began, and
    // linear easing keeps the speed even, so the repeat shows no jolt.
    const auto turn = [](Object& spinner, float seconds) {
      spinner.GetTransform().SetLocalAngle(0);
      return Engine::Tweens::RotateLocal(spinner, {0, 0, -360}, seconds, Engine::Turn::Full)
          .SetEase(Engine::Ease::Linear);
    };
    // Join runs the second turn beside the first instead of after it. The loop has no end of its
    // own and lasts until OnDisabled.
    _loadingSequence = Engine::Tweens::NewSequence()
                           .Append(turn(*loadingCircleTransform, 1.5f))
                           .Join(turn(*loadingCircleChildTransform, 2))
                           .SetLoops(-1);
    for (const Ref<Engine::ParticleGraphic>& glow : innerGlowParticles) glow->Play();
  }

  void OnDisabled() override {
    // Each OnEnabled builds a new sequence, so the endless old one has to be killed here or it
    // would go on turning the same objects.
    _loadingSequence.Kill();
    for (const Ref<Engine::ParticleGraphic>& glow : innerGlowParticles)
      if (glow) glow->Stop();
  }

 private:
  Engine::Tween _loadingSequence;

  BOOST_DESCRIBE_CLASS(WaitingForPurchasePopup, (AWindowController<>),
                       (loadingCircleTransform, loadingCircleChildTransform, innerGlowParticles), (), ())
};
ENGINE_COMPONENT(WaitingForPurchasePopup);

// Confirms a purchase, and then lets the seller show the rewards.
class StoreSuccessPopup : public AWindowController<StoreSuccessProps> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText contentString;

  // The back key counts as a confirmation, so the seller's follow-up is not lost.
  bool OnBackKey() override {
    OnConfirmClicked();
    return true;
  }

 protected:
  void AddListeners() override {
    basePopupController->ConfirmButtonClicked.Add(this, &StoreSuccessPopup::OnConfirmClicked);
  }
  // A second purchase may be granted while the popup is open, and must not replace the first one's follow-up.
  void OnPropertiesSet() override { _closeActions.Add(Properties().closeAction); }
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, contentString, false);
    AudioManager::Play(Game::Audio::AudioEnum::PositiveSpecial);
  }
  // Drops actions that were not confirmed, which would otherwise run at the next opening. After a
  // confirmation there are none left from before it.
  void On_UIClose() override { _closeActions.Clear(); }

 private:
  void OnConfirmClicked() {
    // The list is emptied before its actions run, so a second confirmation during one of them
    // cannot run them again.
    std::exchange(_closeActions, {}).Raise();
    UI_Close();
  }

  // Collects one action for each time the properties are set: two purchases granted during one
  // opening leave two actions, and a single confirmation runs both.
  Event<> _closeActions;

  using Base = AWindowController<StoreSuccessProps>;
  BOOST_DESCRIBE_CLASS(StoreSuccessPopup, (Base), (basePopupController, contentString), (), ())
};
ENGINE_COMPONENT(StoreSuccessPopup);

// Says why a purchase has failed.
class StoreWarningPopup : public AWindowController<WarningProps> {
 public:
  Ref<Engine::Label> warningText;
  Ref<GenericButton> closeButton;
  Engine::LocalisedText outOfStockText, purchaseCancelledText, lostConnectionText;

 protected:
  void AddListeners() override { closeButton->Clicked.Add(this, &StoreWarningPopup::UI_Close); }
  void OnPropertiesSet() override {
    const IAPFailureReason reason = Properties().iapFailureReason;
    // Reasons other than these two, whatever they are, show the cancelled text.
    warningText->text = reason == IAPFailureReason::OutOfStock       ? outOfStockText.Text()
                        : reason == IAPFailureReason::LostConnection ? lostConnectionText.Text()
                                                                     : purchaseCancelledText.Text();
  }

 private:
  using Base = AWindowController<WarningProps>;
  BOOST_DESCRIBE_CLASS(StoreWarningPopup, (Base),
                       (warningText, closeButton, outOfStockText, purchaseCancelledText, lostConnectionText), (), ())
};
ENGINE_COMPONENT(StoreWarningPopup);

// Tells the player from which level the bought boosters can be used.
class PrematurePurchaseInfoPopup : public AWindowController<> {
 public:
  Ref<GenericButton> closeButton;
  Ref<Engine::Label> text;
  Engine::LocalisedText description;

 protected:
  void AddListeners() override { closeButton->Clicked.Add(this, &PrematurePurchaseInfoPopup::UI_Close); }
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // The highest level is taken, so that the text names one at which all three powers are
    // unlocked: levels 12, 15 and 18 give 18.
    const int powerLevel = std::max({RemoteConfigs::TileBreakerUnlockLevel, RemoteConfigs::RowBreakerUnlockLevel,
                                     RemoteConfigs::ColumnBreakerUnlockLevel});
    // The localised text must contain both placeholders exactly as spelt here, spaces included,
    // for the numbers to appear. The second replacement works on the result of the first.
    const std::string withBoosterLevel =
        Engine::Replace(description.Text(), "{Booster Unlock Level}",
                        Engine::ToText(Game::Common::Utils::GetHighestBoosterUnlockLevel()));
    text->text = Engine::Replace(withBoosterLevel, "{Power Unlock Level}", Engine::ToText(powerLevel));
  }

 private:
  BOOST_DESCRIBE_CLASS(PrematurePurchaseInfoPopup, (AWindowController<>), (closeButton, text, description), (), ())
};
ENGINE_COMPONENT(PrematurePurchaseInfoPopup);

// The strings name screens, not classes, so the last one differs from its class name.
const ScreenRoute PurchaseResultRoutes[] = {
    ScreenRoute::Open<RequestStoreSuccessPopup>("StoreSuccessPopup"),
    ScreenRoute::Open<StoreWarningRequested>("StoreWarningPopup"),
    ScreenRoute::Open<RequestPrematurePurchasePopup>("PrematureBoosterInfoPopup"),
};

}  // namespace
