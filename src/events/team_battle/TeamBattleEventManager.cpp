#include "events/team_battle/TeamBattleEventManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DebugOption.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/team_battle/TeamBattleEventBackendPlatform.h"
#include "events/team_battle/TeamBattleEventUtils.h"
#include "events/team_battle/TeamBattleSocialEvent.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/economy/CappedSum.h"
#include "foundation/economy/RankRewards.h"
#include "player/PlayerObserver.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/util/TimeManager.h"
#include "social/teams/TeamManager.h"

ENGINE_COMPONENT(TeamBattleEventManager);

using enum TeamBattleEventState;
using BattleSave = TeamBattleEventSaveData;
using BattleSettings = TeamBattleEventRemoteConfigs;
using Battle = TeamBattleEventManager;

namespace {

const FloatingRewardSource TeamBattleSource(MenuRewardsType::TeamBattleEventProgress,
                                            {.CanPlayEarnAnimationAfterLevelFinished = &Battle::HasEarnAnimation,
                                             .GainsByDifficulty = &MapBattle::PointsByDifficulty});

const auto BattleMapsOption =
    Engine::DebugOption::Command("Events", "battle-maps", "MAPS", [](const std::string& text) {
      const std::optional<int> maps = EventUtils::ParseWholeNumber(text);
      Engine::DebugOption::Require(maps && Battle::Instance() && Battle::Instance()->CanEarnMaps(),
                                   "no battle can take the maps now");
      Battle::Instance()->EarnMaps(*maps);
    });

const class TeamBattleObserver : PlayerObserver {
  void OnLevelSetForDebug() const override { Battle::CheckUnlock(); }
} teamBattleObserver;

bool IsJoinable(TeamBattleEventState state) { return state == NotStarted || state == Started; }

// In the backend log, and in the ids of claims.
constexpr const char *TeamSource = "team_battle_leaderboard", *MemberSource = "team_battle_user";
std::string ClaimPrefix(const std::string& battleId) { return Format("team_battle/{}/", battleId); }

std::int32_t HashOfId(const std::string& id) {
  std::uint32_t hash = 0;
  for (const char character : id) hash = 31 * hash + static_cast<unsigned char>(character);
  return static_cast<std::int32_t>(hash);
}

}  // namespace

void Battle::OnCreated() {
  ATeamEventManager::OnCreated();
  if (!IsInstance()) return;
  Signals::Get<RequestSendTeamBattleEventFirstClick>().AddListener(this, [this] {
    if (!TeamManager::MyPlayerTeamData()) return;
    TeamBattleSocialEvent event("enter");
    event.detail = EventID();
    event.TeamId = TeamBattleEventUtils::MyTeamId();
    SendSocialEvent(event);
  });
}

// The data of the battle.

void Battle::GetDataFromBackend(bool forceUpdate, const Action<TeamBattleEventLocalData>& onComplete) {
  if (!BattleSettings::TeamBattleEventIsActive || !IsEnoughLevelForFetchData()) return onComplete({});
  const DateTime now = TimeManager::GetSystemTime();
  const bool isKnown = now - _lastFetchTime < FetchDataInterval && now <= _eventData.endDate;
  if (isKnown && !forceUpdate && !_dataIsDirtyAndRequiresUpdate) return onComplete(_eventData);
  Fetch(onComplete);
}

void Battle::Fetch(const Action<TeamBattleEventLocalData>& onComplete) {
  const auto onAnswer = [this, onComplete, changes = _changes, fetchMark = ScoreFetchMark()](
                            bool isSuccess, const TeamBattleEventData& answer) {
    if (changes != _changes) return Fetch(onComplete);
    if (answer.minTeamUserCount >= 1) _minTeamUserCount = answer.minTeamUserCount;
    isSuccess ? Apply(answer, fetchMark) : ApplyFailure(answer);
    _lastFetchTime = TimeManager::GetSystemTime();
    onComplete(_eventData);
  };
  TeamBattleEventBackendPlatform::GetTeamBattleEventLeaderboard({this, onAnswer});
}

