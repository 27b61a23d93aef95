/*
 * Runs the weekly board through its cycle: show the saved week, fetch the current one, and once
 * that has ended fetch the previous one for its result. GetData starts a round, OnCurrentWeek
 * decides between OnRunningWeek and OnFinishedWeek, and BeginNextWeek leads back to GetData. The
 * flag _board.IsFinished holds the cycle at the result, so it must be cleared before the next
 * fetch. Answers arrive later and may overlap, which is why the callbacks check the state again.
 */
#include "social/leaderboards/ui/WeeklyLeaderboardContainer.h"

#include "analytics/ClickButtonNames.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "player/PlayerUtils.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/TimeManager.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardRemoteConfigs.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/network/FacebookConnectionManager.h"
#include "ui/menu/pager/MainMenuPages.h"

ENGINE_COMPONENT(WeeklyLeaderboardContainer);

using Saved = LeaderboardSaveData;

namespace {
constexpr float ResultDelay = 5;  // seconds that the backend gets to close a week
constexpr float ListMargin = 56;  // below the list while there is no button, for the raised tab of this page
constexpr int RowsAtStart = 8;    // about as many as fit

void MarkPage(bool isMarked) {
  Signals::Get<RequestChangeNavigationMenuItemExclamationVisibility>().Dispatch(MainMenuPages::Leaderboards, isMarked);
}
}  // namespace

void WeeklyLeaderboardContainer::OnCreated() {
  LeaderboardContainer::OnCreated();
  // A locked board keeps its grid inactive, so rows are prepared ahead only for players who can
  // see it.
  if (LeaderboardManager::IsWeeklyLeaderboardUnlocked()) weeklyGrid->scrollRect->PrepareRows(RowsAtStart);
  claimButton->Clicked.Add(this, &WeeklyLeaderboardContainer::OnClaimButtonClicked);
  continueButton->Clicked.Add(this, &WeeklyLeaderboardContainer::OnContinueButtonClicked);
  fbLoginButton->Clicked.Add(this, [] {
    FacebookConnectionManager::Login("weekly_leaderboard");
    SendClick(ClickButtonNames::FacebookLogin);
  });
  linkShareButton->Clicked.Add(this, [] {
    Game::Common::Utils::Invite("leaderboard");
    SendClick(ClickButtonNames::InviteFriends);
  });
  Signals::Get<Game::Leaderboard::LeaderboardPanel::LeaderboardWeeklyEnded>().AddListener(this, [this] {
    // The fetch is forced because the refresh interval must not hold back a result. GetData still
    // does nothing if a result is already on display by then.
    Game::Common::Utils::DelayedCall(ResultDelay, {this, [this] { GetData(true, false); }});
  });
  // One action serves both signals. The first signal carries a bool that is of no use here, so a
  // small lambda drops it.
  const Action<> onLoginChanged(this, [this] {
    ShowLockState();
    // While a result is shown, the bar holds the claim or continue button. Replacing it on a login
    // change would leave the player no way to go on.
    if (!_board.IsFinished) ShowSocialBar();
  });
  Signals::Get<UpdateFacebookRelatedLeaderboards>().AddListener(this, [onLoginChanged](bool) { onLoginChanged(); });
  Signals::Get<LoggedOutFromFacebook>().AddListener(onLoginChanged);
}

void WeeklyLeaderboardContainer::OnEnabled() {
  _board.UpdatePlayer();  // levels are won while the page is hidden
  weeklyGrid->UpdateView();
}

bool WeeklyLeaderboardContainer::ExistsRemotely() const { return LeaderboardRemoteConfigs::WeeklyLeaderboardActive; }

bool WeeklyLeaderboardContainer::HasBoard() const { return LeaderboardManager::IsWeeklyLeaderboardUnlocked(); }

void WeeklyLeaderboardContainer::SelectLeaderboard() {
  LeaderboardContainer::SelectLeaderboard();
  ShowLockState();
}

