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

// The answer to a push may be lost after the backend has taken it over. What happened outside of a race means nothing
// to one that another device has joined.
void WinstreakEventManager::OnInformationApplied() {
  if (UserStatus() != Status::joined && !EventSystemSaveData::IsJoinRequested(EventType())) ForgetUnsentScore();
  if (_push && (_push->Losses > 0 ? OwnScore() == _push->Streak : OwnScore() >= _push->Streak)) OnPushCounted();
}

void WinstreakEventManager::ForgetUnsentScore() {
  _wins = _losses = 0;
  _push.reset();
  _isDirtyScore = false;
}

void WinstreakEventManager::OnRaceJoined() {
  ForgetUnsentScore();
  _isDirtyScore = true;
}

// A level that was left is lost.
void WinstreakEventManager::GameIsClosedOrCrashedOnGameplay() {
  _wins = 0;
  ++_losses;
  _isDirtyScore = true;
}

void WinstreakEventManager::OnRaceLevelFinished(bool isSuccess) {
  if (!isSuccess) GameIsClosedOrCrashedOnGameplay();
  _wins += isSuccess;
  _isDirtyScore = true;
  SendStreak();
}

void WinstreakEventManager::SendStreak() {
  SendUnsentScore({this, [this](bool isSent) {
                     if (isSent) GetLeaderboard(true, false);
                   }});
}

// Always the whole streak, also 0. It follows what the backend has now, because another device may have played on. What
// was not accepted is sent with the next push.
void WinstreakEventManager::SendUnsentScore(const Action<bool>& onComplete) {
  _hasNews |= _isSending;
  if (!_isDirtyScore || std::exchange(_isSending, true)) return onComplete(false);
  const auto finish = [this, onComplete](bool isSent) {
    _isSending = false;
    onComplete(isSent);
    if (std::exchange(_hasNews, false)) SendStreak();
  };
  const auto onFetched = [this, finish](bool isFetched) {
    if (!isFetched || !_isDirtyScore) return finish(isFetched);
    _push = {CappedSum(_losses > 0 ? 0 : OwnScore(), _wins), _wins, _losses};
    const auto onAnswer = [this, finish](bool isSent) {
      if (isSent && _push) OnPushCounted();
      finish(isSent);
    };
    RequestSendScoreToBackend(EventType(), _push->Streak, {this, onAnswer}, false, true);
  };
  GetLeaderboard(true, false, -1, {this, onFetched});
}

void WinstreakEventManager::OnPushCounted() {
  _losses -= _push->Losses;
  if (_losses == 0) _wins -= _push->Wins;
  _push.reset();
  _isDirtyScore = _wins > 0 || _losses > 0;
}
