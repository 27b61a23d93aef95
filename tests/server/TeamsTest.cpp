/*
 * Runs the life of teams through the client's requests: founding, waiting, joining, ruling and
 * leaving, then the chat with its lives and gifts, and a month among simulated mates. The players
 * are Members, whose helpers send a request and, for changes to the team, hand back the status
 * code as text. Pushed messages gather in Received after Listen, and Messages empties it. Some
 * tests put records into the store or post to the chat directly to fill them up. Waiting periods
 * pass by skipping the stepped clock.
 */
#include "engine/data/Json.h"
#include "engine/frame/SteppedClock.h"
#include "server/teams/TeamChat.h"
#include "support/ServerTest.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

using Fields = Engine::JsonValue::Members;

constexpr const char* TeamAction =
    "mutation TeamAction($action: String!, $user_id: String, $msg_id: String) { teamAction(action: $action, user_id: "
    "$user_id, msg_id: $msg_id) }";

class TeamsTest : public ServerTest {
 protected:
  // A player with what the tests do in teams.
  class Member : public Player {
   public:
    // The level is reported as event number 1, which is why later events of a test count from 2.
    // Engine::Format fills the {} pairs and leaves the other braces of the JSON as they are, so
    // they are not doubled as std::format would need.
    Member(TeamsTest& test, const std::string& name, int level = 100) : Player(test) {
      Send("mutation A($n: String!) { setUsername(username: $n) }", Fields{{"n", name}});
      Send("mutation A($e: AWSJSON!) { syncEvents(events: $e) }",
           Fields{{"e", Engine::Format(R"([{"number": 1, "key": "levelv2", "value": {}, "count": 1}])", level)}});
    }

    std::string Create(const std::string& type, const std::string& name = "Knots", int level = 0) {
      return Code(
          Send("mutation A($n: String!, $t: String!, $l: Int!) { teamCreate(name: $n, description: \"\", logo: "
               "\"3\", team_type: $t, required_level: $l) }",
               Fields{{"n", name}, {"t", type}, {"l", level}}));
    }
    // "0" from a closed team means only that the player now waits; Team stays empty until somebody
    // who may do so accepts him.
    std::string Join(const std::string& team) {
      return Code(Send("mutation A($t: String!) { teamUserJoin(team_id: $t) }", Fields{{"t", team}}));
    }
    std::string Leave() {
      return Code(Send("mutation A($t: String!) { teamUserLeave(team_id: $t) }", Fields{{"t", Team()}}));
    }
    // teamUserApply, teamUserDelete, teamUserUpgrade or teamUserDowngrade
    std::string Rule(const std::string& operation, const Player& other) {
      return Code(Send("mutation A($u: String!) { " + operation + "(user_id: $u) }", Fields{{"u", other.Id}}));
    }
    Engine::JsonValue MyTeam() { return Send("query GetMyTeam{ getMyTeam }"); }
    std::string Team() {
      // Held in a local, since the pointer from AsText is still read after this statement.
      const Engine::JsonValue answer = MyTeam();
      const std::string* id = answer["team"]["team_id"].AsText();
      return id ? *id : "";
    }
    // The role, or the status when it is not "approved"; -1 for somebody else.
    int RoleOf(const Player& other) {
      const Engine::JsonValue answer = MyTeam();
      // Waiting reads as 0 and leading as 2, so -1 cannot be mistaken for either.
      for (const Engine::JsonValue& user : answer["users"].Items())
        if (user["user_id"] == other.Id) return static_cast<int>(*user["role"].AsWhole());
      return -1;
    }
    // Takes the team of this moment, so the player has to be a member before listening; a later
    // change of team does not move the subscription.
    void Listen() {
      Subscribe(
          "subscription TeamMessageSent($t: String!) { teamMessageSent(team_id: $t) { msg_id user_id message "
          "message_type message_content } }",
          Fields{{"t", Team()}});
    }
    void Write(const std::string& text, const std::string& type = "0", const std::string& content = {}) {
      Send(
          "mutation A($t: String!, $m: String!, $y: String!, $c: String) { teamMessageSend(team_id: $t, message: $m, "
          "message_type: $y, message_content: $c) { msg_id } }",
          Fields{{"t", Team()}, {"m", text}, {"y", type}, {"c", content.empty() ? text : content}});
    }
    Engine::JsonValue Act(const std::string& action, const std::string& message = {}) {
      Engine::JsonValue variables = Engine::JsonValue::Members{{"action", action}};
      if (!message.empty()) variables.Set("msg_id", message);
      return Send(TeamAction, variables);
    }
    std::vector<std::string> Messages() {  // those that were pushed: their texts, or types
      std::vector<std::string> messages;
      // The exchange empties Received, so each call tells only what has come since the last one;
      // what was taken lives until the loop ends.
      for (const Engine::JsonValue& message : std::exchange(Received, {})) {
        const std::string& text = *message["message"].AsText();
        messages.push_back(text.empty() ? *message["message_type"].AsText() : text);
      }
      return messages;
    }

