/*
 * Keeps the player's team in step with the backend and carries out the team actions, from founding
 * and joining to changing members. UpdateTeamInformation asks for the team, OnMyTeamReceived sorts
 * the answer, and ShowTeam or ShowThatThereIsNoTeam updates the data and signals the screens. An
 * action sends its request first and changes the local team, or asks for a refresh, after the
 * backend has agreed. Because answers can arrive late or get lost, _teamAnswers tells which of
 * them still count, and saved marks keep an unpaid foundation and the requests to closed teams
 * across restarts.
 */
#include "social/teams/TeamManager.h"

#include <algorithm>
#include <limits>

#include "engine/assets/RegisterComponent.h"
#include "engine/text/Characters.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "foundation/utils/Lists.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerUtils.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/NetworkWatch.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveTransaction.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamEventData.h"
#include "social/teams/TeamRemoteSettings.h"
#include "social/teams/TeamSaveData.h"
#include "social/teams/TeamUtils.h"

ENGINE_COMPONENT(TeamManager);

namespace {

using enum TeamEventAction;
using Reason = TeamEventReason;
using Notices = TeamChatMessageType;

constexpr const char* UpdateTeamReason = "UpdateTeamData";
constexpr float UnsubscribeDelay = 0.1f;  // seconds

void ShowTeamLoading(bool isShown) { Signals::Get<RequestChangeTeamLoadingPanelVisibleState>().Dispatch(isShown); }

std::string CutTeamText(const std::string& text, int limit) { return std::string(Engine::CutToUnits(text, limit)); }

}  // namespace

// Null means either that there is no manager or that no team is known, so callers need one check
// for both.
std::shared_ptr<TeamData> TeamManager::MyPlayerTeamData() {
  return Instance() ? Instance()->_myPlayerTeamData : nullptr;
}

std::shared_ptr<TeamPlayerData> TeamManager::GetMyTeamPlayerData() {
  return GetTeamPlayerDataFromId(UserUtils::UserId());
}

std::shared_ptr<TeamPlayerData> TeamManager::GetTeamPlayerDataFromId(const std::string& userId) {
  const auto team = MyPlayerTeamData();
  return team ? team->FindPlayer(userId) : nullptr;
}

std::string TeamManager::DescribeRemoval(const std::string& remover) {
  // The player comes first: a name could hold the other placeholder.
  const std::string text = Instance() ? Instance()->removedLocalizedString.Text() : std::string();
  return Engine::Replace(Engine::Replace(text, "{[Affected]}", Game::Common::Utils::ShownUsername()), "{[Effector]}",
                         remover);
}

std::string TeamManager::GetMyTeamLogo() {
  const auto team = MyPlayerTeamData();
  return team ? team->teamLogoSpriteIndex : std::string();
}

// An id that is not in the team gets a random number, drawn anew at each call. A caller that needs
// a stable name has to keep the result.
std::string TeamManager::GetUsername(const std::string& userId) {
  const auto player = GetTeamPlayerDataFromId(userId);
  return player ? player->playerName : Format("Player {}", Engine::VisualRandom().Range(300, 999));
}

// As long as the price is unknown the highest int stands in for it, so that the team does not look
// free.
int TeamManager::GetTeamCreateCost() const {
  return _hasTeamConfig ? _teamConfig.TeamCreateCost : std::numeric_limits<int>::max();
}

void TeamManager::OnCreated() {
  Singleton::OnCreated();
  // A second copy of the component must not register the listeners again.
  if (!IsInstance()) return;
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &TeamManager::OnLoadingCompleted});
  MarketingSDK::OnApplicationPrePause.Add(this, [this](bool isPaused) {
    // On return to the game the refresh is not forced, so quick switches between apps stay within
    // the refresh interval.
    if (!isPaused && TeamSaveData::IsTeamUnlocked() && _isTeamInformationEverRequested)
      UpdateTeamInformation(false, true, {}, false);
  });
}

// Players who have not unlocked teams stop here; CheckForUnlock starts the refresh and the
// listeners for them later.
void TeamManager::OnLoadingCompleted() {
  if (!TeamSaveData::IsTeamUnlocked()) return;
  UpdateTeamInformation(false, true, {}, true);
  GetAndUpdateTeamHealthStoreList();
  Follow();
}

