/*
 * Checks how saves get their revisions and which records a device gets back. A put stores records
 * and answers with the new revision; a get names the revision the device knows and receives only
 * what changed after it. A put can also name the revision it follows, and is refused if the server
 * has moved on.
 */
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
            R"({"statusCode":0,"revision":1})");
  // Only the level differs here. The name is not sent but must survive, and Gold, being unchanged,
  // must be missing from the answer to revision 1 below.
  EXPECT_EQ(put(R"({"Level": {"level": "13"}, "Gold": {"gold": "5"}})"), R"({"statusCode":0,"revision":2})");
  EXPECT_EQ(put(R"({"Gold": {"gold": "5"}})"), R"({"statusCode":0,"revision":3})") << "or the game would miss others";
  Restart();
  EXPECT_EQ(get(ann, 1), R"({"revision":3,"records":{"Level":{"level":"13","name":"\"Ann\""}}})");
  EXPECT_EQ(get(ann, 2), R"({"revision":3,"records":{}})");
  EXPECT_EQ(get(bob, 0), R"({"revision":0,"records":{}})");
}

// A device knows a higher revision than a server that was restored from a backup.
TEST_F(SavesTest, ARevisionThatNoDeviceCanKnowIsRefused) {
  Player ann(*this);
  const auto put = [&](std::int64_t after) {
    return ann.Send("mutation P($a: Int) { putSave(records: \"{}\", after: $a) }", JsonValue::Members{{"a", after}});
  };
  EXPECT_EQ(put(50'000)["revision"], 50'001);
  EXPECT_EQ(put(50'000)["statusCode"], 1409) << "another device has to load what this one has stored";
  put(1'000'000'000'000);
  EXPECT_EQ(ann.ErrorType, "BadRequest");
  // The refused puts have left the revision at 50,001.
  EXPECT_EQ(put(50'001)["revision"], 50'002);
}

}  // namespace
