/*
 * Gives each of the two boost days a floating button on the home page, from one template that
 * differs only by its manager. The button keeps no progress of its own: signals of Manager::Day()
 * and view updates lead to UpdateProgress, which reads the shared BoostDay anew. A click
 * dispatches the popup signal and then reports the click.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "events/framework/AEventButton.h"
#include "ui/menu/floating/HomePageElement.h"
#include "ui/widgets/images/ImageExtensions.h"

namespace {

// The floating button of a boost day. It shows the wins so far, and its sign while a new boost is not announced.
template <class Manager>
class BoostDayButton : public AEventButton {
 public:
  Ref<SlicedFilledImage> slicedFilledImage;

  IBaseEventManager* BaseEventManager() const override { return Manager::Instance().Get(); }

 protected:
  void AddListeners() override {
    Manager::Day().activationPanelClosed().AddListener(this, [this] { ChangeExclamationSignState(false); });
    // The bool that the signal carries says whether the bar moves to its new value or jumps there.
    Manager::Day().updateButton().AddListener(this, &BoostDayButton::UpdateProgress);
  }

  void OnGenericButtonClicked() override {
    Manager::Day().showPopup().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, Manager::Day().buttonName);
  }

  void PreUpdateView() override { PlayIdleSpineAnimation(); }
  // After a counted win the button is updated when the flying icon lands; only its very first values cannot wait.
  bool CanCallUpdateViewWhenShow() override { return !Manager::HasEarnAnimation() || rankText->text.empty(); }
  void UpdateView() override { UpdateProgress(false); }

 private:
  void UpdateProgress(bool isWithAnimation) {
    BoostDay& day = Manager::Day();
    // This comes first because IsBoostOn may clear the counter, and the text and the bar below
    // must show the result.
    ChangeExclamationSignState(day.IsBoostOn() && day.isEventJustActivated);
    rankText->text = day.ProgressText();
    // A tween still running from an earlier update would go on writing its old fill over the new
    // one.
    _fillTween.Kill();
    if (isWithAnimation)
      _fillTween = Game::Common::DOFillAmount(*slicedFilledImage, day.Progress(), 0.3f);
    else
      slicedFilledImage->fillAmount = day.Progress();
  }

  // Kept so that the next update can stop it.
  Engine::Tween _fillTween;

  BOOST_DESCRIBE_CLASS(BoostDayButton, (AEventButton), (slicedFilledImage), (), ())
};

using TriplePlaneEventButton = BoostDayButton<TriplePlaneEventManager>;
using DoubleColorBlasterEventButton = BoostDayButton<DoubleColorBlasterEventManager>;
ENGINE_COMPONENT(TriplePlaneEventButton);
ENGINE_COMPONENT(DoubleColorBlasterEventButton);

const HomePageElement TriplePlaneButtonElement({HomeSlot::RightColumn, "events/boosts/TriplePlaneButton",
                                                KnotwellEventType::TriplePlane});
const HomePageElement DoubleColorBlasterButtonElement({HomeSlot::RightColumn, "events/boosts/DoubleColorBlasterButton",
                                                       KnotwellEventType::DoubleColorBlaster});

}  // namespace
