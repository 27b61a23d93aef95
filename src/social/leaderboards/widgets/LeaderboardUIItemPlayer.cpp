/*
 * Adds team name, profile frame and endless score to the basic row. The frame depends on entry and
 * list position, so both OnInitialized and SetRankOfItem can redraw it.
 */
#include "social/leaderboards/widgets/LeaderboardUIItemPlayer.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(LeaderboardUIItemPlayerWithTeam);
ENGINE_COMPONENT(LeaderboardUIItemPlayer);

void LeaderboardUIItemPlayerWithTeam::OnInitialized(const RankingEntry& entry) {
  teamNameText->GetObject().SetActive(!entry.teamName.empty());
  teamNameText->text = entry.teamName;
  _teamNameStyle.Apply(*teamNameText, PremiumKey());
  teamNameShineScrollerGo->SetActive(IsPremium());
  UpdateFrame();
}

void LeaderboardUIItemPlayerWithTeam::UpdateFrame() {
  const RankingEntry& entry = Entry();
  profileFrame->UpdateFrame(entry.username, IsPremium(), entry.teamLogo, RankOfItem(), entry.fbID);
}

void LeaderboardUIItemPlayerWithTeam::SetName(const std::string& name) {
  LeaderboardUIItem::SetName(name);
  profileFrame->UpdateName(name);
}

// The position chooses the colour behind the first letter of a player without a team.
void LeaderboardUIItemPlayerWithTeam::SetRankOfItem(int rank) {
  LeaderboardUIItem::SetRankOfItem(rank);
  // A fresh row has no entry to draw yet. In a recycled one this may still draw the former entry,
  // until Initialize follows.
  if (!Entry().userID.empty() && Entry().teamLogo.empty()) UpdateFrame();
}

void LeaderboardUIItemPlayer::OnInitialized(const RankingEntry& entry) {
  LeaderboardUIItemPlayerWithTeam::OnInitialized(entry);
  const bool hasEndlessScore = displayEndlessScoreIfExists && entry.endlessScore >= 1;
  // Set in both cases, because a reused row may still show the score of another player.
  endlessScoreGO->SetActive(hasEndlessScore);
  if (hasEndlessScore) endlessScoreText->text = Engine::ToText(entry.endlessScore);
}
