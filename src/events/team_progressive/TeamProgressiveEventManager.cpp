#include "events/team_progressive/TeamProgressiveEventManager.h"

#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/team_progressive/TeamProgressiveEventBackendPlatform.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/economy/RankRewards.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/RewardClaim.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "ui/manager/UIInputBlockController.h"

ENGINE_COMPONENT(TeamProgressiveEventManager);

using Game::MenuRewards::MenuRewardsAcquireType;
using Platform = TeamProgressiveEventBackendPlatform;
using TeamProgressiveSave = TeamProgressiveEventSaveData;
using TeamProgressiveSettings = TeamProgressiveEventRemoteConfigs;

namespace {

constexpr std::chrono::seconds FetchDataInterval(60);

FloatingRewardSource::DifficultyGains PinsByDifficulty() {
  return {TeamProgressiveSettings::NLevelTeamProgressiveGain, TeamProgressiveSettings::HLevelTeamProgressiveGain,
          TeamProgressiveSettings::VHLevelTeamProgressiveGain};
}

void ShowTeamProgressiveInfo(TeamEventInfoPopupType type) {
  Signals::Get<RequestShowTeamProgressiveEventInfoPopup>().Dispatch(
      std::make_shared<TeamEventInfoPopupProperties>(type));
}

const FloatingRewardSource TeamProgressiveSource(MenuRewardsType::TeamProgressiveEventProgress,
                                                 {.CanPlayEarnAnimationAfterLevelFinished =
                                                      [] {
                                                        const Ref<TeamProgressiveEventManager> manager =
                                                            TeamProgressiveEventManager::Instance();
                                                        return manager &&
                                                               manager->CanPlayEarnAnimationAfterLevelFinished();
                                                      },
                                                  .GainsByDifficulty = &PinsByDifficulty});

}  // namespace

void TeamProgressiveEventManager::OnCreated() {
  OnlineBaseEventManager::OnCreated();
  if (!IsInstance()) return;
  Signals::Get<TeamLeftOrKicked>().AddListener(this, &TeamProgressiveEventManager::OnTeamLeft);
  Signals::Get<MyPlayerTeamDataFilled>().AddListener(this, &TeamProgressiveEventManager::FetchDataFromBackend);
}

void TeamProgressiveEventManager::OnLoadingCompleted() {
  CheckUnlock();
  FetchDataFromBackend();
}

void TeamProgressiveEventManager::CheckUnlock() {
  if (!TeamProgressiveSettings::TeamProgressiveEventIsActive || TeamProgressiveSave::_unlocked ||
      GlobalSaveData::Level() < TeamProgressiveSettings::TeamProgressiveUnlockLevel)
    return;
  TeamProgressiveSave::_unlocked = true;
  TeamProgressiveSave::Save();
  if (Instance()) Instance()->SetEventState(State::Unavailable);
}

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

bool TeamProgressiveEventManager::HasIndividualReward() const {
  return PlayerRank() >= 1 && PlayerRank() <= std::ssize(IndividualRewards());
}

EventTypeAmount TeamProgressiveEventManager::GetRewardTypeAndCount(int rank) const {
  const auto found = RewardsOfRank(IndividualRewards(), rank);
  if (rank < 1 || rank > std::ssize(IndividualRewards()) || found.empty()) return {};
  return found.front().GetEventTypeAmount();
}

void TeamProgressiveEventManager::SetEventState(State state) {
  _eventState = state;
  Signals::Get<TeamProgressiveEventStateUpdated>().Dispatch(state);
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
      {this, [this, callback, changes = _changes](bool isSuccess, const TeamProgressiveEventLeaderboard& answer) {
         if (changes != _changes) return Fetch(callback);
         if (isSuccess) {
           Apply(answer);
           return callback(&_eventData);
         }
         const bool hasNoTeam = answer.statusCode == Platform::NoTeam;
         SetEventState(hasNoTeam ? State::HasNoTeam : State::NotStarted);
         callback(nullptr);
         if (hasNoTeam) DataUpdated();
       }});
}

void TeamProgressiveEventManager::Apply(const TeamProgressiveEventLeaderboard& answer) {
  _lastFetchTime = TimeManager::GetSystemTime();
  _eventData = View(answer);
  _joinedCurrentEvent = answer.userEventStatus == "valid";
  _eventTimer.Stop();
  if (const int seconds = answer.remainingTime >= 1 ? answer.remainingTime : answer.remainingRewardedTime; seconds >= 1)
    _eventTimer = StartRoutine(CountDown(seconds));
  SettleSentPins();
  DetermineState();
  DataIsDirtyAndRequiresUpdate = _eventState == State::WaitingForResults;

  if (!_isSendingPins) UpdateJoinState();  // another fetch follows each push
  TellAboutLatePins();
  GrantUnansweredClaims();
  DataUpdated();
}

