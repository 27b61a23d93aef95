/*
 * Turns the backend's team, member and message records into the objects that the game works with,
 * and answers whether the player has sent, helped or may claim something.
 * ConvertTeamMessageToTeamChatMessage chooses a reader by message type, which parses the JSON
 * content where the type has one and copies the common fields. Its null result means that there is
 * nothing to show, because the message is unknown, unusable or switched off, so callers have to
 * test for it. Nothing is remembered between calls: the player's id and the chat setting are read
 * afresh.
 */
#include "social/teams/TeamUtils.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/data/Record.h"
#include "foundation/economy/CappedSum.h"
#include "foundation/utils/Lists.h"
#include "foundation/utils/LocalizationUtils.h"
#include "meta/rewards/RewardGrants.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/UserUtils.h"

namespace {

Engine::DateTime ToTeamMessageTime(std::int64_t seconds) {
  constexpr std::int64_t EndOfCalendar = 253402300799;  // the last second of the year 9999
  // Clamping keeps the date within the calendar whatever the backend sends: -5 becomes 0, and a
  // time after the year 9999 becomes its last second.
  return Engine::DateTime(std::chrono::seconds(std::clamp<std::int64_t>(seconds, 0, EndOfCalendar)));
}

template <class T>
std::shared_ptr<T> NewTeamChatMessage(const TeamMessage& from, TeamChatMessageType type) {
  const auto message = std::make_shared<T>();
  message->messageId = from.msg_id;
  message->userId = from.user_id;
  message->dateTime = ToTeamMessageTime(from.created_at);
  message->teamChatMessageType = type;
  return message;
}

// Logs the failure itself, so a caller only has to drop the message on false.
template <class T>
bool ReadTeamMessageContent(const TeamMessage& message, T& content) {
  std::string error;
  if (Engine::ReadJson(message.message_content, content, error)) return true;
  Engine::Log::Error("The team message {} of type {} has an unreadable content: {}", message.msg_id,
                     message.message_type, error);
  return false;
}

std::shared_ptr<ATeamChatMessage> ReadTeamGift(const TeamMessage& from) {
  TeamChatJourneyGiftContent content;
  if (!ReadTeamMessageContent(from, content)) return nullptr;
  const auto gift = NewTeamChatMessage<TeamChatJourneyGiftMessage>(from, TeamChatMessageType::TeamGift);
  gift->senderUserId = content.userID;
  // Widened before multiplying, so that 100000 times 50000 reaches CappedSum as 5000000000, which
  // a 32-bit int could not hold.
  gift->eventTypeAmount = {Game::Common::Utils::ParseRewardType(content.reward.key),
                           CappedSum(0, std::int64_t{content.reward.value} * content.reward.count)};
  gift->claimList = from.claim_list.empty() ? content.claim_list : from.claim_list;  // live messages have no list
  return gift;
}

}  // namespace

bool TeamChatRequestHelpMessage::IsHelpedByMeAlready() const {
  return std::ranges::find(teamChatRequestContent.health_sender_users, UserUtils::UserId(),
                           &TeamChatRequestSenderInfo::user_id) != teamChatRequestContent.health_sender_users.end();
}

bool TeamChatRequestHelpMessage::IsRequestSentByMe() const {
  const std::string me = UserUtils::UserId();
  return userId == me || teamChatRequestContent.health_request_user == me;
}

// The sender can never claim his own gift; anybody else can until his id is in claimList.
bool TeamChatJourneyGiftMessage::CanBeClaimedByMe() const {
  const std::string me = UserUtils::UserId();
  return senderUserId != me && !Game::Common::Contains(claimList, me);
}

// Overwrites only the fields below in an existing record, so whatever else it holds stays as it
// was. Every team type but the exact text "open" counts as closed.
void TeamUtils::FillTeamDataWithTeam(TeamData& target, const Team& team) {
  target.teamId = team.team_id;
  target.teamName = team.name;
  target.teamLogoSpriteIndex = team.logo;
  target.teamDescription = team.description;
  target.isOpen = team.team_type == "open";
  target.minLevel = team.required_level;
  target.capacity = team.capacity;
  target.maxCapacity = team.max_capacity;
  target.weeklyHelpCount = team.weeklyHelpCount;
  target.teamScore = team.teamScore;
}

std::shared_ptr<TeamData> TeamUtils::ConvertTeamToTeamData(const Team& team) {
  const auto data = std::make_shared<TeamData>();
  FillTeamDataWithTeam(*data, team);
  return data;
}

