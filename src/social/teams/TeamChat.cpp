/*
 * Keeps the chat of the player's team up to date and tells listeners of each change by signals.
 * GetAndLoadTeamMessages asks for the newest page, and ShowNewestPage rebuilds _teamChatMessages
 * from it, oldest first, together with what came live meanwhile. Live messages enter through
 * HandleNewTeamMessageReceived, which changes a shown message, applies a notice to the player or
 * adds a new message. Both ways of adding go through CheckAndAddChatMessage, which drops needless
 * notices. Older pages go straight to the listeners and are not stored. Answers that come after a
 * change of team are ignored.
 */
#include <algorithm>

#include "engine/data/Record.h"
#include "engine/text/Characters.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "foundation/utils/Lists.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendQuery.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamEventData.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamSaveData.h"
#include "social/teams/TeamUtils.h"

// The chat of the player's team.

namespace {

using ChatMessages = TeamManager::Messages;

constexpr const char* ServerId = "server";     // the author of what no player has written
constexpr std::chrono::minutes ShortStay(60);  // a join and a leave within this time leave no trace

const TeamChatNotificationMessage* AsNotice(const ATeamChatMessage& message) {
  return dynamic_cast<const TeamChatNotificationMessage*>(&message);
}

bool IsNoticeBy(const ATeamChatMessage& message, TeamChatMessageType type, const std::string& effector) {
  const TeamChatNotificationMessage* notice = AsNotice(message);
  return notice && notice->teamChatMessageType == type &&
         notice->teamChatNotificationContent.effectorUserId == effector;
}

bool HasMessage(const ChatMessages& messages, const std::string& id) {
  return std::ranges::find(messages, id, &ATeamChatMessage::messageId) != messages.end();
}

// Grows with the team: one of 30 players loads 60 messages at a time.
int PageSize(const TeamData& team) { return 2 * static_cast<int>(team.teamPlayerDatas.size()); }

}  // namespace

std::string TeamManager::GetUsernameFromUserId(const std::string& userId) const {
  if (userId == ServerId) return ServerId;
  const auto player = GetTeamPlayerDataFromId(userId);
  // An author who is not in the team data gets the text for players who have left. NameAuthors
  // puts in the real name once the team data has it.
  return player ? player->playerName : leftUserDisplayedUsername.Text();
}

void TeamManager::NameAuthors() {
  for (const Message& message : _teamChatMessages) {
    const auto author = GetTeamPlayerDataFromId(message->userId);
    // Authors missing from the team data keep the name they were shown with, and an unchanged name
    // sends no signal.
    if (!author || author->playerName == message->username) continue;
    message->username = author->playerName;
    Signals::Get<TeamChatMessageUpdated>().Dispatch(message);
  }
}

// Keeps the order of the page and leaves out items that cannot be converted. Sorting is up to the
// caller, as the two kinds of page are shown in different orders.
ChatMessages TeamManager::ReadPage(const SocialGroupManager::Messages& page) const {
  ChatMessages messages;
  for (const TeamMessage& item : page)
    if (const Message message = TeamUtils::ConvertTeamMessageToTeamChatMessage(item)) {
      message->username = GetUsernameFromUserId(message->userId);
      messages.push_back(message);
    }
  return messages;
}

void TeamManager::GetAndLoadTeamMessages() {
  if (!_myPlayerTeamData) return;
  // Only the chat of another team is cleared at once. On a reload for the same team, the old
  // messages stay until the new page is there.
  if (!_chatTeamId.empty() && _chatTeamId != _myPlayerTeamData->teamId) ClearChat();
  _chatTeamId = _myPlayerTeamData->teamId;
  // While the token is empty, no older page can be asked for, and the answer to one already asked
  // for is dropped because its token no longer matches.
  _messageNextToken.clear();
  // From here on the list collects what arrives while the page is being loaded, for ShowNewestPage
  // to add.
  _liveMessages.clear();
  const auto done = [this, teamId = _chatTeamId, request = _pageAnswers.NextRequest()](
                        bool success, const SocialGroupManager::Messages& page, const std::string& nextToken) {
    if (!success || !_pageAnswers.Counts(request) || !_myPlayerTeamData || _myPlayerTeamData->teamId != teamId) return;
    _messageNextToken = nextToken;
    ShowNewestPage(page);
  };
  SocialGroupManager::GetTeamMessages(_chatTeamId, PageSize(*_myPlayerTeamData), {}, {this, done});
  GetAndUpdateTeamHealthStoreList();  // lives may also have come while nobody listened
}