// The unsent pins of an event that is over are dropped.
void TeamProgressiveEventManager::UpdateJoinState() {
  const bool isJoined =
      _eventState == State::Started || (HasRewardFromPreviousEvent() && IsRunning() && _joinedCurrentEvent);
  if (!isJoined) _latePins += EventSystemSaveData::GetEarnedEventScore(EventType());
  OnJoinStateReceived(EventType(), isJoined);
}

Engine::Task<> TeamProgressiveEventManager::CountDown(int seconds) {
  while (seconds > 0) {
    --seconds;
    if (_eventState == State::Started)
      Engine::Guarded([seconds] { Signals::Get<TeamProgressiveEventTimer>().Dispatch(seconds); });
    co_await Engine::Seconds(1);
  }
  FetchDataFromBackend();
}

void TeamProgressiveEventManager::OnTeamLeft() {
  if (HasRewardFromPreviousEvent() || HasRewardFromCurrentEvent())
    Signals::Get<RequestDialogPanel>().Dispatch(rewardsWaitString.Text());
  else if (_eventState == State::Started && IndividualProgress() > 0)
    Signals::Get<RequestDialogPanel>().Dispatch(pinsStayString.Text());
  ++_changes;
  _eventData = View();
  _joinedCurrentEvent = false;
  SetEventState(State::Unavailable);
  FetchDataFromBackend();
}

// Pins.

void TeamProgressiveEventManager::OnLevelFinished(bool isSuccess) {
  _gainedProgressLastLevel = false;
  if (!isSuccess || !TeamProgressiveSettings::TeamProgressiveEventIsActive || GlobalSaveData::Level() < UnlockLevel())
    return;
  if (!TeamProgressiveSave::_unlocked) {
    CheckUnlock();
    return FetchDataFromBackend();
  }
  const int pins = DoubleRewardsManager::Doubled(PinsByDifficulty().Of(LevelManager::LastWonLevelDifficulty()));
  if (!_joinedCurrentEvent || pins <= 0) return;
  _gainedProgressLastLevel = true;
  RequestSendScoreToBackend(EventType(), pins, {this, [this](bool) { FetchDataFromBackend(); }});
}

void TeamProgressiveEventManager::SendScoreToBackend(int amount, const Action<bool>& onComplete) {
  const bool isOpen = _eventState == State::Started || (HasRewardFromPreviousEvent() && IsRunning());
  if (!_joinedCurrentEvent || !isOpen) return onComplete(false);
  const std::string id = UserUtils::UserId();
  TeamProgressiveSave::PinsOnTheWay = {_eventData.eventID, amount, std::max(_eventData.PinsOf(id), 0) + amount};
  TeamProgressiveSave::Save();
  _isSendingPins = true;
  const auto onAnswer = [this, id, amount, onComplete](bool isSuccess, const TeamProgressiveEventSetPin& answer) {
    _isSendingPins = false;
    // The answer may have been lost after the pins were counted. The fetched event shows it.
    if (!isSuccess) return GetDataFromBackend(true, {this, [onComplete](const View*) { onComplete(false); }});
    ++_changes;
    TeamProgressiveSave::PinsOnTheWay = {};
    TeamProgressiveSave::Save();
    _eventData.teamScore = answer.lastTeamScore;
    if (const int rank = _eventData.RankOf(id)) _eventData.leaderboardUsers[rank - 1].pin += amount;
    onComplete(true);
  };
  Platform::SetTeamProgressiveEventSetPin(amount, {this, onAnswer});
}

void TeamProgressiveEventManager::SettleSentPins() {
  if (_isSendingPins || TeamProgressiveSave::PinsOnTheWay.Amount == 0) return;
  const SentPins sent = std::exchange(TeamProgressiveSave::PinsOnTheWay, {});
  const TeamProgressiveEventResult* event = FindEvent(sent.EventID);
  if (event && event->PinsOf(UserUtils::UserId()) >= sent.ExpectedCount) {
    const int unsent = EventSystemSaveData::GetEarnedEventScore(EventType());
    EventSystemSaveData::SetEarnedEventScore(EventType(), std::max(unsent - sent.Amount, 0));
  }
  TeamProgressiveSave::Save();
}

void TeamProgressiveEventManager::TellAboutLatePins() {
  if (_latePins <= 0 || GameManager::CurrentGameState != GameState::Menu) return;
  Signals::Get<RequestDialogPanel>().Dispatch(
      Engine::Replace(latePinsString.Text(), "{[PINS]}", Engine::ToText(std::exchange(_latePins, 0))));
}

