#include "events/races/WinstreakEventManager.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/economy/CappedSum.h"

ENGINE_COMPONENT(WinstreakEventManager);

static const ClaimSource StreakVoyageClaims(StreakVoyage::ClaimSource, &WinstreakEventManager::SendGetReward,
                                            &WinstreakEventManager::FindOutAboutReward);

int WinstreakEventManager::GetCurrentStageTarget() const {
  const std::vector<StreakVoyageEventReward>& stages = CurrentEventInfo().leaderboardRewards;
  const int stage = GetCurrentStep() - 1;
  return stage >= 0 && stage < static_cast<int>(stages.size()) ? stages[stage].target : 0;
}

std::string WinstreakEventManager::GetStageNumeral() const {
  return std::string(std::clamp(GetCurrentStep(), 1, StreakVoyage::TotalMissions(CurrentEventInfo())), 'I');
}

int WinstreakEventManager::GetUserRank() const {
  int index = 0;
  GetMyUser(index);
  return index;
}

int WinstreakEventManager::GetUserRankAtFinish() const {
  const std::string id = UserUtils::ConstantUserId();
  if (!id.empty() && id == CurrentEventInfo().winnerUser) return 1;
  return RankByScore(CurrentEventInfo().leaderboardUsers, id);
}

// If a level was closed, the end of the streak is sent at once, because the next start would not know of it.
void WinstreakEventManager::OnLoadingCompleted() {
  GetLeaderboard(true, false, -1, {this, [this](bool isFetched) {
                                     if (isFetched) SendStreak();
                                   }});
}

void WinstreakEventManager::OnInformationApplied() {
  if (_cachedUserScore == -1) _cachedUserScore = CappedSum(OwnScore(), std::exchange(_winsBeforeAnswer, 0));
}

void WinstreakEventManager::OnRaceJoined() {
  _cachedUserScore = 0;
  _isDirtyScore = true;
}

// A level that was left is lost.
void WinstreakEventManager::GameIsClosedOrCrashedOnGameplay() { OnRaceJoined(); }

void WinstreakEventManager::OnRaceLevelFinished(bool isSuccess) {
  _isDirtyScore = true;
  if (isSuccess && _cachedUserScore == -1) {
    ++_winsBeforeAnswer;
    return GetLeaderboard(true, false, -1, {this, [this](bool isFetched) {
                                              if (isFetched) SendStreak();
                                            }});
  }
  _cachedUserScore = isSuccess ? CappedSum(_cachedUserScore, 1) : 0;
  SendStreak();
}

void WinstreakEventManager::SendStreak() {
  SendUnsentScore({this, [this](bool isSent) {
                     if (isSent) GetLeaderboard(true, false);
                   }});
}

// Always the whole streak, also 0. What was not accepted is sent with the next push.
void WinstreakEventManager::SendUnsentScore(const Action<bool>& onComplete) {
  if (!_isDirtyScore) return onComplete(false);
  const int streak = _cachedUserScore;
  RequestSendScoreToBackend(EventType(), streak,
                            {this,
                             [this, streak, onComplete](bool isSent) {
                               if (isSent && streak == _cachedUserScore) _isDirtyScore = false;
                               onComplete(isSent);
                             }},
                            false, true);
}