void TeamManager::Follow() {
  // Both OnLoadingCompleted and CheckForUnlock lead here, and the exchange lets just the first
  // call add the listeners.
  if (std::exchange(_isFollowing, true)) return;
  Signals::Get<RequestUpdateTeamInformation>().AddListener(this, &TeamManager::UpdateTeamInformation);
  MarketingSDK::OnNetworkReachabilityChanged.Add(this, &TeamManager::OnNetworkChanged);
  // A closed team may have answered the player's request meanwhile.
  Signals::Get<LevelFinished>().AddListener(this, [this](bool) {
    // Without an open request, finishing a level causes no traffic.
    if (!TeamSaveData::RequestedClosedTeamIds().empty()) UpdateTeamInformation(false, false, {}, true);
  });
  // The backend answers some time after the device has found a network.
  Engine::Loop::Of<NetworkWatch>().OnValidated.Add(this, [this] {
    if (!_isConnectionSuccess) return UpdateTeamInformation(false, true, {}, true);
    Signals::Get<TeamConnectionStatusUpdated>().Dispatch();  // the team page may say that there is no connection
  });
}

// A change from one kind of network to another does nothing, since both count as reachable. Losing
// the network only updates the screens, while regaining it also reads the team.
void TeamManager::OnNetworkChanged(Engine::Reachability before, Engine::Reachability now) {
  const bool wasReachable = before != Engine::Reachability::None, isReachable = now != Engine::Reachability::None;
  if (wasReachable && !isReachable) Signals::Get<TeamConnectionStatusUpdated>().Dispatch();
  if (!wasReachable && isReachable) UpdateTeamInformation(false, true, {}, true);
}

// With an unlock level of 20, a player at level 19 returns here and one at level 20 goes on. The
// unlock is saved even if no manager exists.
void TeamManager::CheckForUnlock() {
  if (TeamSaveData::IsTeamUnlocked() || GlobalSaveData::Level() < TeamRemoteSettings::TeamUnlockLevel) return;
  TeamSaveData::SetTeamUnlocked();
  SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
  if (!Instance()) return;
  Instance()->UpdateTeamInformation(false, true, {}, true);
  Instance()->Follow();
}

// Also starts the next interval when it returns true, so a call uses up the due refresh and is
// more than a question.
bool TeamManager::IsRefreshDue() {
  if (TimeManager::IsRecent(_lastRefreshTime, std::chrono::seconds(TeamRemoteSettings::TeamRefreshTime))) return false;
  _lastRefreshTime = TimeManager::GetSystemTime();
  return true;
}

// Asks the backend for the player's team. onComplete is not called if teams are locked, the device
// is offline, or the refresh is neither due nor forced; callers that depend on it have to cover
// these cases.
void TeamManager::UpdateTeamInformation(bool isTryUpdateAfterJoinOrCreate, bool showLoading, const Action<>& onComplete,
                                        bool forceUpdate) {
  if (!TeamSaveData::IsTeamUnlocked())
    return Log::Warning("UpdateTeamInformation requested where it must not be called !");
  // Kept in a member rather than in the request, so that the join notice survives a failed refresh
  // and is sent after the next one that brings a team.
  if (isTryUpdateAfterJoinOrCreate) _isJoinNoticeDue = true;
  // Tested before the interval, so that an attempt without a network does not use up the due
  // refresh.
  if (!MarketingSDK::IsConnectedToInternet()) {
    _pendingChanges.clear();
    _isConnectionSuccess = false;
    return Signals::Get<TeamConnectionStatusUpdated>().Dispatch();
  }
  // IsRefreshDue stands first because of its side effect: a forced refresh also restarts an
  // interval that has run out.
  if (!IsRefreshDue() && !forceUpdate) return;
  _isTeamInformationEverRequested = true;
  if (showLoading) ShowTeamLoading(true);
  const Refresh refresh{isTryUpdateAfterJoinOrCreate, showLoading, onComplete};
  const auto done = [this, refresh, request = _teamAnswers.NextRequest()](bool success, const TeamResponse& response) {
    // Done for outdated answers as well, because each request that showed the panel has to hide it
    // again.
    if (refresh.ShowsLoading) ShowTeamLoading(false);
    if (_teamAnswers.Counts(request, success)) return OnMyTeamReceived(refresh, success, response);
    // A later request is under way and will bring the data, so this one just releases its caller.
    if (!_teamAnswers.IsLast(request)) return refresh.OnComplete();
    // The player has changed the team meanwhile, and nobody has asked since.
    UpdateTeamInformation(refresh.IsAfterJoinOrCreate, refresh.ShowsLoading, refresh.OnComplete, true);
  };
  SocialGroupManager::GetMyTeam({this, done});
}