void TeamManager::ShowNewestPage(const SocialGroupManager::Messages& page) {
  ChatMessages messages = ReadPage(page);
  // The stable sort keeps the order of equal times, so the page has to be turned round first. C
  // and B of second 10 and A of second 9 become A, B, C; without the reversal they would end as A,
  // C, B.
  std::ranges::reverse(messages);  // the backend lists the newest first, also those of the same second
  std::ranges::stable_sort(messages, {}, &ATeamChatMessage::dateTime);
  // The backend may have read the page before it sent these.
  for (const Message& live : std::exchange(_liveMessages, {}))
    if (!HasMessage(messages, live->messageId)) messages.push_back(live);
  // The list is emptied first so that the checks compare messages of this load with each other and
  // not with their earlier copies.
  _teamChatMessages.clear();
  CheckAndAddChatMessages(messages);
  Signals::Get<TeamChatMessagesLoaded>().Dispatch(_teamChatMessages);
}

void TeamManager::LoadPreviousMessage() {
  // The flag is set last, after the other conditions have passed. If it were set first, an early
  // return would leave it on and block older pages from then on.
  if (_messageNextToken.empty() || !_myPlayerTeamData || std::exchange(_isLoadingOlderPage, true)) return;
  Signals::Get<RequestChangeTeamLoadingPanelVisibleState>().Dispatch(true);
  const auto done = [this, teamId = _myPlayerTeamData->teamId, token = _messageNextToken](
                        bool success, const SocialGroupManager::Messages& page, const std::string& nextToken) {
    // The flag and the panel are reset before any return, so an outdated or failed answer does not
    // leave the chat loading.
    _isLoadingOlderPage = false;
    Signals::Get<RequestChangeTeamLoadingPanelVisibleState>().Dispatch(false);
    if (!_myPlayerTeamData || _myPlayerTeamData->teamId != teamId) return;
    if (token != _messageNextToken) return;  // the chat was loaded again meanwhile, and the page may not follow on it
    if (!success) return ShowInfoDialog(errorLocalizedString);
    // An empty token means that there are no older pages, and LoadPreviousMessage then does
    // nothing.
    _messageNextToken = nextToken;
    ChatMessages messages = ReadPage(page);
    // Older pages go out newest first, unlike the newest page. The stable sort keeps the backend's
    // order for messages of the same second.
    std::ranges::stable_sort(messages, std::greater(), &ATeamChatMessage::dateTime);
    Signals::Get<TeamPreviousChatMessagesLoaded>().Dispatch(messages);
  };
  SocialGroupManager::GetTeamMessages(_myPlayerTeamData->teamId, PageSize(*_myPlayerTeamData), _messageNextToken,
                                      {this, done});
}

void TeamManager::CheckAndAddChatMessages(const Messages& messages) {
  for (const Message& message : messages) CheckAndAddChatMessage(message);
}

// Returns whether the message was added. Messages have to come in from oldest to newest, since a
// notice is compared with the last message and with earlier joins.
bool TeamManager::CheckAndAddChatMessage(const Message& message) {
  using enum TeamChatMessageType;
  if (const TeamChatNotificationMessage* notice = AsNotice(*message)) {
    const std::string& effector = notice->teamChatNotificationContent.effectorUserId;
    // Only the last message counts: of two updates in a row by one player the second is dropped,
    // but with a chat message between them both stay.
    if (notice->teamChatMessageType == TeamInfoUpdated && !_teamChatMessages.empty() &&
        IsNoticeBy(*_teamChatMessages.back(), TeamInfoUpdated, effector)) {
      Log::Info("Same user updated team info ! Ignoring message !");
      return false;
    }
    const auto isShortlyBefore = [&](const Message& other) {
      // The join has to be earlier, and by less than 60 minutes. A join at 10:00 and a leave at
      // 10:59 both vanish, while a leave at 11:00 is shown.
      return IsNoticeBy(*other, Join, effector) && other->dateTime < notice->dateTime &&
             notice->dateTime - other->dateTime < ShortStay;
    };
    if (notice->teamChatMessageType == Leave)
      if (const auto found = std::ranges::find_if(_teamChatMessages, isShortlyBefore);
          found != _teamChatMessages.end()) {
        // This copy keeps the message alive for the signal after it has been erased from the list.
        const Message joined = *found;
        _teamChatMessages.erase(found);
        Signals::Get<TeamChatMessageDeleted>().Dispatch(joined);
        Signals::Get<TeamChatMessageDeleted>().Dispatch(message);
        // The leave was not added, and false keeps the caller from announcing it as received.
        return false;
      }
  }
  _teamChatMessages.push_back(message);
  return true;
}

