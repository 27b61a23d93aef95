/*
 * Implements the popup that shows the progress towards a boost, as one template used with either
 * manager. Opening it refreshes the day, shows the activation panel or the first tutorial if one
 * is due, and then fills in the bar and texts. The activation panel closes through a signal of the
 * day, whose handler saves the progress and then offers the tutorial that the panel had displaced.
 * The play button ends the automatic popup sequence, whereas the other exits report a dismissal to
 * the manager. The routes at the end link the popups to the signals that request them.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/data/CurveOf.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "events/widgets/EventTutorialPanel.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/utils/TextReveal.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/images/SlicedFilledImage.h"

namespace {

// Picks the text for the event's mode and fills in the number of wins.
std::string BoostDayRuleText(const BoostDay& day, const std::string& winCase, const std::string& streakCase) {
  // With a requirement of 10, a text such as "Win {[count]} levels" becomes "Win 10 levels".
  // Translations have to keep the placeholder exactly as written here.
  return Engine::Replace(day.CountsOnlyStreaks() ? streakCase : winCase, "{[count]}",
                         std::to_string(day.winRequirement));
}

// Covers the popup to announce that the boost has just been switched on.
class BoostDayActivationPanel : public Component {
 public:
  Ref<GenericButton> activationButton;
  Ref<Engine::Label> titleText;
  Engine::Curve skewCurve, rotCurve;
  Ref<Engine::SkeletonGraphic> spineSkeletonGraphic;
  Ref<Engine::ParticleGraphic> confetti;

  void Show() {
    GetObject().SetActive(true);
    // The tween is kept so that OnDisabled can stop it when the panel is hidden.
    _titleAnim = Game::Common::AnimateText(*titleText, skewCurve, rotCurve, false, false);
    spineSkeletonGraphic->Play("Enter");
    // Queued behind "Enter", so the entrance plays out before the idle animation takes over.
    spineSkeletonGraphic->Queue("Idle", true);
    confetti->Play();
  }

  void OnDisabled() override { _titleAnim.Kill(); }

 private:
  Engine::Tween _titleAnim;

  BOOST_DESCRIBE_CLASS(BoostDayActivationPanel, (Component),
                       (activationButton, titleText, skewCurve, rotCurve, spineSkeletonGraphic, confetti), (), ())
};
ENGINE_COMPONENT(BoostDayActivationPanel);

// Shows the progress towards the boost of a boost day.
template <class Manager>
class BoostDayPopup : public AWindowController<> {
 public:
  Ref<SlicedFilledImage> slicedFillImage;
  Ref<Engine::Label> fillText, infoText;
  Ref<GenericButton> playButton, closeButton, infoButton;
  Ref<EventTutorialPanel> tutorialPanel;
  Ref<Engine::Label> beatLevelsText;  // in the tutorial panel
  Engine::LocalisedText localizedBeatLevelsForWinCase, localizedBeatLevelsForStreakCase;
  Ref<BoostDayActivationPanel> activationPanel;
  Engine::LocalisedText localizedInfoTextForWinCase, localizedInfoTextForStreakCase, localizedInfoTextForActivatedCase;
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string animationReferenceAsset;
  Ref<Engine::ParticleGraphic> uiParticle;

  // A tap on the background removes one layer at a time: first the tutorial, then the activation
  // panel, and the popup itself once both are closed. The activation panel is closed by signal, so
  // that the tap has the same effect as the panel's own button.
  void On_BackgroundClickClose() override {
    if (tutorialPanel->CloseIfShown()) return;
    if (activationPanel->GetObject().IsActive()) return Day().activationPanelClosed().Dispatch();
    Dismiss(ClickButtonNames::ExitButtonBackground);
  }

 protected:
  void AddListeners() override {
    playButton->Clicked.Add(this, &BoostDayPopup::OnPlayButtonClicked);
    closeButton->Clicked.Add(this, [this] { Dismiss(ClickButtonNames::ExitButton); });
    infoButton->Clicked.Add(this, &BoostDayPopup::ShowTutorial);
    activationPanel->activationButton->Clicked.Add(this, [] { Day().activationPanelClosed().Dispatch(); });
    // The button and the background tap both send this signal, so the flag is cleared and saved in
    // one place.
    Day().activationPanelClosed().AddListener(this, &BoostDayPopup::OnActivationPanelClosed);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    BoostDay& day = Day();
    day.CanBeActive();  // midnight may have passed since the menu was shown
    // Set before the panels are handled, because ShowFirstTutorial may show this text a few lines
    // further down.
    beatLevelsText->text = BoostDayRuleText(day, localizedBeatLevelsForWinCase, localizedBeatLevelsForStreakCase);
    // Both panels start hidden, whatever state an earlier opening left them in.
    tutorialPanel->GetObject().SetActive(false);
    activationPanel->GetObject().SetActive(false);
    // The flag stays set until the activation panel closes. If the popup is left by its close
    // button before that, the next opening announces the boost again.
    if (day.isEventJustActivated)
      activationPanel->Show();
    else
      ShowFirstTutorial();

    skeletonGraphic->Play(animationReferenceAsset, true);
    // Applies the first frame at once, so the old pose is not seen until the next update.
    skeletonGraphic->Advance(0);
    uiParticle->Play();

    // With a requirement of 10, a streak of 9 still shows the rule, and a streak of 10 shows the
    // text for the activated boost.
    infoText->text = day.currentStreak < day.winRequirement
                         ? BoostDayRuleText(day, localizedInfoTextForWinCase, localizedInfoTextForStreakCase)
                         : localizedInfoTextForActivatedCase.Text();
    // A progress of 0.5 fills 0.45 of the image, and a progress of 1 fills 0.9.
    slicedFillImage->fillAmount = day.Progress() * 0.9f;  // the boost's icon covers the rest of the bar
    fillText->text = day.ProgressText();
  }

  void On_UIClose() override {
    AWindowController::On_UIClose();
    // Clearing the track leaves the skeleton in its last pose, so the setup pose is restored as
    // well.
    skeletonGraphic->ClearTrack();
    skeletonGraphic->SetupPose();
    uiParticle->StopAndClear();
  }

 private:
  // Static, so the listeners without captures can call it too.
  static BoostDay& Day() { return Manager::Day(); }

  void ShowTutorial() {
    // Closing the tutorial is reported under the tutorial's screen name, opening it under the
    // popup's.
    tutorialPanel->Show(
        [] { TallymetricEventHelper::SendClickEvent(Day().tutorialScreenName, ClickButtonNames::ExitButton); });
    TallymetricEventHelper::SendClickEvent(Day().screenName, ClickButtonNames::Information);
  }

  void ShowFirstTutorial() {
    // Reads and sets the flag in one step, so a second call returns here. The flag is saved before
    // the tutorial appears, so leaving the game during it does not bring it back unasked.
    if (std::exchange(Day().isPopupOpenedBefore, true)) return;
    Day().Save();
    ShowTutorial();
  }

  void OnActivationPanelClosed() {
    activationPanel->GetObject().SetActive(false);
    Day().isEventJustActivated = false;
    Day().Save();
    // On opening, the activation panel took the place of the first tutorial, so it gets its turn
    // now.
    ShowFirstTutorial();
  }

  void OnPlayButtonClicked() {
    UI_Close();
    // Ends the automatic sequence before the level start popup is requested, since the player has
    // chosen to play.
    Manager::Instance()->DisableCurrentAutoUISequence();
    Signals::Get<ShowLevelStartPopup>().Dispatch();
    TallymetricEventHelper::SendClickEvent(Day().screenName, ClickButtonNames::Play);
  }

  // The shared way out for the close button and the background tap; buttonName tells them apart in
  // the analytics.
  void Dismiss(const char* buttonName) {
    UI_Close();
    Manager::Instance()->OnAutoUIDismissed();
    TallymetricEventHelper::SendClickEvent(Day().screenName, buttonName);
  }

  BOOST_DESCRIBE_CLASS(BoostDayPopup, (AWindowController<>),
                       (slicedFillImage, fillText, infoText, playButton, closeButton, infoButton, tutorialPanel,
                        beatLevelsText, localizedBeatLevelsForWinCase, localizedBeatLevelsForStreakCase,
                        activationPanel, localizedInfoTextForWinCase, localizedInfoTextForStreakCase,
                        localizedInfoTextForActivatedCase, skeletonGraphic, animationReferenceAsset, uiParticle),
                       (), ())
};

using TriplePlaneEventPopup = BoostDayPopup<TriplePlaneEventManager>;
using DoubleColorBlasterEventPopup = BoostDayPopup<DoubleColorBlasterEventManager>;
ENGINE_COMPONENT(TriplePlaneEventPopup);
ENGINE_COMPONENT(DoubleColorBlasterEventPopup);

// The route answers the signal that the manager sends through the day's showPopup.
const ScreenRoute TriplePlaneRoute = ScreenRoute::Open<RequestShowTriplePlaneEventPopup>("TriplePlane_Popup");
const ScreenRoute DoubleColorBlasterRoute =
    ScreenRoute::Open<RequestShowDoubleColorBlasterEventPopup>("DoubleWindmill_Popup");

}  // namespace
