/*
 * Drives the accounts of the server with requests and checks who is let in: by password, token,
 * secret or social log-in. A Player made from the fixture brings an id, a password, a token and a
 * secret, and the tests send these back, altered, swapped or late, and compare the status or the
 * answer. Two tests let go of Backend, move or copy its folder below the data root and start
 * again, so that what counts is what the disk holds. The order matters there: first the reset,
 * then the folder, then Restart().
 */
#include "engine/frame/SteppedClock.h"
#include "engine/storage/Files.h"
#include "server/core/Token.h"
#include "support/ServerTest.h"

using Engine::JsonValue;

namespace {

// The events are JSON text inside a GraphQL string, so their quotes carry a backslash, which the
// raw literal passes on as it stands. A value of 1 with a count of 5 reads back later as a coin of
// "5".
constexpr const char* SyncGold =
    R"(mutation { syncEvents(events: "[{\"device\": \"d\", \"number\": 1, \"key\": \"coin\", \"value\": 1, \"count\": 5}]") })";

class AccountsTest : public ServerTest {
 protected:
  // Gives back the parsed body alone. The callers compare its members and do not look at the
  // status.
  JsonValue SignUp(const JsonValue::Members& body) {
    JsonValue answer;
    std::string error;
    Engine::ParseJson(Post("/sign-up", body).Body, answer, error);
    return answer;
  }
};

TEST_F(AccountsTest, OnlyTheRightPasswordSignsIn) {
  const Player ann(*this), bob(*this);
  EXPECT_NE(ann.Id, bob.Id);
  const auto signIn = [&](const std::string& id, const std::string& password) {
    return Post("/sign-in", JsonValue::Members{{"user_id", id}, {"password", password}}).Status;
  };
  EXPECT_EQ(signIn(ann.Id, ann.Password), 200);
  EXPECT_EQ(signIn(ann.Id, bob.Password), 401);
  // An empty password and an unknown id get the same 401 as a wrong password, so the answer does
  // not tell which ids exist.
  EXPECT_EQ(signIn(ann.Id, ""), 401);
  EXPECT_EQ(signIn("nobody", ann.Password), 401);
  // Without the two members the request itself is malformed, which is 400 and not a failed
  // sign-in.
  EXPECT_EQ(Post("/sign-in", JsonValue::EmptyObject()).Status, 400);
}

TEST_F(AccountsTest, ATokenExpiresAndCannotBeForged) {
  const std::string token = Player(*this).Token;
  const auto statusOf = [this](const std::string& given) {
    return Post("/graphql", JsonValue::Members{{"query", "{ getUserData }"}}, given).Status;
  };
  EXPECT_EQ(statusOf(token), 200);
  // No token, a token with a letter in front, and one of the right length whose sixth character is
  // exchanged. The last works on a copy, because replace() changes the string it is called on.
  for (const std::string& forged : {std::string(), "x" + token, std::string(token).replace(5, 1, "#")})
    EXPECT_EQ(statusOf(forged), 401) << forged;
  // No second is added to the lifetime: a token that has reached this age is refused already.
  Engine::SkipSteppedClock(static_cast<double>(Server::TokenLifetime.count()));
  EXPECT_EQ(statusOf(token), 401);
}

