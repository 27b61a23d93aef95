/*
 * Decides who stands where in the level race and reports wins. Ranks come from the saved race,
 * with the named winners ahead of the score order. Winners' scores in an answer are raised or
 * lowered to the target, and a won level is sent only while the player is below it.
 */
#include "events/races/LevelRaceEventManager.h"

#include "engine/assets/RegisterComponent.h"
#include "social/teams/TeamManager.h"

ENGINE_COMPONENT(LevelRaceEventManager);

static const ClaimSource LevelRaceClaims(LevelRace::ClaimSource, &LevelRaceEventManager::SendGetReward,
                                         &LevelRaceEventManager::FindOutAboutReward);

std::string LevelRace::TeamLogo() { return TeamManager::GetMyTeamLogo(); }

int LevelRaceEventManager::GetUserRank(const std::string& userId) {
  const LevelRaceEventInformation& race = LevelRaceSaveData::LastEventInfo;
  const WinnerUsers& winners = race.winnerUsers;
  // Must come first: an unfilled winner place is an empty string too and would match an empty id.
  if (userId.empty()) return 0;
  if (userId == winners.winner1) return 1;
  if (userId == winners.winner2) return 2;
  if (userId == winners.winner3) return 3;
  return RankByScore(race.leaderboardUsers, userId);
}

int LevelRaceEventManager::GetRankAtFinish() const { return GetUserRank(UserUtils::ConstantUserId()); }

std::vector<std::string> LevelRaceEventManager::Winners() const {
  const WinnerUsers& winners = CurrentEventInfo().winnerUsers;
  return {winners.winner1, winners.winner2, winners.winner3};
}

// The backend may stop counting the wins of somebody who has finished.
void LevelRaceEventManager::PrepareAnswer(LevelRaceEventInformation& answer) const {
  // Is 15 when the answer has no positive target, so a winner listed with 12 is then set to 15.
  const int target = answer.leaderboardRewards.FinishScore();
  const WinnerUsers& winners = answer.winnerUsers;
  for (LevelRaceEventUser& user : answer.leaderboardUsers) {
    const std::string& id = user.userID;
    const bool isWinner = !id.empty() && (id == winners.winner1 || id == winners.winner2 || id == winners.winner3);
    if (!isWinner || user.score == target) continue;
    user.score = target;
    Log::Info("User score is force updated for winner in Level Race : {}", user.username);
  }
}

void LevelRaceEventManager::OnRaceLevelFinished(bool isSuccess) {
  // With a target of 15, a win at 14 is still sent, but one at 15 is not.
  _canPlayEarnAnimationAfterLevelFinished = isSuccess && OwnScore() < GetFinishScore();
  if (!_canPlayEarnAnimationAfterLevelFinished) return;
  // Sends the one new win, not the total. The leaderboard is requested whether or not sending
  // succeeded, as the result is ignored.
  RequestSendScoreToBackend(EventType(), 1, {this, [this](bool) { GetLeaderboard(true, false); }});
}
