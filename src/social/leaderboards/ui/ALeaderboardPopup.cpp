/*
 * Holds the shared behaviour of the ranking popups: the parts switch between a running and a
 * finished look, and the base wires the buttons to handlers that a derived popup supplies. On
 * opening, the derived class fills the popup through ArrangeUI before the list is scrolled to its
 * top.
 */
#include "social/leaderboards/ui/ALeaderboardPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "ui/menu/pager/MainMenuPages.h"

ENGINE_COMPONENT(LeaderboardPopupParts);

void LeaderboardPopupParts::ShowState(State state) {
  const bool isRunning = state == State::Running;
  timerContainer->SetActive(isRunning);
  infoButton->GetObject().SetActive(isRunning);
  closeButton->GetObject().SetActive(isRunning);
  finishedHeaderContainer->SetActive(!isRunning);
  bottomPanel->SetActive(!isRunning);
  collectButton->GetObject().SetActive(state == State::Collect);
  continueButton->GetObject().SetActive(state == State::Continue);
  // ShowState takes the cover off, so a popup that still waits for results must call
  // ShowWaitingForResults after it.
  waitingForResultsContainer->SetActive(false);
  // Starts from the bottom edge kept at creation, so repeated calls do not add up: with a kept
  // edge of 20 and a panel 150 high it is 170 when finished and 20 again when running.
  rankingList->GetObject().GetRect().SetBottom(_listBottom + (isRunning ? 0 : bottomPanel->GetRect().Height()));
}

void LeaderboardPopupParts::ShowRemainingTime(std::chrono::microseconds left) {
  // A deadline that has passed shows as zero, not as a negative time.
  left = std::max(left, std::chrono::microseconds(0));
  timerText->text = Game::Common::ToDisplayTimeWithDay(left);
  if (left.count() > 0) clockIconAnimator->TriggerChange();
}

void LeaderboardPopupParts::ShowWaitingForResults(int etaSeconds) {
  waitingForResultsContainer->SetActive(true);
  waitingForResultsEtaText->text = Game::Common::ToDisplayTimeWithDay(std::chrono::seconds(etaSeconds));
  waitingForResultsClockIconAnimator->TriggerChange();
}

void ALeaderboardPopup::AddListeners() {
  parts->infoButton->Clicked.Add(this, &ALeaderboardPopup::OnInfoButtonClicked);
  parts->closeButton->Clicked.Add(this, &ALeaderboardPopup::OnCloseButtonClicked);
  parts->collectButton->Clicked.Add(this, &ALeaderboardPopup::OnCollectButtonClicked);
  parts->continueButton->Clicked.Add(this, &ALeaderboardPopup::OnContinueButtonClicked);
  parts->rankingList->RowCreated.Add(this, [](LeaderboardUIItem& row) {
    // Rows of another type make the cast give null and get no listener.
    if (auto* item = dynamic_cast<LeaderboardUIItemPlayerWithTeamAndReward*>(&row))
      item->RewardButtonClicked.Add(&ALeaderboardPopup::ShowRewards);
  });
  Signals::Get<TeamJoined>().AddListener(this, [this] {
    // A team joined while the popup is hidden must not switch the page.
    if (!IsVisible()) return;
    UI_Close();
    Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Team, false);
    Signals::Get<RequestIndependentUIHide>().Dispatch("TeamInfoPanel");
  });
}

void ALeaderboardPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  parts->basePopupController->Show(true, "", true);
  ArrangeUI(true);
  parts->rankingList->ScrollToTop();
}

void ALeaderboardPopup::ShowRewards(LeaderboardUIItem& row, GenericButton& button) {
  const Vec3 position = button.GetTransform().Position();
  Signals::Get<RequestShowRewardMiniPopup>().Dispatch(std::make_shared<RewardMiniPopupProperties>(
      button, position.x, position.y, row.Entry().rewards, false, "", 0.8f));
}
