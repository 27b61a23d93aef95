// News, offers, refused words and what can be asked without signing in.
#include <map>
#include <set>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/frame/SteppedClock.h"
#include "server/core/Data.h"
#include "server/players/WordFilter.h"
#include "support/ServerTest.h"

using Engine::JsonValue;
using Members = JsonValue::Members;

namespace {

class ContentTest : public ServerTest {
 protected:
  // Sends the level as a synced event. The tests call it halfway, to compare a beginner with an
  // advanced player.
  void ReachLevel100() {
    Ann.Send("mutation SyncEvents($events: AWSJSON!) { syncEvents(events: $events) }",
             Members{{"events", R"([{"number": 1, "key": "levelv2", "value": 100, "count": 1}])"}});
  }

  // Made after the base class, so the server that the player needs is there already.
  Player Ann{*this};
};

TEST_F(ContentTest, NewsAppearOneAfterTheOther) {
  const auto news = [this] {
    return Ann.Send("query getInGameAnnouncement($lang: String!) { getInGameAnnouncement(lang :$lang) }",
                    Members{{"lang", "DE"}});
  };
  // News must be there from the start, and 30 days later there must be more of them.
  const std::size_t first = news().Size();
  ASSERT_GE(first, 1u);
  EXPECT_FALSE(news().Items().front()["title"].AsText()->empty());
  Engine::SkipSteppedClock(30 * 24 * 3600);
  EXPECT_GT(news().Size(), first);
}

TEST_F(ContentTest, OffersAreThoseOfTheAskedPlacements) {
  const auto offers = [this](const char* placements) {
    return Ann.Send("query GetIapInfo($placements: String!) { getIapInfo(placements: $placements) }",
                    Members{{"placements", placements}})["offerList"];
  };
  EXPECT_EQ(offers("rescue_offers,multi_offers").Size(), 2u);
  EXPECT_EQ(offers("unknown").Size(), 0u);

  // Asks anew at each call, because level and clock change in between. The result is returned by
  // value and so outlives the answer from which it was taken.
  const auto limited = [&] { return offers("limited_offers").Items().front()["items"].Items().front()["iapData"]; };
  EXPECT_EQ(limited()["isActive"], false) << "a beginner";
  ReachLevel100();
  // An offer that can be bought has no isActive member at all, rather than one that is true.
  EXPECT_TRUE(limited()["isActive"].IsNull());
  // Keeps the id of this day, since the offer must have another id a day later.
  const JsonValue today = limited()["id"];
  Engine::SkipSteppedClock(24 * 3600);
  EXPECT_NE(limited()["id"], today);
}

TEST_F(ContentTest, BundlesAndChainsTakeTurnsAndSellWhatTheStoreKnows) {
  // The whole catalogue as text, to be searched below for keys in the form in which ToText writes
  // them, without a space after the colon.
  const std::string catalogue = Engine::ToText(Server::DataFile("../store/Catalogue"));
  // The two operations differ in their names for the offer and for its parts, so the loops take
  // the names from here.
  const struct {
    const char *Operation, *Offer, *Parts;
  } cases[] = {{"multiBundleOfferAction", "multiBundleOffer", "offerList"},
               {"chainRewardAction", "chainReward", "chainRewards"}};
  // The ids that were on sale, by the member name of the offer.
  std::map<std::string, std::set<std::string>> seen;
  const auto ask = [&](const char* operation) {
    return Ann.Send(Engine::Format("mutation {0}($action: String!) { {0}(action: $action) }", operation),
                    Members{{"action", "info"}});
  };
  // The clock moves on after both operations were asked, so a beginner is refused on 14 days in a
  // row, whichever offer has its turn.
  for (int day = 0; day < 14; ++day, Engine::SkipSteppedClock(24 * 3600))
    for (const auto& each : cases) EXPECT_EQ(ask(each.Operation)["statusCode"], 1) << "a beginner";
  EXPECT_EQ(ask("chainRewardAction")["eventMinLevel"], 25);
  ReachLevel100();
  for (int day = 0; day < 28; ++day, Engine::SkipSteppedClock(24 * 3600))
    for (const auto& each : cases) {
      const JsonValue answer = ask(each.Operation);
      // The offers take turns, so a day on which this one is not running is passed over.
      if (answer["statusCode"] != 0) continue;
      const JsonValue& offer = answer[each.Offer];
      seen[each.Offer].insert(*offer["id"].AsText());
      // A part without an android_key, such as one that is not sold, is skipped. A key that is
      // there must be in the catalogue, or the store could not sell it.
      for (const JsonValue& part : offer[each.Parts].Items())
        if (const std::string* product = part["iapKeyData"]["android_key"].AsText())
          EXPECT_THAT(catalogue, testing::HasSubstr("\"android_key\":\"" + *product + "\""));
    }
  // Four weeks must bring at least two different offers of each kind, or nothing would take turns.
  EXPECT_GE(seen["multiBundleOffer"].size(), 2u);
  EXPECT_GE(seen["chainReward"].size(), 2u);
}

TEST_F(ContentTest, RefusedWordsAreFoundInEveryDisguise) {
  // Capitals, a digit in place of a letter and a dot in front do not hide the word.
  for (const char* text : {"asshole", "You ASSHOLE!", "4ssh0le", "x.asshole"})
    EXPECT_THROW(Server::CheckWords(text), Server::Refusal) << text;
  // "Grass" and "Assam" contain the beginning of a refused word and must still pass.
  for (const char* text : {"", "Grass", "classic Assam tea", "Zoë 12"})
    EXPECT_NO_THROW(Server::CheckWords(text)) << text;
  // The same check reached through a request: the refusal arrives as an error type and not as an
  // exception.
  Ann.Send("mutation { setUsername(username: \"Shit\") }");
  EXPECT_EQ(Ann.ErrorType, "1061");
  // The spaces in front are dropped before counting, and characters are counted, not bytes: "Zoë
  // Z" has 5 characters but 6 bytes in UTF-8.
  EXPECT_EQ(Server::CutText("  Zoë Zoë Zoë ", 5), "Zoë Z");
}

TEST_F(ContentTest, AnybodyMayAskForTheRegion) {
  // Asks without a token or a player.
  const auto get = [this](const char* path) {
    return Backend->Answer({.Address = std::string("http://server") + path}).Answer;
  };
  EXPECT_EQ(get("/ping?m=abc").Status, 204);
  EXPECT_THAT(get("/gdpr").Body, testing::HasSubstr("countryCode"));
  EXPECT_EQ(get("/unknown").Status, 404);

  EXPECT_EQ(get("/remote-config").Body, "{}");
  // The text after the name is the value with its spaces, as in "1, 2". A name without a value
  // removes the entry, so WinStreakActive is gone at the end.
  for (const char* command : {"remote WinStreakActive true", "remote Gifts 1, 2", "remote WinStreakActive"})
    Backend->RunCommand(command);
  EXPECT_EQ(get("/remote-config").Body, R"({"Gifts":"1, 2"})");
}

TEST_F(ContentTest, EveryDataFileCanBeRead) {
  for (const std::string& path : Engine::ListAssets(Engine::AssetRoot() / "server", "", ".json"))
    EXPECT_TRUE(Server::DataFile(path).IsObject()) << path;
}

TEST_F(ContentTest, AtMostThreeEventsBeginOnOneDay) {
  const Engine::DateTime begin = std::chrono::sys_days(std::chrono::year(2026) / 1 / 5);
  Server::Call call = Backend->NewCall({}, {});
  // The names of the events by the day on which they begin. An event of several days reports the
  // same start on each of them, and the set keeps its name once.
  std::map<Engine::DateTime, std::set<std::string>> beginnings;
  for (const std::string& name : Engine::ListAssets(Engine::AssetRoot() / "server", "", ".json")) {
    // Files without a schedule are no events and have no runs.
    if (!Server::DataFile(name).Find("schedule")) continue;
    for (int day = 0; day < 90; ++day)
      beginnings[Server::CurrentRun(call.Records, name, begin + std::chrono::days(day)).Start].insert(name);
  }
  for (const auto& [date, events] : beginnings) EXPECT_LE(events.size(), 3u) << testing::PrintToString(events);
}

}  // namespace