// The screens rely on the order of these signals.
void TeamManager::OnMyTeamReceived(const Refresh& refresh, bool success, const TeamResponse& response) {
  // The answer settles what was pending, so the player can start the same actions again.
  _pendingChanges.clear();
  _isConnectionSuccess = success;
  Signals::Get<TeamConnectionStatusUpdated>().Dispatch();
  // An answer without settings makes the price unknown again, although _teamConfig keeps its
  // former values.
  _hasTeamConfig = response.configs.has_value();
  if (response.configs) _teamConfig = *response.configs;
  // Stops a waiting retry, so that at most one is scheduled.
  _retry.Kill();
  if (!success) {  // what is known stays
    // The pause comes from a sequence that starts over after a success. ReadTeamIfUnknown then
    // checks whether the read is still needed.
    _retry = Engine::Tweens::Call(static_cast<float>(_retryPause.Next()), this, &TeamManager::ReadTeamIfUnknown);
    return refresh.OnComplete();
  }
  _retryPause.Reset();
  if (response.team && !response.team->team_id.empty())
    ShowTeam(refresh, response);
  else
    ShowThatThereIsNoTeam();
  refresh.OnComplete();
  // Comes after ShowTeam, because the payment needs the team's id and the player's role from the
  // fresh data.
  if (_myPlayerTeamData) PayForFoundedTeam();
  // The first successful refresh settles a join whose response was lost: it counts if the player
  // is now in that very team, and is dropped otherwise. A failed refresh has returned above and
  // leaves it open.
  const auto joined = std::exchange(_uncertainJoin, nullptr);
  if (joined && _myPlayerTeamData && _myPlayerTeamData->teamId == joined->teamId) OnJoined(joined);
}

// Rebuilds the list with the highest level first; players of equal level keep the order of the
// backend, so levels 12, 30, 12 become 30 and then both 12s as they came. The player objects are
// new each time, so a pointer taken earlier no longer belongs to the list.
void TeamManager::ReplaceMembers(TeamData& team, const std::vector<TeamUser>& users) {
  team.teamPlayerDatas.clear();
  for (const TeamUser& user : users) team.teamPlayerDatas.push_back(TeamUtils::ConvertTeamUserToTeamPlayerData(user));
  std::ranges::stable_sort(team.teamPlayerDatas, std::greater(), &TeamPlayerData::level);
}

// Takes over a received team, reports what has changed since the last one and updates the screens
// and the chat.
void TeamManager::ShowTeam(const Refresh& refresh, const TeamResponse& response) {
  // Has to be read before the team object is created below.
  const bool isNew = !_myPlayerTeamData;
  const bool hasJoined = std::exchange(_isJoinNoticeDue, false);
  // A negative time is raised to 0, the start of Unix time.
  _nextHealthRequestTime = std::max<std::int64_t>(response.user.nextHealthRequestTime, 0);
  if (isNew) _myPlayerTeamData = std::make_shared<TeamData>();
  // An existing object is filled in place, so whoever holds the pointer sees the new values.
  TeamUtils::FillTeamDataWithTeam(*_myPlayerTeamData, *response.team);
  ReplaceMembers(*_myPlayerTeamData, response.users);
  NameAuthors();
  Signals::Get<MyPlayerTeamDataFilled>().Dispatch();

  const std::string& teamId = _myPlayerTeamData->teamId;
  // The comparison has to precede the setters below, which would hide the difference. The save
  // itself runs at the end of the frame and thus includes them.
  if (teamId != TeamSaveData::LatestJointTeamId() || !TeamSaveData::RequestedClosedTeamIds().empty())
    SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
  // The player asked to join this closed team and was accepted. It has to be checked before the
  // list of requests is cleared.
  if (Game::Common::Contains(TeamSaveData::RequestedClosedTeamIds(), teamId)) SendTeamEvent(join, Reason::closed);
  TeamSaveData::ClearRequestedTeamIds();
  TeamSaveData::SetLatestJointTeamId(teamId);
  CheckRoleChange();
  if (refresh.IsAfterJoinOrCreate || isNew)
    Signals::Get<TeamMyTeamPanelOpenRequested>().Dispatch();
  else
    Signals::Get<TeamRefreshPanelRequested>().Dispatch();

  // After a join the messages are loaded once the notice has been handled, so that it can be among
  // them.
  if (hasJoined)
    SendNotificationMessage(Notice(Notices::Join), {this, [this] { GetAndLoadTeamMessages(); }});
  else
    GetAndLoadTeamMessages();
  Subscribe();
}