   private:
    static std::string Code(const Engine::JsonValue& answer) {
      // Team requests answer with the code as text. An answer without such a text gives "none",
      // which equals no code that the tests expect.
      const std::string* code = answer["statusCode"].AsText();
      return code ? *code : "none";
    }
  };
};

TEST_F(TeamsTest, AClosedTeamAcceptsAndItsRolesAreChecked) {
  Member ann(*this, "Ann"), bob(*this, "Bob"), cem(*this, "Cem");
  ASSERT_EQ(ann.Create("closed"), "0");
  EXPECT_EQ(ann.Create("open"), "1001");  // she has a team
  const std::string team = ann.Team();
  EXPECT_EQ(bob.Join(team), "0");
  EXPECT_EQ(cem.Join(team), "0");
  EXPECT_EQ(bob.Team(), "");
  EXPECT_EQ(bob.Rule("teamUserApply", bob), "1001");
  EXPECT_EQ(ann.Rule("teamUserApply", bob), "0");
  EXPECT_EQ(bob.Team(), team);

  // A plain member can neither accept somebody nor raise himself. Once Ann has raised him, Bob can
  // accept and remove others, but not the leader.
  EXPECT_EQ(bob.Rule("teamUserApply", cem), "1001");
  EXPECT_EQ(bob.Rule("teamUserUpgrade", bob), "1001");
  EXPECT_EQ(ann.Rule("teamUserUpgrade", bob), "0");
  EXPECT_EQ(bob.Rule("teamUserApply", cem), "0");
  EXPECT_EQ(bob.Rule("teamUserDelete", ann), "1001");
  EXPECT_EQ(bob.Rule("teamUserDelete", cem), "0");
  EXPECT_EQ(cem.Join(team), "1052");  // he was removed

  EXPECT_EQ(ann.Leave(), "0");
  EXPECT_EQ(bob.RoleOf(bob), 2);  // somebody has to lead
  Restart();
  EXPECT_EQ(bob.Team(), team);
  EXPECT_EQ(bob.Leave(), "0");
  // Cem's removal is gone with the team's records, but there is no team left to join, so the code
  // is the same.
  EXPECT_EQ(cem.Join(team), "1052");  // the team has ended
  Server::Store& records = Backend->NewCall({}, {}).Records;
  EXPECT_TRUE(records.List<Server::TeamMember>(team).empty());
  EXPECT_TRUE(records.List<Server::TeamMessage>(team).empty());
}

TEST_F(TeamsTest, WhoeverWaitsForATeamThatOpensCanEnterIt) {
  Member ann(*this, "Ann"), bob(*this, "Bob");
  ASSERT_EQ(ann.Create("closed"), "0");
  EXPECT_EQ(bob.Join(ann.Team()), "0");
  EXPECT_EQ(ann.RoleOf(bob), 0);
  // Opening the team clears the waiting list without accepting anybody, so Bob has to join again.
  ann.Send(
      "mutation A { teamEdit(name: \"Knots\", description: \"\", logo: \"3\", team_type: \"open\", required_level: 0) "
      "}");
  EXPECT_EQ(ann.RoleOf(bob), -1);  // no longer waiting
  EXPECT_EQ(bob.Join(ann.Team()), "0");
  EXPECT_EQ(bob.Team(), ann.Team());
}

