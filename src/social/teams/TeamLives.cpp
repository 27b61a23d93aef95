/*
 * Lets the player ask the team for lives, give them and collect those received. A collected life
 * is credited on the device first: its message id goes into a saved list, the life is added, and
 * the backend is told afterwards. The id stays in that list until a fresh answer of the backend no
 * longer contains the life, and a routine repeats the sending until then.
 */
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "foundation/utils/Lists.h"
#include "foundation/utils/StaticOwner.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "sdk/backend/PendingSave.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "social/teams/TeamEventData.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamSaveData.h"

// The lives that team mates ask for, give and collect.

namespace {

constexpr double ResendInterval = 10;  // seconds before and after each attempt

std::vector<std::string>& CollectedLives() { return TeamSaveData::CollectedTeamHealthMessageIds; }

}  // namespace

// A test value of -1 means that the real count is used.
int TeamManager::GetFreeLivesCount() {
  if (Instance() && Instance()->useTestFreeLivesCount != -1) return Instance()->useTestFreeLivesCount;
  return static_cast<int>(TeamSaveData::GetNotCollectedTeamHealthStores().size());
}

bool TeamManager::CanRequestHelp() const {
  return _nextHealthRequestTime != TeamUserInfo::Never && TimeManager::GetUtcNowUnixSeconds() > _nextHealthRequestTime;
}

// Becomes negative once the time has passed.
std::chrono::microseconds TeamManager::GetRemainingTimeSpanForRequestHelp() const {
  constexpr auto Longest = std::chrono::microseconds::max();
  const DateTime now = TimeManager::GetUtcTime();
  // Converting a huge number of seconds to microseconds would overflow, so a time beyond half the
  // range counts as the longest wait.
  if (_nextHealthRequestTime > std::chrono::floor<std::chrono::seconds>(Longest).count() / 2) return Longest;
  return DateTime(std::chrono::seconds(_nextHealthRequestTime)) - now;
}

void TeamManager::SendRequestHelpMessage() {
  if (GetFreeLivesCount() >= _teamConfig.HealthStoreMax)
    return ShowInfoDialog(Engine::Replace(maxFreeLivesReachedWarningLocalizedString.Text(), "{[Count]}",
                                          Engine::ToText(_teamConfig.HealthStoreMax)));
  SocialGroupManager::SendTeamHealthRequest(
      {this, [this](bool success, const TeamCommonResponse& response) {
         // The message id links the event to the request in the chat.
         if (IsDone(success, response))
           SendTeamEvent(TeamEventAction::health, TeamEventReason::request, response.msg_id);
         UpdateTeamInformation(false, false, {}, true);  // brings the time of the next request
       }});
}

const ClaimSource TeamManager::GivenLifeClaims("given_life",
                                               [](const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer) {
                                                 HelpUser(claim.reward, onAnswer);
                                               });

// Gives one of three answers: true if the backend accepted the life, false if it refused, and
// nothing if the request failed or its response had no code, so that a lost answer is not taken
// for a refusal.
void TeamManager::HelpUser(const std::string& requestMessageId, const Action<ClaimAnswer>& onComplete) {
  const auto done = [onComplete](bool success, const TeamCommonResponse& response) {
    const bool isAnswered = success && response.TeamResponseCode() != TeamResponseCode::None;
    onComplete(isAnswered ? ClaimAnswer(response.IsStatusOk()) : std::nullopt);
  };
  TeamBackendPlatform::SendTeamHealth(requestMessageId, {StaticOwner(), done});
}

void TeamManager::GetAndUpdateTeamHealthStoreList() {
  // The number is drawn before the request is sent, so a newer request makes this answer outdated.
  const auto done = [this, request = _livesAnswers.NextRequest()](bool success,
                                                                  const TeamHealthStoreResponseMessage& response) {
    // A late response to an earlier request could list a life whose collection is confirmed already.
    if (!success || !_livesAnswers.Counts(request)) return;
    TeamSaveData::LastReceivedTeamHealthStoreResponseMessage = response;
    SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
    // The backend has confirmed the lives that it no longer lists.
    std::erase_if(CollectedLives(), [&](const std::string& id) {
      return std::ranges::find(response.list, id, &TeamHealthStore::msg_id) == response.list.end();
    });
    if (!CollectedLives().empty()) {
      // The old routine is stopped first, so that repeated answers do not leave several of them
      // sending side by side.
      _resendRoutine.Stop();
      _resendRoutine = StartRoutine(ResendCollectedHealth());
    }
    Signals::Get<TeamFreeLiveDataUpdated>().Dispatch();
  };
  TeamBackendPlatform::GetHealthList({this, done});
}

// Background mode is the repeated sending of a life that was credited before. It skips the limits
// and the credit, since the player may have full lives by then and must not get the same life
// twice.
void TeamManager::CollectHealth(const std::string& messageId, bool sendMutationToBackgroundOnly) {
  if (!sendMutationToBackgroundOnly) {
    if (PlayerHealthSaveData::PlayerHealth() >= PlayerHealthRemoteConfigs::GetMaxPlayerHealth())
      return ShowInfoDialog(teamCollectMaxHealthReachedWarningLocalizedString);
    if (PlayerHealthManager::UnlimitedRemainingTime() > 0)
      return ShowInfoDialog(teamCollectUnlimitedHealthWarningLocalizedString);
    // A second tap on the same life sends the message again, but adds no life.
    if (!Game::Common::Contains(CollectedLives(), messageId)) {
      CollectedLives().push_back(messageId);
      Signals::Get<RequestIncreasePlayerHealth>().Dispatch(
          1,
          DiffInfo{DiffReason::team, DiffReasonAction::team_health_collect, messageId}.Once("team_life/" + messageId),
          true);
      Signals::Get<TeamFreeLiveDataUpdated>().Dispatch();
    }
  }
  const auto onCollected = [this](bool success, const TeamCommonResponse& response) {
    // The new list lacks the collected life, which removes its id from the saved ones.
    if (IsDone(success, response)) GetAndUpdateTeamHealthStoreList();
  };
  // The backend is told only after the id has been saved. Without a successful save nothing is
  // sent here, and the life remains on the backend's list.
  const auto send = [=, this](bool isSaved) {
    if (isSaved) TeamBackendPlatform::SendTeamHealthCollectV2(messageId, {this, onCollected});
  };
  PendingSave(typeid(TeamSaveData)).Then({this, send});
}

// Tries the oldest id about every 20 seconds, 10 before and 10 after each attempt, and ends when
// the list is empty.
Engine::Task<> TeamManager::ResendCollectedHealth() {
  while (!CollectedLives().empty()) {
    co_await Engine::Seconds(ResendInterval);
    // Checked again because an answer may have emptied the list during the wait. The id is copied,
    // so that it does not depend on an element that an answer can erase.
    if (!CollectedLives().empty()) CollectHealth(std::string(CollectedLives().front()), true);
    co_await Engine::Seconds(ResendInterval);
  }
}
