/*
 * Drives the league button: a click opens the leaderboard or a notice about the missing
 * connection, and a regular tick shows the time left. Once the time is up, the tick asks for fresh
 * leaderboard data a single time. OnMenuOpened has to run at each opening, because it allows that
 * request again.
 */
#include "ui/menu/home/MainMenuLeagueButton.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "sdk/core/util/TimeManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/popups/InternetNeededPopup.h"

ENGINE_COMPONENT(MainMenuLeagueButton);

void MainMenuLeagueButton::FetchLeaderboard(const Action<>& onComplete) {
  constexpr int TimeoutSeconds = 8;
  EndlessLeagueManager::FetchLeaderboardData(TimeoutSeconds, onComplete);
}

void MainMenuLeagueButton::OnCreated() {
  endlessLeagueButton->Clicked.Add(this, [] {
    // The fetch is requested on each click, whichever popup follows.
    FetchLeaderboard();
    if (EndlessLeagueManager::IsLeagueFinishedButOffline())
      ShowInternetNeededPopup();
    else
      Signals::Get<RequestShowEndlessLeagueLeaderboardPopup>().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::MastersArenaLeaderboard);
  });
}

void MainMenuLeagueButton::OnMenuOpened() {
  // UpdateRemainingTime returns early for a player outside the league, so without this an old time
  // would stay on the label.
  endlessLeagueTimerText->text.clear();
  _isLeaderboardFetchRequestedForTimeEnd = false;
}

void MainMenuLeagueButton::ShowRank() {
  // Until the player has seen the result of his season, the rank could already be that of the next one.
  endlessLeagueRankText->text = EndlessLeagueManager::ShouldForceShowEndlessLeagueLeaderboardPopup()
                                    ? rankString.Text()
                                    : Format("{}: {}", rankString.Text(), EndlessLeagueManager::GetMyRank());
}

void MainMenuLeagueButton::UpdateRemainingTime() {
  const auto league = EndlessLeagueManager::GetEndlessLeagueData();
  if (!EndlessLeagueManager::IsInEndlessLeague() || !league) return;
  const auto remaining = league->leagueFinishTime - TimeManager::GetUtcTime();
  // Exactly zero already counts as finished.
  if (remaining.count() > 0) {
    endlessLeagueClockIconAnimator->TriggerChange();
    endlessLeagueTimerText->text = Game::Common::ToDisplayTimeWithDay(remaining);
    return;
  }
  endlessLeagueTimerText->text = endlessLeagueTimerCompletedLocalizedString.Text();
  // The exchange returns the old flag and sets it, so the first tick after the end fetches and the
  // following ones do not.
  if (!std::exchange(_isLeaderboardFetchRequestedForTimeEnd, true)) FetchLeaderboard();
}