TEST_F(TeamsTest, NobodyFillsTheWaitingListForGood) {
  Member ann(*this, "Ann"), bob(*this, "Bob"), cem(*this, "Cem");
  ASSERT_EQ(ann.Create("closed"), "0");
  const std::string team = ann.Team();
  EXPECT_EQ(bob.Join(team), "0");
  // A minute's lead makes Bob the one who has waited longest; the records put below all begin at
  // the present time.
  Engine::SkipSteppedClock(60);
  Server::Call call = Backend->NewCall({}, {});
  const int most = Server::Teams::Limits().TeamCapacity;
  // Bob and most - 1 records fill the list exactly. Each record has another sender, so no address
  // stands out and the waiting time decides who goes.
  for (int i = 1; i < most; ++i)
    call.Records.Put(Engine::Format("{}/eve{}", team, i),
                     Server::TeamMember{.Status = Server::AwaitingStatus,
                                        .Since = Server::Teams(call).Now(),
                                        .Sender = Engine::Format("address {}", i)});
  EXPECT_EQ(cem.Join(team), "0");
  EXPECT_EQ(ann.RoleOf(cem), 0);
  EXPECT_EQ(ann.RoleOf(bob), -1) << "he has waited for longest and makes room";
  EXPECT_EQ(bob.Join(team), "1052") << "or he would push out the next one";
  EXPECT_EQ(ann.Rule("teamUserDelete", cem), "0");
  EXPECT_EQ(cem.Join(team), "1052") << "she has refused him today";
  // A day lifts both refusals, that of the one pushed out and that of the one removed.
  Engine::SkipSteppedClock(86400);
  for (Member* member : {&bob, &cem}) EXPECT_EQ(member->Join(team), "0");
}

TEST_F(TeamsTest, ASchoolClassCanWaitAndThoseOfTheFullestAddressMakeRoom) {
  Member ann(*this, "Ann"), bob(*this, "Bob");
  ASSERT_EQ(ann.Create("closed"), "0");
  const std::string team = ann.Team();
  ClientAddress = "10.0.0.2";
  std::vector<std::unique_ptr<Member>> pupils;
  for (int i = 0; i < 12; ++i)
    EXPECT_EQ(pupils.emplace_back(std::make_unique<Member>(*this, "Pupil"))->Join(team), "0");
  Engine::SkipSteppedClock(60);
  Server::Call call = Backend->NewCall({}, {});
  const auto floodKey = [&](int i) { return Engine::Format("{}/eve{}", team, i); };
  // Twelve pupils and the flood fill the waiting list exactly, so Bob's request needs somebody to
  // go.
  const int flood = Server::Teams::Limits().TeamCapacity - 12;
  // The first record is the oldest: its Since lies flood before now, that of the last lies 1
  // before now. All share one sender, so theirs is the fullest address as long as there are more
  // than twelve.
  for (int i = 0; i < flood; ++i)
    call.Records.Put(floodKey(i), Server::TeamMember{.Status = Server::AwaitingStatus,
                                                     .Since = Server::Teams(call).Now() - flood + i,
                                                     .Sender = "eve's address"});
  ClientAddress = "10.0.0.1";
  EXPECT_EQ(bob.Join(team), "0");
  EXPECT_EQ(ann.RoleOf(bob), 0);
  for (const auto& pupil : pupils) EXPECT_EQ(ann.RoleOf(*pupil), 0);
  EXPECT_FALSE(call.Records.Find<Server::TeamMember>(floodKey(0))) << "she has waited for longest";
  // One request makes room for one, so the second oldest stays.
  EXPECT_TRUE(call.Records.Find<Server::TeamMember>(floodKey(1)));
}

