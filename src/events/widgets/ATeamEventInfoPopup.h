/*
 * Declares the shared base for the info popups of team events. The opener passes a type in the
 * properties, and the base picks texts and buttons from it. A derived class supplies what differs
 * between events: the manager, the unlock level, the progress, the event's popup and the screen
 * name.
 */
#pragma once
#include "engine/text/LocalisedText.h"
#include "events/framework/IBaseEventManager.h"
#include "ui/framework/AWindowController.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/TimerWidget.h"

// Default offers a level to play, NoTeam and NotEnoughMember offer the way to the team page, and
// Foreshadow shows the locked button with the unlock level.
enum class TeamEventInfoPopupType { Default, NoTeam, NotEnoughMember, Foreshadow };

// Says why the info popup of a team event opens.
class TeamEventInfoPopupProperties : public WindowProperties {
 public:
  // The leading colons are needed because the field below has the same name as the enum and hides
  // it inside the class.
  explicit TeamEventInfoPopupProperties(::TeamEventInfoPopupType type = ::TeamEventInfoPopupType::Default)
      : TeamEventInfoPopupType(type) {
    isPopup = closeOnBackgroundClick = true;
  }

  ::TeamEventInfoPopupType TeamEventInfoPopupType;
};

// Base of the popups that explain a team event and what the player still needs to take part. They are built on the
// template "events/TeamInfoPopup".
class ATeamEventInfoPopup : public AWindowController<TeamEventInfoPopupProperties> {
 public:
  Ref<Object> playButtonContainer, continueButtonContainer, lockedButtonContainer, headerInfoContainer;
  Ref<Object> headerContainerRT;
  Ref<Engine::Label> lockedLevelText, explanationText, continueButtonText;
  Ref<GenericButton> closeButton, playButton, continueButton;
  Ref<TimerWidget> timerWidget;
  // The text for NoTeam holds the mark {[EventName]} and the one for NotEnoughMember
  // {[MemberCount]}; both are filled in when the popup is arranged.
  Engine::LocalisedText eventNameLocalizedString, levelLocalizeString, defaultTypeExplanationLocalizedString,
      noTeamTypeExplanationLocalizedString, notEnoughMemberTypeExplanationLocalizedString, continueLocalizedString,
      joinLocalizedString;
  // The header has two heights, so that it can move when the timer disappears.
  float headerPosYWithTimer = 0, headerPosYWithoutTimer = 0;

 protected:
  // Must not return null, because the click handlers use the result unchecked.
  virtual IBaseEventManager* EventManager() const = 0;
  virtual int UnlockLevel() const = 0;
  virtual bool HasProgress() const = 0;  // the player has already collected something
  // Called after this popup has closed itself, so it only has to open the other one.
  virtual void ShowEventPopup() const = 0;
  virtual const char* ScreenName() const = 0;  // in click events

  // Must run again after each change of the type while the popup is open, since nothing else
  // updates the buttons.
  void ArrangeButtonsForProperties();

  void On_UIOPen() override;
  void On_BackgroundClickClose() override;
  void AddListeners() override;
  void RemoveListeners() override { timerWidget->OnTimerEnd.Remove(this, &ATeamEventInfoPopup::OnTimerEnd); }

 private:
  void ShowTimer(bool isShown);
  // A named method rather than a lambda, because RemoveListeners has to name the same one to take
  // it off the timer.
  void OnTimerEnd() { ShowTimer(false); }
  void OnPlayButtonClicked();
  void OnContinueButtonClicked();
  void OnCloseButtonClicked();
  void ContinueSequence(const char* clickedButton);

  using Base = AWindowController<TeamEventInfoPopupProperties>;
  BOOST_DESCRIBE_CLASS(ATeamEventInfoPopup, (Base),
                       (playButtonContainer, continueButtonContainer, lockedButtonContainer, headerInfoContainer,
                        headerContainerRT, lockedLevelText, explanationText, continueButtonText, closeButton,
                        playButton, continueButton, timerWidget, eventNameLocalizedString, levelLocalizeString,
                        defaultTypeExplanationLocalizedString, noTeamTypeExplanationLocalizedString,
                        notEnoughMemberTypeExplanationLocalizedString, continueLocalizedString, joinLocalizedString,
                        headerPosYWithTimer, headerPosYWithoutTimer),
                       (), ())
};