void TeamManager::HandleNewTeamMessageReceived(const TeamMessage& received) {
  if (!_myPlayerTeamData || received.team_id != _myPlayerTeamData->teamId) return;
  TeamMessage live = received;
  // The time of arrival becomes the time of the message, also for the comparison of a join with a
  // leave.
  live.created_at = TimeManager::GetUtcNowUnixSeconds();
  if (UpdateShownMessage(live)) return;

  const Message message = TeamUtils::ConvertTeamMessageToTeamChatMessage(live);
  if (!message) return;
  const TeamChatNotificationMessage* notice = AsNotice(*message);
  // Only notices about this player are obeyed. When ObeyNotice returns false, the notice neither
  // enters the chat nor causes the updates below.
  if (notice && notice->teamChatNotificationContent.affectedUserId == UserUtils::UserId() && !ObeyNotice(*notice))
    return;

  message->username = GetUsernameFromUserId(message->userId);
  const bool isKnown = message->userId == ServerId || GetTeamPlayerDataFromId(message->userId);
  // This comes before the check, so messages that the check drops are kept too. ShowNewestPage
  // checks them again against the list it rebuilds.
  _liveMessages.push_back(message);
  if (CheckAndAddChatMessage(message)) Signals::Get<TeamChatMessageReceived>().Dispatch(message);
  const bool isJoin = message->teamChatMessageType == TeamChatMessageType::Join;
  // A join or an unknown author shows that the list of members is out of date.
  if (isJoin || !isKnown)  // the popup would interrupt a level
    UpdateTeamData(_myPlayerTeamData, isJoin && GameStatus::CurrentGameState == GameState::Menu, {});
  if (message->teamChatMessageType == TeamChatMessageType::TeamInfoUpdated)
    UpdateTeamInformation(false, false, {}, true);
}

// A message that is sent again has changed.
bool TeamManager::UpdateShownMessage(const TeamMessage& live) {
  // True means that the id is already shown and the message is dealt with, even if nothing has
  // changed. The caller adds a message only on false.
  const auto found = std::ranges::find(_teamChatMessages, live.msg_id, &ATeamChatMessage::messageId);
  if (found == _teamChatMessages.end()) return false;
  const Message& shown = *found;
  if (const auto request = std::dynamic_pointer_cast<TeamChatRequestHelpMessage>(shown)) {
    if (!TeamUtils::UpdateTeamChatMessageFromTeamMessage(*request, live)) return true;
    // A change to the player's own request can mean that a life has been sent, so the list of
    // waiting lives is fetched again.
    if (request->IsRequestSentByMe()) GetAndUpdateTeamHealthStoreList();
    Signals::Get<TeamChatMessageUpdated>().Dispatch(request);
  } else if (const auto gift = std::dynamic_pointer_cast<TeamChatJourneyGiftMessage>(shown)) {
    const auto changed =
        std::dynamic_pointer_cast<TeamChatJourneyGiftMessage>(TeamUtils::ConvertTeamMessageToTeamChatMessage(live));
    if (!changed) return true;
    // The freshly converted message has not been given a name yet, so the shown one is carried
    // over. The content is then copied into the existing object, so whoever holds a pointer to it
    // sees the change.
    changed->username = gift->username;
    *gift = *changed;
    Signals::Get<TeamChatMessageUpdated>().Dispatch(gift);
  }
  return true;
}

bool TeamManager::IsFromSuperior(const TeamChatNotificationMessage& notice) const {
  const auto me = GetMyTeamPlayerData();
  const auto effector = GetTeamPlayerDataFromId(notice.teamChatNotificationContent.effectorUserId);
  // The effector is named inside the content, so it must also be the author of the message itself.
  // An equal role is not enough, and a player missing from the team data makes the answer false.
  return me && effector && notice.userId == effector->playerId && effector->playerRole > me->playerRole;
}

