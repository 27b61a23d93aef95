/*
 * Keeps the player's view of the current and the previous battle, and drives scores, rewards and
 * menu popups from it. Fetch brings the backend's answer, and Apply turns it into event data,
 * standings, a state and a countdown; the other methods decide by that state. Answers to sent maps
 * and to claims raise _changes, which makes a Fetch under way at that time start again. What has
 * to outlast a session, such as popup counts and the last known state, lives in the static fields
 * of the save data.
 */
#include "events/team_battle/TeamBattleEventManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DebugOption.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/team_battle/TeamBattleEventBackendPlatform.h"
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
      // Text that is no whole number gives an empty optional. Require has to leave the handler
      // then, as the last line dereferences both the number and the instance.
      const std::optional<int> maps = EventUtils::ParseWholeNumber(text);
      Engine::DebugOption::Require(maps && Battle::Instance() && Battle::Instance()->CanEarnMaps(),
                                   "no battle can take the maps now");
      Battle::Instance()->EarnMaps(*maps);
    });

const class TeamBattleObserver : PlayerObserver {
  void OnLevelSetForDebug() const override { Battle::CheckUnlock(); }
} teamBattleObserver;

bool IsJoinable(TeamBattleEventState state) { return state == NotStarted || state == Started; }

// Ties the name that ClaimRewards puts into a claim to the two steps of settling it: asking for
// the payment, and finding out later whether it was made.
const ClaimSource BattleClaims("team_battle", &Battle::AskForRewards, &Battle::FindOutAboutRewards);

// Multiplies in unsigned arithmetic, where overflow wraps around instead of being undefined. "ab"
// gives 31 * 97 + 98 = 3105; a long id may end up negative.
std::int32_t HashOfId(const std::string& id) {
  std::uint32_t hash = 0;
  for (const char character : id) hash = 31 * hash + static_cast<unsigned char>(character);
  return static_cast<std::int32_t>(hash);
}

}  // namespace

void Battle::OnCreated() {
  ATeamEventManager::OnCreated();
  // An object that is not the instance must not listen, or one click would send the event twice.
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
  // The cached data serves only while the last fetch is recent and the battle has not passed its
  // end. After the end the state may have changed, so even a fresh fetch does not count.
  const bool isKnown =
      TimeManager::IsRecent(_lastFetchTime, FetchDataInterval) && TimeManager::GetSystemTime() <= _eventData.endDate;
  if (isKnown && !forceUpdate && !_dataIsDirtyAndRequiresUpdate) return onComplete(_eventData);
  // The result is ignored: after a failure the caller gets the data as ApplyFailure left it.
  Fetch({this, [this, onComplete](bool) { onComplete(_eventData); }});
}

void Battle::Fetch(const Action<bool>& onComplete) {
  const auto onAnswer = [this, onComplete, changes = _changes](bool isSuccess, const TeamBattleEventData& answer) {
    // A score or claim was answered while this request was under way, so the answer may be older
    // than the local data and would undo it. It is dropped, and the same callback waits for a new
    // request.
    if (changes != _changes) return Fetch(onComplete);
    if (answer.minTeamUserCount >= 1) _minTeamUserCount = answer.minTeamUserCount;
    isSuccess ? Apply(answer) : ApplyFailure(answer);
    // Failures set the time too, so they also count as a recent fetch.
    _lastFetchTime = TimeManager::GetSystemTime();
    onComplete(isSuccess);
  };
  TeamBattleEventBackendPlatform::GetTeamBattleEventLeaderboard({this, onAnswer});
}

// The order of the checks decides. A player who has joined the current battle gets Started even if
// a previous reward waits; if both battles are "rewarded", the previous one comes first. "joined"
// with 0 seconds left but 3600 seconds to claim is still Started, while "notJoined" with 0 seconds
// left is Unavailable. An unknown status without a previous reward gives Unavailable.
TeamBattleEventState Battle::DetermineState(const TeamBattleEventData& answer) {
  const std::string& status = answer.userStatus;
  if (status == "notJoined") return answer.remainingTime > 0 ? NotStarted : Unavailable;
  if (status == "joined") return answer.remainingTime > 0 || answer.remainingRewardedTime > 0 ? Started : Unavailable;
  if (status == "notRewarded" || status == "finished") return Ended;
  if (answer.prev && answer.prev->userStatus == "rewarded") return HasRewardFromPrevious;
  return status == "rewarded" ? HasRewardFromCurrent : Unavailable;
}