// The backend knows no team for the player. If one is still remembered on the device, the player
// has lost it without HandleLeaving, and the departure is dealt with here.
void TeamManager::ShowThatThereIsNoTeam() {
  _myPlayerTeamData = nullptr;
  _isJoinNoticeDue = false;
  _foundedTeam.reset();
  // While a foundation is still waiting for its answer the mark stays, because this refresh may
  // have been answered before the team existed.
  if (!_isFounding) SetNewTeamUnpaid(false);  // it was not founded
  // Happens once for each lost team, because ForgetTeam clears the remembered id. The event
  // therefore has to be sent first, with the id given explicitly, as there is no current team to
  // take it from.
  if (!TeamSaveData::LatestJointTeamId().empty()) {
    // It tells the player nothing, because he may have left the team on another device.
    SendTeamEvent(quit, Reason::kick, {}, TeamSaveData::LatestJointTeamId());
    ForgetTeam();
    Signals::Get<TeamLeftOrKicked>().Dispatch();
    SocialGroupManager::UnsubscribeTeamMessages();
    ClearChat();
  }
  Signals::Get<TeamLockedPanelRequested>().Dispatch();
  UpdateSuggestedTeamData();
}

// The role is forgotten along with the team. Otherwise a former leader who joins another team as a
// basic member would be reported as demoted.
void TeamManager::ForgetTeam() {
  TeamSaveData::SetLatestJointTeamId({});
  TeamSaveData::SetTeamPlayerRoleEverSaved(false);
  SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
}

// Compares the role with the last saved one and reports the difference. The roles are ordered
// Basic, CoLeader, Leader, so a saved Basic and a current CoLeader give a promotion. The first
// role in a team is saved without an event.
void TeamManager::CheckRoleChange() {
  const auto me = GetMyTeamPlayerData();
  const TeamPlayerRole saved = TeamSaveData::LatestSavedTeamPlayerRole();
  if (TeamSaveData::IsTeamPlayerRoleEverSaved()) {
    if (!me) return;
    if (saved < me->playerRole) SendTeamEvent(promote, Reason::promote, "");
    if (saved > me->playerRole) SendTeamEvent(demote, Reason::demote, "");
    if (saved == me->playerRole) return;
  }
  SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
  TeamSaveData::SetTeamPlayerRoleEverSaved(true);
  if (me) TeamSaveData::SetLatestSavedTeamPlayerRole(me->playerRole);
}

// Ends a failed action. A bad word or a rejection is a clear answer and needs just its dialog;
// anything else leaves the state of the team in doubt, so it is read again.
void TeamManager::ShowRefusal(const TeamCommonResponse& response) {
  _pendingChanges.clear();
  switch (response.TeamResponseCode()) {
    case TeamResponseCode::BadWord: return ShowInfoDialog(errorBadWordFilteredLocalizedString);
    case TeamResponseCode::TeamReject: return ShowInfoDialog(teamJoinRejectWarningLocalizedString);
    default:  // the response was lost, but the change may have been made; or the player is no longer in the team
      UpdateTeamInformation(false, false, {}, true);
      return ShowInfoDialog(errorLocalizedString);
  }
}

// Founds a team in three steps: the mark for the unpaid team is saved, the request is sent, and
// the gold is taken by PayForFoundedTeam when a refresh shows the team. onComplete runs after the
// payment and not after a refusal.
void TeamManager::CreateMyTeam(const std::string& logoId, const std::string& name, const std::string& description,
                               bool isOpen, int minLevel, const Action<>& onComplete) {
  if (!_hasTeamConfig) return ShowInfoDialog(errorLocalizedString);  // the price is unknown
  if (!BeginChange("new team")) return;
  _isFounding = true;
  SetNewTeamUnpaid(true);  // saved first, because the game may end before the answer
  const auto done = [this, onComplete](bool success, const TeamCommonResponse& response) {
    // Cleared before the refresh, because PayForFoundedTeam does nothing while it is set.
    _isFounding = false;
    // A refusal is certain, so nothing is owed. If the response was lost, the mark stays and the
    // refresh below decides.
    if (success && !response.IsStatusOk()) {
      SetNewTeamUnpaid(false);
      return ShowRefusal(response);
    }
    // Stored before the refresh, whose payment step calls it.
    _foundedTeam = onComplete;
    EnterTeam(success, {});
  };
  SocialGroupManager::CreateTeam(CutTeamText(name, TeamConstants::TeamNameMaxCharacterLimit),
                                 CutTeamText(description, TeamConstants::TeamDescriptionMaxCharacterLimit), logoId,
                                 isOpen, minLevel, {this, done});
}

