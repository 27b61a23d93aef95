#include "engine/frame/SteppedClock.h"
#include "engine/storage/Files.h"
#include "server/core/Token.h"
#include "support/ServerTest.h"

using Engine::JsonValue;

namespace {

class AccountsTest : public ServerTest {};

TEST_F(AccountsTest, OnlyTheRightPasswordSignsIn) {
  const Player ann(*this), bob(*this);
  EXPECT_NE(ann.Id, bob.Id);
  const auto signIn = [&](const std::string& id, const std::string& password) {
    return Post("/sign-in", JsonValue::Members{{"user_id", id}, {"password", password}}).Status;
  };
  EXPECT_EQ(signIn(ann.Id, ann.Password), 200);
  EXPECT_EQ(signIn(ann.Id, bob.Password), 401);
  EXPECT_EQ(signIn(ann.Id, ""), 401);
  EXPECT_EQ(signIn("nobody", ann.Password), 401);
  EXPECT_EQ(Post("/sign-in", JsonValue::EmptyObject()).Status, 400);
}

TEST_F(AccountsTest, ATokenExpiresAndCannotBeForged) {
  const std::string token = Player(*this).Token;
  const auto statusOf = [this](const std::string& given) {
    return Post("/graphql", JsonValue::Members{{"query", "{ getUserData }"}}, given).Status;
  };
  EXPECT_EQ(statusOf(token), 200);
  for (const std::string& forged : {std::string(), "x" + token, std::string(token).replace(5, 1, "#")})
    EXPECT_EQ(statusOf(forged), 401) << forged;
  Engine::SkipSteppedClock(static_cast<double>(Server::TokenLifetime.count()));
  EXPECT_EQ(statusOf(token), 401);
}

TEST_F(AccountsTest, ASocialAccountLeadsASecondDeviceToTheSamePlayer) {
  const char* query =
      "mutation LeaderboardAction($type: String!, $fbID: String, $userID: String, $accessToken: String) {\r\n"
      "  leaderboardAction(action : $type, data : {fbID: $fbID, userID: $userID, accessToken: $accessToken})}";
  const auto connect = [&](Player& player, const char* token, const std::string& agreedOwner = "") {
    return player.Send(
        query, JsonValue::Members{{"type", "friendFBConnect"}, {"accessToken", token}, {"userID", agreedOwner}});
  };
  const auto signIn = [&](const std::string& id, const std::string& password) {
    return Post("/sign-in", JsonValue::Members{{"user_id", id}, {"password", password}}).Status;
  };
  Player phone(*this), tablet(*this);
  EXPECT_EQ(connect(phone, "ann_first")["user_id"], JsonValue(phone.Id));
  EXPECT_EQ(connect(phone, "ann_secret")["user_id"], JsonValue(phone.Id)) << "the phone has lost the first secret";
  EXPECT_EQ(connect(phone, "bob_secret")["user_id"], JsonValue(phone.Id)) << "somebody else has logged in there";
  phone.Send("mutation($events: AWSJSON!) { syncEvents(events: $events) }",
             JsonValue::Members{{"events", R"([{"device": "d", "number": 1, "key": "levelv2", "value": 7}])"}});
  for (const char* code : {"ann_first", "ann_secret", "bob_secret"}) {
    const JsonValue question = connect(tablet, code);
    EXPECT_EQ(question["statusCode"], 1025);
    EXPECT_EQ(question["owner"], JsonValue(phone.Id));
    EXPECT_EQ(question["level"], 7);
    EXPECT_EQ(question["password"], "") << "the player has not agreed yet";
  }
  EXPECT_EQ(connect(tablet, "ann_secret", "another player")["password"], "");
  EXPECT_EQ(connect(tablet, "ann_secret", phone.Id)["user_id"], JsonValue(phone.Id));
  for (const auto& file : std::filesystem::directory_iterator(Engine::DataRoot() / "server"))
    EXPECT_THAT(Engine::Files::Read(file.path()).value_or(""), testing::Not(testing::HasSubstr("_secret")))
        << file.path();

  // However many devices join, one that signs in now and then is not forgotten.
  for (int i = 0; i < 6; ++i) {
    Player another(*this);
    const JsonValue answer = connect(another, "ann_secret", phone.Id);
    EXPECT_EQ(answer["user_id"], JsonValue(phone.Id));
    EXPECT_EQ(signIn(phone.Id, *answer["password"].AsText()), 200);
    EXPECT_EQ(signIn(phone.Id, phone.Password), 200);
  }
  phone.Send(query, JsonValue::Members{{"type", "friendFBConnectRemove"}, {"fbID", "ann"}});
  Player last(*this);
  EXPECT_EQ(connect(last, "ann_secret")["user_id"], JsonValue(last.Id));
}

TEST_F(AccountsTest, ALogInThatCouldNotReadTheFriendsKeepsThem) {
  Player ann(*this);
  const auto send = [&](const char* type, JsonValue::List friends) {
    return ann.Send(
        "mutation L($type: String!, $friends: [String], $token: String) { leaderboardAction(action: $type, "
        "data: {friendIDs: $friends, accessToken: $token}) }",
        JsonValue::Members{{"type", type}, {"friends", std::move(friends)}, {"token", "ann_secret"}});
  };
  const auto countRows = [&] { return send("friendFBFriendListLeaderboard", {})["friendList"].Items().size(); };
  send("friendFBConnect", {"knot_mara", "knot_olaf"});
  send("friendFBConnect", {});
  EXPECT_EQ(countRows(), 3u);
  send("friendFBFriendListUpdate", {});
  EXPECT_EQ(countRows(), 1u);
}

}  // namespace