void Battle::Apply(const TeamBattleEventData& answer) {
  // Compares with the saved id, so it also notices a battle that changed while the game was
  // closed.
  const bool isAnotherBattle = std::exchange(BattleSave::LastEventId, answer.eventID) != answer.eventID;
  if (answer.eventID != EventID()) _current = _previous = {};
  // Copies just the shared base part. The remaining seconds are turned into end dates below, since
  // they would be out of date a moment later.
  static_cast<ATeamBattleEventData&>(_eventData) = answer;
  _eventData.endDate = TimeManager::GetSystemTime() + std::chrono::seconds(answer.remainingTime);
  _eventData.rewardEndDate = TimeManager::GetSystemTime() + std::chrono::seconds(answer.remainingRewardedTime);
  // Has to run before SettleScores, which is given the personal scores found here.
  UpdateStandings();
  const State state = DetermineState(answer);
  SetEventState(state);
  SettleScores({EventID(), _current.IndividualProgress},
               {_eventData.prev ? _eventData.prev->eventID : "", _previous.IndividualProgress}, CanEarnMaps());
  const bool isResult = HasReward() || state == Ended;
  // The exchange stands on the left of && so that the new state is stored for another battle too.
  // As the state is saved, a result seen before a restart counts as known, and the finish event is
  // not sent again for it.
  const bool isKnown = std::exchange(BattleSave::LastEventState, state) == state && !isAnotherBattle;
  if (!isKnown) SaveManager::SaveClassAtFrameEnd<BattleSave>();
  if (isResult && !isKnown) SendFinishEvent();

  // Counts down to the battle's end, or after it to the end of the claim time, plus two seconds:
  // 30 seconds left give 32, and nothing left gives 0.
  const int left = answer.remainingTime > 0 ? answer.remainingTime : answer.remainingRewardedTime;
  StartCountDown(left > 0 ? CappedSum(left, 2) : 0);
  BackendAnswered();
}

// Tells two kinds of failure apart from the rest. Without a team, or with too few members, the
// event stays visible with its own state and end date, so that the popup can explain what is
// missing. Any other code makes it Unavailable, and an answer that still calls the battle
// available changes nothing.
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
  // The personal scores start from 0 because FindStanding is not called for a missing previous
  // battle, which would otherwise keep its old score.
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
  // Makes the next GetDataFromBackend ask the backend even if the last fetch is recent.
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
    // Raised even if the maps were not counted, as a failed answer does not prove that the backend
    // left the score alone.
    ++_changes;
    if (isCounted) {
      // The personal score grows by the amount sent, but the team's is taken from the answer,
      // since teammates score as well. With 40 maps, sending 5 gives 45, while the team may jump
      // from 300 to 320.
      _current.IndividualProgress = CappedSum(_current.IndividualProgress, amount);
      _current.Progress = answer.lastTeamScore;
    }
    onComplete(isCounted);
  };
  TeamBattleEventBackendPlatform::SetTeamBattleEventSetMap(amount, {this, onAnswer});
}

// An empty optional means that the fetch failed, which differs from a fetched score of 0.
void Battle::FetchScore(const Action<std::optional<int>>& onFetched) {
  Fetch({this, [this, onFetched](bool isFetched) {
           onFetched(isFetched ? std::optional(_current.IndividualProgress) : std::nullopt);
         }});
}

// Rewards.

EventTypeAmount Battle::GetTeamRankRewardTypeAndCount(int rank) const {
  return TeamBattleEventUtils::RewardOfRank(_eventData.leaderboardRewards, rank);
}

EventTypeAmount Battle::GetUserTeamRewardTypeAndCount(int rank) const {
  return TeamBattleEventUtils::RewardOfRank(_eventData.userRankRewards, rank);
}