// A join or a foundation whose response was lost may have worked, which only a refresh tells.
void TeamManager::EnterTeam(bool isCertain, const Action<>& onEntered) {
  // Answers to earlier requests may describe the time before the player entered, and must not
  // replace the newer state.
  _teamAnswers.NoteChange();
  // Without certainty, a missing team after the refresh means that the player did not get in, or
  // that it is still unknown.
  const auto done = [this, isCertain, onEntered] {
    if (isCertain || _myPlayerTeamData) return onEntered();
    ShowInfoDialog(errorLocalizedString);
  };
  UpdateTeamInformation(true, true, {this, done}, true);
  if (!MarketingSDK::IsConnectedToInternet()) done();  // the refresh does not call back
}

// The refresh after the foundation may fail or bring no price. The team is then paid for after the next one.
void TeamManager::PayForFoundedTeam() {
  if (!_hasTeamConfig || _isFounding || !TeamSaveData::IsNewTeamUnpaid) return;
  // Taken out of the member, so that the callback runs at most once. It is empty after a restart,
  // and the payment works without it.
  const auto founded = std::exchange(_foundedTeam, std::nullopt);
  const auto me = GetMyTeamPlayerData();
  // Lives until the method returns and so spans both the clearing of the mark and the spending.
  const SaveTransaction whole;
  SetNewTeamUnpaid(false);
  // If the foundation has failed, another team may have accepted the player since.
  if (!me || me->playerRole != TeamPlayerRole::Leader) return;
  DiffInfo price{DiffReason::team, DiffReasonAction::team_creation, _myPlayerTeamData->teamId};
  price.claimId = "team/" + _myPlayerTeamData->teamId;  // another device may find the unpaid team too
  Signals::Get<RequestSpendGold>().Dispatch(GetTeamCreateCost(), price, true);
  SendTeamEvent(create, Reason::new_team);
  if (founded) (*founded)();
}

void TeamManager::SetNewTeamUnpaid(bool isUnpaid) {
  // Saved at once rather than at the end of the frame, and only if the value changes, since the
  // mark has to be stored before the request leaves.
  if (std::exchange(TeamSaveData::IsNewTeamUnpaid, isUnpaid) != isUnpaid) SaveManager::SaveClass<TeamSaveData>();
}

void TeamManager::UpdateMyTeamData(const std::string& logoId, const std::string& name, const std::string& description,
                                   bool isOpen, int minLevel) {
  // The texts are cut before the request, so that the local copy set after the answer equals what
  // was sent.
  const std::string newName = CutTeamText(name, TeamConstants::TeamNameMaxCharacterLimit);
  const std::string newDescription = CutTeamText(description, TeamConstants::TeamDescriptionMaxCharacterLimit);
  const auto done = [=, this](bool success, const TeamCommonResponse& response) {
    if (!IsDone(success, response)) return ShowRefusal(response);
    // The player may have left the team, or lost it, while the request was under way.
    if (!_myPlayerTeamData) return;
    TeamData& team = *_myPlayerTeamData;
    team.teamName = newName;
    team.teamLogoSpriteIndex = logoId;
    team.teamDescription = newDescription;
    team.isOpen = isOpen;
    team.minLevel = minLevel;
    SendTeamEvent(change_status, Reason::existing_team);
    SendNotificationMessage(Notice(Notices::TeamInfoUpdated));
    Signals::Get<TeamInfoOpenRequested>().Dispatch(_myPlayerTeamData);
  };
  SocialGroupManager::EditTeam(newName, newDescription, logoId, isOpen, minLevel, {this, done});
}

