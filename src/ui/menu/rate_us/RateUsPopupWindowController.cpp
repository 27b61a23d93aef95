/*
 * Runs the rating popup from the request signal to the stored answer. Opening it clears the stars
 * and holds back the later button; a click on a star redraws the row and remembers its index.
 * Submitting passes the rating to RateUsController, closes the window and, for a high enough
 * rating, goes on to the native prompt. Leaving by the exit button, the later button or the back
 * key stores no rating, so the question may come up again.
 */
#include <vector>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/signals/MainMenuSignals.h"
#include "sdk/core/services/NativeController.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/menu/rate_us/RateUsController.h"
#include "ui/popups/BasePopupController.h"

namespace {

// Asks the player for one to five stars. A top rating leads on to the store's review prompt.
class RateUsPopupWindowController : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  std::vector<Ref<GenericButton>> rateUsStarButtons;  // the first child of each is its filled star
  Ref<GenericButton> submitButton, exitButton, laterButton;
  Ref<Engine::Label> laterText;
  float laterButtonShowDelaySeconds = 0, laterButtonTweenDuration = 0;
  Ref<Object> submitButtonEnabled, submitButtonDisabled;

  bool OnBackKey() override {
    UI_Close();
    return true;
  }

 protected:
  void AddListeners() override {
    for (int i = 0; i < std::ssize(rateUsStarButtons); ++i)
      rateUsStarButtons[i]->Clicked.Add(this, [this, i] { OnRateUsStarClicked(i); });
    submitButton->Clicked.Add(this, &RateUsPopupWindowController::OnSubmitButtonClicked);
    exitButton->Clicked.Add(this, &RateUsPopupWindowController::UI_Close);
    laterButton->Clicked.Add(this, &RateUsPopupWindowController::UI_Close);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // Asks for the normal skin whatever the current difficulty, and for an empty content text.
    basePopupController->Show(true, "", false);
    ShowRating(0);
    laterButton->GetObject().SetActive(false);
    // A fade left from an earlier opening would otherwise keep changing the alpha and could enable
    // the button too early.
    Engine::Tweens::Kill(laterText);
    laterText->color = Color().WithAlpha(0);
    // The button becomes active only when the fade is complete. With a delay of 2 and a duration
    // of 0.5, that is 2.5 seconds after opening.
    Engine::Tweens::Fade(*laterText, 0.8f, laterButtonTweenDuration)
        .SetDelay(laterButtonShowDelaySeconds)
        .OnComplete(this, [this] { laterButton->GetObject().SetActive(true); });
  }

 private:
  void ShowRating(int stars) {
    // ShowRating(3) fills the stars at 0, 1 and 2 and empties the others, so a lower choice also
    // takes stars back.
    for (int i = 0; i < std::ssize(rateUsStarButtons); ++i)
      rateUsStarButtons[i]->GetObject().Child(0).SetActive(i < stars);
    submitButtonEnabled->SetActive(stars > 0);
    submitButtonDisabled->SetActive(stars == 0);
  }

  void OnRateUsStarClicked(int index) {
    _lastSelectedStarIndex = index;
    ShowRating(index + 1);
    Log::Info("User has given ({}) stars !", index + 1);
  }

  void OnSubmitButtonClicked() {
    // Indices start at 0: the third star gives 3, which is stored but stops below a threshold of
    // 5, while the fifth gives 5 and opens the prompt.
    const int rating = _lastSelectedStarIndex + 1;
    RateUsController::SetRateUsSubmitted(rating);
    UI_Close();
    if (rating < RateUsRemoteConfigs::RateUsPopUpStar) return;
    Log::Info("Native RateUsPopup will be shown !");
    NativeController::ShowRateUsPopup();
  }

  int _lastSelectedStarIndex = 0;

  BOOST_DESCRIBE_CLASS(RateUsPopupWindowController, (AWindowController<>),
                       (basePopupController, rateUsStarButtons, submitButton, exitButton, laterButton, laterText,
                        laterButtonShowDelaySeconds, laterButtonTweenDuration, submitButtonEnabled,
                        submitButtonDisabled),
                       (), ())
};
ENGINE_COMPONENT(RateUsPopupWindowController);

// Ties the popup to the signal that RateUsController::Show dispatches.
const ScreenRoute RateUsRoute = ScreenRoute::Open<RequestShowRateUsPopup>("RateUs_PopUp");

}  // namespace
