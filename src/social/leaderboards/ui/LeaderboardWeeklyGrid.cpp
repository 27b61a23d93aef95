/*
 * Fills the podium of the weekly board from the same rows as the list. UpdateView handles the
 * players and UpdateRewards the prizes, independently of each other.
 */
#include "social/leaderboards/ui/LeaderboardWeeklyGrid.h"

#include "engine/assets/RegisterComponent.h"
#include "social/leaderboards/WeeklyRewards.h"

ENGINE_COMPONENT(LeaderboardUIPodiumItem);
ENGINE_COMPONENT(LeaderboardWeeklyGrid);

void LeaderboardUIPodiumItem::OnInitialized(const RankingEntry& entry) {
  LeaderboardUIItemPlayerWithTeam::OnInitialized(entry);
  // The base must have written the bare score first; "Score" and 120 then become "Score: 120".
  scoreText->text = Format("{}: {}", scoreLocalized.Text(), scoreText->text);
}

void LeaderboardWeeklyGrid::OnCreated() {
  LeaderboardGrid::OnCreated();
  for (const auto& place : podium)
    place->OnClicked.Add(this, [this](LeaderboardUIItem& item) { ViewTeamOf(item, true); });
}

void LeaderboardWeeklyGrid::UpdateView() {
  LeaderboardGrid::UpdateView();
  for (int i = 0; i < std::ssize(podium); ++i) {
    // Rows may be null, which hides the whole podium. With two rows and three places, the third is
    // hidden.
    const bool isTaken = Rows() && i < Rows()->Count();
    podium[i]->GetObject().SetActive(isTaken);
    if (!isTaken) continue;
    podium[i]->SetRankOfItem(i + 1);
    podium[i]->Initialize(Rows()->EntryAt(i));
  }
}

void LeaderboardWeeklyGrid::UpdateRewards(const std::vector<LeaderboardWeeklyReward>& rewards) {
  // Rewards go by rank alone, so a place without a player gets its reward too.
  for (int i = 0; i < std::ssize(podium); ++i)
    podium[i]->weeklyLeaderboardRewardContainer->Initialize(GetLeaderboardWeeklyRewardsForRank(i + 1, rewards));
}