// Checks the known rank first and searches only if that team's maps do not fit. With 120 maps,
// rank 2 and teams of 300, 200 and 120, the second team does not match, and the search finds rank
// 3. Checking first matters for ties: for rank 3 among 300, 120 and 120, the search alone would
// give 2. If no team fits, the known rank stays.
int Battle::TeamRankOf(const TeamBattleStanding& standing, const TeamBattleEventUtils::Teams& teams) {
  // Whoever has changed the team since is owed the rank of the old one. Its maps tell which it was.
  const auto hasScored = [&](const TeamBattleEventTeam& team) { return team.map == standing.Progress; };
  const int known = standing.TeamRank;
  if (known > 0 && known <= std::ssize(teams) && hasScored(teams[known - 1])) return known;
  const auto team = std::ranges::find_if(teams, hasScored);
  return team == teams.end() ? known : static_cast<int>(team - teams.begin()) + 1;
}

// Works out the rewards from the local data before the backend answers. Both battles use the
// reward lists of the current one, as the previous battle's record has none, and only the standing
// and the group differ. The reasons name the current battle as well; the "_prev" suffix of the
// source marks the difference.
std::vector<RewardClaim::Grant> Battle::RewardsOf(bool isPrevious) const {
  const TeamBattleStanding& standing = isPrevious ? _previous : _current;
  const int teamRank = TeamRankOf(standing, TeamBattleEventUtils::GroupOf(_eventData, isPrevious));
  TeamBattleGetRewards won;
  won.leaderboardRewards = RewardsOfRank(_eventData.leaderboardRewards, teamRank);
  won.userRankRewards = RewardsOfRank(_eventData.userRankRewards, standing.PlayerRank);
  const auto grant = [&](TeamBattleEventUtils::Amounts rewards, DiffReasonAction action, int rank, const char* source) {
    return RewardClaim::Grant{std::move(rewards),
                              {DiffReason::team_battle, action, EventID(), rank},
                              Format("{}{}", source, isPrevious ? "_prev" : ""),
                              true};
  };
  return {grant(TeamBattleEventUtils::GetTeamRewardTypeAmounts(won), DiffReasonAction::team_ranking, teamRank,
                "team_battle_leaderboard"),
          grant(TeamBattleEventUtils::GetUserRewardTypeAmounts(won), DiffReasonAction::personal_ranking,
                standing.PlayerRank, "team_battle_user")};
}

// Marks the result as seen and hands the claim over to ClaimReward. Without a connection or a
// reward it answers false and changes nothing. The claim event is built now and captured, because
// the standings may belong to another battle by the time of payment.
void Battle::ClaimRewards(const Action<bool>& onComplete) {
  if (!MarketingSDK::IsConnectedToInternet() || !HasReward()) return onComplete(false);
  const bool isPrevious = HasRewardFromPreviousEvent();
  // Relies on the state: DetermineState gives HasRewardFromPrevious only if there is a prev record
  // to read.
  const std::string id = isPrevious ? _eventData.prev->eventID : EventID();
  BattleSave::_lastShownEventAfterEventID = id;
  SaveManager::SaveClassAtFrameEnd<BattleSave>();
  ClaimReward({.source = BattleClaims.Name,
               .reward = id,
               .grants = RewardsOf(isPrevious),
               .popup = {.AcquireType = Game::MenuRewards::MenuRewardsAcquireType::ChestGold,
                         .Title = eventTitle,
                         .AnimateTitle = true,
                         .ShouldSkewText = true},
               .isOfEarlierEvent = isPrevious,
               .requester = "TeamBattleClaim",
               .onPaid = {this, [this, event = ClaimEvent(isPrevious)] { SendSocialEvent(event); }},
               .onShown = {this, [this] { OnAutoUIDismissed(); }}},
              onComplete);
}

// Whether to ask for the previous battle follows from the claim's id, not from the state at the
// time of claiming. A claim made for the current battle is thus asked for as a previous one once a
// new battle has begun. The bool is unused, since ReadVerdict draws the outcome from the answer
// itself.
void Battle::AskForRewards(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer) {
  const auto onClaimAnswer = [this, onAnswer](bool, const TeamBattleGetRewards& answer) {
    ++_changes;
    RequireUpdate();
    onAnswer(Game::Common::ReadVerdict(answer));
  };
  TeamBattleEventBackendPlatform::GetTeamBattleEventGetRewards({this, onClaimAnswer}, claim.reward != EventID());
}