// Rewards.

bool TeamProgressiveEventManager::CanClaim() const {
  return MarketingSDK::IsConnectedToInternet() && _eventState != State::Unavailable && _eventState != State::NotStarted;
}

void TeamProgressiveEventManager::ClaimReward(int step, const Action<bool>& callback, bool singleClaim) {
  if (!CanClaim()) return callback(false);
  if (step < 1 || step > std::ssize(_eventData.chestRewards) || Progress() < _eventData.chestRewards[step - 1].target) {
    Log::Error("Invalid step");
    return callback(false);
  }
  if (IsStepClaimed(step)) {
    Log::Error("Reward already claimed");
    return callback(false);
  }
  const SentTeamClaim claim{ShownEvent().eventID, step, StepRewards()[step - 1]};
  SendClaim(claim, {this, [this, claim, callback, singleClaim, reached = Step()](bool isAccepted) {
                      callback(isAccepted);
                      if (!isAccepted) return;
                      if (singleClaim) Grant({claim}, reached, {});
                      DetermineState();
                    }});
}

// What the event that is over still owes the player.
std::vector<SentTeamClaim> TeamProgressiveEventManager::OpenClaims() const {
  std::vector<SentTeamClaim> claims;
  if (!HasRewardFromPreviousEvent() && !HasRewardFromCurrentEvent()) return claims;
  const TeamProgressiveEventResult& event = ShownEvent();
  const auto rewards = StepRewards();
  for (int step = 1; step <= std::ssize(rewards) && IndividualProgress() > 0; ++step)
    if (!IsStepClaimed(step) && Progress() >= _eventData.chestRewards[step - 1].target)
      claims.push_back({event.eventID, step, rewards[step - 1]});
  const EventTypeAmount reward = GetRewardTypeAndCount(PlayerRank());
  if (event.HasRankReward() && reward.Amount > 0)
    claims.push_back({event.eventID, SentTeamClaim::RankReward, {reward}});
  return claims;
}

void TeamProgressiveEventManager::ClaimIndividualReward(const Action<bool>& callback) {
  const std::vector<SentTeamClaim> parts = CanClaim() ? OpenClaims() : std::vector<SentTeamClaim>();
  if (parts.empty()) return callback(false);
  struct Collection {
    std::size_t Waiting = 0;
    std::vector<SentTeamClaim> Claims;
  };
  const auto collection = std::make_shared<Collection>(Collection{parts.size(), {}});
  const int step = Step();
  for (const SentTeamClaim& part : parts)
    SendClaim(part, {this, [this, part, collection, step, callback](bool isAccepted) {
                       if (isAccepted) collection->Claims.push_back(part);
                       if (--collection->Waiting > 0) return;
                       callback(!collection->Claims.empty());
                       Grant(collection->Claims, step, {this, [this] { OnAutoUIDismissed(); }});
                       DetermineState();
                     }});
}

bool TeamProgressiveEventManager::IsCollected(const SentTeamClaim& claim) {
  const TeamProgressiveEventResult* event = FindEvent(claim.EventID);
  if (!event) return false;
  return claim.Chest == SentTeamClaim::RankReward ? !event->HasRankReward() : event->IsChestClaimed(claim.Chest);
}

void TeamProgressiveEventManager::SendClaim(const SentTeamClaim& claim, const Action<bool>& onAnswer) {
  TeamProgressiveSave::SentClaims.push_back(claim);
  TeamProgressiveSave::Save();
  ++_claimsOnTheWay;
  const auto block = std::make_shared<InputBlock>(Format("TeamProgressiveClaim{}", claim.Chest));
  block->Set(true);
  const auto finish = [this, claim, block, onAnswer](bool isAccepted) {
    --_claimsOnTheWay;
    block->Set(false);
    if (!isAccepted) {
      // A claim that may have been accepted stays noted until the next answer tells.
    } else if (TeamProgressiveEventResult* event = FindEvent(claim.EventID)) {
      event->SetChestClaimed(claim.Chest);
      if (claim.Chest == SentTeamClaim::RankReward) event->userStatus = "notRewarded";
    }
    onAnswer(isAccepted);
  };
  const auto onClaimAnswer = [this, claim, finish](bool isAccepted, const Platform::Message& answer) {
    ++_changes;
    DataIsDirtyAndRequiresUpdate = true;
    if (isAccepted || answer.statusCode != -1) {
      if (!isAccepted) std::erase(TeamProgressiveSave::SentClaims, claim);
      return finish(isAccepted);
    }
    GetDataFromBackend(true, {this, [this, claim, finish](const View* view) { finish(view && IsCollected(claim)); }});
  };
  const bool isPrevious = HasRewardFromPreviousEvent();
  if (claim.Chest == SentTeamClaim::RankReward)
    Platform::GetTeamProgressiveEventGetReward({this, onClaimAnswer}, isPrevious);
  else
    Platform::GetTeamProgressiveEventGetChest(claim.Chest, {this, onClaimAnswer}, isPrevious);
}

