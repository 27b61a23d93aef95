#include "events/team_progressive/TeamProgressiveEventManager.h"

#include "engine/assets/RegisterComponent.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/team_progressive/TeamProgressiveEventBackendPlatform.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/economy/CappedSum.h"
#include "foundation/economy/RankRewards.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"

ENGINE_COMPONENT(TeamProgressiveEventManager);

using Game::MenuRewards::MenuRewardsAcquireType;
using Platform = TeamProgressiveEventBackendPlatform;
using TeamProgressiveSave = TeamProgressiveEventSaveData;
using TeamProgressiveSettings = TeamProgressiveEventRemoteConfigs;

namespace {

constexpr const char* ClaimPrefix = "team_progressive/";
constexpr int RankReward = TeamProgressiveEventResult::RankReward;

std::string ClaimId(const std::string& eventID, int reward) { return Format("{}{}/{}", ClaimPrefix, eventID, reward); }

void ShowTeamProgressiveInfo(TeamEventInfoPopupType type) {
  Signals::Get<RequestShowTeamProgressiveEventInfoPopup>().Dispatch(
      std::make_shared<TeamEventInfoPopupProperties>(type));
}

const FloatingRewardSource TeamProgressiveSource(
    MenuRewardsType::TeamProgressiveEventProgress,
    {.CanPlayEarnAnimationAfterLevelFinished = &TeamProgressiveEventManager::HasEarnAnimation,
     .GainsByDifficulty = &PinParty::PointsByDifficulty});

}  // namespace

// The event.

const TeamProgressiveEventResult& TeamProgressiveEventManager::ShownEvent() const {
  if (HasRewardFromPreviousEvent() && _eventData.prev) return *_eventData.prev;
  return _eventData;
}

TeamProgressiveEventResult* TeamProgressiveEventManager::FindEvent(const std::string& eventID) {
  if (_eventData.eventID == eventID) return &_eventData;
  return _eventData.prev && _eventData.prev->eventID == eventID ? &*_eventData.prev : nullptr;
}

bool TeamProgressiveEventManager::IsRunning() const { return _eventData.endDate > TimeManager::GetSystemTime(); }

int TeamProgressiveEventManager::Step() const {
  return static_cast<int>(std::ranges::count_if(
      _eventData.chestRewards, [this](const ChestRewards& chest) { return Progress() >= chest.target; }));
}
int TeamProgressiveEventManager::Progress() const { return ShownEvent().teamScore; }
int TeamProgressiveEventManager::IndividualProgress() const { return ShownEvent().PinsOf(UserUtils::UserId()); }
int TeamProgressiveEventManager::PlayerRank() const { return ShownEvent().RankOf(UserUtils::UserId()); }

bool TeamProgressiveEventManager::IsStepClaimed(int step) const {
  return !_eventData.eventID.empty() && step <= std::ssize(_eventData.chestRewards) &&
         ShownEvent().IsChestClaimed(step);
}

std::vector<std::vector<EventTypeAmount>> TeamProgressiveEventManager::StepRewards() const {
  std::vector<std::vector<EventTypeAmount>> all;
  for (const ChestRewards& chest : _eventData.chestRewards) {
    std::vector<EventTypeAmount>& rewards = all.emplace_back();
    for (const TeamProgressiveEventReward& reward : chest.rewards) rewards.push_back(reward.GetEventTypeAmount());
  }
  return all;
}

std::vector<int> TeamProgressiveEventManager::StepProgresses() const {
  std::vector<int> targets;
  for (const ChestRewards& chest : _eventData.chestRewards) targets.push_back(chest.target);
  return targets;
}

EventTypeAmount TeamProgressiveEventManager::GetRewardTypeAndCount(int rank) const {
  const auto found = RewardsOfRank(IndividualRewards(), rank);
  if (rank < 1 || rank > std::ssize(IndividualRewards()) || found.empty()) return {};
  return found.front().GetEventTypeAmount();
}