TEST_F(TeamsTest, ATeamThatHasRemovedThePlayerTakesHimAgainAfterADay) {
  Member ann(*this, "Ann"), bob(*this, "Bob");
  ann.Create("open");
  ann.Write("Who joins us?");
  const std::string team = ann.Team();
  const auto isSuggested = [&] {
    const Engine::JsonValue suggested = bob.Send("{ getTeamSuggest(required_level: 100) }");
    return std::ranges::any_of(suggested.Items(), [&](auto& each) { return each["team_id"] == team; });
  };
  EXPECT_TRUE(isSuggested());
  const auto isListed = [&] {
    const Engine::JsonValue seen = bob.Send("query A($t: String!) { getTeam(team_id: $t) }", Fields{{"t", team}});
    return std::ranges::any_of(seen["users"].Items(), [&](auto& user) { return user["user_id"] == bob.Id; });
  };
  bob.Join(team);
  ann.Rule("teamUserDelete", bob);
  EXPECT_FALSE(isSuggested());
  EXPECT_TRUE(isListed()) << "as removed, which the game explains to him";
  EXPECT_EQ(bob.Join(team), "1052");
  Engine::SkipSteppedClock(86400);
  EXPECT_TRUE(isSuggested());
  EXPECT_FALSE(isListed());
  EXPECT_EQ(bob.Join(team), "0");
  EXPECT_EQ(bob.Team(), team);
}

TEST_F(TeamsTest, NamesAndLevelsAreChecked) {
  Member ann(*this, "Ann"), bob(*this, "Bob", 30);
  // A word disguised with digits is refused with 1061 and a blank name with 1001. Neither attempt
  // founds a team, or the third Create would fail because Ann had one already.
  EXPECT_EQ(ann.Create("open", "The 4rses b1tch"), "1061");
  EXPECT_EQ(ann.Create("open", "  "), "1001");
  EXPECT_EQ(ann.Create("open", "Knots", 50), "0");
  // Level 30 is below the required 50, and that the team is open does not help.
  EXPECT_EQ(bob.Join(ann.Team()), "1052");
  Member dan(*this, "Dan", 650);
  EXPECT_EQ(dan.Join("simteam00"), "1052") << "no second copy of a simulated team";
}

TEST_F(TeamsTest, MembersSeeEachOthersMessagesAtOnceAndNobodyElseReadsThem) {
  Member ann(*this, "Ann"), bob(*this, "Bob"), eve(*this, "Eve");
  ann.Create("open");
  bob.Join(ann.Team());
  ann.Listen();
  bob.Listen();
  eve.Send("query A($t: String!) { getTeamMessages(team_id: $t, limit: 30) { nextToken } }", Fields{{"t", ann.Team()}});
  EXPECT_NE(eve.ErrorType, "");
  ann.Write("Hello <b>Bob</b> 🐸");
  bob.Write("You bitch !");
  // The sender gets the pushed message as well. Only the word itself is masked, while markup and
  // emoji arrive unchanged.
  EXPECT_THAT(ann.Messages(), ElementsAre("Hello <b>Bob</b> 🐸", "You *** !"));
  EXPECT_THAT(bob.Messages(), ElementsAre("Hello <b>Bob</b> 🐸", "You *** !"));

  // Nobody speaks for others, and only leaders tell of removals.
  const auto notice = [](const Player& by, const Player& on) {
    return Engine::Format(R"({"effectorUserId": "{}", "affectedUserId": "{}"})", by.Id, on.Id);
  };
  // The first notice names Ann as the one who acts though Bob sends it; the second is in his own
  // name, but he is no leader.
  bob.Write("", "2", notice(ann, bob));
  bob.Write("", "2", notice(bob, ann));
  EXPECT_THAT(ann.Messages(), IsEmpty());
  // The one who was removed hears of it, and of nothing more.
  EXPECT_EQ(ann.Rule("teamUserDelete", bob), "0");
  ann.Write("", "2", notice(ann, bob));
  ann.Write("He is gone");
  EXPECT_THAT(bob.Messages(), ElementsAre("2"));
  // Ann has not read her last two messages yet, so the bound of 12 leaves room for at most 10 of
  // these 20.
  for (int i = 0; i < 20; ++i) ann.Write("spam");
  EXPECT_LE(ann.Messages().size(), 12u);
}