// Applies a notice that concerns the player. Returns whether it is shown in the chat.
bool TeamManager::ObeyNotice(const TeamChatNotificationMessage& notice) {
  using enum TeamChatMessageType;
  const TeamChatMessageType type = notice.teamChatMessageType;
  if (type != Kick && type != Upgrade && type != Downgrade) return true;
  if (!IsFromSuperior(notice)) {  // any member can send such a message, so the backend has to confirm it
    UpdateTeamInformation(false, false, {}, true);
    return false;
  }
  if (type == Kick) {
    // The event goes out before HandleLeaving, while the data of the team being left is still in
    // place.
    SendTeamEvent(TeamEventAction::quit, TeamEventReason::kick);
    ShowInfoDialog(DescribeRemoval(notice.teamChatNotificationContent.effectorUsername));
    HandleLeaving();
    return false;
  }
  const std::string& effector = notice.teamChatNotificationContent.effectorUserId;
  if (type == Upgrade)
    SendTeamEvent(TeamEventAction::promote, TeamEventReason::promote, effector);
  else
    SendTeamEvent(TeamEventAction::demote, TeamEventReason::demote, effector);
  // The role is set outright and not moved by a step: Upgrade gives CoLeader and Downgrade gives
  // Basic, whatever the player was before.
  const TeamPlayerRole role = type == Upgrade ? TeamPlayerRole::CoLeader : TeamPlayerRole::Basic;
  // The new role is saved as already known, along with the change in the team data.
  TeamSaveData::SetTeamPlayerRoleEverSaved(true);
  TeamSaveData::SetLatestSavedTeamPlayerRole(role);
  SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
  // The player's entry exists here, because IsFromSuperior returns false without it.
  GetMyTeamPlayerData()->playerRole = role;
  Signals::Get<TeamRefreshPanelRequested>().Dispatch();  // the card shows other buttons now
  return true;
}

// onComplete is called with the backend's answer. Blank text brings up a warning and a missing
// team ends the call, both without calling it.
void TeamManager::SendChatMessage(const std::string& text, const Action<bool>& onComplete) {
  if (Engine::Trim(text).empty()) return ShowInfoDialog(teamChatEmptyMessageWarningLocalizedString);
  if (!_myPlayerTeamData) return;
  const std::string message(Engine::CutToUnits(text, TeamConstants::MessageMaxCharacterLimit));
  const auto done = [this, onComplete](bool success, const std::vector<std::string>& errorTypes, const auto&) {
    if (!success) ShowInfoDialog(errorLocalizedString);
    // A timeout or a lost connection says nothing about membership, so only another kind of
    // failure makes the team information load again.
    const bool isRefused = !success && !Game::Common::Contains(errorTypes, BackendResponse::TimedOut) &&
                           !Game::Common::Contains(errorTypes, BackendResponse::ConnectionError);
    if (isRefused) UpdateTeamInformation(false, false, {}, true);  // the player may have been removed
    onComplete(success);
  };
  SocialGroupManager::SendTeamMessage(_myPlayerTeamData->teamId, message, TeamChatMessageType::Standard, message,
                                      {this, done});
}

TeamChatNotificationMessage TeamManager::Notice(TeamChatMessageType type, const TeamPlayerData* affected) {
  // The player is the effector. The affected fields stay empty when the notice concerns nobody in
  // particular, and then no receiver takes it as meant for them.
  TeamChatNotificationContent content{UserUtils::UserId(), GlobalSaveData::Username(), {}, {}};
  if (affected) content.affectedUserId = affected->playerId, content.affectedUsername = affected->playerName;
  return {type, content};
}

void TeamManager::SendNotificationMessage(TeamChatNotificationMessage notification, const Action<bool>& onComplete) {
  if (!_myPlayerTeamData) return onComplete(false);
  notification.userId = UserUtils::UserId();
  notification.dateTime = TimeManager::GetUtcTime();
  // The text is empty, since receivers build the notice from its type and the content in JSON.
  SocialGroupManager::SendTeamMessage(_myPlayerTeamData->teamId, "", notification.teamChatMessageType,
                                      Engine::WriteJson(notification.teamChatNotificationContent),
                                      {this, [onComplete](bool success, const auto&...) { onComplete(success); }});
}

// Needs a team, as the pointer is used without a check.
void TeamManager::Subscribe() {
  ++_subscriptions;
  SocialGroupManager::SubscribeTeamMessages(_myPlayerTeamData->teamId,
                                            {this, &TeamManager::HandleNewTeamMessageReceived},
                                            {this, [this] { UpdateTeamInformation(false, false, {}, true); }});
}

// Also makes a running request for an older page void, because its token no longer matches the
// empty one. The signal comes last, so listeners find the chat already empty.
void TeamManager::ClearChat() {
  _teamChatMessages.clear();
  _liveMessages.clear();
  _messageNextToken.clear();
  _chatTeamId.clear();
  Signals::Get<TeamChatMessagesCleared>().Dispatch();
}