void TeamProgressiveEventManager::DetermineState() {
  const auto& prev = _eventData.prev;
  const bool isPreviousOpen = prev && (prev->HasRankReward() || _eventData.PrevEventHasAnyUnclaimedChest());
  if (_eventData.eventID.empty()) return SetEventState(State::Unavailable);
  if (isPreviousOpen) return SetEventState(State::HasRewardFromPrevious);
  if (_eventData.HasRankReward()) return SetEventState(State::HasRewardFromCurrent);
  if (_eventData.waitingForResults) return SetEventState(State::WaitingForResults);
  if (IsRunning()) return SetEventState(State::Started);
  SetEventState(_eventData.CurrentEventHasAnyUnclaimedChest() ? State::HasRewardFromCurrent : State::Ended);
}

// Fetching.

void TeamProgressiveEventManager::GetDataFromBackend(bool forceUpdate, const Action<const View*>& callback) {
  if (!TeamProgressiveSettings::TeamProgressiveEventIsActive || !IsEnoughLevelForFetchData()) return callback(nullptr);
  const DateTime now = TimeManager::GetSystemTime();
  if (forceUpdate || !_lastFetchTime || now - *_lastFetchTime >= FetchDataInterval || DataIsDirtyAndRequiresUpdate ||
      !IsRunning())
    return Fetch(callback);
  callback(&_eventData);
}

void TeamProgressiveEventManager::Fetch(const Action<const View*>& callback) {
  Platform::GetTeamProgressiveEventLeaderboard(
      {this, [this, callback, changes = _changes, fetchMark = ScoreFetchMark()](
                 bool isSuccess, const TeamProgressiveEventLeaderboard& answer) {
         if (changes != _changes) return Fetch(callback);
         if (isSuccess) {
           Apply(answer, fetchMark);
           return callback(&_eventData);
         }
         const bool hasNoTeam = answer.statusCode == Platform::NoTeam;
         SetEventState(hasNoTeam ? State::HasNoTeam : State::NotStarted);
         callback(nullptr);
         if (hasNoTeam) DataUpdated();
       }});
}

void TeamProgressiveEventManager::Apply(const TeamProgressiveEventLeaderboard& answer, int fetchMark) {
  _lastFetchTime = TimeManager::GetSystemTime();
  _eventData = View(answer);
  _joinedCurrentEvent = answer.userEventStatus == "valid";
  StartCountDown(answer.remainingTime >= 1 ? answer.remainingTime : answer.remainingRewardedTime);
  DetermineState();
  DataIsDirtyAndRequiresUpdate = EventState() == State::WaitingForResults;
  SettlePins(fetchMark);
  if (!_eventData.eventID.empty()) SettleClaims(ClaimPrefix, CollectedClaims());
  DataUpdated();
}

void TeamProgressiveEventManager::SettlePins(int fetchMark) {
  const auto pinsIn = [id = UserUtils::UserId()](const TeamProgressiveEventResult& event) {
    return FetchedScore{event.eventID, std::max(event.PinsOf(id), 0)};
  };
  const bool isJoined =
      EventState() == State::Started || (HasRewardFromPreviousEvent() && IsRunning() && _joinedCurrentEvent);
  SettleScore(fetchMark, pinsIn(_eventData), _eventData.prev ? pinsIn(*_eventData.prev) : FetchedScore(), isJoined);
}

void TeamProgressiveEventManager::ForgetEvent() {
  _eventData = View();
  _joinedCurrentEvent = false;
}

// Pins.

void TeamProgressiveEventManager::SendScoreToBackend(int amount, const Action<bool>& onComplete) {
  const bool isOpen = EventState() == State::Started || (HasRewardFromPreviousEvent() && IsRunning());
  if (!_joinedCurrentEvent || !isOpen) return onComplete(false);
  const auto onAnswer = [this, amount, onComplete](bool isAccepted, const TeamProgressiveEventSetPin& answer) {
    ++_changes;
    if (isAccepted) {
      _eventData.teamScore = answer.lastTeamScore;
      if (const int rank = _eventData.RankOf(UserUtils::UserId())) {
        int& pins = _eventData.leaderboardUsers[rank - 1].pin;
        pins = CappedSum(pins, amount);
      }
    }
    onComplete(isAccepted);
  };
  Platform::SetTeamProgressiveEventSetPin(amount, {this, onAnswer});
}