// Or somebody who was removed could push everything else out of the chat.
TEST_F(TeamsTest, TheChatHearsOfEachChangeOnce) {
  Member ann(*this, "Ann"), bob(*this, "Bob"), cem(*this, "Cem");
  ann.Create("open");
  const std::string team = ann.Team();
  for (Member* member : {&bob, &cem}) member->Join(team);
  ann.Listen();
  // Tells the same change three times with an empty text, so that Messages gives its type, and
  // gives it once if the repeats are dropped.
  const auto tell = [&](Member& by, const char* type, const std::string& affected = "") {
    for (int i = 0; i < 3; ++i)
      by.Send(
          "mutation A($t: String!, $y: String!, $c: String) { teamMessageSend(team_id: $t, message: \"\", "
          "message_type: $y, message_content: $c) { msg_id } }",
          Fields{{"t", team},
                 {"y", type},
                 {"c", Engine::Format(R"({"effectorUserId": "{}", "affectedUserId": "{}"})", by.Id, affected)}});
    return ann.Messages();
  };
  EXPECT_THAT(tell(bob, "1"), ElementsAre("1"));
  EXPECT_THAT(tell(ann, "2", bob.Id), IsEmpty()) << "he is still there";
  EXPECT_EQ(ann.Rule("teamUserDelete", bob), "0");
  EXPECT_THAT(tell(bob, "6"), IsEmpty()) << "he was removed";
  EXPECT_THAT(tell(ann, "2", bob.Id), ElementsAre("2"));
  // Cem is no member any more when he tells of leaving, yet it counts, because he went by himself;
  // Bob was refused the same type after his removal.
  EXPECT_EQ(cem.Leave(), "0");
  EXPECT_THAT(tell(cem, "6"), ElementsAre("6"));
}

TEST_F(TeamsTest, AFloodOfMessagesLeavesRequestsForLivesOfTheDay) {
  Member ann(*this, "Ann"), bob(*this, "Bob");
  ann.Create("open");
  const std::string team = ann.Team();
  bob.Join(team);
  const std::string request = *ann.Act("healthRequest")["msg_id"].AsText();
  // Posts through TeamChat itself, since the limit on quick messages would stop 700 requests after
  // a few.
  const auto flood = [&](int count) {
    Server::Call call = Backend->NewCall(bob.Id, {});
    Backend->Run(call, [&] {
      for (int i = 0; i < count; ++i) Server::TeamChat(call).Post(team, {.message = "spam", .message_type = "0"});
    });
  };
  const auto readChat = [&] {  // page by page
    std::vector<std::string> ids;
    // Starts as a text, so that the first page is asked for with an empty token; the loop ends
    // when an answer has no further token.
    Engine::JsonValue next = "";
    while (next.IsText()) {
      const Engine::JsonValue page = bob.Send(
          "query A($t: String!, $n: String) { getTeamMessages(team_id: $t, limit: 100, nextToken: $n) { items { msg_id "
          "} "
          "nextToken } }",
          Fields{{"t", team}, {"n", next}});
      for (const Engine::JsonValue& message : page["items"].Items()) ids.push_back(*message["msg_id"].AsText());
      next = page["nextToken"];
    }
    return ids;
  };
  flood(700);
  // 300 messages of the flood stay, and the older request besides them. Pages run from new to old,
  // so it comes last.
  EXPECT_EQ(readChat().size(), 301u);
  EXPECT_EQ(readChat().back(), request);
  // Two days later the request no longer belongs to the day, and it is gone after one more
  // message.
  Engine::SkipSteppedClock(2 * 86400);
  flood(1);
  EXPECT_THAT(readChat(), testing::Not(Contains(request)));
}

TEST_F(TeamsTest, AGivenLifeWaitsForTheOneWhoAsked) {
  Member ann(*this, "Ann"), bob(*this, "Bob");
  ann.Create("open");
  bob.Join(ann.Team());
  const Engine::JsonValue request = ann.Act("healthRequest");
  EXPECT_EQ(request["statusCode"], "0");
  EXPECT_EQ(ann.Act("healthRequest")["statusCode"], "1001");  // too early
  const std::string id = *request["msg_id"].AsText();
  // Ann cannot answer her own request, and Bob can give only one life for it.
  EXPECT_EQ(ann.Act("healthSendV2", id)["statusCode"], "1001");
  EXPECT_EQ(bob.Act("healthSendV2", id)["statusCode"], "0");
  EXPECT_EQ(bob.Act("healthSendV2", id)["statusCode"], "1001");

  const Engine::JsonValue lives = ann.Act("healthListV2");
  ASSERT_EQ(lives["list"].Size(), 1u);
  EXPECT_EQ(lives["list"].Items()[0]["username"], "Bob");
  const std::string life = *lives["list"].Items()[0]["msg_id"].AsText();
  // "0" does not prove that a life was collected: it also comes for the life of another and for a
  // repeat. The list tells what is still waiting.
  EXPECT_EQ(bob.Act("healthCollectV2", life)["statusCode"], "0");  // does not touch the lives of others
  EXPECT_EQ(ann.Act("healthListV2")["list"].Size(), 1u);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(ann.Act("healthCollectV2", life)["statusCode"], "0");
  EXPECT_EQ(ann.Act("healthListV2")["list"].Size(), 0u);
}

