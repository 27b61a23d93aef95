// Linked social accounts, by which a player gets the same progress on a second device.
#include <algorithm>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "server/accounts/Passwords.h"
#include "server/accounts/SocialAccount.h"
#include "server/core/Identity.h"
#include "server/core/Operation.h"
#include "server/leaderboards/Rows.h"
#include "server/players/Player.h"

namespace Server {

namespace {

constexpr int LinkedElsewhere = 1025;

struct SocialArguments {
  std::string accessToken, fbID;
  std::vector<std::string> friendIDs;
  BOOST_DESCRIBE_CLASS(SocialArguments, (), (accessToken, fbID, friendIDs), (), ())
};

struct ConnectAnswer : Status {
  std::string user_id, password;
  BOOST_DESCRIBE_CLASS(ConnectAnswer, (Status), (user_id, password), (), ())
};

// A real backend asks the social network whose token this is. There is none here: the token is a person's id and a
// secret. It is kept only as a hash, because whoever knows it can play as this player.
std::string SocialIdOf(Call& call, const SocialArguments& arguments) {
  const std::string& token = arguments.accessToken;
  if (token.empty() || token.size() > 100 ||
      !std::all_of(token.begin(), token.end(), [](unsigned char c) { return std::isalnum(c) || c == '_'; }))
    throw Refusal("The access token is not valid");
  return PersonOf(token) + '_' + call.Beside(call.PlayerId, [token, key = IdentityOf(call.Records).TokenKey] {
    return Engine::ToHex(Engine::PasswordHash(token, key));
  });
}

const Operation Connect("leaderboardAction", "friendFBConnect", [](Call& call) {
  const auto arguments = call.Argument<SocialArguments>("data");
  const std::string socialId = SocialIdOf(call, arguments);
  if (const auto account = call.Records.Find<SocialAccount>(socialId); account && account->PlayerId != call.PlayerId)
    return ConnectAnswer{{}, account->PlayerId, AddPassword(call, account->PlayerId)};
  auto player = call.Records.Get<Player>(call.PlayerId);
  if (!player.SocialId.empty() && PersonOf(player.SocialId) != PersonOf(socialId))
    return ConnectAnswer{{.statusCode = LinkedElsewhere}};
  if (!player.SocialId.empty()) call.Records.Remove<SocialAccount>(player.SocialId);  // the secret may be new
  player.SocialId = socialId;
  player.FriendIds = KnownPeople(arguments.friendIDs);
  call.Records.Put(call.PlayerId, player);
  call.Records.Put(socialId, SocialAccount{call.PlayerId});
  return ConnectAnswer{{}, call.PlayerId};
});

const Operation UpdateFriends("leaderboardAction", "friendFBFriendListUpdate", [](Call& call) {
  auto player = call.Records.Get<Player>(call.PlayerId);
  player.FriendIds = KnownPeople(call.Argument<SocialArguments>("data").friendIDs);
  call.Records.Put(call.PlayerId, player);
  return Status();
});

const Operation Disconnect("leaderboardAction", "friendFBConnectRemove", [](Call& call) {
  auto player = call.Records.Get<Player>(call.PlayerId);
  if (!player.SocialId.empty()) call.Records.Remove<SocialAccount>(player.SocialId);
  player.SocialId.clear();
  player.FriendIds.clear();
  call.Records.Put(call.PlayerId, player);
  return Status();
});

}  // namespace

}  // namespace Server
