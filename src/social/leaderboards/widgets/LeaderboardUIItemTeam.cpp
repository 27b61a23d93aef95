/*
 * Fills a team's row from its ranking entry and takes the background away when the row's user is
 * removed.
 */
#include "social/leaderboards/widgets/LeaderboardUIItemTeam.h"

#include "engine/assets/RegisterComponent.h"
#include "social/teams/TeamManager.h"

ENGINE_COMPONENT(LeaderboardUIItemTeam);

void LeaderboardUIItemTeam::OnInitialized(const RankingEntry& entry) {
  // For example, 12 of 50 members give "12/50".
  capacityText->text = Format("{0}/{1}", entry.capacity, entry.maxCapacity);
  if (!entry.teamLogo.empty()) TeamManager::ShowTeamLogo(*teamAvatar, entry.teamLogo);
}

void LeaderboardUIItemTeam::RemoveUser() {
  if (playerBg) playerBg->SetActive(false);
}
