#include "social/leaderboards/widgets/LeaderboardUIItemTeam.h"

#include "engine/assets/RegisterComponent.h"
#include "social/leaderboards/widgets/TeamBadge.h"

ENGINE_COMPONENT(LeaderboardUIItemTeam);

void LeaderboardUIItemTeam::OnInitialized(const RankingEntry& entry) {
  capacityText->text = Format("{0}/{1}", entry.capacity, entry.maxCapacity);
  ShowTeamBadge(*teamAvatar, entry.teamLogo);
}

void LeaderboardUIItemTeam::RemoveUser() {
  if (playerBg) playerBg->SetActive(false);
}