void TeamProgressiveEventManager::FetchScore(const Action<>& onComplete) {
  GetDataFromBackend(true, {this, [onComplete](const View*) { onComplete(); }});
}

// Rewards.

bool TeamProgressiveEventManager::CanClaim() const {
  return MarketingSDK::IsConnectedToInternet() && EventState() != State::Unavailable &&
         EventState() != State::NotStarted;
}

void TeamProgressiveEventManager::ClaimReward(int step, const Action<bool>& callback) {
  if (!CanClaim()) return callback(false);
  if (step < 1 || step > std::ssize(_eventData.chestRewards) || Progress() < _eventData.chestRewards[step - 1].target) {
    Log::Error("Invalid step");
    return callback(false);
  }
  if (IsStepClaimed(step)) {
    Log::Error("Reward already claimed");
    return callback(false);
  }
  ClaimRewards({Claim(step, StepRewards()[step - 1], step)}, callback);
}

void TeamProgressiveEventManager::ClaimIndividualReward(const Action<bool>& callback) {
  std::vector<RewardClaim> claims = CanClaim() ? OpenClaims() : std::vector<RewardClaim>();
  if (!claims.empty()) claims.back().onShown = {this, [this] { OnAutoUIDismissed(); }};
  ClaimRewards(claims, callback);
}

// What the event that is over still owes the player.
std::vector<RewardClaim> TeamProgressiveEventManager::OpenClaims() {
  std::vector<RewardClaim> claims;
  if (!HasReward()) return claims;
  const auto rewards = StepRewards();
  for (int step = 1; step <= std::ssize(rewards) && IndividualProgress() > 0; ++step)
    if (!IsStepClaimed(step) && Progress() >= _eventData.chestRewards[step - 1].target)
      claims.push_back(Claim(step, rewards[step - 1], Step()));
  const EventTypeAmount reward = GetRewardTypeAndCount(PlayerRank());
  if (ShownEvent().HasRankReward() && reward.Amount > 0) claims.push_back(Claim(RankReward, {reward}, Step()));
  return claims;
}

RewardClaim TeamProgressiveEventManager::Claim(int reward, const std::vector<EventTypeAmount>& rewards, int look) {
  const std::string eventID = ShownEvent().eventID;
  const bool isPrevious = HasRewardFromPreviousEvent();
  return {.id = ClaimId(eventID, reward),
          .requester = "TeamProgressiveClaim",
          .rewards = rewards,
          .diffInfo = {DiffReason::team_progressive, DiffReasonAction::team_progressive_claim, {}, Step()},
          .popup = {.AcquireType = GetEventMenuRewardType(look),
                    .Title = eventTitle,
                    .AnimateTitle = true,
                    .ShouldSkewText = true},
          .logSource = isPrevious ? "team_progressive_leaderboard_prev" : "team_progressive_leaderboard",
          .logsBackendNames = reward == RankReward,
          .send = {this, [this, eventID, reward, isPrevious](const Action<ClaimAnswer>& onAnswer) {
                     SendClaim(eventID, reward, isPrevious, onAnswer);
                   }}};
}

void TeamProgressiveEventManager::SendClaim(const std::string& eventID, int reward, bool isPrevious,
                                            const Action<ClaimAnswer>& onAnswer) {
  const auto onClaimAnswer = [this, eventID, reward, onAnswer](bool isPaid, const Platform::Message& answer) {
    ++_changes;
    DataIsDirtyAndRequiresUpdate = true;
    TeamProgressiveEventResult* event = FindEvent(eventID);
    if (isPaid && event) event->SetCollected(reward);
    if (Game::Common::ReadVerdict(answer)) {
      onAnswer(isPaid);
      return DetermineState();
    }
    // The answer can be lost after the backend has paid. The next fetch shows it.
    GetDataFromBackend(true, {this, [this, eventID, reward, onAnswer](const View* view) {
                                const TeamProgressiveEventResult* now = view ? FindEvent(eventID) : nullptr;
                                onAnswer(PaidOrUnknown(now && now->IsCollected(reward)));
                              }});
  };
  if (reward == RankReward)
    Platform::GetTeamProgressiveEventGetReward({this, onClaimAnswer}, isPrevious);
  else
    Platform::GetTeamProgressiveEventGetChest(reward, {this, onClaimAnswer}, isPrevious);
}

