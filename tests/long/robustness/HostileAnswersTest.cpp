// KNOTWELL_OPERATIONS=A,B changes only the answers of these operations.
#include <iostream>
#include <set>

#include "engine/base/Text.h"
#include "long/robustness/CrashReporter.h"
#include "long/robustness/RandomPlayer.h"
#include "player/GlobalSaveData.h"
#include "social/teams/TeamManager.h"

namespace {

using Engine::JsonValue;

// The same list or object with other parts.
template <class F>
JsonValue WithParts(const JsonValue& value, F change) {
  // A value that is neither a list nor an object comes back unchanged, which ends the recursion of
  // the functions below.
  JsonValue::List items;
  for (const JsonValue& item : value.Items()) items.push_back(change(item));
  JsonValue::Members members;
  for (const auto& [name, part] : value.Object()) members.push_back({name, change(part)});
  return value.IsList() ? JsonValue(items) : value.IsObject() ? JsonValue(members) : value;
}

// Numbers at any depth are replaced, but digits in texts stay: with -1, {"a": 5, "b": "5"} becomes
// {"a": -1, "b": "5"}.
JsonValue WithNumbers(const JsonValue& value, std::int64_t number) {
  if (value.AsWhole() || value.AsReal()) return number;
  return WithParts(value, [&](const JsonValue& part) { return WithNumbers(part, number); });
}

// Also those in texts, such as balances. The status stays, so that the game uses the answer.
JsonValue WithAmounts(const JsonValue& value, std::int64_t amount) {
  const std::string* text = value.AsText();
  // Only a text made wholly of digits counts as an amount: "250" is replaced, "1.5" is not. An
  // empty text would pass the search too, so it is excluded separately.
  if (text && !text->empty() && text->find_first_not_of("0123456789") == text->npos) return std::to_string(amount);
  if (value.AsWhole() || value.AsReal()) return amount;
  JsonValue changed = WithParts(value, [&](const JsonValue& part) { return WithAmounts(part, amount); });
  // The recursion has replaced the status like other numbers, so the old one is put back. Nested
  // objects pass through here too and keep theirs.
  if (const JsonValue* status = value.Find("statusCode")) changed.Set("statusCode", *status);
  return changed;
}

// The first few texts are a megabyte long.
JsonValue WithLongTexts(const JsonValue& value, int&& left) {
  // One counter is shared by reference through the whole recursion; std::move only lets it bind
  // again. It goes down for texts alone, so with 3 the first three texts met grow.
  if (value.IsText() && left-- > 0) return std::string(1 << 20, 'W');
  return WithParts(value, [&](const JsonValue& part) { return WithLongTexts(part, std::move(left)); });
}

// The first list has ten thousand rows.
JsonValue WithManyRows(const JsonValue& value, bool&& isDone) {
  // An empty list has no row to repeat and would make the remainder below divide by zero. The
  // shared flag lets only the first filled list grow.
  if (!value.IsList() || value.Size() == 0 || isDone)
    return WithParts(value, [&](const JsonValue& part) { return WithManyRows(part, std::move(isDone)); });
  isDone = true;
  JsonValue::List rows;
  while (rows.size() < 10'000) rows.push_back(value.Items()[rows.size() % value.Size()]);
  return rows;
}

// WithParts applies this to the direct parts only: {"a": "x", "b": [1]} becomes {"a": 7, "b":
// "seven"}.
JsonValue OfAnotherType(const JsonValue& value) { return value.IsText() ? JsonValue(7) : JsonValue("seven"); }

struct Hostility {
  const char* Name;
  JsonValue (*Change)(const JsonValue& data);
};
constexpr Hostility Hostilities[] = {
    {"Nothing", [](const JsonValue&) { return JsonValue(); }},
    {"AnEmptyObject", [](const JsonValue&) { return JsonValue::EmptyObject(); }},
    {"Nonsense", [](const JsonValue&) { return JsonValue("\"]}"); }},
    {"OtherTypes", [](const JsonValue& data) { return WithParts(data, OfAnotherType); }},
    {"MissingParts",
     [](const JsonValue& data) { return WithParts(data, [](const JsonValue&) { return JsonValue(); }); }},
    {"Zeros", [](const JsonValue& data) { return WithNumbers(data, 0); }},
    {"NegativeNumbers", [](const JsonValue& data) { return WithNumbers(data, -1); }},
    {"HugeNumbers", [](const JsonValue& data) { return WithNumbers(data, std::numeric_limits<int>::max()); }},
    {"NegativeAmounts", [](const JsonValue& data) { return WithAmounts(data, -1); }},
    {"HugeAmounts", [](const JsonValue& data) { return WithAmounts(data, std::numeric_limits<int>::max()); }},
    {"HugestAmounts",
     [](const JsonValue& data) { return WithAmounts(data, std::numeric_limits<std::int64_t>::max()); }},
    {"LongTexts", [](const JsonValue& data) { return WithLongTexts(data, 3); }},
    {"ManyRows", [](const JsonValue& data) { return WithManyRows(data, false); }},
};

class HostileAnswersTest : public RandomPlayer, public testing::WithParamInterface<Hostility> {
 protected:
  // Steady weather gives ChangeWeather a weight of zero in ActOnce, so no random fault gets in the
  // way of the changed answers.
  HostileAnswersTest() { IsWeatherSteady = true; }

  // In a team there are more operations, and live messages.
  void JoinTeam() {
    TeamManager& teams = *TeamManager::Instance();
    teams.UpdateSuggestedTeamData();
    Run(3);
    for (const auto& team : teams.SuggestedTeamDatas()) {
      if (TeamManager::MyPlayerTeamData()) return;
      if (team->isOpen) teams.JoinTeam(team);
      Run(3);
    }
  }

  // Plays for a while and visits what the game offers.
  void Play() {
    // These are indexes into the table in OtherPlayer::Act. While the mate has no token, any of
    // them only signs him up, so the sign-up takes the first turn.
    enum { SignUpOrSetName, Join = 2, AskForLives, Greet };
    for (const int action : {SignUpOrSetName, Join, AskForLives, Greet}) {
      Mate.Act(action);
      Run(0.3);
    }
    for (const char* tab : {"tab0", "tab1", "tab3", "tab4"}) {
      ASSERT_TRUE(GoHome()) << LastActions();
      for (const Target& target : FindTargets())
        if (target.Path.ends_with(tab)) Tap(target.Point);
      for (int i = 0; i < 6; ++i) ActOnce();
    }
    ASSERT_TRUE(GoIntoLevel()) << LastActions();
    if (IsPlayersTurn()) Do("debug win");
    Run(6);
    ASSERT_TRUE(GoHome()) << LastActions();
    for (int i = 0; i < 12; ++i) ActOnce();
  }

  // The server still sends answers while the test is torn down.
  std::map<std::string, int> Changes;  // by operation
  std::string Attacked;
  OtherPlayer Mate;
};

// A first session with unchanged answers collects the names of the operations in Changes. Then
// each operation is attacked in a session of its own. Operations that first turn up during an
// attack are added and get their turn later, until none is left untried.
TEST_P(HostileAnswersTest, TheGameGoesOn) {
  using namespace std::chrono_literals;
  const Hostility& hostility = GetParam();
  const char* chosen = std::getenv("KNOTWELL_OPERATIONS");
  FrameSeconds = 0.1f;
  Seed(1);
  Time::UseSteppedClock(std::chrono::sys_days(2026y / 3 / 5) + 12h);
  ASSERT_NO_FATAL_FAILURE(CreateSave({.Level = 260, .Gold = 20'000, .Stars = 20, .WinStreak = 3}));

  Weather->Change = [this, &hostility](const std::string& operation, JsonValue& result) {
    // Counting comes before the comparison, so the count of the attacked operation also tells
    // whether a changed answer has gone out.
    ++Changes[operation];
    if (operation != Attacked) return;
    JsonValue data;
    std::string error;
    // Some results are JSON packed into a text. The change has to work on the unpacked data, as
    // WithParts would return the text as it is; afterwards the data is packed again.
    const bool isJsonText = result.IsText() && ParseJson(*result.AsText(), data, error);
    result = isJsonText ? JsonValue(ToText(hostility.Change(data))) : hostility.Change(result);
  };
  ASSERT_TRUE(Launch());
  JoinTeam();
  EXPECT_TRUE(TeamManager::MyPlayerTeamData());
  Play();
  std::set<std::string> tried;
  while (true) {
    // The search starts anew each time because play adds operations. The commas around both sides
    // make a chosen name match as a whole.
    const auto next = std::find_if(Changes.begin(), Changes.end(), [&](const auto& change) {
      return !tried.contains(change.first) &&
             (!chosen || Format(",{},", chosen).find("," + change.first + ",") != std::string::npos);
    });
    if (next == Changes.end()) break;
    // Set before the restart, so that the answers during loading are changed too.
    Attacked = next->first;
    tried.insert(Attacked);
    const std::string name = Format("{} from {}", hostility.Name, Attacked);
    const CrashReporter reporter(name);
    SCOPED_TRACE(name);
    const int level = GlobalSaveData::Level(), before = Changes[Attacked];
    Close();
    ASSERT_TRUE(Launch());
    // If the launch alone has brought a changed answer, no round is played. An operation that does
    // not come up is given up after three rounds.
    for (int round = 0; round < 3 && Changes[Attacked] == before; ++round) ASSERT_NO_FATAL_FAILURE(Play());
    EXPECT_GE(GlobalSaveData::Level(), level);
    EXPECT_TRUE(NoBalanceIsNegative()) << LastActions();
    for (const std::string& error : TakeOwnErrors()) ADD_FAILURE() << error.substr(0, 300) << LastActions();
  }
  std::cout << hostility.Name << ": " << tried.size() << " operations tried\n";
}

INSTANTIATE_TEST_SUITE_P(Answers, HostileAnswersTest, testing::ValuesIn(Hostilities),
                         [](const auto& info) { return std::string(info.param.Name); });

}  // namespace