// Settles an open claim by the status in fresh data: "finished" answers true, "rewarded" answers
// false as the reward still waits, and a failed fetch or another status leaves it undecided. Say
// the current battle is B and the previous one A: a claim for A reads the previous status, one for
// B the current status, and one for an older battle counts as paid.
void Battle::FindOutAboutRewards(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer) {
  Fetch({this, [this, id = claim.reward, onAnswer](bool isFetched) {
           const bool isPrevious = _eventData.prev && _eventData.prev->eventID == id;
           const std::string& status = isPrevious ? _eventData.prev->userStatus : _eventData.userStatus;
           const bool isOld = !isPrevious && EventID() != id;
           if (!isFetched || (!isOld && status != "finished" && status != "rewarded")) return onAnswer({});
           onAnswer(isOld || status == "finished");
         }});
}

TeamBattleSocialEvent Battle::ClaimEvent(bool isPrevious) const {
  const TeamBattleStanding& standing = isPrevious ? _previous : _current;
  TeamBattleSocialEvent event("claim");
  event.detail = EventID();
  event.TeamId = TeamBattleEventUtils::MyTeamId();
  event.TeamRanking = TeamRankOf(standing, TeamBattleEventUtils::GroupOf(_eventData, isPrevious));
  event.PersonalRanking = standing.PlayerRank;
  event.TeamMapCount = standing.Progress;
  event.TeamPersonalCount = standing.IndividualProgress;
  return event;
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
  // A second call for the same battle ends here, without another save or state update.
  if (std::exchange(BattleSave::_lastShownEventAfterEventID, EventID()) == EventID()) return;
  SaveManager::SaveClassAtFrameEnd<BattleSave>();
  SetEventState(EventState());  // the button leaves
}

bool Battle::HasEndToShow() const {
  return EventState() == Ended && BattleSave::_lastShownEventAfterEventID != EventID() &&
         !_eventData.teamUserleaderboard.empty() && !_eventData.groupLeaderboard.empty();
}

// More than a query: the first call for a new battle resets the popup counts and sends the join
// event. The exchange runs last in its condition, so a player without a ready team does not use up
// that first time, and the event follows once the team is ready.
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
  // A started battle leaves the menu once its end has passed by the local clock, even before the
  // next fetch.
  return EventState() != Started || TimeManager::GetSystemTime() <= _eventData.endDate;
}

bool Battle::CanShowPlayButton() const {
  return EventState() == NotStarted || (EventState() == Started && BattleSave::_tutorialPopupShownEventID != EventID());
}

bool Battle::CanPlayEarnAnimationAfterLevelFinished() { return GainedProgressLastLevel() && IsJoinable(EventState()); }

// Each group of states has its own switch, session flag and saved count. With a limit of 2, counts
// of 0 and 1 allow a popup and 2 does not.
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
    // Covers both joinable states and both team problems. The count applies only if
    // AutoPoppedEventID is this battle; otherwise it belongs to an older one, and ShowAutoPopup
    // sets it back to 0.
    default:
      return pops.Join && !_hasShownAutoJoinPopupForThisSession &&
             (BattleSave::AutoPoppedEventID != EventID() || BattleSave::AutoJoinPopupShowCountForCurrentEventID < most);
  }
}

// Books the popup under the same group that CanShowAutoPopup checks, then shows it. The two must
// agree on the groups, or a popup would be counted against the wrong limit.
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
  // The team has to be checked too: CanShowPlayButton is false without a ready team, which would
  // open the battle popup instead of the explanation.
  if (isTeamReady && !CanShowPlayButton()) return Signals::Get<RequestShowTeamBattlePopup>().Dispatch();
  const TeamEventInfoPopupType type = isTeamReady                 ? TeamEventInfoPopupType::Default
                                      : EventState() == HasNoTeam ? TeamEventInfoPopupType::NoTeam
                                                                  : TeamEventInfoPopupType::NotEnoughMember;
  Signals::Get<RequestShowTeamBattleInfoPopup>().Dispatch(std::make_shared<TeamEventInfoPopupProperties>(type));
}
