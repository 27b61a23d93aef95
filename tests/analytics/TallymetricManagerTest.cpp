/*
 * Checks the analytics manager on both sides of its platform interface. With the modules taken
 * away it falls back to a dummy that logs each call, and the tests read those lines. With a module
 * present the recorded analytics capture the finished records, which are compared with the
 * expected JSON. A record that can't be written has to end in one logged error without disturbing
 * the others.
 */
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/tallymetric/DummyTallymetricPlatform.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "support/GameTest.h"
#include "support/RecordedAnalytics.h"

using namespace TallymetricData;
using testing::ElementsAre;
using testing::EndsWith;

namespace {

// Runs without an analytics module and collects the dummy's debug lines.
class DummyPlatformTest : public GameTest {
 protected:
  using Modules = Engine::Kinds<TallymetricPlatformBase>;
  ~DummyPlatformTest() override {
    // The listener writes to Lines through this, so it must be gone before the members are
    // destroyed. The destructor body runs before that happens.
    Log::RemoveListener(_listener);
    SDKLog::LogLevel = _logLevel;
    Modules::All() = _modules;
  }

  std::vector<std::string> Lines;

 private:
  // Emptied while the fixture is built, before a test body asks for the manager, because the
  // manager turns into a dummy when it finds no module.
  const std::vector<Modules::Kind> _modules = std::exchange(Modules::All(), {});
  const SDKLog::Level _logLevel = std::exchange(SDKLog::LogLevel, SDKLog::Level::Debug);
  // Declared after Lines, so the list already exists when the first line can arrive.
  const int _listener = Log::AddListener([this](Engine::LogLevel, const std::string& line) {
    if (line.find("Dummy ") != std::string::npos) Lines.push_back(line);
  });
};

TEST_F(DummyPlatformTest, WithoutAModuleCallsAreLogged) {
  TallymetricManager& manager = MarketingSDK::Tallymetric();
  EXPECT_TRUE(manager.IsDummy());
  manager.SendClickEvent("main_menu", "play");
  manager.SendEvent(LogData("ping"));
  manager.SendIAPEvent("Gold", "gold_1", "Consumable", 1.99, "secret", "EUR", 2.5, std::nullopt, "store");
  // The receipt "secret" must not appear in the log, which shows "(receipt)" in its place. The
  // missing optional leaves an empty place between two commas.
  EXPECT_THAT(Lines,
              ElementsAre(EndsWith("Dummy SendClickEvent triggered with main_menu, play params. | SendClickEvent"),
                          testing::HasSubstr(R"("log_type":"ping")"),
                          testing::HasSubstr("Consumable, 1.99, (receipt), EUR, 2.5, , store params.")));
}

TEST_F(DummyPlatformTest, ConsentChangesAreForwardedOnlyAfterInitialize) {
  TallymetricManager& manager = MarketingSDK::Tallymetric();
  // This early call leaves no line. The expected two lines come from Initialize and from the call
  // after it.
  manager.OnDataSharableChanged({});
  EXPECT_FALSE(manager.IsInitialized());
  manager.Initialize({}, true, {});
  EXPECT_TRUE(manager.IsInitialized());
  manager.OnDataSharableChanged({});
  EXPECT_THAT(Lines, ElementsAre(EndsWith("| Initialize"), EndsWith("| DataSharableChanged")));
}

using TallymetricManagerTest = GameTest;

TEST_F(TallymetricManagerTest, EachOperationBecomesItsRecord) {
  RecordedAnalytics analytics;
  TallymetricManager& manager = MarketingSDK::Tallymetric();
  EXPECT_FALSE(manager.IsDummy());
  // Expects exactly one record of that name and compares it whole, so an additional key fails too.
  // Clearing afterwards lets the next operation start from an empty recording.
  const auto expectSent = [&](const char* name, const char* json) {
    EXPECT_THAT(analytics.Named(name), ElementsAre(ParsedJson(json)));
    analytics.Clear();
  };
  // The expected record has no key for the empty optional at the end. That differs from field to
  // field: install_source and reason further down are written as null.
  manager.SendLevelEvent(3, 4, "DL4", "run", 0.1f, ProgressType::Halt, std::nullopt);
  expectSent("level", R"({"old_level": 3, "new_level": 4, "level_id": "DL4", "level_session_id": "run",
                          "level_time": 0.1, "progress_type": "halt"})");
  manager.SendAdImpressionEvent("moves", AdType::AppOpen, 1.5, "usd", "net", "spot", "store");
  expectSent("ad_impression", R"({"ad_name": "moves", "ad_type": "appopen", "cpm": 1.5, "cpm_currency": "usd",
                                  "network": "net", "placement_id": "spot", "screen_name": "store"})");
  manager.SendGameEventEvent(9, "journey_pass", 1, "iap", 2, "finish", "level", 30, 4);
  expectSent("event", R"({"event_id": 9, "event_type": "journey_pass", "join_count": 1, "join_type": "iap",
      "mission_id": 2, "mission_status": "finish", "mission_type": "level", "total_missions": 30,
      "claimed_missions": 4})");

  // The sign-up record takes client_ip from this static value, not from an argument. The old
  // address is put back once the session event is sent.
  const std::string address = std::exchange(DeviceUtils::IPAddress, "192.0.2.1");
  manager.SendSignUpEvent(true, "token");
  expectSent("sign_up", R"({"client_ip": "192.0.2.1", "is_referred": true, "reference_token": "token"})");
  const Identifications ids(AttributionInfo{.Id = "a", .NetworkName = "net"}, "social", "game",
                            MediationInfo{.Id = "m"}, "install", "login", "push");
  manager.SendSessionEvent(ids, true, "n1", true, false, true, "TUR", "Ada", std::nullopt);
  DeviceUtils::IPAddress = address;
  // The country arrives as "TUR" and is recorded as "tu", two letters in lower case. The two ids
  // with details become lists of one object, in which a missing name reads "unknown", while the
  // plain ids stay strings.
  EXPECT_THAT(analytics.Named("session"), ElementsAre(HasMembers(R"({"identifications": {
        "attribution_id": [{"name": "unknown", "id": "a", "network_name": "net", "campaign_name": "",
                            "ad_set_name": "", "ad_name": "", "is_organic": false}],
        "facebook_id": "social", "firebase_installation_uuid": "install", "game_analyst_id": "game",
        "mediation_id": [{"name": "unknown", "id": "m"}], "store_login_id": "login", "firebase_messaging_uuid": "push"},
      "is_notification_login": true, "notification_id": "n1", "country": "tu", "is_gdpr_country": true, "gdpr": false,
      "cmp": true, "att_status": "not_determined", "username": "Ada", "install_source": null})")));
  // Ids that were not given are left out altogether, so an empty set has no keys at all.
  EXPECT_EQ(Engine::WriteJson(Identifications()), "{}");

  manager.SendEvent(LogData("ping"));
  expectSent("log", R"({"log_type": "ping"})");
  // The data of a log event is nested under "message", next to its log_type. The empty optional
  // before "first" leaves no key.
  manager.SendAdErrorEvent("ad_error", AdErrorMessageData("no_fill", 3, AdType::Rewarded, "moves", "net", {}, "first"));
  expectSent("log", R"({"log_type": "ad_error", "message": {"ad_type": "rewarded", "ad_name": "moves", "network": "net",
                        "instance_name": "first", "ad_error_name": "no_fill", "ad_error_code": 3}})");
  manager.SendEvent(
      LogData("ad_success", AdSuccessMessageData("shown", AdType::Banner, "top", "store", 2, "usd", {}, "id", {})));
  expectSent("log", R"({"log_type": "ad_success", "message": {"ad_type": "banner", "ad_name": "top",
      "screen_name": "store", "instance_id": "id", "ad_success_name": "shown", "cpm": 2, "cpm_currency": "usd"}})");
  manager.SendAudioAdMissedOpportunityEvent(
      "audio_ad_missed", AudioAdMissedOpportunityMessageData("radio", AdType::Rewarded, "net", "spot", "store", {}));
  expectSent("log", R"({"log_type": "audio_ad_missed", "message": {"ad_name": "radio", "ad_type": "rewarded",
                        "network": "net", "placement_id": "spot", "screen_name": "store", "reason": null}})");
}

TEST_F(TallymetricManagerTest, ABrokenEventIsLoggedAndDropped) {
  RecordedAnalytics analytics;
  MarketingSDK::Tallymetric().SendErrorEvent("error", ErrorMessageData("io", 1, "store", {}, {}));
  // The value 7 has no text to be written as. The error names the path of the field,
  // message.ad_type, and the record is dropped whole, so only the error event before it is found
  // under "log".
  MarketingSDK::Tallymetric().SendAdErrorEvent(
      "ad_error", AdErrorMessageData("no_fill", 3, static_cast<AdType>(7), "moves", {}, {}, {}));
  EXPECT_THAT(analytics.Named("log"), ElementsAre(HasMembers(R"({"log_type": "error"})")));
  EXPECT_THAT(TakeErrors(),
              ElementsAre(EndsWith("Cannot marshal type AdType - path: message.ad_type | GenerateEvent")));
}

}  // namespace