// Joins an open team or asks a closed one for admission. Which of the two has happened is decided
// after the answer, because the team may have changed since it was shown.
void TeamManager::JoinTeam(const std::shared_ptr<TeamData>& team) {
  std::vector<std::string>& joined = TeamSaveData::lastJointTeamIds;
  const std::chrono::seconds guard(TeamRemoteSettings::TeamJoinSpamProtectionSeconds);
  const DateTime now = TimeManager::GetUtcTime();
  DateTime& lastJoin = TeamSaveData::lastTeamJoinDateTime;
  lastJoin = std::min(lastJoin, now);  // the clock may have been ahead
  // Refuses a team that was the target of both last joins, if the latest is too recent. With a
  // guard of 300 seconds, a third join 100 seconds after the second is stopped and the dialog says
  // 5 minutes; another team is allowed.
  if (joined.size() == 2 && Game::Common::ContainsOnly(joined, team->teamId) && now - lastJoin < guard)
    return ShowInfoDialog(Engine::Replace(teamJoinSpamProtectionLocalizedString.Text(),
                                          "{[teamJoinSpamProtectionMinutes]}",
                                          Engine::ToText(std::chrono::floor<std::chrono::minutes>(guard).count())));
  if (!BeginChange(team->teamId)) return;
  const auto done = [this, team](bool success, const TeamCommonResponse& response) {
    // No answer does not mean no join, so this differs from a refusal.
    if (!success) return FindOutAboutJoin(team);
    if (!response.IsStatusOk()) return ShowRefusal(response);
    _foundedTeam.reset();  // it was not founded, or the player could not join another
    _uncertainJoin = nullptr;
    SetNewTeamUnpaid(false);
    if (!team->isOpen) return OnJoinRequested(team);
    // It may have closed since the player read about it.
    const auto onRead = [this, team] {
      // A good refresh without a team means that the player is waiting for admission. If the
      // refresh itself failed, the join still counts, because the backend has accepted it.
      _isConnectionSuccess && !_myPlayerTeamData ? OnJoinRequested(team) : OnJoined(team);
    };
    EnterTeam(true, {this, onRead});
  };
  SocialGroupManager::JoinTeam(team->teamId, {this, done});
}

// The response was lost, so the backend has to tell whether the player is in the team or waits for it.
void TeamManager::FindOutAboutJoin(const std::shared_ptr<TeamData>& team) {
  // For an open team the player's own team tells the result. The join is noted before the refresh,
  // and OnMyTeamReceived picks it up, even if that takes several attempts.
  if (team->isOpen) {
    _uncertainJoin = team;
    return EnterTeam(false, {});
  }
  // A closed team does not become the player's own yet, so the proof is the player's entry among
  // those who wait in its list.
  UpdateTeamData(team, true, {this, [this, team](bool isRead) {
                                isRead && team->IsMyUserAwaitingInThisTeam() ? OnJoinRequested(team) : ShowRefusal({});
                              }});
}

// Remembers the last two joins for the guard in JoinTeam: after A and B, joining C leaves B and C.
// The event gets the id explicitly, since the refresh may have failed and left no current team.
void TeamManager::OnJoined(const std::shared_ptr<TeamData>& team) {
  std::vector<std::string>& ids = TeamSaveData::lastJointTeamIds;
  if (ids.size() > 1) ids.erase(ids.begin());
  ids.push_back(team->teamId);
  TeamSaveData::lastTeamJoinDateTime = TimeManager::GetUtcTime();
  SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
  SendTeamEvent(join, Reason::open, {}, team->teamId);
  Signals::Get<TeamJoined>().Dispatch();
}

void TeamManager::OnJoinRequested(const std::shared_ptr<TeamData>& team) {
  // A waiting player has no own team whose refresh is due here, so the entry is removed directly.
  _pendingChanges.erase(team->teamId);
  // The remembered id makes finished levels ask for an answer, and lets ShowTeam recognise the
  // admission.
  TeamSaveData::AddTeamIdToRequestedClosedTeamIds(team->teamId);
  SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
  SendTeamEvent(join_request, Reason::closed, {}, team->teamId);
  ShowInfoDialog(teamClosedWarningLocalizedString);
  UpdateTeamData(team, true, {this, [this, team](bool isRead) {
                                if (!isRead) return;
                                if (team->IsMyUserAwaitingInThisTeam())
                                  Signals::Get<TeamInfoOpenRequested>().Dispatch(team);
                                else if (team->isOpen)  // it has opened meanwhile, and the player is in it
                                  EnterTeam(true, {this, [this, team] { OnJoined(team); }});
                              }});
}