TeamBattleEventState Battle::DetermineState(const TeamBattleEventData& answer) {
  const std::string& status = answer.userStatus;
  if (status == "notJoined") return answer.remainingTime > 0 ? NotStarted : Unavailable;
  if (status == "joined") return answer.remainingTime > 0 || answer.remainingRewardedTime > 0 ? Started : Unavailable;
  if (status == "notRewarded" || status == "finished") return Ended;
  if (answer.prev && answer.prev->userStatus == "rewarded") return HasRewardFromPrevious;
  return status == "rewarded" ? HasRewardFromCurrent : Unavailable;
}

void Battle::Apply(const TeamBattleEventData& answer, int fetchMark) {
  const bool isAnotherBattle = answer.eventID != BattleSave::LastEventId;
  if (answer.eventID != EventID()) _current = _previous = {};
  static_cast<ATeamBattleEventData&>(_eventData) = answer;
  _eventData.endDate = TimeManager::GetSystemTime() + std::chrono::seconds(answer.remainingTime);
  _eventData.rewardEndDate = TimeManager::GetSystemTime() + std::chrono::seconds(answer.remainingRewardedTime);
  UpdateStandings();
  const State state = DetermineState(answer);
  SetEventState(state);
  SettleScore(fetchMark, {EventID(), _current.IndividualProgress},
              {_eventData.prev ? _eventData.prev->eventID : "", _previous.IndividualProgress}, CanEarnMaps());
  const bool isResult = HasReward() || state == Ended;
  const bool isKnown = std::exchange(BattleSave::LastEventState, state) == state && !isAnotherBattle;
  if (!isKnown) SaveManager::SaveClassAtFrameEnd<BattleSave>();
  if (isResult && !isKnown) SendFinishEvent();
  if (_eventData.prev) SettleClaimsOf(_eventData.prev->eventID);
  SettleClaimsOf(EventID());

  const int left = answer.remainingTime > 0 ? answer.remainingTime : answer.remainingRewardedTime;
  StartCountDown(left > 0 ? CappedSum(left, 2) : 0);
  DataUpdated();
}

void Battle::ApplyFailure(const TeamBattleEventData& answer) {
  if (answer.available) return;
  const bool hasNoTeam = answer.statusCode == TeamBattleEventBackendPlatform::NoTeam;
  if (!hasNoTeam && answer.statusCode != TeamBattleEventBackendPlatform::TooFewMembers)
    return SetEventState(Unavailable);
  TellLateScore(OnJoinStateReceived(EventType(), false));
  _eventData.endDate = TimeManager::GetSystemTime() + std::chrono::seconds(answer.remainingTime);
  SetEventState(hasNoTeam ? HasNoTeam : NotEnoughMember);
}

void Battle::UpdateStandings() {
  _current.Progress = _eventData.teamScore;
  _previous.Progress = _eventData.prev ? _eventData.prev->teamScore : 0;
  _current.IndividualProgress = _previous.IndividualProgress = 0;
  TeamBattleEventUtils::FindStanding(_eventData.groupLeaderboard, _eventData.teamUserleaderboard, _current);
  if (_eventData.prev)
    TeamBattleEventUtils::FindStanding(_eventData.prev->groupLeaderboard, _eventData.prev->teamUserleaderboard,
                                       _previous);
}

void Battle::ForgetEvent() {
  TellLateScore(ResetScore(EventType()));
  _eventData = {};
  _current = _previous = {};
  _dataIsDirtyAndRequiresUpdate = true;
}

// Maps.

// A reward of the previous battle does not keep the player from taking part in the current one.
bool Battle::CanEarnMaps() const {
  return IsJoinable(EventState()) ||
         (HasRewardFromPreviousEvent() && _eventData.endDate > TimeManager::GetSystemTime());
}

void Battle::SendScoreToBackend(int amount, const Action<bool>& onComplete) {
  if (!CanEarnMaps()) return onComplete(false);
  const auto onAnswer = [this, amount, onComplete](bool isCounted, const TeamBattleSetMap& answer) {
    ++_changes;
    if (isCounted) {
      _current.IndividualProgress = CappedSum(_current.IndividualProgress, amount);
      _current.Progress = answer.lastTeamScore;
    }
    onComplete(isCounted);
  };
  TeamBattleEventBackendPlatform::SetTeamBattleEventSetMap(amount, {this, onAnswer});
}

