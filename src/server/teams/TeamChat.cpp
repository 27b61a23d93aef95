/*
 * Stores, trims and delivers the chat of a team, and changes the requests for lives and the gifts
 * that lie in it as messages. New messages go through Post, which numbers them with a counter in
 * the team's record. GiveLife and ClaimGift read the JSON content of a stored message, change it
 * and hand the message to Update, which sends it again under the same id. Page counts the numbers
 * down, and so relies on RemoveOldest leaving no gaps among the latest ones.
 */
#include "server/teams/TeamChat.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "server/teams/StoredLife.h"

ENGINE_RECORD(Server::TeamMessage);
ENGINE_RECORD(Server::TeamNotice);
ENGINE_RECORD(Server::LivesRequest);
ENGINE_RECORD(Server::TeamGift);
ENGINE_RECORD(Server::StoredLife);

namespace Server {

namespace {

constexpr int KeptMessages = 300;
constexpr std::int64_t MessageLifetime = 30 * 86400;
constexpr int LivesPerRequest = 5;

std::string MessageKey(const std::string& teamId, std::int64_t number) { return teamId + "/" + std::to_string(number); }

template <class T>
std::optional<T> ReadTeamContent(const TeamMessage& message) {
  // Content that cannot be read as T gives nullopt, so GiveLife and ClaimGift return false.
  T content;
  std::string error;
  return Engine::ReadJson(message.message_content, content, error) ? std::optional(content) : std::nullopt;
}

}  // namespace

TeamMessage TeamChat::Post(const std::string& teamId, TeamMessage message, const std::string& leaver) {
  Teams teams(_call);
  auto team = teams.Find(teamId);
  if (!team) throw Refusal("There is no such team");
  message.team_id = teamId;
  if (message.created_at == 0) message.created_at = teams.Now();
  message.expired_at = message.created_at + MessageLifetime;
  // The counter goes up before RemoveOldest, which works out from it what drops out. The team is
  // stored after that, because RemoveOldest changes KeptOffers only in this copy.
  const std::int64_t number = ++team->LastMessage;
  message.msg_id = MessageKey(teamId, number);
  RemoveOldest(teamId, *team);
  teams.Put(teamId, *team);
  _call.Records.Put(message.msg_id, message);
  Send(message, leaver);
  return message;
}

// Each post pushes one number out of the latest 300: when 400 is posted, 100 drops out and 101 to
// 400 stay. A gift or a request for lives from the last day is kept beyond that, and is checked
// again at each later post.
void TeamChat::RemoveOldest(const std::string& teamId, Team& team) {
  constexpr std::size_t mostOffers = 50;
  const std::int64_t now = Teams(_call).Now(), yesterday = now - 86400;
  const auto isNewOffer = [&](std::int64_t number) {
    const auto message = _call.Records.Find<TeamMessage>(MessageKey(teamId, number));
    return message && message->created_at > yesterday && message->created_at <= now &&
           (message->message_type == TeamMessageTypes::Gift || message->message_type == TeamMessageTypes::Lives);
  };
  // Older offers come first, so the list stays ascending, as Page needs it, and with 50 kept it is
  // the newest candidate that goes. Up to message 300 the new number is below 1 and matches no
  // message.
  std::vector<std::int64_t> candidates = std::exchange(team.KeptOffers, {});
  candidates.push_back(team.LastMessage - KeptMessages);
  for (const std::int64_t number : candidates)
    if (team.KeptOffers.size() < mostOffers && isNewOffer(number))
      team.KeptOffers.push_back(number);
    else
      _call.Records.Remove<TeamMessage>(MessageKey(teamId, number));
}

void TeamChat::Send(const TeamMessage& message, const std::string& leaver) {
  const Engine::JsonValue json = Engine::ToJson(message);
  Teams teams(_call);
  for (const auto& [playerId, member] : teams.MembersOf(message.team_id))
    if (member.Status == ApprovedStatus && !teams.IsSimulated(playerId))
      _call.Publish(ChannelOf(message.team_id, playerId), json);
  if (!leaver.empty()) _call.Publish(ChannelOf(message.team_id, leaver), json);
}

void TeamChat::PostNotice(const std::string& teamId, const char* type, const TeamNotice& notice, std::int64_t time) {
  TeamMessage message;
  message.user_id = notice.effectorUserId;
  message.message_type = type;
  message.message_content = Engine::WriteJson(notice);
  message.created_at = time;
  Post(teamId, message);
}

void TeamChat::Update(const TeamMessage& message) {
  _call.Records.Put(message.msg_id, message);
  Send(message, {});
}

// Walks down until the page is full or a number is missing; below that gap only kept offers are
// left. With messages 101 to 400, the offers 40 and 90 and a limit of 200, `before` = 201 gives
// 200 to 101, then 90 and 40.
std::vector<TeamMessage> TeamChat::Page(const std::string& teamId, int limit, std::int64_t before) {
  const Team team = Teams(_call).Find(teamId).value_or(Team());
  std::vector<TeamMessage> page;
  const auto add = [&](std::int64_t number) {
    auto message = static_cast<int>(page.size()) < limit ? _call.Records.Find<TeamMessage>(MessageKey(teamId, number))
                                                         : std::nullopt;
    if (!message) return false;
    page.push_back(*std::move(message));
    return true;
  };
  std::int64_t number = before > 0 ? std::min(team.LastMessage, before - 1) : team.LastMessage;
  while (number > 0 && add(number)) --number;
  // The walk has passed the offers above `number` already, or they are not older than `before`.
  for (auto offer = team.KeptOffers.rbegin(); offer != team.KeptOffers.rend(); ++offer)
    if (*offer <= number) add(*offer);
  return page;
}

TeamMessage TeamChat::RequestLives(const std::string& teamId, const std::string& playerId, std::int64_t time) {
  TeamMessage message;
  message.user_id = playerId;
  message.message_type = TeamMessageTypes::Lives;
  message.message_content = Engine::WriteJson(LivesRequest{playerId, {}, LivesPerRequest});
  message.created_at = time;
  return Post(teamId, message);
}

bool TeamChat::GiveLife(const std::string& teamId, const std::string& messageId, const std::string& playerId) {
  auto message = _call.Records.Find<TeamMessage>(messageId);
  // The id comes from the caller, so a message of another team must not count.
  auto request = message && message->team_id == teamId ? ReadTeamContent<LivesRequest>(*message) : std::nullopt;
  if (!request || message->message_type != TeamMessageTypes::Lives || request->health_request_user == playerId)
    return false;
  auto& givers = request->health_sender_users;
  if (static_cast<int>(givers.size()) >= request->health_max ||
      std::ranges::find(givers, playerId, &LifeGiver::user_id) != givers.end())
    return false;
  givers.push_back({playerId});
  message->message_content = Engine::WriteJson(*request);
  Update(*message);

  Teams teams(_call);
  if (!teams.IsSimulated(request->health_request_user))
    StoredLife::Add(_call, request->health_request_user, {playerId, teams.NameOf(playerId)});
  if (auto member = teams.FindMember(teamId, playerId)) {
    ++member->Helps;
    teams.PutMember(teamId, playerId, *member);
  }
  auto team = teams.Find(teamId);
  const std::int64_t week = teams.Now() / (7 * 86400);
  // exchange stores the current week and returns the one noted before: within the same week 7
  // helps become 8, in a new one the count starts again at 1.
  team->WeeklyHelps = std::exchange(team->Week, week) == week ? team->WeeklyHelps + 1 : 1;
  teams.Put(teamId, *team);
  return true;
}

void TeamChat::PostGift(const std::string& teamId, const std::string& playerId, const Engine::JsonValue& reward,
                        std::int64_t time) {
  TeamMessage message;
  message.user_id = playerId;
  message.message_type = TeamMessageTypes::Gift;
  message.message_content = Engine::WriteJson(TeamGift{playerId, reward, {}});
  message.created_at = time;
  Post(teamId, message);
}

bool TeamChat::ClaimGift(const std::string& teamId, const std::string& messageId, const std::string& playerId) {
  auto message = _call.Records.Find<TeamMessage>(messageId);
  if (!message || message->team_id != teamId || message->message_type != TeamMessageTypes::Gift) return false;
  auto gift = ReadTeamContent<TeamGift>(*message);
  if (!gift || gift->userID == playerId || std::ranges::find(gift->claim_list, playerId) != gift->claim_list.end())
    return false;
  gift->claim_list.push_back(playerId);
  // The list stands both in the message and in its content, and the two must agree. The reward is
  // not paid here; true tells the caller that this is the player's first claim.
  message->claim_list = gift->claim_list;
  message->message_content = Engine::WriteJson(*gift);
  Update(*message);
  return true;
}

}  // namespace Server