std::vector<std::string> TeamProgressiveEventManager::CollectedClaims() const {
  std::vector<std::string> ids;
  const auto add = [&ids](const TeamProgressiveEventResult& event) {
    for (int reward = RankReward; reward <= TeamProgressiveEventResult::Chests; ++reward)
      if (event.IsCollected(reward)) ids.push_back(ClaimId(event.eventID, reward));
  };
  add(_eventData);
  if (_eventData.prev) add(*_eventData.prev);
  return ids;
}

MenuRewardsAcquireType TeamProgressiveEventManager::GetEventMenuRewardType(int step) {
  switch (step) {
    case 1: return MenuRewardsAcquireType::ChestBronze;
    case 2: return MenuRewardsAcquireType::ChestSilver;
    case 3: return MenuRewardsAcquireType::ChestGold;
    default: return MenuRewardsAcquireType::Default;
  }
}

// The menu.

bool TeamProgressiveEventManager::CanShowInMainMenu(EventButtonShowType type) {
  using enum TeamProgressiveEventState;
  const bool isTeaser = type == EventButtonShowType::Foreshadow;
  if ((!isTeaser && !TeamProgressiveSave::_unlocked) || !TeamProgressiveSettings::TeamProgressiveEventIsActive ||
      EventState() == Unavailable || EventState() == NotStarted || EventState() == Ended)
    return false;
  if (!isTeaser && (EventState() == HasNoTeam || EventState() == Started))
    TeamProgressiveSave::StartCounting(_eventData.eventID);
  return true;
}

bool TeamProgressiveEventManager::CanPlayEarnAnimationAfterLevelFinished() {
  return EventState() == State::Started && _joinedCurrentEvent && GainedProgressLastLevel() &&
         PinParty::PointsByDifficulty().Of(LevelManager::LastWonLevelDifficulty()) > 0;
}

bool TeamProgressiveEventManager::CanShowAutoPopup() const {
  if (!MarketingSDK::IsConnectedToInternet() || !TeamProgressiveSettings::TeamProgressiveEventIsActive ||
      EventState() == State::Unavailable || GlobalSaveData::Level() < UnlockLevel())
    return false;
  const AutoPopKinds pops(EventSystemRemoteConfigs::TeamProgressiveAutoPopType);
  if (EventState() == State::HasNoTeam || EventState() == State::Started) {
    const bool isNew = TeamProgressiveSave::AutoPoppedEventID != _eventData.eventID ||
                       TeamProgressiveSave::AutoJoinPopupShowCountForCurrentEventID <
                           EventSystemRemoteConfigs::EventsAutoPopCountForEachState;
    return !_hasShownAutoJoinPopupForThisSession && isNew && pops.Join;
  }
  const bool hasReward = HasRewardFromPreviousEvent() || (HasRewardFromCurrentEvent() && !IsRunning());
  return hasReward && !_hasShownAutoSuccessPopupForThisSession && pops.Success;
}

void TeamProgressiveEventManager::EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) {
  HasAutoUIAnimationMenuRewardSequence = false;
  if (EventState() == State::HasNoTeam || EventState() == State::Started) return ShowJoinPopup();
  if (!HasReward()) return;
  _hasShownAutoSuccessPopupForThisSession = true;
  ++TeamProgressiveSave::AutoSuccessPopupShowCountForCurrentEventID;
  TeamProgressiveSave::Save();
  Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch();
}

void TeamProgressiveEventManager::ShowJoinPopup() {
  _hasShownAutoJoinPopupForThisSession = true;
  TeamProgressiveSave::StartCounting(_eventData.eventID);
  ++TeamProgressiveSave::AutoJoinPopupShowCountForCurrentEventID;
  TeamProgressiveSave::Save();
  if (EventState() == State::HasNoTeam)
    ShowTeamProgressiveInfo(TeamEventInfoPopupType::NoTeam);
  else if (TeamProgressiveSave::_tutorialPopupShownEventID == _eventData.eventID)
    Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch();
  else
    ShowTeamProgressiveInfo(TeamEventInfoPopupType::Default);
}