void WeeklyLeaderboardContainer::ShowLockState() {
  const bool isUnlocked = LeaderboardManager::IsWeeklyLeaderboardUnlocked();
  weeklyGrid->GetObject().SetActive(isUnlocked);
  weeklyLockedPanel->SetActive(!isUnlocked);
  unlocksAtText->text = Engine::Replace(unlocksAtLocalizedString.Text(), "{[UnlockLevel]}",
                                        Engine::ToText(LeaderboardRemoteConfigs::WeeklyUnlockLevel));
}

void WeeklyLeaderboardContainer::UpdatePlayer() {
  // The order matters: the first call tells whether the board was still locked, the second whether
  // it is unlocked now. Both together are true at the change, so a board that was already open
  // does not request a panel update here.
  if (!LeaderboardManager::IsWeeklyLeaderboardUnlocked() && LeaderboardManager::CheckWeeklyLeaderboardUnlocked())
    Signals::Get<RequestLeaderboardPanelUpdate>().Dispatch();  // now the page opens on this board
  _board.UpdatePlayer();
  // A hidden page skips the redraw, because OnEnabled catches up when it is shown.
  if (GetObject().IsActive()) weeklyGrid->UpdateView();
}

void WeeklyLeaderboardContainer::ShowBar(Bar bar) {
  const bool offersLogin = LeaderboardRemoteConfigs::WeeklyLeaderboardFacebookButton;
  bottomLayout->SetActive(bar != Bar::Hidden);
  // The list ends where the bar begins, so its last rows are not covered. With the bar hidden, the
  // fixed margin takes the place of the bar's height.
  weeklyGrid->scrollRect->Viewport().SetBottom(bar != Bar::Hidden ? bottomLayout->GetRect().Height() : ListMargin);
  claimButtonContainer->SetActive(bar == Bar::Claim);
  continueButtonContainer->SetActive(bar == Bar::Continue);
  // The social bar offers one of two buttons, login or invitation, as the remote config decides.
  // For the other kinds of bar both stay hidden.
  fbLoginButtonContainer->SetActive(bar == Bar::Social && offersLogin);
  linkShareButtonContainer->SetActive(bar == Bar::Social && !offersLogin);
}

void WeeklyLeaderboardContainer::ShowSocialBar() {
  ShowBar(HasBoard() && !MarketingSDK::Authentication().IsLoggedIn() ? Bar::Social : Bar::Hidden);
}

void WeeklyLeaderboardContainer::ShowWeek(const LeaderboardWeeklyData& week, bool isFinished) {
  _board.IsFinished = isFinished;
  _board.Replace(week.friendList);
  weeklyGrid->Show(_board);
  weeklyGrid->UpdateRewards(week.rewards);
  // A name is requested only for a running week in which the player has a rank. The rank is read
  // after Replace, so it belongs to the new list.
  if (!isFinished && _board.PlayerRank() > 0)
    Signals::Get<Game::Leaderboard::LeaderboardPanel::LeaderboardUsernameRequested>().Dispatch();
}

void WeeklyLeaderboardContainer::GetData(bool forceUpdate, bool) {
  // These conditions hold even for a forced update; force overrides the refresh interval alone.
  if (!ExistsRemotely() || !LeaderboardManager::IsWeeklyLeaderboardUnlocked() || _board.IsFinished) return;
  if (!HasEnoughTimePassed(_lastRefreshTime) && !forceUpdate) return;
  // The saved week fills the page until the answer arrives, and remains there if the read fails.
  if (!Saved::LeaderboardWeeklyData.friendList.empty()) ShowWeek(Saved::LeaderboardWeeklyData, false);
  // Taken before the request and carried through both answers, so the end of the week is judged
  // against the moment of asking and not against a slow reply.
  const DateTime now = TimeManager::GetSystemTime();
  LeaderboardManager::Instance()->GetLeaderboardWeeklyData(
      LeaderboardWeeklyType::Current, {this, [this, now](bool isRead, const LeaderboardWeeklyData& week) {
                                         if (isRead) OnCurrentWeek(now, week);
                                       }});
}