std::shared_ptr<TeamPlayerData> TeamUtils::ConvertTeamUserToTeamPlayerData(const TeamUser& user) {
  const auto data = std::make_shared<TeamPlayerData>();
  data->playerId = user.user_id;
  data->playerName = user.username;
  // Any role number other than 0 and 1 gives Leader.
  data->playerRole = user.role == 0   ? TeamPlayerRole::Basic
                     : user.role == 1 ? TeamPlayerRole::CoLeader
                                      : TeamPlayerRole::Leader;
  data->endlessLeagueScore = user.endlessLeagueScore;
  data->helpCount = user.helpCount;
  data->level = user.level;
  data->TeamPlayerStatus = static_cast<TeamPlayerStatus>(user.status);
  data->logoFrameID = user.logoFrameID;
  data->usernameEffectID = user.usernameEffectID;
  data->fbID = user.fbID;
  return data;
}

std::shared_ptr<ATeamChatMessage> TeamUtils::ConvertTeamMessageToTeamChatMessage(const TeamMessage& from) {
  const std::string& type = from.message_type;
  // Has to come before the switch, which has no case for TeamGift.
  if (type == "20") return ReadTeamGift(from);

  const auto unknown = [&from]() -> std::shared_ptr<ATeamChatMessage> {
    Engine::Log::Error("Unhandled Message : {}", Engine::WriteJson(from).substr(0, 200));
    return nullptr;
  };
  const std::optional<int> number = Engine::ParseNumber(type);
  if (!number) return unknown();
  const auto kind = static_cast<TeamChatMessageType>(*number);
  switch (kind) {
    using enum TeamChatMessageType;
    case Standard:
    case AdminMessage: {
      // Switching chat off hides what players write, without a log entry, while AdminMessage still
      // comes through.
      if (kind == Standard && !GlobalSaveData::IsChatMessagesEnabled()) return nullptr;
      const auto message = NewTeamChatMessage<TeamChatMessage>(from, kind);
      message->message = from.message;
      return message;
    }
    case Join:
    case Kick:
    case Upgrade:
    case Downgrade:
    case Leave:
    case Apply:
    case TeamInfoUpdated: {
      const auto notice = NewTeamChatMessage<TeamChatNotificationMessage>(from, kind);
      return ReadTeamMessageContent(from, notice->teamChatNotificationContent) ? notice : nullptr;
    }
    case HealthRequest: {
      const auto request = std::make_shared<TeamChatRequestHelpMessage>();
      return UpdateTeamChatMessageFromTeamMessage(*request, from) ? request : nullptr;
    }
    default: return unknown();
  }
}

// Fills a new request or refreshes one in place. The content is parsed and checked in a local
// first, so on false the request keeps all its old values.
bool TeamUtils::UpdateTeamChatMessageFromTeamMessage(TeamChatRequestHelpMessage& request, const TeamMessage& from) {
  TeamChatRequestContent content;
  if (!ReadTeamMessageContent(from, content)) return false;
  if (content.health_max < 1) {
    Engine::Log::Error("The lives request {} takes no lives", from.msg_id);
    return false;
  }
  request.messageId = from.msg_id;
  request.dateTime = ToTeamMessageTime(from.created_at);
  request.teamChatMessageType = TeamChatMessageType::HealthRequest;
  // The author is taken from the content, not from the user_id of the message. This has to precede
  // the move below, which empties the content.
  request.userId = content.health_request_user;
  request.teamChatRequestContent = std::move(content);
  return true;
}

std::string TeamUtils::GetNextHealthTimeDisplayString(std::chrono::microseconds remaining) {
  using namespace std::chrono;
  // The extra minute makes a started minute count as a whole one: 1 hour 29 minutes 30 seconds
  // shows as 1 hour 30 minutes, and zero as 0 hours 1 minute.
  const auto total = floor<minutes>(remaining + minutes(1));
  const auto inHours = floor<hours>(total);
  const auto hoursPart = (inHours % days(1)).count();
  const auto minutesPart = (total - inHours).count();
  // A negative time is caught here because its parts make no sense: five minutes overdue gives a
  // total of -4 minutes, split into -1 hour and 56 minutes. It shows as 0 hours 1 minute instead.
  const bool hasRunOut = remaining < 0us || (hoursPart < 1 && minutesPart < 1);
  return Engine::Format("{0}{1} {2}{3}", hasRunOut ? 0 : hoursPart, LocalizationUtils::HourSuffix,
                        hasRunOut ? 1 : minutesPart, LocalizationUtils::MinuteSuffix);
}