void TeamManager::LeaveTeam() {
  if (!_myPlayerTeamData) return;
  SocialGroupManager::LeaveTeam(_myPlayerTeamData->teamId,
                                {this, [this](bool success, const TeamCommonResponse& response) {
                                   if (!IsDone(success, response)) return ShowRefusal(response);
                                   // If the team is already gone, its loss has been handled
                                   // elsewhere and must not be reported twice.
                                   if (!_myPlayerTeamData) return;
                                   // The event reads the id from the current team, so it has to
                                   // come before HandleLeaving drops it.
                                   SendTeamEvent(quit, Reason::self_quit);
                                   SendNotificationMessage(Notice(Notices::Leave));
                                   HandleLeaving();
                                 }});
}

// Clears what belongs to the team and lets a refresh bring the suggestions for a new one.
void TeamManager::HandleLeaving() {
  _teamAnswers.NoteChange();
  _myPlayerTeamData = nullptr;
  Signals::Get<TeamLeftOrKicked>().Dispatch();
  // The delay lets the own notice arrive. A team joined meanwhile keeps its subscription.
  Game::Common::Utils::DelayedCall(UnsubscribeDelay, {this, [this, subscription = _subscriptions] {
                                                        if (subscription == _subscriptions)
                                                          SocialGroupManager::UnsubscribeTeamMessages();
                                                      }});
  // Has to precede the refresh. Otherwise ShowThatThereIsNoTeam would find the remembered id and
  // report the departure a second time, as a kick.
  ForgetTeam();
  UpdateTeamInformation(false, true, {}, true);
  Signals::Get<TeamLockedPanelRequested>().Dispatch();
  ClearChat();
}

// Serves both to remove a member and to turn down a player who waits; the status decides which.
void TeamManager::KickPlayerFromTeam(const std::shared_ptr<TeamPlayerData>& player) {
  if (!BeginChange(player->playerId)) return;
  // Noted before the request, so that a change of the status in the meantime does not alter what
  // is reported.
  const bool isMember = player->TeamPlayerStatus == TeamPlayerStatus::Approved;
  const auto done = [this, player, isMember](bool success, const TeamCommonResponse& response) {
    if (!IsDone(success, response)) return ShowRefusal(response);
    if (!_myPlayerTeamData) return;
    _teamAnswers.NoteChange();
    // Matched by id and not by pointer, because a refresh may have replaced the objects.
    std::erase_if(_myPlayerTeamData->teamPlayerDatas,
                  [&](const auto& other) { return other->playerId == player->playerId; });
    if (!isMember) {
      SendTeamEvent(deny, Reason::join_request, player->playerId);
      return UpdateTeamInformation(false, true, {}, true);
    }
    // A removed member is taken off locally without a refresh, so the entry is cleared here and
    // the totals are adjusted by hand. A member at level 40 with a league score of 15 lowers the
    // team score by 55.
    _pendingChanges.erase(player->playerId);
    --_myPlayerTeamData->capacity;
    _myPlayerTeamData->teamScore -= player->level + player->endlessLeagueScore;
    SendTeamEvent(kick, Reason::kick, player->playerId);
    SendNotificationMessage(Notice(Notices::Kick, player.get()));
    Signals::Get<TeamInfoOpenRequested>().Dispatch(_myPlayerTeamData);
  };
  SocialGroupManager::KickUser(player->playerId, {this, done});
}

// Accepts a waiting player. The local list is left alone, and the refresh brings the new member
// with the right status.
void TeamManager::ApplyPlayer(const std::shared_ptr<TeamPlayerData>& player) {
  if (!BeginChange(player->playerId)) return;
  SocialGroupManager::ApplyUser(player->playerId,
                                {this, [this, player](bool success, const TeamCommonResponse& response) {
                                   if (!IsDone(success, response)) return ShowRefusal(response);
                                   SendTeamEvent(allow, Reason::join_request, player->playerId);
                                   SendNotificationMessage(Notice(Notices::Apply, player.get()));
                                   UpdateTeamInformation(false, true, {}, true);
                                 }});
}