void Battle::FetchScore(const Action<>& onComplete) {
  GetDataFromBackend(true, {this, [onComplete](const TeamBattleEventLocalData&) { onComplete(); }});
}

// Rewards.

EventTypeAmount Battle::GetTeamRankRewardTypeAndCount(int rank) const {
  return TeamBattleEventUtils::RewardOfRank(_eventData.leaderboardRewards, rank);
}

EventTypeAmount Battle::GetUserTeamRewardTypeAndCount(int rank) const {
  return TeamBattleEventUtils::RewardOfRank(_eventData.userRankRewards, rank);
}

int Battle::TeamRankOf(const TeamBattleStanding& standing, const TeamBattleEventUtils::Teams& teams) {
  // Whoever has changed the team since is owed the rank of the old one. Its maps tell which it was.
  const auto hasScored = [&](const TeamBattleEventTeam& team) { return team.map == standing.Progress; };
  const int known = standing.TeamRank;
  if (known > 0 && known <= std::ssize(teams) && hasScored(teams[known - 1])) return known;
  const auto team = std::ranges::find_if(teams, hasScored);
  return team == teams.end() ? known : static_cast<int>(team - teams.begin()) + 1;
}

std::vector<RewardClaim> Battle::Claims(bool isPrevious) const {
  const TeamBattleStanding& standing = isPrevious ? _previous : _current;
  const int teamRank = TeamRankOf(standing, TeamBattleEventUtils::GroupOf(_eventData, isPrevious));
  TeamBattleGetRewards expected;
  expected.leaderboardRewards = RewardsOfRank(_eventData.leaderboardRewards, teamRank);
  expected.userRankRewards = RewardsOfRank(_eventData.userRankRewards, standing.PlayerRank);

  const auto claim = [&](const char* source, DiffReasonAction action, int rank, TeamBattleEventUtils::Amounts rewards) {
    return RewardClaim{.id = ClaimPrefix(isPrevious ? _eventData.prev->eventID : EventID()) + source,
                       .requester = "TeamBattleClaim",
                       .rewards = std::move(rewards),
                       .diffInfo = {DiffReason::team_battle, action, EventID(), rank},
                       .popup = {.AcquireType = Game::MenuRewards::MenuRewardsAcquireType::ChestGold,
                                 .Title = eventTitle,
                                 .AnimateTitle = true,
                                 .ShouldSkewText = true},
                       .logSource = Format("{}{}", source, isPrevious ? "_prev" : ""),
                       .logsBackendNames = true};
  };
  return {claim(TeamSource, DiffReasonAction::team_ranking, teamRank,
                TeamBattleEventUtils::GetTeamRewardTypeAmounts(expected)),
          claim(MemberSource, DiffReasonAction::personal_ranking, standing.PlayerRank,
                TeamBattleEventUtils::GetUserRewardTypeAmounts(expected))};
}

