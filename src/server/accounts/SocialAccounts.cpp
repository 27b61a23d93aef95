// Linked social accounts, by which a player gets the same progress on a second device.
#include <algorithm>

#include "engine/data/Bytes.h"
#include "engine/data/Cipher.h"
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

constexpr int LinkedElsewhere = 1025, LinkedToNobody = 1026;
constexpr std::size_t MostFormerAccounts = 9;  // those that were linked first are dropped

struct SocialArguments {
  std::string accessToken, fbID;
  // The other player whose game the player has agreed to play here, or any text if he wants to play one that exists.
  std::string userID;
  std::string secret;  // of the player's sign-up, for his other devices
  std::vector<std::string> friendIDs;
  BOOST_DESCRIBE_CLASS(SocialArguments, (), (accessToken, fbID, userID, secret, friendIDs), (), ())
};

struct ConnectAnswer : Status {
  std::string user_id, password, secret;
  std::string owner;  // the other player to whom the social account belongs, if the player has not agreed yet
  int level = 0;      // of the owner
  BOOST_DESCRIBE_CLASS(ConnectAnswer, (Status), (user_id, password, secret, owner, level), (), ())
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

// Another hash than the one in the social id, which is stored.
std::string SealKeyOf(Call& call, const std::string& token) {
  return call.Beside(call.PlayerId, [token, salt = "seal " + IdentityOf(call.Records).TokenKey] {
    return Engine::PasswordHash(token, salt);
  });
}

std::string SealSecret(Call& call, const SocialArguments& arguments) {
  if (IdOf(arguments.secret) != call.PlayerId) return {};
  return Engine::ToBase64(Engine::Seal(SealKeyOf(call, arguments.accessToken), arguments.secret, call.PlayerId));
}

std::string OpenSecret(Call& call, const SocialArguments& arguments, const SocialAccount& account) {
  if (account.Secret.empty()) return {};
  return Engine::Unseal(SealKeyOf(call, arguments.accessToken), Engine::FromBase64(account.Secret).value_or(""),
                        account.PlayerId)
      .value_or("");
}

// The other devices of the player may still show the code of an earlier social account, so it stays linked.
void Link(Call& call, const std::string& socialId, const std::string& sealedSecret, Player& player) {
  std::vector<std::string>& former = player.FormerSocialIds;
  std::erase(former, socialId);
  if (!player.SocialId.empty() && player.SocialId != socialId) former.push_back(player.SocialId);
  if (former.size() > MostFormerAccounts) {
    call.Records.Remove<SocialAccount>(former.front());
    former.erase(former.begin());
  }
  player.SocialId = socialId;
  call.Records.Put(socialId, SocialAccount{call.PlayerId, sealedSecret});
}

const Operation Connect("leaderboardAction", "friendFBConnect", [](Call& call) {
  const auto arguments = call.Argument<SocialArguments>("data");
  const std::string socialId = SocialIdOf(call, arguments);
  const auto account = call.Records.Get<SocialAccount>(socialId);
  if (const std::string& owner = account.PlayerId; !owner.empty() && owner != call.PlayerId) {
    if (arguments.userID != owner)
      return ConnectAnswer{{.statusCode = LinkedElsewhere}, {}, {}, {}, owner, call.Records.Get<Player>(owner).Level()};
    const std::string secret = OpenSecret(call, arguments, account);
    return ConnectAnswer{{}, owner, AddPassword(call, owner), secret};
  }
  if (account.PlayerId.empty() && !arguments.userID.empty()) return ConnectAnswer{{.statusCode = LinkedToNobody}};
  const std::string secret = account.Secret.empty() ? SealSecret(call, arguments) : account.Secret;
  auto player = call.Records.Get<Player>(call.PlayerId);
  Link(call, socialId, secret, player);
  // The list is also empty when the game could not read it.
  if (!arguments.friendIDs.empty()) player.FriendIds = KnownPeople(arguments.friendIDs);
  call.Records.Put(call.PlayerId, player);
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
  for (const std::string& former : std::exchange(player.FormerSocialIds, {}))
    call.Records.Remove<SocialAccount>(former);
  player.SocialId.clear();
  player.FriendIds.clear();
  call.Records.Put(call.PlayerId, player);
  return Status();
});

}  // namespace

}  // namespace Server