// The present role decides the direction: a basic member is promoted, anyone else demoted. The
// limit of co-leaders applies to promotions and is checked before a request is sent.
void TeamManager::ChangePlayerRole(const std::shared_ptr<TeamPlayerData>& player, TeamPlayerRole newRole) {
  const bool isPromotion = player->playerRole == TeamPlayerRole::Basic;
  if (isPromotion && _myPlayerTeamData && _myPlayerTeamData->IsMaxCoLeaderReached(_teamConfig.TeamCoLeaderCapacity))
    return ShowInfoDialog(Engine::Replace(teamMaxCoLeaderReachedWarningLocalizedString.Text(), "{[Count]}",
                                          Engine::ToText(_teamConfig.TeamCoLeaderCapacity)));
  const auto done = [=, this](bool success, const TeamCommonResponse& response) {
    if (!IsDone(success, response)) return ShowRefusal(response);
    _teamAnswers.NoteChange();
    SendTeamEvent(isPromotion ? promote : demote, Reason::leader, player->playerId);
    // Looked up again, since the list may hold a new object for this player by now.
    if (const auto member = GetTeamPlayerDataFromId(player->playerId)) member->playerRole = newRole;
    SendNotificationMessage(Notice(isPromotion ? Notices::Upgrade : Notices::Downgrade, player.get()));
    if (_myPlayerTeamData) Signals::Get<TeamInfoOpenRequested>().Dispatch(_myPlayerTeamData);
  };
  (isPromotion ? &SocialGroupManager::UpgradeUser : &SocialGroupManager::DowngradeUser)(player->playerId, {this, done});
}

// Called by the retry timer. Another refresh may have succeeded during the pause, and then nothing
// is asked.
void TeamManager::ReadTeamIfUnknown() {
  if (Instance() && !Instance()->_isConnectionSuccess && TeamSaveData::IsTeamUnlocked())
    Instance()->UpdateTeamInformation(false, false, {}, true);
}

void TeamManager::UpdateSuggestedTeamData() {
  ShowTeamLoading(true);
  SocialGroupManager::GetSuggestedTeams(GlobalSaveData::Level(),
                                        {this, [this](bool success, const SocialGroupManager::Teams& teams) {
                                           ShowTeamLoading(false);
                                           // The old suggestions go even if the request failed,
                                           // but in that case no signal follows. Teams without a
                                           // logo are left out.
                                           _suggestedTeamDatas.clear();
                                           if (!success) return;
                                           for (const Team& team : teams)
                                             if (!team.logo.empty())
                                               _suggestedTeamDatas.push_back(TeamUtils::ConvertTeamToTeamData(team));
                                           Signals::Get<TeamSuggestedDataUpdated>().Dispatch();
                                         }});
}

// Filters the backend's results once more, ignoring case, so that "wol" keeps "Sea Wolves" but
// drops a team without these letters in its name. A failed search gives an empty list, so the
// caller still gets its answer.
void TeamManager::GetSearchTeamDatas(const std::string& text,
                                     const Action<std::vector<std::shared_ptr<TeamData>>>& onComplete) {
  ShowTeamLoading(true);
  const auto done = [onComplete, searched = Engine::ToLower(text)](bool success,
                                                                   const SocialGroupManager::Teams& teams) {
    ShowTeamLoading(false);
    std::vector<std::shared_ptr<TeamData>> found;
    for (const Team& team : success ? teams : SocialGroupManager::Teams())
      if (!team.logo.empty() && Engine::ToLower(team.name).find(searched) != std::string::npos)
        found.push_back(TeamUtils::ConvertTeamToTeamData(team));
    onComplete(found);
  };
  SocialGroupManager::GetTeamSearch(text, {this, done});
}

// Reads any team into the object that the caller passes. On failure the object stays as it was,
// and onComplete receives false.
void TeamManager::UpdateTeamData(const std::shared_ptr<TeamData>& team, bool showLoadingPopup,
                                 const Action<bool>& onComplete) {
  if (!team) {
    Log::Error("TeamData was null when UpdateTeamData is called !");
    return onComplete(false);
  }
  // Overlapping reads share one popup: the first raises the count from 0 and opens it, and the one
  // that brings it back to 0 closes it.
  if (showLoadingPopup && _updatesWithPopup++ == 0) Signals::Get<RequestLoadingPopup>().Dispatch(UpdateTeamReason);
  const auto done = [=, this](bool success, const TeamResponse& response) {
    if (showLoadingPopup && --_updatesWithPopup == 0)
      Signals::Get<RequestCloseLoadingPopup>().Dispatch(UpdateTeamReason);
    if (!success || !response.team) return onComplete(false);
    TeamUtils::FillTeamDataWithTeam(*team, *response.team);
    ReplaceMembers(*team, response.users);
    // Compares ids, because the caller's object can be a separate copy of the player's team.
    if (_myPlayerTeamData && _myPlayerTeamData->teamId == team->teamId) {
      CheckRoleChange();
      NameAuthors();
    }
    onComplete(true);
  };
  SocialGroupManager::GetTeam(team->teamId, {this, done});
}