void Battle::ClaimRewards(const Action<bool>& onComplete) {
  if (!MarketingSDK::IsConnectedToInternet() || EventState() == Unavailable || EventState() == NotStarted)
    return onComplete(false);
  const bool isPrevious = HasRewardFromPreviousEvent();
  const std::string id = isPrevious ? _eventData.prev->eventID : EventID();
  std::vector<RewardClaim> claims = Claims(isPrevious);
  const auto answers = std::make_shared<std::vector<Action<ClaimAnswer>>>();  // one request claims both rewards
  for (RewardClaim& claim : claims)
    claim.send = {this, [answers](const Action<ClaimAnswer>& answer) { answers->push_back(answer); }};
  claims.back().onShown = {this, [this] { OnAutoUIDismissed(); }};
  ::ClaimRewards(claims, {this, [this, id, onComplete](bool isPaid) {
                            if (isPaid) OnClaimed(id);
                            onComplete(isPaid);
                          }});

  const auto finish = [answers](ClaimAnswer isPaid) {
    for (const Action<ClaimAnswer>& answer : *answers) answer(isPaid);
  };
  const auto onAnswer = [this, id, finish](bool isPaid, const TeamBattleGetRewards& answer) {
    ++_changes;
    RequireUpdate();
    if (isPaid) {
      CorrectClaim(ClaimPrefix(id) + TeamSource, TeamBattleEventUtils::GetTeamRewardTypeAmounts(answer));
      CorrectClaim(ClaimPrefix(id) + MemberSource, TeamBattleEventUtils::GetUserRewardTypeAmounts(answer));
    }
    const bool isAnswered = isPaid || answer.statusCode > 0;
    if (isAnswered) finish(isPaid);
    // The answer can be lost after the backend has paid. The next fetch shows it.
    GetDataFromBackend(true, {this, [this, id, isAnswered, finish](const TeamBattleEventLocalData&) {
                                if (!isAnswered) finish(PaidOrUnknown(IsPaid(id) == true));
                              }});
  };
  TeamBattleEventBackendPlatform::GetTeamBattleEventGetRewards({this, onAnswer}, isPrevious);
}

ClaimAnswer Battle::IsPaid(const std::string& battleId) const {
  const bool isPrevious = _eventData.prev && _eventData.prev->eventID == battleId;
  const std::string& status = isPrevious ? _eventData.prev->userStatus : _eventData.userStatus;
  if (!isPrevious && EventID() != battleId) return {};
  return status == "finished" ? ClaimAnswer(true) : status == "rewarded" ? ClaimAnswer(false) : std::nullopt;
}

void Battle::SettleClaimsOf(const std::string& battleId) {
  const std::string prefix = ClaimPrefix(battleId);
  const ClaimAnswer isPaid = IsPaid(battleId);
  if (isPaid && SettleClaims(prefix, *isPaid ? std::vector{prefix + TeamSource, prefix + MemberSource}
                                             : std::vector<std::string>()))
    OnClaimed(battleId);
}

void Battle::OnClaimed(const std::string& battleId) {
  BattleSave::_lastShownEventAfterEventID = battleId;
  SaveManager::SaveClassAtFrameEnd<BattleSave>();
  const bool isPrevious = battleId != EventID();
  const TeamBattleStanding& standing = isPrevious ? _previous : _current;
  TeamBattleSocialEvent event("claim");
  event.detail = EventID();
  event.TeamId = TeamBattleEventUtils::MyTeamId();
  event.TeamRanking = TeamRankOf(standing, TeamBattleEventUtils::GroupOf(_eventData, isPrevious));
  event.PersonalRanking = standing.PlayerRank;
  event.TeamMapCount = standing.Progress;
  event.TeamPersonalCount = standing.IndividualProgress;
  SendSocialEvent(event);
}

void Battle::SendFinishEvent() const {
  TeamBattleSocialEvent event("finish");
  if (TeamManager::MyPlayerTeamData()) event.detail = TeamBattleEventUtils::MyTeamId();
  event.TeamId = EventID();  // the two ids have changed places in this one
  event.TeamRanking = TeamRank();
  event.PersonalRanking = PlayerRank();
  event.TeamMapCount = Progress();
  event.PersonalMapCount = IndividualProgress();
  SendSocialEvent(event);
}

void Battle::SendSocialEvent(TeamBattleSocialEvent event) const { MarketingSDK::Tallymetric().SendEvent(event); }

// The main menu.

void Battle::MarkResultAsSeen() {
  if (std::exchange(BattleSave::_lastShownEventAfterEventID, EventID()) == EventID()) return;
  SaveManager::SaveClassAtFrameEnd<BattleSave>();
  SetEventState(EventState());  // the button leaves
}

bool Battle::HasEndToShow() const {
  return EventState() == Ended && BattleSave::_lastShownEventAfterEventID != EventID() &&
         !_eventData.teamUserleaderboard.empty() && !_eventData.groupLeaderboard.empty();
}

