// The operations of the team chat, and of the lives that its members give each other.
#include <algorithm>

#include "engine/base/Text.h"
#include "engine/data/Record.h"
#include "server/core/Operation.h"
#include "server/players/WordFilter.h"
#include "server/teams/StoredLife.h"
#include "server/teams/TeamChat.h"
#include "server/teams/TeamMates.h"

namespace Server {

namespace {

constexpr int MessageLength = 500;
constexpr int MostMessages = 10;
constexpr std::chrono::seconds MessagePeriod(10);
constexpr int MostMessagesAnHour = 200;  // or one member could push everything else out of the chat in minutes
constexpr int LargestPage = 200;

// Without a team TeamOf is empty and would match an empty argument, so that one is ruled out
// first.
bool IsMember(Call& call, const std::string& teamId) {
  return !teamId.empty() && Teams(call).TeamOf(call.PlayerId) == teamId;
}

// The channel belongs to one player in one team. Membership is checked when the channel is named;
// after that, Send picks the approved members for each message, so somebody who has left gets
// nothing more than the message that names him as the leaver.
const Subscription TeamMessageSent(
    "teamMessageSent",
    [](Call& call) {
      const auto teamId = call.Argument<std::string>("team_id");
      if (!IsMember(call, teamId)) throw Refusal("Only members can listen");
      return TeamChat::ChannelOf(teamId, call.PlayerId);
    },
    [](Call& call) { LetTeamMatesAct(call, call.Argument<std::string>("team_id")); });

struct MessagePage {
  std::vector<TeamMessage> items;
  std::optional<std::string> nextToken;
  BOOST_DESCRIBE_CLASS(MessagePage, (), (items, nextToken), (), ())
};

const Operation GetTeamMessages(
    "getTeamMessages", "",
    [](Call& call) {
      const auto teamId = call.Argument<std::string>("team_id");
      if (!IsMember(call, teamId)) throw Refusal("Only members can read the chat");
      // A missing or unreadable token becomes 0, so the page starts at the newest message.
      const std::int64_t before = std::atoll(call.Argument<std::string>("nextToken", {}).c_str());
      MessagePage page{TeamChat(call).Page(teamId, std::clamp(call.Argument<int>("limit"), 1, LargestPage), before),
                       {}};
      // The token is the number of the oldest message on the page: "TEAM/201" gives "201". A
      // second read of one message before it finds out whether anything older is left, be it only
      // a kept offer; if not, the token stays unset and the client can stop.
      if (!page.items.empty()) {
        const std::string& oldest = page.items.back().msg_id;
        std::string number = oldest.substr(oldest.rfind('/') + 1);
        if (!TeamChat(call).Page(teamId, 1, std::atoll(number.c_str())).empty()) page.nextToken = std::move(number);
      }
      return page;
    },
    Operation::Form::Object);

// The sender gets no answer to a message, so it arrives without the word.
std::string HideRefusedWords(const std::string& text) {
  std::string shown;
  // CheckWords reports a refused word by throwing, so each word is tested on its own. Only a
  // Refusal is caught; other errors go on to the caller.
  for (const std::string_view word : Engine::Split(text, ' ')) {
    if (!shown.empty()) shown += ' ';
    try {
      CheckWords(word);
      shown += word;
    } catch (const Refusal&) {
      shown += "***";
    }
  }
  return shown;
}

const Operation TeamMessageSend(
    "teamMessageSend", "",
    [](Call& call) {
      const auto teamId = call.Argument<std::string>("team_id");
      TeamMessage message;
      message.user_id = call.PlayerId;
      message.message_type = call.Argument<std::string>("message_type");
      std::string leaver;
      if (message.message_type == TeamMessageTypes::Text) {
        if (!IsMember(call, teamId)) throw Refusal("Only members can write");
        message.message = HideRefusedWords(CutText(call.Argument<std::string>("message"), MessageLength));
        message.message_content = message.message;
      } else {
        // The other types tell of a change in the team. Membership is not asked for, since a
        // player who has just left is no member any more; instead the notice must name the caller
        // as its effector and be accepted by UseNotice.
        auto notice = call.JsonArgument<TeamNotice>("message_content");
        if (notice.effectorUserId != call.PlayerId ||
            !Teams(call).UseNotice(teamId, message.message_type, notice.affectedUserId))
          throw Refusal("This message is not allowed");
        // The names are looked up here, in place of those that the client sent along with the ids.
        notice.effectorUsername = Teams(call).NameOf(notice.effectorUserId);
        if (!notice.affectedUserId.empty()) notice.affectedUsername = Teams(call).NameOf(notice.affectedUserId);
        message.message_content = Engine::WriteJson(notice);
        // Send goes through the present members, so whoever has left or was kicked must be named
        // to hear of it.
        if (message.message_type == TeamMessageTypes::Leave) leaver = call.PlayerId;
        if (message.message_type == TeamMessageTypes::Kick) leaver = notice.affectedUserId;
        // Post would refuse a team that is gone, so the message goes back unstored and without an
        // id.
        if (!Teams(call).Find(teamId)) return message;  // the last member has left
      }
      call.LimitRate("message", MostMessages, MessagePeriod);
      // 200 in an hour stay below the 300 messages that TeamChat keeps.
      call.LimitRate("messages of an hour", MostMessagesAnHour, std::chrono::hours(1));
      return TeamChat(call).Post(teamId, message, leaver);
    },
    Operation::Form::Object);

// A refused action is answered with "1001" and an empty id and not thrown; the defaults stand for
// success, so naming the id is enough.
struct ActionAnswer {
  std::string msg_id, statusCode = "0", statusMsg;
  BOOST_DESCRIBE_CLASS(ActionAnswer, (), (msg_id, statusCode, statusMsg), (), ())
};

const Operation HealthRequest("teamAction", "healthRequest", [](Call& call) {
  const std::string teamId = Teams(call).TeamOf(call.PlayerId);
  const std::int64_t now = Teams(call).Now();
  if (teamId.empty() || now < Teams(call).NextLivesRequest()) return ActionAnswer{"", "1001", "It is too early"};
  auto player = call.Records.Get<TeamPlayer>(call.PlayerId);
  // The pause counts from the same `now` that the request gets as its time of creation.
  player.NextLivesRequest = now + Teams::LivesRequestPause;
  call.Records.Put(call.PlayerId, player);
  return ActionAnswer{TeamChat(call).RequestLives(teamId, call.PlayerId, now).msg_id};
});

const Operation HealthSend("teamAction", "healthSendV2", [](Call& call) {
  const auto id = call.Argument<std::string>("msg_id");
  // The team is the caller's own and not an argument. GiveLife compares it with that of the
  // message, so an id from another team's chat gives no life.
  const std::string teamId = Teams(call).TeamOf(call.PlayerId);
  if (teamId.empty() || !TeamChat(call).GiveLife(teamId, id, call.PlayerId))
    return ActionAnswer{"", "1001", "This request takes no life from the player"};
  return ActionAnswer{id};
});

// Here msg_id is no id of a chat message but the part of the StoredLife key after the player,
// which HealthCollect takes back.
struct LifeView {
  std::string msg_id, user_id, username;
  BOOST_DESCRIBE_CLASS(LifeView, (), (msg_id, user_id, username), (), ())
};
struct LivesView {
  std::vector<LifeView> list;
  BOOST_DESCRIBE_CLASS(LivesView, (), (list), (), ())
};

const Operation HealthList("teamAction", "healthListV2", [](Call& call) {
  // An empty id leaves "PLAYER/". The slash matters: "p1/" does not match the lives of "p12".
  // Cutting the prefix off "p1/77" gives the id "77".
  const std::string prefix = StoredLife::KeyOf(call.PlayerId, "");
  LivesView view;
  for (const auto& [key, life] : call.Records.List<StoredLife>(prefix))
    view.list.push_back({key.substr(prefix.size()), life.user_id, life.username});
  return view;
});

// The game repeats this until the life has gone from the list, so a missing one is no error.
const Operation HealthCollect("teamAction", "healthCollectV2", [](Call& call) {
  const auto id = call.Argument<std::string>("msg_id");
  // The key begins with the caller's own id, so nobody can take a life from another player's list.
  call.Records.Remove<StoredLife>(StoredLife::KeyOf(call.PlayerId, id));
  return ActionAnswer{id};
});

}  // namespace

}  // namespace Server
