// What the server does with mistakes in its data files.
#include <map>
#include <set>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/frame/SteppedClock.h"
#include "server/BuiltInServer.h"
#include "server/core/Data.h"
#include "support/AssetFolder.h"
#include "support/ServerTest.h"

using Engine::JsonMember;
using Engine::JsonValue;

namespace {

// Changes a member of an object. Returns false to remove it.
using Mistake = bool (*)(JsonMember& member);

template <int Number>
bool Replace(JsonMember& member) {
  // The number is a template argument because a Mistake is a plain function pointer and cannot
  // carry one. Whole numbers, 0 included, texts, lists and objects are replaced by a value of
  // their own kind, so that the content is wrong and not the type. Other values stay as they are.
  JsonValue& value = member.Value;
  if (value.AsWhole()) value = Number;
  if (value.IsText()) value = "";
  if (value.IsList()) value = JsonValue::EmptyList();
  if (value.IsObject()) value = JsonValue::EmptyObject();
  return true;
}

// Makes the mistake in the members with these numbers, and counts all members. Of a list it sees only the first
// element.
JsonValue MakeMistakes(const JsonValue& value, Mistake mistake, const std::set<int>& where, int& count,
                       std::string& lastName) {
  // Nothing lies inside such a value. Its own member is counted by the caller.
  if (value.Size() == 0) return value;
  if (value.IsList()) {
    JsonValue::List items = value.Items();
    items.front() = MakeMistakes(items.front(), mistake, where, count, lastName);
    return items;
  }
  JsonValue::Members members;
  // Members are numbered from the inside out: in {"a": {"b": 1}, "c": 2} b is 0, a is 1 and c is
  // 2. The numbers depend on the shape of the file alone, so a first walk without mistakes gives
  // the count for the walks that follow.
  for (const JsonMember& member : value.Object()) {
    JsonMember changed{member.Name, MakeMistakes(member.Value, mistake, where, count, lastName)};
    const bool isHere = where.contains(count++);
    // Keeps the name from before the mistake, as the error at the start has to mention this one
    // even if the member was misspelt.
    if (isHere) lastName = member.Name;
    if (!isHere || mistake(changed)) members.push_back(changed);
  }
  return members;
}

class DataFilesTest : public ServerTest {
 protected:
  // The files can be changed, and all other assets are those of the game.
  DataFilesTest() {
    // Files keeps the good content, from which the tests make their mistakes and which they write
    // back afterwards.
    for (const std::string& name : Engine::ListAssets(_shipped / "server", "", ".json")) {
      Files[name] = Server::DataFile(name);
      Write(name, Files[name]);
    }
    // The server folder is left out because it holds the changed copies; the other entries are
    // links to the originals.
    for (const auto& entry : std::filesystem::directory_iterator(_shipped))
      if (const auto name = entry.path().filename(); name != "server")
        std::filesystem::create_symlink(entry.path(), Engine::AssetRoot() / name);
  }

  void Write(const std::string& name, const JsonValue& file) const {
    _assets.Write("server/" + name + ".json", Engine::ToText(file));
  }
  // An empty text means that the data were accepted. An exception of another type is not caught
  // and fails the test.
  static std::string ErrorAtStart() {
    try {
      Server::ReadAllData();
      return "";
    } catch (const std::runtime_error& error) {
      return error.what();
    }
  }

  std::map<std::string, JsonValue> Files;

