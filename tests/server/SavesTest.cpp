#include "support/ServerTest.h"

using Engine::JsonValue;
using SavesTest = ServerTest;

namespace {

TEST_F(SavesTest, OnlyNewerRecordsAreSentBack) {
  Player ann(*this), bob(*this);
  const auto put = [&](const char* records) {
    return Engine::ToText(ann.Send("mutation PutSave($records: AWSJSON!) { putSave(records: $records) }",
                                   JsonValue::Members{{"records", records}}));
  };
  const auto get = [](Player& player, int since) {
    return Engine::ToText(
        player.Send("query GetSave($since: Int!) { getSave(since: $since) }", JsonValue::Members{{"since", since}}));
  };
  EXPECT_EQ(put(R"({"Level": {"level": "12", "name": "\"Ann\""}, "Gold": {"gold": "5"}})"),
            R"({"statusCode":0,"revision":1})")
      << "a game counts its own requests";
  EXPECT_EQ(put(R"({"Level": {"level": "13"}, "Gold": {"gold": "5"}})"), R"({"statusCode":0,"revision":2})");
  Restart();
  EXPECT_EQ(get(ann, 1), R"({"revision":2,"records":{"Level":{"level":"13","name":"\"Ann\""}}})");
  EXPECT_EQ(get(ann, 2), R"({"revision":2,"records":{}})");
  EXPECT_EQ(get(bob, 0), R"({"revision":0,"records":{}})");
}

}  // namespace
