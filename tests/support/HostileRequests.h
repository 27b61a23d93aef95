#pragma once
#include <string>
#include <vector>

#include "engine/base/Format.h"
#include "engine/data/JsonValue.h"

// A request that would harm a server without limits. The test sends each one, and the benchmark floods a server with
// them while somebody else plays.
struct HostileRequest {
  std::string Name;
  std::string Path = "/graphql";
  std::string Body;
  int Status = 200;
  std::string ErrorType = {};  // of the GraphQL response; empty if the request is carried out
};

inline std::vector<HostileRequest> HostileRequests(const std::string& playerId) {
  using Engine::JsonValue;
  using Members = JsonValue::Members;
  const auto query = [](const std::string& text, const JsonValue& variables = nullptr) {
    return ToText(Members{{"query", text}, {"variables", variables}});
  };
  const auto repeat = [](int count, auto part) {
    std::string text;
    for (int i = 0; i < count; ++i) text += part(i);
    return text;
  };
  const std::string large(900'000, 'x');
  const auto save = [&](const std::string& value) {
    return query("mutation P($r: AWSJSON!) { putSave(records: $r) }",
                 Members{{"r", ToText(Members{{"Big", Members{{"text", value}}}})}});
  };
  const auto push = [&](const char* field) { return query(Engine::Format("mutation { {} }", field)); };

  std::vector<HostileRequest> all{
      {.Name = "ManyArguments",
       .Body = query("{ getUserData(" + repeat(80'000, [](int i) { return Engine::Format("a{}:{} ", i, i); }) + ") }"),
       .ErrorType = "BadRequest"},
      {.Name = "OneVariableOften",
       .Body = query("{ getUserData(" + repeat(90, [](int i) { return Engine::Format("a{}:$v ", i); }) + ") }",
                     Members{{"v", large}}),
       .ErrorType = "BadRequest"},
      {.Name = "ManyFields",
       .Body = query("{ getTeamMessages { " + repeat(100'000, [](int) { return "items "; }) + "} }"),
       .ErrorType = "BadRequest"},
      {.Name = "LongList",
       .Body = query("{ getUserData(keys: [" + repeat(400'000, [](int) { return "1 "; }) + "]) }"),
       .ErrorType = "BadRequest"},
      {.Name = "DeepNesting",
       .Body = query("{ getUserData(keys: " + std::string(100'000, '[') + ") }"),
       .ErrorType = "BadRequest"},
      {.Name = "DeepJson", .Body = std::string(9'000, '['), .ErrorType = "BadRequest"},
      {.Name = "ManyValues",
       .Body = query("{ getUserData }", Members{{"v", JsonValue::List(400'000, 1)}}),
       .ErrorType = "TooLarge"},
      {.Name = "LongName",
       .Body = query("mutation N($n: String!) { setUsername(username: $n) }", Members{{"n", large}}),
       .ErrorType = "TooLarge"},
      {.Name = "ManyFriends",
       .Body = query("mutation F($f: [String]) { leaderboardAction(action: \"friendFBFriendListUpdate\", data: "
                     "{friendIDs: $f}) }",
                     Members{{"f", JsonValue::List(20'000, "somebody")}}),
       .ErrorType = "TooLarge"},
      {.Name = "ManyRecords",
       .Body = query("mutation P($r: AWSJSON!) { putSave(records: $r) }",
                     Members{{"r", "{" + repeat(60'000, [](int i) { return Engine::Format("\"{}\":{},", i, "{}"); }) +
                                       "\"end\":{}}"}}),
       .ErrorType = "TooLarge"},
      {.Name = "LowestTotal",  // of which a claim is taken that another device has reported
       .Body = query("mutation S($c: AWSJSON!) { syncEvents(events: \"[]\", counted: $c) }",
                     Members{{"c", R"({"last": {"a": 1, "b": 1}, "totals": {"b": {"coin": -9223372036854775808}},
                                   "claims": [{"claim": "gift", "device": "a", "key": "coin", "amount": 1},
                                              {"claim": "gift", "device": "b", "key": "coin", "amount": 1}]})"}})},
      {.Name = "ManyDevices",  // without changes, so that only their number is refused
       .Body = query("mutation S($c: AWSJSON!) { syncEvents(events: \"[]\", counted: $c) }",
                     Members{{"c", "{\"last\":{" + repeat(9'000, [](int i) { return Engine::Format("\"{}\":0,", i); }) +
                                       "\"end\":0}}"}}),
       .ErrorType = "TooLarge"},
      {.Name = "LargeSave", .Body = save(large), .ErrorType = "TooLarge"},
      {.Name = "SaveAgainAndAgain", .Body = save(large.substr(0, 400'000))},
      {.Name = "SaveOfManyCommas", .Body = save(repeat(20'000, [](int) { return ",\"\\"; }))},
      {.Name = "ReadTheSave", .Body = query("{ getSave(since: 0) }")},
      {.Name = "WrongPassword",
       .Path = "/sign-in",
       .Body = ToText(Members{{"user_id", playerId}, {"password", "guessed"}}),
       .Status = 401},
      {.Name = "LongPassword",
       .Path = "/sign-in",
       .Body = ToText(Members{{"user_id", playerId}, {"password", large}}),
       .Status = 413},
      {.Name = "SignUp", .Path = "/sign-up", .Body = "{}", .Status = 201},
      {.Name = "SignUpAgain", .Path = "/sign-up", .Body = R"({"secret": "known"})", .Status = 201},
      {.Name = "LargeEvent", .Path = "/analytics/stream", .Body = large, .Status = 413},
      {.Name = "Boards", .Body = push("leaderboardAction(action: \"playerLeaderboardWorld\", page: 1)")},
      {.Name = "SearchTeams", .Body = push("getTeamSearch(s: \"\")")},
      {.Name = "SuggestTeams", .Body = push("getTeamSuggest(required_level: 2147483647)")},
  };
  // More than the game can yield in any time.
  for (const char* field :
       {"teamProgressiveEventSetPin(pin: 2147483647)", "teamBattleSetMap(map: 2147483647)",
        "badgeRaceAction(action: \"setBadge\", badge: 2147483647)", "levelRaceAction(action: \"setScore\", score: -1)",
        "endlessLeagueAction(action: \"setScore\", score: 2147483647)"})
    all.push_back({.Name = std::string(field, strchr(field, '(')), .Body = push(field), .ErrorType = "BadRequest"});
  return all;
}