void TeamProgressiveEventManager::Grant(const std::vector<SentTeamClaim>& claims, int step, const Action<>& onShown) {
  if (claims.empty()) return;
  std::vector<EventTypeAmount> rewards;
  for (const SentTeamClaim& claim : claims) {
    rewards.insert(rewards.end(), claim.Rewards.begin(), claim.Rewards.end());
    std::erase(TeamProgressiveSave::SentClaims, claim);
  }
  TeamProgressiveSave::Save();
  const int shownChest = claims.size() == 1 && claims[0].Chest != SentTeamClaim::RankReward ? claims[0].Chest : step;
  const bool isPrevious = claims.front().EventID != _eventData.eventID;
  GrantClaimedReward({.requester = "TeamProgressiveReward",
                      .rewards = rewards,
                      .diffInfo = {DiffReason::team_progressive, DiffReasonAction::team_progressive_claim, {}, step},
                      .popup = {.AcquireType = GetEventMenuRewardType(shownChest),
                                .Title = eventTitle,
                                .AnimateTitle = true,
                                .ShouldSkewText = true},
                      .logSource = isPrevious ? "team_progressive_leaderboard_prev" : "team_progressive_leaderboard",
                      .onShown = onShown});
}

// The game was closed, or the answer lost, after the backend had accepted a claim.
void TeamProgressiveEventManager::GrantUnansweredClaims() {
  if (_claimsOnTheWay > 0 || TeamProgressiveSave::SentClaims.empty() ||
      GameManager::CurrentGameState != GameState::Menu)
    return;
  std::erase_if(TeamProgressiveSave::SentClaims, [this](const SentTeamClaim& claim) { return !IsCollected(claim); });
  TeamProgressiveSave::Save();
  const std::vector<SentTeamClaim> collected = TeamProgressiveSave::SentClaims;
  if (!collected.empty()) Grant(collected, Step(), {});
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

float TeamProgressiveEventManager::GetEventPriority() {
  return GetBaseEventPriority() * (HasRewardFromPreviousEvent() || HasRewardFromCurrentEvent() ? 0.5f : 1.0f);
}

bool TeamProgressiveEventManager::CanShowInMainMenu(EventButtonShowType type) {
  using enum TeamProgressiveEventState;
  const bool isTeaser = type == EventButtonShowType::Foreshadow;
  if ((!isTeaser && !TeamProgressiveSave::_unlocked) || !TeamProgressiveSettings::TeamProgressiveEventIsActive ||
      _eventState == Unavailable || _eventState == NotStarted || _eventState == Ended)
    return false;
  if (!isTeaser && (_eventState == HasNoTeam || _eventState == Started))
    TeamProgressiveSave::StartCounting(_eventData.eventID);
  return true;
}

bool TeamProgressiveEventManager::CanPlayEarnAnimationAfterLevelFinished() {
  return _eventState == State::Started && _joinedCurrentEvent && _gainedProgressLastLevel &&
         PinsByDifficulty().Of(LevelManager::LastWonLevelDifficulty()) > 0;
}

bool TeamProgressiveEventManager::WillMakeActionAfterMenuRewards() {
  return EventSystemController::EventSystemState() != EventSystemState::LevelEndLose && CanShowAutoPopup();
}

bool TeamProgressiveEventManager::CanShowAutoPopup() const {
  if (!MarketingSDK::IsConnectedToInternet() || !TeamProgressiveSettings::TeamProgressiveEventIsActive ||
      _eventState == State::Unavailable || GlobalSaveData::Level() < UnlockLevel())
    return false;
  const AutoPopKinds pops(EventSystemRemoteConfigs::TeamProgressiveAutoPopType);
  if (_eventState == State::HasNoTeam || _eventState == State::Started) {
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
  if (_eventState == State::HasNoTeam || _eventState == State::Started) return ShowJoinPopup();
  if (!HasRewardFromPreviousEvent() && !HasRewardFromCurrentEvent()) return;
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
  if (_eventState == State::HasNoTeam)
    ShowTeamProgressiveInfo(TeamEventInfoPopupType::NoTeam);
  else if (TeamProgressiveSave::_tutorialPopupShownEventID == _eventData.eventID)
    Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch();
  else
    ShowTeamProgressiveInfo(TeamEventInfoPopupType::Default);
}