bool Battle::CanShowInMainMenu(EventButtonShowType type) {
  if (type == EventButtonShowType::Normal && GlobalSaveData::Level() < UnlockLevel()) return false;
  if (EventState() == Unavailable || (EventState() == Ended && !HasEndToShow())) return false;
  if (EventState() != HasNoTeam && EventState() != NotEnoughMember &&
      std::exchange(BattleSave::AvailableEventId, EventID()) != EventID()) {
    BattleSave::AutoJoinPopupShowCountForCurrentEventID = BattleSave::AutoSuccessPopupShowCountForCurrentEventID =
        BattleSave::AutoFailPopupShowCountForCurrentEventID = 0;
    SaveManager::SaveClassAtFrameEnd<BattleSave>();
    TallymetricEventHelper::SendEventJoinEvent(HashOfId(EventID()), GameEventJoinType::click,
                                               GameEventType::team_battle);
  }
  return EventState() != Started || TimeManager::GetSystemTime() <= _eventData.endDate;
}

bool Battle::CanShowPlayButton() const {
  return EventState() == NotStarted || (EventState() == Started && BattleSave::_tutorialPopupShownEventID != EventID());
}

bool Battle::CanPlayEarnAnimationAfterLevelFinished() { return GainedProgressLastLevel() && IsJoinable(EventState()); }

bool Battle::CanShowAutoPopup() const {
  const AutoPopKinds pops(EventSystemRemoteConfigs::TeamBattleAutoPopType);
  const int most = EventSystemRemoteConfigs::EventsAutoPopCountForEachState;

  if (!MarketingSDK::IsConnectedToInternet() || !BattleSettings::TeamBattleEventIsActive ||
      GlobalSaveData::Level() < UnlockLevel())
    return false;
  switch (EventState()) {
    case Unavailable: return false;
    case HasRewardFromPrevious:
    case HasRewardFromCurrent:
      return pops.Success && !_hasShownAutoSuccessPopupForThisSession &&
             BattleSave::AutoSuccessPopupShowCountForCurrentEventID < most;
    case Ended:
      return pops.Fail && !_hasShownAutoFailPopupForThisSession && HasEndToShow() &&
             BattleSave::AutoFailPopupShowCountForCurrentEventID < most;
    default:
      return pops.Join && !_hasShownAutoJoinPopupForThisSession &&
             (BattleSave::AutoPoppedEventID != EventID() || BattleSave::AutoJoinPopupShowCountForCurrentEventID < most);
  }
}

void Battle::ShowAutoPopup() {
  HasAutoUIAnimationMenuRewardSequence = false;
  if (EventState() == Unavailable || (EventState() == Ended && !HasEndToShow())) return;
  if (HasReward()) {
    _hasShownAutoSuccessPopupForThisSession = true;
    ++BattleSave::AutoSuccessPopupShowCountForCurrentEventID;
  } else if (EventState() == Ended) {
    _hasShownAutoFailPopupForThisSession = true;
    ++BattleSave::AutoFailPopupShowCountForCurrentEventID;
  } else {
    if (std::exchange(BattleSave::AutoPoppedEventID, EventID()) != EventID())
      BattleSave::AutoJoinPopupShowCountForCurrentEventID = 0;
    ++BattleSave::AutoJoinPopupShowCountForCurrentEventID;
    BattleSave::AutoSuccessPopupShowCountForCurrentEventID = BattleSave::AutoFailPopupShowCountForCurrentEventID = 0;
    _hasShownAutoJoinPopupForThisSession = true;
  }
  SaveManager::SaveClassAtFrameEnd<BattleSave>();
  ShowPopup();
}

void Battle::ShowPopup() const {
  const bool isTeamReady = EventState() != HasNoTeam && EventState() != NotEnoughMember;
  if (isTeamReady && !CanShowPlayButton()) return Signals::Get<RequestShowTeamBattlePopup>().Dispatch();
  const TeamEventInfoPopupType type = isTeamReady                 ? TeamEventInfoPopupType::Default
                                      : EventState() == HasNoTeam ? TeamEventInfoPopupType::NoTeam
                                                                  : TeamEventInfoPopupType::NotEnoughMember;
  Signals::Get<RequestShowTeamBattleInfoPopup>().Dispatch(std::make_shared<TeamEventInfoPopupProperties>(type));
}