// The server starts with an empty folder, and later with its data again.
TEST_F(AccountsTest, OnlyTheSecretOfAPlayerBringsHimBackToAServerThatHasLostHim) {
  Engine::Time::UseDeviceClock();  // a scripted run repeats its secrets
  Player ann(*this), eve(*this);
  ann.Send(SyncGold);
  // Sets the present folder of the server aside under the first name and puts the folder with the
  // second name in its place. An empty second name leaves no folder, so the server starts with
  // nothing. Backend has to be gone before the renaming, since it works in that folder.
  const auto useFolder = [this](const char* present, const char* next) {
    Backend.reset();
    std::filesystem::rename(Engine::DataRoot() / "server", Engine::DataRoot() / present);
    if (*next) std::filesystem::rename(Engine::DataRoot() / next, Engine::DataRoot() / "server");
    Restart();
  };
  useFolder("lost", "");
  // Copies the id and the password from before the loss; expectAnn later overwrites the password
  // in ann.
  const JsonValue::Members byId{{"user_id", ann.Id}, {"password", ann.Password}};
  EXPECT_EQ(Post("/sign-in", byId).Status, 401);
  // Neither the old password with the id nor the id given as a secret may lead to Ann's account on
  // the empty server. Both requests must end with some other id.
  for (const JsonValue::Members& stolen : {byId, JsonValue::Members{{"secret", ann.Id}}})
    EXPECT_NE(SignUp(stolen)["user_id"], JsonValue(ann.Id)) << "everybody can see the id";

  // Signs up with the secret and takes over the password and token of the answer, so that the Send
  // after it speaks with what the server has just given out. The id must be the old one, while the
  // user data depend on the folder in use.
  const auto expectAnn = [&](const char* userData) {
    const JsonValue answer = SignUp({{"secret", ann.Secret}});
    EXPECT_EQ(answer["user_id"], JsonValue(ann.Id));
    ann.Password = *answer["password"].AsText();
    ann.Token = *answer["token"].AsText();
    EXPECT_EQ(ToText(ann.Send("{ getUserData }")), userData);
  };
  // The empty server gives Ann her id back, but has no coins for her.
  expectAnn("{}");
  // The folder from before the loss returns, and with it the 5 coins. Asking twice shows that
  // coming back by secret can be repeated without losing them.
  useFolder("interim", "lost");
  expectAnn(R"({"coin":"5"})");
  expectAnn(R"({"coin":"5"})");
  // Eve has not signed up again, so this is her token from before the loss, which the restored
  // folder still accepts.
  EXPECT_FALSE(eve.Send("{ getUserData }").IsNull());
}

TEST_F(AccountsTest, ANewcomerAfterARestoredBackupIsNobodyWhoHasJoinedSince) {
  Engine::Time::UseDeviceClock();
  const Player old(*this);
  // Letting go of Backend first means that nobody writes to the folder while it is copied.
  Backend.reset();
  const std::filesystem::path folder = Engine::DataRoot() / "server", backup = Engine::DataRoot() / "backup";
  std::filesystem::copy(folder, backup, std::filesystem::copy_options::recursive);
  Restart();
  const Player ann(*this);
  Backend.reset();
  std::filesystem::remove_all(folder);
  std::filesystem::rename(backup, folder);
  Restart();
  // The backup was made before Ann joined. An id derived from what the folder holds, such as a
  // running number, would be given out a second time here.
  const Player newcomer(*this);
  EXPECT_NE(newcomer.Id, ann.Id);
  const auto statusOf = [this](const Player& player) {
    return Post("/graphql", JsonValue::Members{{"query", "{ getUserData }"}}, player.Token).Status;
  };
  EXPECT_EQ(statusOf(old), 200);
  EXPECT_EQ(statusOf(ann), 401) << "the server does not know her";
}

TEST_F(AccountsTest, AnAddressCanSignUpASchoolButNotFillTheDisk) {
  // Goes to Backend directly, because the test has to choose the ClientAddress by which sign-ups
  // are counted.
  const auto signUp = [this](const char* address, const std::string& body = "{}") {
    return Backend
        ->Answer({.Method = "POST", .Address = "http://server/sign-up", .Body = body, .ClientAddress = address})
        .Answer;
  };
  // This is sign-up 1 and the loop makes 99 more, so the address has used up 100 when the next one
  // gets 429. The body is kept because it is sent back further down as a request.
  const std::string first = signUp("10.0.0.1").Body;
  for (int i = 1; i < 100; ++i) EXPECT_EQ(signUp("10.0.0.1").Status, 201) << i;
  EXPECT_EQ(signUp("10.0.0.1").Status, 429);
  // The limit belongs to one address. Another one is still free, and so is a known player at the
  // full address, who adds no new account.
  EXPECT_EQ(signUp("10.0.0.2").Status, 201);
  EXPECT_EQ(signUp("10.0.0.1", first).Status, 201) << "somebody whom the server knows";
  Engine::SkipSteppedClock(600);
  // Ten minutes make room for one more sign-up and not for a new hundred: the first is accepted,
  // the second refused.
  EXPECT_EQ(signUp("10.0.0.1").Status, 201);
  EXPECT_EQ(signUp("10.0.0.1").Status, 429);
}

