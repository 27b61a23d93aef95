/*
 * Gives the leaderboard tabs their common behaviour: redrawing the player's own row when something
 * about the player changes, limiting how often a board is fetched, and reporting clicks. OnCreated
 * routes a set of signals to the virtual UpdatePlayer, so a derived class that skips the base call
 * misses them all.
 */
#include "social/leaderboards/ui/LeaderboardContainer.h"

#include "analytics/TallymetricEventHelper.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "sdk/core/util/TimeManager.h"
#include "social/leaderboards/LeaderboardRemoteConfigs.h"

void LeaderboardContainer::OnCreated() {
  const Action<> update(this, [this] { UpdatePlayer(); });
  Signals::Get<LevelChanged>().AddListener(update);
  Signals::Get<EndlessLeagueDataFetched>().AddListener(update);
  // This signal carries the name, so it cannot share the action without arguments.
  Signals::Get<UserNameSet>().AddListener(this, [this](const std::string&) { UpdatePlayer(); });
  Signals::Get<MyPlayerTeamDataFilled>().AddListener(update);
  Signals::Get<TeamLeftOrKicked>().AddListener(update);
  Signals::Get<JourneyPassEventDataResetted>().AddListener(update);
  Signals::Get<JourneyPassEventPremiumPurchasedCompleted>().AddListener(update);
}

// A true answer uses up the waiting period: with a refresh time of 60 seconds, a second call 10
// seconds later returns false. Call it once for each decision to fetch.
bool LeaderboardContainer::HasEnoughTimePassed(DateTime& lastRefreshTime) {
  if (TimeManager::IsRecent(lastRefreshTime, std::chrono::seconds(LeaderboardRemoteConfigs::LeaderboardRefreshTime)))
    return false;
  lastRefreshTime = TimeManager::GetSystemTime();
  return true;
}

void LeaderboardContainer::SendClick(const char* buttonName) {
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Leaderboard, buttonName);
}