 private:
  // Has to be declared before _assets: members are made in this order, and this is the asset root
  // from before the temporary folder takes its place.
  const std::filesystem::path _shipped = Engine::AssetRoot();
  const AssetFolder _assets;
};

// What reads the data.
constexpr const char* Requests[] = {"getTeamSuggest(required_level: 1000)",
                                    R"(getTeamSearch(s: ""))",
                                    "getMyTeam",
                                    R"(getInGameAnnouncement(lang: "EN"))",
                                    R"(leaderboardAction(action: "playerLeaderboardWorld", page: 1))",
                                    R"(leaderboardAction(action: "teamLeaderboardWorld", page: 1))",
                                    R"(leaderboardAction(action: "weeklyLeaderboard"))",
                                    R"(leaderboardAction(action: "weeklyGetReward"))",
                                    R"(endlessLeagueAction(action: "getLeaderBoard"))",
                                    R"(endlessLeagueAction(action: "setScore", score: 5))",
                                    R"(endlessLeagueAction(action: "getReward"))",
                                    R"(levelRaceAction(action: "join"))",
                                    R"(levelRaceAction(action: "setScore", score: 5))",
                                    R"(levelRaceAction(action: "leaderboard"))",
                                    R"(winStreakAction(action: "join"))",
                                    R"(winStreakAction(action: "setScore", score: 5))",
                                    R"(winStreakAction(action: "leaderboard"))",
                                    R"(badgeRaceAction(action: "join"))",
                                    R"(badgeRaceAction(action: "setBadge", badge: 5))",
                                    R"(badgeRaceAction(action: "leaderboard"))",
                                    "teamBattleSetMap(map: 5)",
                                    "teamBattleLeaderboards",
                                    "teamBattleGetReward(prev: true)",
                                    "teamProgressiveEventSetPin(pin: 5)",
                                    "teamProgressiveEventLeaderboard",
                                    "teamProgressiveEventGetChest(chest: 1, prev: false)",
                                    "teamProgressiveEventGetReward(prev: true)",
                                    R"(journeyPassAction(action: "info"))",
                                    R"(multiBundleOfferAction(action: "info"))",
                                    R"(chainRewardAction(action: "info"))"};

// Works in two steps for each kind of mistake. First it makes one mistake at a time and sorts them
// into those that the start refuses, which must name file and member, and those it lets pass. Then
// it puts the passed ones of all files together, starts a server with them and sends the requests.
TEST_F(DataFilesTest, AMistakeIsNamedAtTheStartOrHarmsNoRequest) {
  // The lambdas capture nothing and so convert to the function pointer. The misspelt name is not
  // empty after the added letter, so that one returns true and keeps the member.
  const std::pair<const char*, Mistake> mistakes[] = {
      {"removed", [](JsonMember&) { return false; }},
      {"misspelt", [](JsonMember& member) { return !(member.Name += 'x').empty(); }},
      {"empty", Replace<0>},
      {"negative", Replace<-1>},
      {"huge", Replace<2147483647>}};
  for (const auto& [kind, mistake] : mistakes) {
    SCOPED_TRACE(kind);
    std::size_t refused = 0;
    std::map<std::string, JsonValue> accepted;  // with all mistakes that the start lets pass
    for (const auto& [name, file] : Files) {
      std::string member;
      int count = 0, ignored = 0;
      // With no numbers given this changes nothing and just counts the members.
      MakeMistakes(file, mistake, {}, count, member);
      std::set<int> unnoticed;
      for (int number = 0; number < count; ++number) {
        // The counter is set back to 0 for each walk, or the numbers would not match those of the
        // counting walk.
        Write(name, MakeMistakes(file, mistake, {number}, ignored = 0, member));
        const std::string error = ErrorAtStart();
        if (error.empty())
          unnoticed.insert(number);
        else
          EXPECT_THAT(error, testing::ContainsRegex(name + "\\.json: .*" + member));
      }
      refused += count - unnoticed.size();
      accepted[name] = MakeMistakes(file, mistake, unnoticed, ignored = 0, member);
      // The good file returns before the next one is tried, so that an error can come from one
      // file alone.
      Write(name, file);
    }
    // Guards the test itself: if the start checked nothing, the loop above would find no error to
    // compare and would pass.
    EXPECT_GT(refused, 50u);

    for (const auto& [name, file] : accepted) Write(name, file);
    Engine::SkipSteppedClock(1);  // a server that has started at another time has other simulated players
    // Each kind of mistake gets a folder of its own, so no records of the round before are taken
    // along.
    Backend.emplace(Engine::DataRoot() / kind);
    Player ann(*this);
    // A high level and a team of her own let Ann take part in events that are closed to beginners
    // or to players without a team.
    ann.Send(
        R"(mutation { syncEvents(events: "[{\"number\": 1, \"key\": \"levelv2\", \"value\": 700, \"count\": 1}]") })");
    ann.Send(R"(mutation { teamCreate(name: "A", description: "", logo: "", team_type: "open", required_level: 0) })");
    // Days 0, 3, 6, 9 and 12: five rounds of requests. The answers are not compared, as the data
    // are wrong on purpose.
    for (int days = 0; days < 15; days += 3, Engine::SkipSteppedClock(3 * 86400))  // all events run in them
      for (const char* request : Requests) ann.Send(Engine::Format("{ {} }", request));
    // The next kind of mistake starts from good files.
    for (const auto& [name, file] : Files) Write(name, file);
  }
}

TEST_F(DataFilesTest, AFileThatIsMissingOrNoJsonIsNamed) {
  for (const auto& [name, file] : Files) {
    const std::filesystem::path path = Engine::AssetRoot() / "server" / (name + ".json");
    std::filesystem::remove(path);
    EXPECT_EQ(ErrorAtStart(), path.string() + ": there is no such file");
    // An object that is not closed. The stream is a temporary and closes at the end of this
    // statement, so the text is on the disk when the start reads it.
    std::ofstream(path) << "{";
    EXPECT_THAT(ErrorAtStart(), testing::StartsWith(path.string() + ": "));
    Write(name, file);
  }
}

TEST_F(DataFilesTest, TheGameGoesOnWithoutTheServerThatItBringsAlong) {
  // An object without players is refused at the start, which here happens inside the game and must
  // end in a reported error.
  Write("population", JsonValue::EmptyObject());
  World->Get<BuiltInServer>();
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("population.json: players: is missing")));
  // Owner and answer are declared before the request because the callback refers to both while the
  // world runs.
  const Engine::Tracked owner;
  std::optional<Engine::HttpAnswer> answer;
  Engine::Http::Current().Get(std::string(BuiltInServer::Address) + "/ping", 5,
                              {&owner, [&](const Engine::HttpAnswer& received) { answer = received; }});
  ASSERT_TRUE(World->RunUntil([&] { return answer.has_value(); }, 10));
  EXPECT_EQ(answer->Failure, Engine::HttpFailure::NotReached) << "as without a network";
}

TEST_F(DataFilesTest, WhoWasFurtherThanAShortenedVoyageCanGoOn) {
  Engine::Time::UseSteppedClock(CalendarDay(8));
  Player ann(*this);
  // The argument brings its own quotes, so that a score can follow the action in the same text.
  const auto ask = [&](const char* action) {
    return ann.Send(Engine::Format("{ winStreakAction(action: {}) }", action));
  };
  // Four points finish the first stage, and the second join begins the next one, hence step 2.
  for (const char* action : {R"("join")", R"("setScore", score: 4)", R"("getReward")", R"("join")"})
    EXPECT_EQ(ask(action)["statusCode"], 0);
  EXPECT_EQ(ask(R"("leaderboard")")["userStep"], 2);
  JsonValue& voyage = Files["streak_voyage"];
  // One stage is left while Ann's record says step 2. The restart reads the shorter file together
  // with that record, and the step must come down to the last stage there is.
  voyage.Set("stages", JsonValue::List{voyage["stages"].Items().front()});
  Write("streak_voyage", voyage);
  Restart();
  EXPECT_EQ(ask(R"("leaderboard")")["userStep"], 1);
}

}  // namespace
