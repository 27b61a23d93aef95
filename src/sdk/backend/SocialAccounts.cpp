// The backend's operations for linked social accounts and their friends.
#include "engine/data/Record.h"
#include "sdk/backend/BackendAccounts.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/backend/PlayerNotice.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"

using Engine::Action;
using Engine::Cancellation;

namespace {

// Names the field that both mutations below select, so the two have to change together.
constexpr const char* LeaderboardKey = "leaderboardAction";
// One mutation serves all the operations here: `$type` picks the operation. Only `$type` is
// required, so each caller sends just the variables it has.
constexpr const char* LeaderboardAction =
    "mutation LeaderboardAction($type: String!, $fbID: String, $friendIDs: [String], $userID: String, "
    "$accessToken: String, $score: Int) {\r\n"
    "  leaderboardAction(action : $type, data : {fbID: $fbID, friendIDs: $friendIDs, userID: $userID, "
    "accessToken: $accessToken, score: $score})\r\n"
    "}";
// The same for a player who can prove whose his account is. Other backends do not know the argument.
constexpr const char* ConnectWithSecret =
    "mutation LeaderboardAction($type: String!, $friendIDs: [String], $userID: String, $accessToken: String, "
    "$secret: String) {\r\n"
    "  leaderboardAction(action : $type, data : {friendIDs: $friendIDs, userID: $userID, accessToken: $accessToken, "
    "secret: $secret})\r\n"
    "}";
constexpr int ConnectTimeout = 15, FriendsTimeout = 8;  // seconds

// Builds what connecting and updating the friend list have in common. The caller may append more,
// as ConnectFacebook does. Without friends an empty list is sent; the variable is not left out.
BackendServiceManager::Variables FriendVariables(const char* type, const std::string& token,
                                                 const std::vector<std::string>& friendIds) {
  return {{"type", type},
          {"friendIDs", Engine::JsonValue::List(friendIds.begin(), friendIds.end())},
          {"accessToken", token}};
}

}  // namespace

// Links the social account to the player's account. If the answer names another user, the game
// first switches to that user's account, and the callback waits for the result. It gets true only
// if the answer was read, any switch worked and `statusCode` is 0.
void BackendServiceManager::ConnectFacebook(const std::string& token, const std::vector<std::string>& friendIds,
                                            const Action<bool, ConnectToFacebook>& callback,
                                            const std::optional<Cancellation>& cancellation,
                                            const std::string& agreedOwner) {
  static const Engine::Tracked owner;  // the account is switched even if the caller is gone
  const auto onComplete = [this, callback](bool isRead, const ConnectToFacebook& answer) {
    // Copies the callback and the answer, because a switch can end after the answer's reference is
    // gone.
    const auto end = [=](bool isUsable) { callback(isUsable && answer.statusCode == 0, answer); };
    // The account is looked up again when the answer comes, since it may have changed since the
    // request. It is marked only if the answer names that same account.
    if (BackendAccount* account = BackendAccounts::Present(); account && isRead && answer.user_id == account->userId) {
      account->isLinked = true;
      SaveManager::SaveClassAtFrameEnd<BackendAccounts>();
    }
    // Nothing to switch to: the answer is unreadable, names nobody or names the current player.
    // For player "A", an answer for "A" ends here, while one for "B" goes on to SwitchAccount.
    if (!isRead || answer.user_id.empty() || answer.user_id == UserUtils::UserId()) return end(isRead);
    const auto onSwitched = [end](bool isUsable) {
      if (isUsable) TellPlayer("Backend/KnownAccount");  // the asking scene is gone
      end(isUsable);
    };
    SwitchAccount({answer.user_id, answer.password, answer.secret}, {&owner, onSwitched});
  };
  Variables variables = FriendVariables("friendFBConnect", token, friendIds);
  if (!agreedOwner.empty()) variables.emplace_back("userID", agreedOwner);
  const BackendAccount* account = BackendAccounts::Present();
  // Without an account the secret is empty, as with an account that has none. Only
  // ConnectWithSecret declares `$secret`, so the variable and the query must be chosen by the same
  // test.
  const std::string secret = account ? account->secret : "";
  if (!secret.empty()) variables.emplace_back("secret", secret);
  SendQueryForJson<ConnectToFacebook>(LeaderboardKey, secret.empty() ? LeaderboardAction : ConnectWithSecret,
                                      {&owner, onComplete}, variables,
                                      {.Timeout = ConnectTimeout, .Cancellation = cancellation});
}

// No account also counts as linked. False therefore means exactly that an account is present and
// not linked yet.
bool BackendServiceManager::IsSocialAccountLinked() {
  const BackendAccount* account = BackendAccounts::Present();
  return !account || account->isLinked;
}

// The callback is passed on as it is, without the static owner that ConnectFacebook uses. The `::`
// is needed because inside the class the plain name means this method, not the record.
void BackendServiceManager::FeedFacebookFriends(const std::string& token, const std::vector<std::string>& friendIds,
                                                const Action<bool, ::FeedFacebookFriends>& callback,
                                                const std::optional<Cancellation>& cancellation) {
  SendQueryForJson<::FeedFacebookFriends>(LeaderboardKey, LeaderboardAction, callback,
                                          FriendVariables("friendFBFriendListUpdate", token, friendIds),
                                          {.Timeout = FriendsTimeout, .Cancellation = cancellation});
}

// Sends neither token nor friend ids; the mutation allows that, as both are optional there.
void BackendServiceManager::GetFriendsLeaderboardData(const Action<bool, LeaderboardFriendsData>& callback,
                                                      const std::optional<Cancellation>& cancellation) {
  SendQueryForJson<LeaderboardFriendsData>(LeaderboardKey, LeaderboardAction, callback,
                                           {{"type", "friendFBFriendListLeaderboard"}},
                                           {.Timeout = FriendsTimeout, .Cancellation = cancellation});
}
