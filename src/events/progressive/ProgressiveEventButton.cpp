/*
 * Connects the event bar on the home page with the event popup. The bar may show once the player
 * has joined the current event, and a tap hides a running tutorial, requests the popup and reports
 * the click. Popup type and reported button name both follow ShowType, so a foreshadowing bar
 * opens the teaser and is counted apart. How the bar reacts to a press depends on the saved
 * tutorial flag, which is read again at each show check and when the tutorial ends.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/AEventButton.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "events/progressive/ProgressiveEventRemoteSettings.h"
#include "events/progressive/popup/ProgressiveEventInfoPopupProperties.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "ui/menu/floating/HomePageElement.h"

namespace {

// Makes the bar of the progressive event a button that opens the event's popup, and decides whether the bar is shown.
class ProgressiveEventButton : public AEventButton {
 public:
  // Every player from the unlock level on has joined.
  bool CanBeShown() const override { return PlayerEventProgression::JoinedCurrentEvent; }
  int UnlockLevelUsedByForeshadowing() const override {
    // Without an event in force there is nothing to foreshadow, so the configured level is
    // replaced by 0.
    return ProgressiveEventManager::CurrentEvent() ? ProgressiveEventRemoteSettings::ProgressiveEventStartLevel : 0;
  }
  Object* GetAnimationStartTransform() override { return nullptr; }

  void OnCreated() override {
    AEventButton::OnCreated();
    // Must be read before UpdatePressFeedback first runs. Read later, the 1 written during the
    // tutorial would count as the original factor and the press effect would never return.
    _originalProgressBarScaleFactor = genericButton->pressScaleFactor;
    Signals::Get<ProgressiveRewardsTutorialFinished>().AddListener(this, &ProgressiveEventButton::UpdatePressFeedback);
  }

  void CheckForShow() override {
    UpdatePressFeedback();
    AEventButton::CheckForShow();
  }

 protected:
  void UpdateView() override {}

  void OnGenericButtonClicked() override {
    const bool isTeaser = ShowType() == EventButtonShowType::Foreshadow;
    Signals::Get<RequestHideTutorial>().Dispatch();
    Signals::Get<OnEventPopupRequested>().Dispatch(isTeaser ? ProgressiveEventInfoPopupType::Foreshadow
                                                            : ProgressiveEventInfoPopupType::Default);
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, isTeaser
                                                                          ? ClickButtonNames::ProgressiveBarForeshadow
                                                                          : ClickButtonNames::ProgressiveBar);
  }

 private:
  // The bar stays still under the finger while the tutorial points at it.
  void UpdatePressFeedback() {
    // A factor of 1 leaves the size unchanged on a press.
    genericButton->pressScaleFactor =
        TutorialSaveData::_isProgressiveRewardsTutorialShown ? _originalProgressBarScaleFactor : 1;
  }

  float _originalProgressBarScaleFactor = 1;

  BOOST_DESCRIBE_CLASS(ProgressiveEventButton, (AEventButton), (), (), ())
};
ENGINE_COMPONENT(ProgressiveEventButton);

const HomePageElement ProgressiveBarElement({HomeSlot::TopBar, "events/progressive/Bar"});

}  // namespace
