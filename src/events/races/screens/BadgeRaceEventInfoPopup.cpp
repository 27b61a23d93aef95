/*
 * Shows the popup that explains the badge race, either as an invitation to play or, for the
 * Foreshadow type, as a locked preview that names the level needed. The screen route turns the
 * request signal into properties, On_UIOPen picks the look from them, and OnFrame keeps the
 * remaining time fresh. On leaving, the shared BadgeRaceEventManager is either told that the popup
 * was dismissed, or has its automatic sequence disabled before the level start popup is requested.
 * The manager's flag EventInfoPopup_ShouldOpenLevelStartPopupAfter decides this for the close
 * button, and On_UIClose clears it.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "events/framework/ClockIconAnimator.h"
#include "events/races/BadgeRaceEventManager.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

class BadgeRaceInfoPopupProperties : public WindowProperties {
 public:
  explicit BadgeRaceInfoPopupProperties(::BadgeRaceInfoPopupType type = ::BadgeRaceInfoPopupType::Default)
      : BadgeRaceInfoPopupType(type) {
    isPopup = closeOnBackgroundClick = true;
  }

  ::BadgeRaceInfoPopupType BadgeRaceInfoPopupType;
};

namespace {

// Explains the badge race. Before the player's level is high enough, it names the level that opens the race.
class BadgeRaceEventInfoPopup : public AWindowController<BadgeRaceInfoPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> closeButton, playButton;
  Ref<Engine::Label> remainingTimeText;
  Ref<Object> playButtonContainer, lockedButtonContainer;
  Ref<Engine::Label> lockedLevelText;
  Engine::LocalisedText levelLocalizedString;
  Ref<ClockIconAnimator> clockIconAnimator;
  Ref<Engine::ParticleGraphic> badgeRaceEventParticle, badgeRaceShineParticle;
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string animationReferenceAsset;

  // Counts down from TimerUpdateInterval and refreshes the text when the value falls below zero,
  // so the label is not formatted anew on every frame. The value is set back to 1 rather than
  // increased by 1, so a long frame causes one refresh and no series of late ones.
  void OnFrame() override {
    _updateTimeValue -= Engine::Time::Delta();
    if (_updateTimeValue >= 0) return;
    _updateTimeValue = TimerUpdateInterval;
    UpdateTimer();
  }

  void On_BackgroundClickClose() override {
    CloseClicked();
    SendClick(ClickButtonNames::ExitButtonBackground);
  }

 protected:
  void AddListeners() override {
    closeButton->Clicked.Add(this, &BadgeRaceEventInfoPopup::CloseClicked);
    playButton->Clicked.Add(this, [this] {
      // Playing leads to the level start whatever the manager's flag says, so this does not go
      // through CloseClicked.
      UI_Close();
      StartLevel();
      SendClick(ClickButtonNames::Play);
    });
    skeletonGraphic->Happened.Add(this, [this] { badgeRaceShineParticle->Play(); });
    Signals::Get<BadgeRaceEventDataUpdated>().AddListener(this, &BadgeRaceEventInfoPopup::OnDataUpdated);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", true);
    UpdateTimer();
    // The popup can be opened again, so the old tracks and the pose they left are cleared before
    // the loop starts from the beginning.
    skeletonGraphic->ClearTracks();
    skeletonGraphic->SetupPose();
    skeletonGraphic->Play(animationReferenceAsset, true);
    badgeRaceEventParticle->Play();
    // The type given on opening decides the look for as long as the popup is shown. The play
    // button and the clock give way to the locked button together.
    const bool isLocked = Properties().BadgeRaceInfoPopupType == BadgeRaceInfoPopupType::Foreshadow;
    playButtonContainer->SetActive(!isLocked);
    clockIconAnimator->GetObject().SetActive(!isLocked);
    lockedButtonContainer->SetActive(isLocked);
    // The unlock level comes from the remote settings, so it is filled in on each opening. A
    // localised "Level" and an unlock level of 20 give "Level 20".
    lockedLevelText->text =
        Format("{0} {1}", levelLocalizedString.Text(), BadgeRaceEventRemoteSettings::BadgeRaceEventUnlockLevel);
  }

  void On_UIClose() override {
    AWindowController::On_UIClose();
    skeletonGraphic->ClearTracks();
    BadgeRaceEventManager::Instance()->EventInfoPopup_ShouldOpenLevelStartPopupAfter = false;
    badgeRaceEventParticle->StopAndClear();
    badgeRaceShineParticle->StopAndClear();
  }

 private:
  static constexpr float TimerUpdateInterval = 1;

  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::BadgeRaceInfoPopup, button);
  }

  // The automatic sequence is disabled before the level start popup is requested, because the
  // player leaves it here instead of returning to it through OnAutoUIDismissed.
  static void StartLevel() {
    BadgeRaceEventManager::Instance()->DisableCurrentAutoUISequence();
    Signals::Get<ShowLevelStartPopup>().Dispatch();
  }

  // The race may end while the popup invites to it.
  void OnDataUpdated() {
    BadgeRaceEventManager& race = *BadgeRaceEventManager::Instance();
    const bool isLocked = Properties().BadgeRaceInfoPopupType == BadgeRaceInfoPopupType::Foreshadow;
    // The locked preview stays open, since it describes a race that the player cannot join yet and
    // so does not depend on a running one.
    if (!IsVisible() || isLocked || race.CanShowInMainMenu(EventButtonShowType::Normal)) return;
    UI_Close();
    race.OnAutoUIDismissed();
  }

  void CloseClicked() {
    BadgeRaceEventManager& race = *BadgeRaceEventManager::Instance();
    // On_UIClose resets this flag, so it must be read before UI_Close. Read afterwards, it could
    // be false already and the player would not get back to the level start.
    const bool returnsToLevelStart = race.EventInfoPopup_ShouldOpenLevelStartPopupAfter;
    UI_Close();
    if (returnsToLevelStart)
      StartLevel();
    else
      race.OnAutoUIDismissed();
    SendClick(returnsToLevelStart ? ClickButtonNames::Play : ClickButtonNames::ExitButton);
  }

  void UpdateTimer() {
    clockIconAnimator->TriggerChange();
    // Zero or a negative number of seconds does not reach the formatter; a fixed text is shown in
    // that case.
    const int left = BadgeRaceEventManager::Instance()->GetRemainingTimeInSeconds();
    remainingTimeText->text = left > 0 ? Game::Common::ToDisplayTimeWithDay(std::chrono::seconds(left)) : "23:59:59";
  }

  float _updateTimeValue = 0;

  using Base = AWindowController<BadgeRaceInfoPopupProperties>;
  BOOST_DESCRIBE_CLASS(BadgeRaceEventInfoPopup, (Base),
                       (basePopupController, closeButton, playButton, remainingTimeText, playButtonContainer,
                        lockedButtonContainer, lockedLevelText, levelLocalizedString, clockIconAnimator,
                        badgeRaceEventParticle, badgeRaceShineParticle, skeletonGraphic, animationReferenceAsset),
                       (), ())
};
ENGINE_COMPONENT(BadgeRaceEventInfoPopup);

// The signal carries the popup type, and the lambda wraps it in the properties that the popup
// reads through Properties().
const ScreenRoute BadgeRaceInfoRoute = ScreenRoute::Open<RequestShowBadgeRaceEventInfoPopup>(
    "BadgeRaceEventInfoPopup",
    [](BadgeRaceInfoPopupType type) { return std::make_shared<BadgeRaceInfoPopupProperties>(type); });

}  // namespace
