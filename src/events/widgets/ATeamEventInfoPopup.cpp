/*
 * Turns the type in the popup's properties into texts and buttons, and each button into the
 * player's next step: a level, the team page or the event's own popup. The type is shared state.
 * ArrangeButtonsForProperties draws it, the loss of the team rewrites it, and the click handlers
 * read it at the moment of the click. Each handler also decides whether the event's turn among the
 * automatic popups ends, is dropped or goes on.
 */
#include "events/widgets/ATeamEventInfoPopup.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/base/Text.h"
#include "engine/canvas/RectTransform.h"
#include "events/framework/EventSystemController.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "ui/menu/pager/MainMenuPages.h"

void ATeamEventInfoPopup::AddListeners() {
  timerWidget->OnTimerEnd.Add(this, &ATeamEventInfoPopup::OnTimerEnd);
  closeButton->Clicked.Add(this, &ATeamEventInfoPopup::OnCloseButtonClicked);
  playButton->Clicked.Add(this, &ATeamEventInfoPopup::OnPlayButtonClicked);
  continueButton->Clicked.Add(this, &ATeamEventInfoPopup::OnContinueButtonClicked);
  Signals::Get<TeamLeftOrKicked>().AddListener(this, [this] {
    // A foreshadowed event stays locked with or without a team, so its view doesn't change.
    // Otherwise the type is stored in the properties, so that later clicks follow it too.
    if (!IsVisible() || Properties().TeamEventInfoPopupType == TeamEventInfoPopupType::Foreshadow) return;
    Properties().TeamEventInfoPopupType = TeamEventInfoPopupType::NoTeam;
    ArrangeButtonsForProperties();
  });
}

void ATeamEventInfoPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  // Brings back the header that OnTimerEnd may have hidden during an earlier opening.
  ShowTimer(true);
  lockedLevelText->text = Format("{0} {1}", levelLocalizeString.Text(), UnlockLevel());
  ArrangeButtonsForProperties();
}

void ATeamEventInfoPopup::ShowTimer(bool isShown) {
  headerContainerRT->GetRect().SetAnchoredY(isShown ? headerPosYWithTimer : headerPosYWithoutTimer);
  headerInfoContainer->SetActive(isShown);
  timerWidget->GetObject().SetActive(isShown);
}

// Just one of the three button containers is active for each type, and the continue button serves
// both NoTeam and NotEnoughMember.
void ATeamEventInfoPopup::ArrangeButtonsForProperties() {
  using enum TeamEventInfoPopupType;
  const TeamEventInfoPopupType type = Properties().TeamEventInfoPopupType;
  playButtonContainer->SetActive(type == Default);
  continueButtonContainer->SetActive(type == NoTeam || type == NotEnoughMember);
  lockedButtonContainer->SetActive(type == Foreshadow);
  if (type == Foreshadow) {
    explanationText->text = defaultTypeExplanationLocalizedString;
    return;
  }
  continueButtonText->text = type == NoTeam ? joinLocalizedString : continueLocalizedString;
  if (type == NoTeam) {
    explanationText->text =
        Engine::Replace(noTeamTypeExplanationLocalizedString.Text(), "{[EventName]}", eventNameLocalizedString.Text());
  } else if (type == NotEnoughMember) {
    // The number comes from the team battle's manager, whichever event the popup explains. Without
    // that manager, or with a size below 1, the text says 10; a size of 5 is shown as 5.
    const auto& battle = TeamBattleEventManager::Instance();
    const int size = battle ? battle->MinTeamUserCount() : 0;
    explanationText->text = Engine::Replace(notEnoughMemberTypeExplanationLocalizedString.Text(), "{[MemberCount]}",
                                            std::to_string(size < 1 ? 10 : size));
  } else {
    explanationText->text = defaultTypeExplanationLocalizedString;
  }
}

void ATeamEventInfoPopup::OnPlayButtonClicked() {
  // Read before the popup closes, as the choice below is made after that.
  const bool startsLevel = Properties().TeamEventInfoPopupType == TeamEventInfoPopupType::Default;
  // Before closing, which would hand the turn to the next automatic popup.
  for (const auto name : {ManagerIdentifierName::TeamBattleEvent, ManagerIdentifierName::TeamProgressiveEvent})
    if (IBaseEventManager* manager = EventSystemController::Find(name)) manager->DisableCurrentAutoUISequence();
  UI_Close();
  if (startsLevel)
    Signals::Get<ShowLevelStartPopup>().Dispatch();
  else
    Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Team, false);
}

void ATeamEventInfoPopup::OnContinueButtonClicked() {
  const bool isReady = Properties().TeamEventInfoPopupType == TeamEventInfoPopupType::Default;
  // The player leaves for the team page, so the sequence is dropped before closing. When the
  // event's own popup follows instead, the sequence stays.
  if (!isReady) EventManager()->DisableCurrentAutoUISequence();
  UI_Close();
  if (isReady)
    ShowEventPopup();
  else
    Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Team, false);
  TallymetricEventHelper::SendClickEvent(ScreenName(), isReady ? ClickButtonNames::Continue : ClickButtonNames::Join);
}

void ATeamEventInfoPopup::OnCloseButtonClicked() {
  UI_Close();
  ContinueSequence(ClickButtonNames::ExitButton);
}

// With progress, a click beside the popup counts as Continue and leads to the event's popup, so
// the manager isn't told of a dismissal. Without progress it acts like the close button under
// another click name.
void ATeamEventInfoPopup::On_BackgroundClickClose() {
  UI_Close();
  if (!HasProgress()) return ContinueSequence(ClickButtonNames::ExitButtonBackground);
  ShowEventPopup();
  TallymetricEventHelper::SendClickEvent(ScreenName(), ClickButtonNames::Continue);
}

// Called after UI_Close, so the popup is already closing when the manager hears that its turn is
// over.
void ATeamEventInfoPopup::ContinueSequence(const char* clickedButton) {
  EventManager()->OnAutoUIDismissed();
  TallymetricEventHelper::SendClickEvent(ScreenName(), clickedButton);
}
