/*
 * Fills, refreshes and empties one lane of a race popup, where an empty UserID marks the lane as
 * free for the next member.
 */
#include "events/races/screens/ARacePlayerUIItem.h"

void ARacePlayerUIItem::OnCreated() {
  badgeButton->Clicked.Add(this, [this] { OnBadgeButtonClicked.Raise(*this); });
}

void ARacePlayerUIItem::InitializeItem(const std::string& userId, const std::string& username, int score, int rank,
                                       bool isPlayer, const std::string& fbId) {
  UserID = userId;
  IsPlayer = isPlayer;
  contentGo->SetActive(true);
  ArrangeLook();
  profileFrame->UpdateFrame(username, false, "", -1, fbId);
  UpdateItem(username, score, rank);
}

void ARacePlayerUIItem::UpdateItem(const std::string& username, int score, int rank) {
  Username = username;
  Score = score;
  Rank = rank;
  playerName->text = username;
  playerScore->text = Engine::ToText(score);
  playerRank->text = Engine::ToText(rank);
  profileFrame->UpdateName(username);
  // HasBadge gets no arguments, so the fields must hold the new values by now.
  badgeRT->SetActive(HasBadge());
}

void ARacePlayerUIItem::ResetItem() {
  UserID = Username = "";
  Score = Rank = 0;
  IsPlayer = false;
  // A tween left running would go on moving a lane that may soon belong to another member.
  moveTween.Kill();
  contentGo->SetActive(false);
  badgeRT->SetActive(false);
}