void WeeklyLeaderboardContainer::OnCurrentWeek(DateTime asked, const LeaderboardWeeklyData& week) {
  if (_board.IsFinished) return;  // an earlier answer has brought the result
  // Set before the branch, so that the bar is right while the second request is under way.
  // OnFinishedWeek replaces it if there is a result.
  ShowSocialBar();
  if (LeaderboardManager::HasWeekEnded(asked, week)) {
    Log::Info("Current Weekly Leaderboard Finished ! Check for Previous one !");
    // The week may have ended in two answers, and the player may have claimed its reward after the first one.
    const auto onAnswer = [this, asked, week](bool isRead, const LeaderboardWeeklyData& finished) {
      // The captured week is a copy, since the reference need not last until this answer.
      // BeginNextWeek clears IsFinished, so that flag alone would not stop a late answer from
      // bringing back a claimed result; hence HasWeekEnded is asked again.
      if (!isRead || _board.IsFinished || !LeaderboardManager::HasWeekEnded(asked, week)) return;
      // Someone who did not take part has no result to confirm, and goes straight on with the week
      // from the first answer.
      LeaderboardManager::HasTakenPart(finished) ? OnFinishedWeek(finished) : OnRunningWeek(week);
    };
    LeaderboardManager::Instance()->GetLeaderboardWeeklyData(LeaderboardWeeklyType::Previous, {this, onAnswer});
    return;
  }
  OnRunningWeek(week);
}

void WeeklyLeaderboardContainer::OnRunningWeek(const LeaderboardWeeklyData& week) {
  LeaderboardManager::Instance()->StartWeek(week);
  ShowWeek(week, false);
  Signals::Get<UI::Panels::Leaderboard::UpdateWeeklyLeaderboardTabButtonTimer>().Dispatch(week.remainingTime);
}

void WeeklyLeaderboardContainer::OnFinishedWeek(const LeaderboardWeeklyData& week) {
  Log::Info("Previous Weekly Leaderboard is fetched !");
  LeaderboardManager& manager = *LeaderboardManager::Instance();
  // The claimable check below takes no week as an argument, so the manager is given the finished
  // one first.
  manager.SetLastWeeklyData(week);
  ShowWeek(week, true);
  const bool isClaimable = manager.IsWeeklyUserRewardClaimable();
  Log::Info("userWonReward : {}", isClaimable);
  ShowBar(isClaimable ? Bar::Claim : Bar::Continue);
  MarkPage(true);
}

void WeeklyLeaderboardContainer::BeginNextWeek() {
  LeaderboardManager::Instance()->ResetLastWeek();
  // Must come before GetData, which returns at once while the board counts as finished.
  _board.IsFinished = false;
  MarkPage(false);
  ShowSocialBar();
  GetData(true, false);
}

void WeeklyLeaderboardContainer::OnContinueButtonClicked() {
  BeginNextWeek();
  SendClick(ClickButtonNames::Continue);
}

void WeeklyLeaderboardContainer::OnClaimButtonClicked() {
  // Blocks a second claim until the answer to the first one is here. Both outcomes enable the
  // button again, ready for the next week.
  claimButton->interactable = false;
  LeaderboardManager::Instance()->ClaimRewards(
      weeklyRewardClaimText.Text(), {this, [this](bool isAccepted) {
                                       claimButton->interactable = true;
                                       Log::Info("ClaimRewards response is received : {}", isAccepted);
                                       if (!isAccepted) {
                                         Log::Error(
                                             "Problem occurred during Reward Claim ! Not to block state, treat "
                                             "as clicked continue");
                                         // A refused claim gives up on the result and starts the
                                         // next week, so the player is not stuck. It also reports
                                         // a continue click, and stays on this page instead of
                                         // going to Home.
                                         return OnContinueButtonClicked();
                                       }
                                       BeginNextWeek();
                                       Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Home,
                                                                                                false);
                                     }});
  SendClick(ClickButtonNames::Claim);
}
