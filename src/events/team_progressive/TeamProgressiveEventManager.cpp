/*
 * Keeps the game's copy of the event and derives from it the state, the open rewards and what may
 * pop up. A successful fetch goes through Apply, which replaces the copy, determines the state and
 * then settles the pins. Answers to pins and claims raise _changes, so that a fetch begun before
 * them is repeated instead of overwriting newer values. Each claim is named by event and reward,
 * so that it can be found again in whatever copy is held later. Progress, rank and claims are read
 * through ShownEvent, which may be the previous event.
 */
#include "events/team_progressive/TeamProgressiveEventManager.h"

#include "engine/assets/RegisterComponent.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/team_progressive/TeamProgressiveEventBackendPlatform.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/economy/CappedSum.h"
#include "foundation/economy/RankRewards.h"
#include "foundation/enums/EconomyWords.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"

ENGINE_COMPONENT(TeamProgressiveEventManager);

using Game::MenuRewards::MenuRewardsAcquireType;
using Platform = TeamProgressiveEventBackendPlatform;
using TeamProgressiveSave = TeamProgressiveEventSaveData;
using TeamProgressiveSettings = TeamProgressiveEventRemoteConfigs;

namespace {

constexpr int RankReward = TeamProgressiveEventResult::RankReward;

// Claims name this source, which ties them to its two functions: one asks the backend for the
// reward, the other finds out from a new fetch whether it was collected.
const ClaimSource PinClaims("team_progressive", &TeamProgressiveEventManager::AskForReward,
                            &TeamProgressiveEventManager::FindOutAboutReward);

// For an event "e7", chest 2 is "e7/2" and the reward for the rank is "e7/0".
std::string ClaimOf(const std::string& eventID, int reward) { return Format("{}/{}", eventID, reward); }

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

bool TeamProgressiveEventManager::IsRunning() const { return _eventData.endDate > TimeManager::GetSystemTime(); }

// Counts the chests reached, opened or not: targets 100, 300 and 600 with a score of 350 give 2.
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
    // The list is added before its rewards, so a chest without any still takes its place and index
    // step - 1 stays right.
    std::vector<EventTypeAmount>& rewards = all.emplace_back();
    for (const TeamProgressiveEventReward& reward : chest.rewards)
      Game::Common::Utils::AddNamedReward(rewards, reward.reward, reward.count);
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
  // Rank 0, for a player who is not in the list, gives an empty reward, as does a rank past the
  // table. OpenClaims therefore checks the amount.
  if (rank < 1 || rank > std::ssize(IndividualRewards()) || found.empty()) return {};
  return found.front().GetEventTypeAmount();
}

void TeamProgressiveEventManager::DetermineState() {
  const auto& prev = _eventData.prev;
  const bool isPreviousOpen = prev && (prev->HasRankReward() || _eventData.PrevEventHasAnyUnclaimedChest());
  // The first match wins, so the order matters. What the previous event still owes comes before
  // anything of the current one. Waiting for results must be tested before IsRunning, because the
  // end date has passed by then and the event would be taken for ended.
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
  // The copy is reused only if it is recent, not marked dirty and of an event still running. The
  // callback then runs before this returns, whereas after a fetch it comes in a later frame.
  const bool isFresh = TimeManager::IsRecent(_lastFetchTime, FetchDataInterval);
  if (forceUpdate || !isFresh || DataIsDirtyAndRequiresUpdate || !IsRunning()) return Fetch(callback);
  callback(&_eventData);
}

void TeamProgressiveEventManager::Fetch(const Action<const View*>& callback) {
  Platform::GetTeamProgressiveEventLeaderboard(
      {this, [this, callback, changes = _changes](bool isSuccess, const TeamProgressiveEventLeaderboard& answer) {
         // _changes was noted when the request left. If it was 4 then and the answer to a pin or
         // claim has made it 5, this answer may be older than the copy, so it is dropped,
         // successful or not, and asked for again.
         if (changes != _changes) return Fetch(callback);
         if (isSuccess) {
           Apply(answer);
           return callback(&_eventData);
         }
         const bool hasNoTeam = answer.statusCode == Platform::NoTeam;
         if (hasNoTeam)  // the invitation shows how long it holds
           _eventData.endDate = TimeManager::GetSystemTime() + std::chrono::seconds(answer.remainingTime);
         SetEventState(hasNoTeam ? State::HasNoTeam : State::NotStarted);
         callback(nullptr);
         if (hasNoTeam) BackendAnswered();
       }});
}

void TeamProgressiveEventManager::Apply(const TeamProgressiveEventLeaderboard& answer) {
  _lastFetchTime = TimeManager::GetSystemTime();
  // The copy is replaced whole, so pointers and references into its lists or prev must not be held
  // across a fetch.
  _eventData = View(answer);
  _joinedCurrentEvent = answer.userEventStatus == "valid";
  // Counts down to the end of the event, or after it to the end of the reward time: 90 and 3600
  // give 90, 0 and 3600 give 3600.
  StartCountDown(answer.remainingTime >= 1 ? answer.remainingTime : answer.remainingRewardedTime);
  DetermineState();
  // Needs the state determined just above. While results are awaited the copy stays dirty, so the
  // next request fetches again.
  DataIsDirtyAndRequiresUpdate = EventState() == State::WaitingForResults;
  SettlePins();
  BackendAnswered();
}