TEST_F(AccountsTest, ASocialAccountLeadsASecondDeviceToTheSamePlayer) {
  const char* query =
      "mutation LeaderboardAction($type: String!, $fbID: String, $userID: String, $accessToken: String, "
      "$secret: String) {\r\n"
      "  leaderboardAction(action : $type, data : {fbID: $fbID, userID: $userID, accessToken: $accessToken, "
      "secret: $secret})}";
  // An empty agreedOwner means that the player has not been asked yet. Otherwise it is the id of
  // the player whom the device agrees to become.
  const auto connect = [&](Player& player, const char* token, const std::string& agreedOwner = "") {
    return player.Send(
        query,
        JsonValue::Members{
            {"type", "friendFBConnect"}, {"accessToken", token}, {"userID", agreedOwner}, {"secret", player.Secret}});
  };
  const auto signIn = [&](const std::string& id, const std::string& password) {
    return Post("/sign-in", JsonValue::Members{{"user_id", id}, {"password", password}}).Status;
  };
  Player phone(*this), tablet(*this);
  // Three log-ins on one phone all lead to the phone's own player, and the loop below finds him by
  // each of the three tokens.
  EXPECT_EQ(connect(phone, "ann_first")["user_id"], JsonValue(phone.Id));
  EXPECT_EQ(connect(phone, "ann_secret")["user_id"], JsonValue(phone.Id)) << "the phone has lost the first secret";
  EXPECT_EQ(connect(phone, "bob_secret")["user_id"], JsonValue(phone.Id)) << "somebody else has logged in there";
  // Gives the phone a level of 7, which the tablet must see in the question.
  phone.Send("mutation($events: AWSJSON!) { syncEvents(events: $events) }",
             JsonValue::Members{{"events", R"([{"device": "d", "number": 1, "key": "levelv2", "value": 7}])"}});
  for (const char* code : {"ann_first", "ann_secret", "bob_secret"}) {
    const JsonValue question = connect(tablet, code);
    // The tablet has a player of its own, so it gets a question with the owner and his level, but
    // nothing with which it could sign in as him.
    EXPECT_EQ(question["statusCode"], 1025);
    EXPECT_EQ(question["owner"], JsonValue(phone.Id));
    EXPECT_EQ(question["level"], 7);
    EXPECT_EQ(question["password"], "") << "the player has not agreed yet";
    EXPECT_EQ(question["secret"], "");
  }
  // Agreeing to a wrong id does not count, and the password stays empty.
  EXPECT_EQ(connect(tablet, "ann_secret", "another player")["password"], "");
  const JsonValue agreed = connect(tablet, "ann_secret", phone.Id);
  EXPECT_EQ(agreed["user_id"], JsonValue(phone.Id));
  EXPECT_EQ(agreed["secret"], JsonValue(phone.Secret));
  // Neither the common end of the access tokens "ann_secret" and "bob_secret" nor the phone's
  // secret may be readable in a file of the server. An entry that cannot be read counts as empty
  // text.
  for (const auto& file : std::filesystem::directory_iterator(Engine::DataRoot() / "server"))
    for (const std::string& secret : {std::string("_secret"), phone.Secret})
      EXPECT_THAT(Engine::Files::Read(file.path()).value_or(""), testing::Not(testing::HasSubstr(secret)))
          << file.path();

  // However many devices join, one that signs in now and then is not forgotten.
  for (int i = 0; i < 6; ++i) {
    Player another(*this);
    const JsonValue answer = connect(another, "ann_secret", phone.Id);
    EXPECT_EQ(answer["user_id"], JsonValue(phone.Id));
    // A joining device gets a password for the shared id, and the phone's first password stays
    // valid beside it.
    EXPECT_EQ(signIn(phone.Id, *answer["password"].AsText()), 200);
    EXPECT_EQ(signIn(phone.Id, phone.Password), 200);
  }
  // Once the link to "ann" is removed, the same token leaves a new device with its own player and
  // raises no question.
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
  // Two friends and Ann make three rows. The second log-in brings an empty list and must not take
  // the friends away.
  send("friendFBConnect", {"knot_mara", "knot_olaf"});
  send("friendFBConnect", {});
  EXPECT_EQ(countRows(), 3u);
  // An explicit update with the same empty list does clear them, and Ann's own row is left.
  send("friendFBFriendListUpdate", {});
  EXPECT_EQ(countRows(), 1u);
}

}  // namespace