TEST_F(TeamsTest, AClockThatWasAheadSilencesNobody) {
  // Kept for setting the clock back, so that what is recorded in the meantime lies a year in the
  // future for the rest of the test.
  const Engine::DateTime now = Engine::Time::Utc();
  Engine::SkipSteppedClock(365 * 86400.0);
  Restart();  // the first look at the simulated world comes then
  Member ann(*this, "Ann", 200);
  std::string team;
  const Engine::JsonValue suggested = ann.Send("{ getTeamSuggest(required_level: 200) }");
  for (const Engine::JsonValue& each : suggested.Items())
    if (each["team_type"] == "open") team = *each["team_id"].AsText();
  ASSERT_EQ(ann.Join(team), "0");
  EXPECT_EQ(ann.Act("healthRequest")["statusCode"], "0");
  for (int i = 0; i < 12; ++i) ann.Write("hello");
  Engine::Time::UseSteppedClock(now);
  // The request from the future does not block this one, while this one blocks the next as usual.
  EXPECT_EQ(ann.Act("healthRequest")["statusCode"], "0");
  EXPECT_EQ(ann.Act("healthRequest")["statusCode"], "1001");
  ann.Listen();
  ann.Write("is anybody there?");
  EXPECT_THAT(ann.Messages(), ElementsAre("is anybody there?"));
  Engine::SkipSteppedClock(86400);
  ann.MyTeam();
  EXPECT_GE(ann.Act("healthListV2")["list"].Size(), 1u);
}