void TeamProgressiveEventManager::SettlePins() {
  const auto pinsIn = [id = UserUtils::UserId()](const TeamProgressiveEventResult& event) {
    // The -1 of a member who does not take part becomes 0.
    return FetchedScore{event.eventID, std::max(event.PinsOf(id), 0)};
  };
  // An unclaimed reward of the previous event takes the place of the state Started, so the running
  // event has to be recognised by its end date as well.
  const bool isJoined =
      EventState() == State::Started || (HasRewardFromPreviousEvent() && IsRunning() && _joinedCurrentEvent);
  SettleScores(pinsIn(_eventData), _eventData.prev ? pinsIn(*_eventData.prev) : FetchedScore(), isJoined);
}

void TeamProgressiveEventManager::ForgetEvent() {
  _eventData = View();
  _joinedCurrentEvent = false;
}

// Pins.

void TeamProgressiveEventManager::SendScoreToBackend(int amount, const Action<bool>& onComplete) {
  // As in SettlePins, a waiting reward does not close the running event. If the event is closed or
  // not joined, the callback gets false at once and nothing is sent.
  const bool isOpen = EventState() == State::Started || (HasRewardFromPreviousEvent() && IsRunning());
  if (!_joinedCurrentEvent || !isOpen) return onComplete(false);
  const auto onAnswer = [this, amount, onComplete](bool isAccepted, const TeamProgressiveEventSetPin& answer) {
    // Raised after a failure too, since a request that got no answer may still have been accepted.
    ++_changes;
    if (isAccepted) {
      // The team score is taken from the backend, while the player's own pins are raised here by
      // the amount sent. Rank 3 stands at index 2, and rank 0 skips the update.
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

void TeamProgressiveEventManager::FetchScore(const Action<std::optional<int>>& onFetched) {
  // Forced, so that a recent copy is not used. An empty optional means that the score is unknown,
  // which is not the same as 0 pins.
  GetDataFromBackend(true,
                     {this, [onFetched](const View* view) {
                        onFetched(view ? std::optional(std::max(view->PinsOf(UserUtils::UserId()), 0)) : std::nullopt);
                      }});
}

// Rewards.

bool TeamProgressiveEventManager::CanClaim() const {
  return MarketingSDK::IsConnectedToInternet() && EventState() != State::Unavailable &&
         EventState() != State::NotStarted;
}

void TeamProgressiveEventManager::ClaimReward(int step, const Action<bool>& callback) {
  if (!CanClaim()) return callback(false);
  // The bounds are tested before the target is read, as step 2 reads chestRewards[1].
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
  // Only the last claim reports back, so a series of rewards dismisses the automatic UI once.
  if (!claims.empty()) claims.back().onShown = {this, [this] { OnAutoUIDismissed(); }};
  ClaimRewards(claims, callback);
}

// What the event that is over still owes the player.
std::vector<RewardClaim> TeamProgressiveEventManager::OpenClaims() {
  std::vector<RewardClaim> claims;
  if (!HasReward()) return claims;
  const auto rewards = StepRewards();
  // A player without pins gets no chest, as in HasAnyUnclaimedChest. Here the claims take the look
  // of the highest chest reached, while ClaimReward uses that of the chest itself.
  for (int step = 1; step <= std::ssize(rewards) && IndividualProgress() > 0; ++step)
    if (!IsStepClaimed(step) && Progress() >= _eventData.chestRewards[step - 1].target)
      claims.push_back(Claim(step, rewards[step - 1], Step()));
  const EventTypeAmount reward = GetRewardTypeAndCount(PlayerRank());
  if (ShownEvent().HasRankReward() && reward.Amount > 0) claims.push_back(Claim(RankReward, {reward}, Step()));
  return claims;
}

RewardClaim TeamProgressiveEventManager::Claim(int reward, const std::vector<EventTypeAmount>& rewards, int look) {
  const std::string claim = ClaimOf(ShownEvent().eventID, reward);
  const bool isPrevious = HasRewardFromPreviousEvent();
  return {.source = PinClaims.Name,
          .reward = claim,
          .grants = {{rewards,
                      {DiffReason::team_progressive, DiffReasonAction::team_progressive_claim, {}, Step()},
                      isPrevious ? "team_progressive_leaderboard_prev" : "team_progressive_leaderboard",
                      reward == RankReward}},
          .popup = {.AcquireType = GetEventMenuRewardType(look),
                    .Title = eventTitle,
                    .AnimateTitle = true,
                    .ShouldSkewText = true},
          .isOfEarlierEvent = isPrevious,
          .requester = "TeamProgressiveClaim",
          .onPaid = {this, [this, claim] {
                       // The event is looked up by name on payment, because a fetch may have
                       // replaced the copy or moved the event to prev. Once the previous event
                       // owes nothing more, DetermineState can move on, for example to Started.
                       if (const auto [event, number] = FindReward(claim); event) event->SetCollected(number);
                       DetermineState();
                     }}};
}

std::pair<TeamProgressiveEventResult*, int> TeamProgressiveEventManager::FindReward(const std::string& claim) {
  // Tries the rank reward and the three chests of each event, the current event first. The pointer
  // returned leads into _eventData and holds only until the copy is replaced; it is null if no
  // name matches.
  for (TeamProgressiveEventResult* event :
       {static_cast<TeamProgressiveEventResult*>(&_eventData),
        _eventData.prev ? static_cast<TeamProgressiveEventResult*>(&*_eventData.prev) : nullptr})
    for (int reward = RankReward; event && reward <= TeamProgressiveEventResult::Chests; ++reward)
      if (ClaimOf(event->eventID, reward) == claim) return {event, reward};
  return {};
}

void TeamProgressiveEventManager::AskForReward(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer) {
  const auto [event, reward] = FindReward(claim.reward);
  if (!event) return onAnswer({});
  const bool isPrevious = event != &_eventData;
  const Action<bool, Platform::Message> onClaimAnswer(this, [this, onAnswer](bool, const Platform::Message& answer) {
    // Both marks are set whatever the answer: the first makes a fetch under way start over, the
    // second keeps GetDataFromBackend from reusing the copy.
    ++_changes;
    DataIsDirtyAndRequiresUpdate = true;
    // The verdict is read from the answer and not from the flag, which cannot tell a refusal from
    // a missing answer.
    onAnswer(Game::Common::ReadVerdict(answer));
  });
  if (reward == RankReward)
    Platform::GetTeamProgressiveEventGetReward(onClaimAnswer, isPrevious);
  else
    Platform::GetTeamProgressiveEventGetChest(reward, onClaimAnswer, isPrevious);
}

void TeamProgressiveEventManager::FindOutAboutReward(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer) {
  GetDataFromBackend(true, {this, [this, claim = claim.reward, onAnswer](const View* view) {
                              if (!view || view->eventID.empty()) return onAnswer({});
                              const auto [event, reward] = FindReward(claim);
                              // An event that is in neither record any more counts as collected.
                              // Otherwise a chest is judged by its flag and the rank by whether
                              // its status is still "rewarded".
                              onAnswer(!event || event->IsCollected(reward));
                            }});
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
  // A teaser shows without the unlocked flag and leaves the popup counters alone.
  const bool isTeaser = type == EventButtonShowType::Foreshadow;
  if ((!isTeaser && !TeamProgressiveSave::_unlocked) || !TeamProgressiveSettings::TeamProgressiveEventIsActive ||
      EventState() == Unavailable || EventState() == NotStarted || EventState() == Ended)
    return false;
  if (!isTeaser && (EventState() == HasNoTeam || EventState() == Started))
    TeamProgressiveSave::StartCounting(_eventData.eventID);
  return true;
}

bool TeamProgressiveEventManager::CanPlayEarnAnimationAfterLevelFinished() {
  // A gain of 0 for the difficulty just won leaves nothing to animate.
  return EventState() == State::Started && _joinedCurrentEvent && GainedProgressLastLevel() &&
         PinParty::PointsByDifficulty().Of(LevelManager::LastWonLevelDifficulty()) > 0;
}

bool TeamProgressiveEventManager::CanShowAutoPopup() const {
  if (!MarketingSDK::IsConnectedToInternet() || !TeamProgressiveSettings::TeamProgressiveEventIsActive ||
      EventState() == State::Unavailable || GlobalSaveData::Level() < UnlockLevel())
    return false;
  const AutoPopKinds pops(EventSystemRemoteConfigs::TeamProgressiveAutoPopType);
  if (EventState() == State::HasNoTeam || EventState() == State::Started) {
    // The counter belongs to AutoPoppedEventID, so another event counts as new whatever its value.
    // For the same event and a limit of 2, a count of 1 still allows a popup and 2 does not.
    const bool isNew = TeamProgressiveSave::AutoPoppedEventID != _eventData.eventID ||
                       TeamProgressiveSave::AutoJoinPopupShowCountForCurrentEventID <
                           EventSystemRemoteConfigs::EventsAutoPopCountForEachState;
    return !_hasShownAutoJoinPopupForThisSession && isNew && pops.Join;
  }
  // A reward of the current event waits until that event is over; one of the previous event does
  // not.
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
  // Must come before the increment: for a new event it sets the counters to 0 and would otherwise
  // wipe out the popup just counted.
  TeamProgressiveSave::StartCounting(_eventData.eventID);
  ++TeamProgressiveSave::AutoJoinPopupShowCountForCurrentEventID;
  TeamProgressiveSave::Save();
  // The info popup saves the event ID once it has the data, so the player gets the explanation
  // first and later popups open the event itself.
  if (EventState() == State::HasNoTeam)
    ShowTeamProgressiveInfo(TeamEventInfoPopupType::NoTeam);
  else if (TeamProgressiveSave::_tutorialPopupShownEventID == _eventData.eventID)
    Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch();
  else
    ShowTeamProgressiveInfo(TeamEventInfoPopupType::Default);
}