TEST_F(TeamsTest, TheSeasonPremiumShowsAndGivesEachTeamMateAGiftOnce) {
  Member ann(*this, "Ann"), bob(*this, "Bob"), eve(*this, "Eve");
  // The same number again is a repeat of an event, a higher one is a new event. Neither may end in
  // an error.
  const auto buyPremium = [](Member& member, int number) {
    member.Send(
        "mutation A($e: AWSJSON!) { syncEvents(events: $e) }",
        Fields{{"e", Engine::Format(R"([{"number": {}, "key": "journeyPass", "value": 1, "count": 1}])", number)}});
    EXPECT_EQ(member.ErrorType, "");
  };
  buyPremium(eve, 2);  // without a team
  ann.Create("open");
  const std::string team = ann.Team();
  bob.Join(team);
  bob.Listen();
  buyPremium(ann, 2);
  buyPremium(ann, 2);  // the game repeats what was not answered
  buyPremium(ann, 3);  // no game buys it twice in a season
  // Three events, one message: the repeat and the second purchase tell the team nothing.
  ASSERT_EQ(bob.Received.size(), 1u);
  const Engine::JsonValue message = bob.Received.front();
  EXPECT_EQ(message["message_type"], "20");
  EXPECT_THAT(*message["message_content"].AsText(), testing::HasSubstr(R"("userID":")" + ann.Id));

  const auto claim = [&](Member& member) {
    // The request is JSON within JSON: the AWSJSON variable takes it as text, hence ToText.
    const Engine::JsonValue request = Fields{{"teamID", team}, {"msgID", *message["msg_id"].AsText()}};
    return member.Send(
        "mutation journeyPassAction($action: String!, $request: AWSJSON) { journeyPassAction(action: $action, request "
        ": $request) }",
        Fields{{"action", "getteamgift"}, {"request", Engine::ToText(request)}})["statusCode"];
  };
  EXPECT_EQ(claim(bob), 0);
  // Refused are a second claim by Bob, Ann's claim of her own gift, and Eve, who is not in the
  // team.
  for (Member* member : {&bob, &ann, &eve}) EXPECT_EQ(claim(*member), 1001);

  const Engine::JsonValue seen = bob.MyTeam()["users"];
  for (const Engine::JsonValue& user : seen.Items())
    EXPECT_EQ(user["logoFrameID"], user["user_id"] == ann.Id ? "gold" : "");
}

TEST_F(TeamsTest, AMonthAmongSimulatedTeamMates) {
  Member ann(*this, "Ann", 200);
  std::string team;
  const Engine::JsonValue suggested =
      ann.Send("query A($l: Int!) { getTeamSuggest(required_level: $l) }", Fields{{"l", 200}});
  EXPECT_GE(suggested.Size(), 10u);
  // A closed team, so that she has to be accepted; of several suggested ones the last is taken.
  for (const Engine::JsonValue& each : suggested.Items())
    if (each["team_type"] == "closed") team = *each["team_id"].AsText();
  ASSERT_NE(team, "");
  const auto members = [&] {
    std::set<std::string> ids;
    const Engine::JsonValue answer = ann.Send("query A($t: String!) { getTeam(team_id: $t) }", Fields{{"t", team}});
    for (const Engine::JsonValue& user : answer["users"].Items()) ids.insert(*user["user_id"].AsText());
    // She may be listed herself once she has asked to join, which would spoil the comparison with
    // the earlier set.
    ids.erase(ann.Id);
    return ids;
  };
  const std::set<std::string> before = members();
  EXPECT_GE(before.size(), 5u);
  EXPECT_EQ(ann.Join(team), "0");
  EXPECT_EQ(members(), before);  // those whom she has seen
  EXPECT_EQ(ann.Team(), "");
  Engine::SkipSteppedClock(20 * 60);
  EXPECT_EQ(ann.Team(), team);  // the leader has accepted her

  const auto readChat = [&] {
    return ann.Send(
        "query A($t: String!) { getTeamMessages(team_id: $t, limit: 200) { items { msg_id message_type } } }",
        Fields{{"t", team}})["items"];
  };
  std::size_t lives = 0, largest = 0;
  std::set<std::string> gifts;
  for (int day = 0; day < 30; ++day) {
    ann.Act("healthRequest");
    Engine::SkipSteppedClock(86400);
    ann.MyTeam();
    const Engine::JsonValue waiting = ann.Act("healthListV2")["list"];
    // Each day's lives are collected below, so this counts new ones: the 60 expected in 30 days
    // are two a day on average.
    lives += waiting.Size();
    largest = std::max(largest, waiting.Size());
    for (const Engine::JsonValue& life : waiting.Items()) ann.Act("healthCollectV2", *life["msg_id"].AsText());
    const Engine::JsonValue messages = readChat();
    // Several days can read the same message, and the set of ids counts each gift once.
    for (const Engine::JsonValue& message : messages.Items())
      if (message["message_type"] == "20") gifts.insert(*message["msg_id"].AsText());
  }
  EXPECT_GE(gifts.size(), 1u);  // from mates who have bought the season's premium
  EXPECT_LE(gifts.size(), 10u);
  EXPECT_GE(lives, 60u);
  EXPECT_LE(largest, 5u);
  std::map<std::string, int> kinds;
  // Counts what one page of up to 200 messages still holds, not the whole month.
  const Engine::JsonValue messages = readChat();
  for (const Engine::JsonValue& message : messages.Items()) ++kinds[*message["message_type"].AsText()];
  EXPECT_GE(kinds["0"], 20);  // they have written
  EXPECT_GE(kinds["3"], 3);   // and asked for lives
  // The steady clock measures real time, which the skip does not move. The skip and the request
  // after it are timed together, and the duration is recorded without a bound.
  const auto begin = std::chrono::steady_clock::now();
  Engine::SkipSteppedClock(365 * 86400.0);
  EXPECT_EQ(ann.Team(), team);
  RecordProperty(
      "a year in ms",
      static_cast<int>(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count()));
}

}  // namespace
