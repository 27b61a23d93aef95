/*
 * Checks the analytics events that TallymetricEventHelper sends, member by member. The fixture
 * puts known balances into the global saves, initializes the helper from them and empties the
 * recorder. Tests then change a save or call a Send method and compare what RecordedAnalytics has
 * caught. Most checks go through ExpectSent, which demands a single event and clears the recorder,
 * so each step in a test must be checked before the next one sends. User data lives in the helper
 * between events, and some of it changes only through its Update methods.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/device/ProductStore.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/records/EconomyRecords.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"
#include "support/GameTest.h"
#include "support/RecordedAnalytics.h"

using testing::ElementsAre;

namespace {

class EventHelperTest : public GameTest {
 protected:
  using Helper = TallymetricEventHelper;

  // The saves are filled before Initialize, so that the helper starts from 900 gold, 2 stars,
  // level 4 and 3 hearts. Clearing afterwards keeps events of the setup out of the first check.
  EventHelperTest() {
    GlobalSaveData::_playerGold = 900;
    GlobalSaveData::_playerStar = 2;
    GlobalSaveData::_level = 4;
    PlayerHealthSaveData::_playerHealth = 3;
    Helper::Initialize();
    Analytics.Clear();
  }
  // The league state is static and would otherwise make the events of later tests endless ones.
  ~EventHelperTest() override {
    EndlessLeagueSaveData::_hasJoinedEndlessLeague = false;
    EndlessLeagueSaveData::_savedEndlessLeagueData = nullptr;
  }

  // Checks the only event since the last check.
  void ExpectSent(const char* name, const char* userData, const char* members) {
    // A failed assertion leaves this method before Clear, so the event stays recorded and the
    // following checks of the same test fail too. Look at the first failure.
    ASSERT_THAT(Analytics.Names(), ElementsAre(name));
    EXPECT_EQ(Analytics.Envelopes[0]["user_data_app_name"], userData) << name;
    // Compares just the members listed, so a test can name the few it is about. A listed null
    // stands for a value the event does not have.
    EXPECT_THAT(Analytics.Named(name)[0], HasMembers(members));
    Analytics.Clear();
  }

  // Names of the two sets of user data. The full one includes balances such as gold; the lite one
  // has none of them but still carries level and experience.
  static constexpr const char *Full = "knotwell", *Lite = "knotwell_lite";
  const DiffInfo Bought{DiffReason::store_iap, DiffReasonAction::buy};
  RecordedAnalytics Analytics;
};

// Compares the whole event, so a member too many fails as well. The last_value is the balance
// before the change and the gold entry the one after it: 900 - 100 = 800.
TEST_F(EventHelperTest, AnEconomyEventCarriesTheNewBalancesAndLeavesOutEmptyIds) {
  GlobalSaveData::DecreaseGold(100, DiffInfo{DiffReason::out_of_move, DiffReasonAction::purchase_move_count}, false);
  EXPECT_THAT(Analytics.Named("diff"), ElementsAre(ParsedJson(R"({
      "item_id": "gold", "item_type": "currency", "item_amount": -100, "reason": "out_of_move",
      "reason_action": "purchase_move_count", "last_value": 900, "diff_type": "sink", "network_reachability": "wifi",
      "is_endless": false, "gold": {"currency_name": "gold", "currency_amount": 800},
      "star": {"currency_name": "star", "currency_amount": 2},
      "heart": {"property_name": "heart", "property_amount": 3},
      "level": {"property_name": "level", "property_amount": 4},
      "experience": {"property_name": "experience", "property_amount": 0}})")));
}

TEST_F(EventHelperTest, TheEconomyCheckNoticesABalanceThatChangedWithoutAnEvent) {
  GlobalSaveData::IncreaseGold(50, Bought, false);
  EXPECT_TRUE(Analytics.EconomyAddsUp());
  // Bypasses the methods that send events. The balance rises from 2 to 3 with no event to explain
  // it, while the 50 gold above were matched by theirs.
  ++GlobalSaveData::_playerStar;
  EXPECT_STREQ(Analytics.EconomyAddsUp().message(), "\nstar went from 2 to 3, but its events add up to 0");
}

TEST_F(EventHelperTest, LaterEventsCarryUpdatedUserData) {
  // While health is unlimited the heart amount is sent as 999 in place of the real count.
  PlayerHealthSaveData::AddUnlimitedHealthDurationInMinutes(1, Bought, false);
  ExpectSent("diff", Full, R"({"heart": {"property_name": "heart", "property_amount": 999}})");
  // One second longer than the minute bought, so the next event shows 3 hearts again. The end of
  // the period must not send an event itself, or ExpectSent would find two.
  World->Run(61);
  GlobalSaveData::IncreaseStar(1, Bought, false);
  ExpectSent("diff", Full, R"({"heart": {"property_name": "heart", "property_amount": 3},
                               "star": {"currency_name": "star", "currency_amount": 3}})");

  // Writes the save and hands the same value to the helper, whose user data is updated by this
  // call. The help desk's level field must follow, as text.
  Helper::UpdateUserDataLevel(GlobalSaveData::_level = 5);
  Helper::UpdateUserDataExperience(40);
  Engine::DeviceState::Current().network = Engine::Reachability::None;
  Helper::SendClickEvent(GameScreenNames::LevelRacePopup, ClickButtonNames::ClaimIAP);
  ExpectSent("click", Lite, R"({"screen_name": "zeppelin_race_popup", "button_name": "claim_iap", "gold": null,
      "network_reachability": "not_reachable", "level": {"property_name": "level", "property_amount": 5},
      "experience": {"property_name": "experience", "property_amount": 40}})");
  EXPECT_EQ(MarketingSDK::HelpDesk().Fields().at("level").Value, "5");
}

TEST_F(EventHelperTest, EndlessLeagueValuesAreSentOnlyInsideTheLeague) {
  // Outside the league the call is dropped without an event.
  Helper::SendEndlessLeagueLogEvent("EL1", 1, 12, 7);
  EXPECT_THAT(Analytics.Envelopes, testing::IsEmpty());

  EndlessLeagueSaveData::_hasJoinedEndlessLeague = true;
  EndlessLeagueSaveData::_savedEndlessLeagueData =
      std::make_shared<EndlessLeagueData>(EndlessLeagueData{.seasonID = 6});
  GlobalSaveData::_endlessLeagueLevelIndex = 13;
  // Takes the season and level index from the saves, so these must be set first. The total_score
  // of 0 in the user data comes from the saved league data, whereas the 12 inside the message is
  // the argument of the call.
  Helper::UpdateUserDataEndlessLeagueInfo();
  Helper::SendEndlessLeagueLogEvent("EL1", 1, 12, 7);
  ExpectSent("log", Lite, R"({"log_type": "endless_league", "message": {"endless_league_season_id": 6,
        "endless_league_league_id": 0, "endless_league_group_id": "0", "level_id": "EL1", "score": 1,
        "total_score": 12, "current_ranking": 7},
      "is_endless": true, "endless_league_season_id": 6, "total_score": 0, "endless_league_level_index": 13})");

  // The saved league data is still there; clearing the flag and updating is enough to remove the
  // league values from later events.
  EndlessLeagueSaveData::_hasJoinedEndlessLeague = false;
  Helper::UpdateUserDataEndlessLeagueInfo();
  // The empty detail is sent as an empty text, unlike the empty ids of an economy event, which are
  // left out.
  Helper::SendSocialEvent("invite", "send", "menu", "");
  ExpectSent("social", Full, R"({"type": "invite", "action": "send", "reason": "menu", "detail": "",
      "is_endless": false, "endless_league_season_id": null, "total_score": null, "endless_league_level_index": null})");
}

TEST_F(EventHelperTest, EnumerationsAreSentAsTheirWords) {
  // The date goes out in whole seconds with the rest cut off: 1700000000900 milliseconds become
  // 1700000000, not 1700000001. The mission type is free text and is turned into snake case.
  Helper::SendGameEventEvent(
      201, GameEventType::progressive_event, 2, GameEventJoinType::auto_, 5, MissionStatus::claimed, "DestroyRedPiece",
      20, 3, DateTime(std::chrono::milliseconds(1'700'000'000'900)), "g1", std::vector<std::string>{"ada"});
  ExpectSent("event", Full,
             R"({"event_id": 201, "event_type": "progressive_event", "join_count": 2, "join_type": "auto",
      "mission_id": 5, "mission_status": "claimed", "mission_type": "destroy_red_piece", "total_missions": 20,
      "claimed_missions": 3, "event_start_date": 1700000000, "event_group_id": "g1", "winner_users": ["ada"]})");
  // Leaves out the optional arguments: a missing date is sent as 0, a missing group or winner list
  // as null.
  Helper::SendGameEventEvent(1, GameEventType::rush_event, 0, GameEventJoinType::free, 1, MissionStatus::start, "race",
                             1, 0);
  ExpectSent("event", Full, R"({"event_start_date": 0, "event_group_id": null, "winner_users": null})");
  Helper::SendEventJoinEvent(9997, GameEventJoinType::click, GameEventType::levelrace_event);
  ExpectSent("event_join", Lite, R"({"event_id": 9997, "join_type": "click", "event_type": "levelrace_event"})");
  Helper::SendUpgradeEvent(ProgressionType::build, 3, 2, UpgradeType::DetectedFromData);
  ExpectSent("upgrade", Full, R"({"progression_type": "build", "progression_id": 3, "progression_level": 2,
                                  "upgrade_type": "detected_from_data"})");
  // An empty item list is sent as null, not as an empty array.
  Helper::SendBundleJoinEvent("pack_1", BundleType::rescue_offer, "Rescue Pack", "out_of_move", {}, "b-1");
  ExpectSent("bundle_join", Full,
             R"({"bundle_id": "pack_1", "bundle_type": "rescue_offer", "bundle_name": "Rescue Pack",
                                      "screen_name": "out_of_move", "items": null, "bundle_backend_uuid": "b-1"})");
  // The consent event takes its GDPR members from these saved values, not from arguments: the law
  // applies, and consent was rejected.
  DataCollectionSave::ComplianceResult = GDPRComplianceResult::Applies;
  DataCollectionSave::ConsentStatus = GDPRConsentStatus::Rejected;
  Helper::SendNotificationConsentEvent(ConsentResult::reject, GameScreenNames::SignUp);
  ExpectSent("consent", Lite, R"({"is_gdpr_country": true, "gdpr": false, "cmp": false, "action": "reject",
                                  "type": "notification", "screen": "sign_up"})");
  Helper::SendUserTagEvent("payer");
  ExpectSent("log", Lite, R"({"log_type": "user_tag", "message": {"tag": "payer"}})");
  Helper::SendNativeSoundStatus(false);
  ExpectSent("log", Lite, R"({"log_type": "native_sound_status", "message": {"is_native_sound_open": false}})");
}

TEST_F(EventHelperTest, ATutorialStepAlsoGoesToTheGenericAnalytics) {
  struct Platform : AnalyticsPlatformBase {
    // Initialize does nothing here, so the constructor itself reports the platform as ready.
    Platform() { InitializeFinished(); }
    AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Dummy; }
    void Initialize(const UnifiedConsentStatus&) override {}
    void LogGenericEventWithParams(const std::string& key, const Params& params) override { Events[key] = params; }
    std::map<std::string, Params> Events;
  };
  const auto generic = std::make_shared<Platform>();
  MarketingSDK::Analytics().AddPlatform(generic);
  Helper::SendTutorialEvent(TutorialStep::team, 2, "team_panel");
  ExpectSent("tutorial", Full, R"({"step": 2, "step_name": "team_panel", "tutorial_name": "team"})");
  // If nothing had arrived, the lookup would create empty parameters and the comparison would fail
  // without an exception.
  EXPECT_EQ(generic->Events["TutorialStep"],
            (Platform::Params{{"tutorial_name", "team"}, {"step", 2}, {"step_name", "team_panel"}}));
}

TEST_F(EventHelperTest, APurchaseIsReportedOnceHoweverOftenTheStoreDeliversIt) {
  namespace IAP = Brivanta::MarketingSDK::Core::IAP;
  MarketingSDK::Start();
  // The shop needs its configuration and a catalogue before something can be bought, so both are
  // in place before the world runs.
  MarketingSDK::RemoteConfig().SetLoadingCompleted();
  IAP::IAPInfo catalogue;
  catalogue.marketList.emplace_back().items.emplace_back().iapData = {
      .name = "Small Pack", .iapKey = {.androidKey = "small", .usdPrice = 1.99}};
  MarketingSDK::IAP().UpdateInfo(catalogue, "");
  MarketingSDK::IAP().OnPurchaseCompleted.Add(
      [](const auto&...) {});  // without a game to grant it, the sale would wait
  // Gives the store time to start; the second run, after the request, lets the purchase complete.
  World->Run(0.5);
  MarketingSDK::IAP().PurchaseProduct("small", "store");
  World->Run(0.5);
  // Delivers the purchase again with the receipt stored the first time. Because that receipt
  // counts as handled, ExpectSent still finds a single event. The at call throws if the first
  // purchase never got through.
  Engine::ProductStore::Current().Bought.Raise({"small", IAPManagerSave::HandledReceipts.at(0), false});
  ExpectSent("iap", Full, R"({"product_name": "Small Pack", "product_id": "small", "product_type": "Consumable",
                              "price": 1.99, "local_currency": "USD", "local_price": 1.99,
                              "screen_name": "store"})");
}

// An empty text gives no value, but a single space gives an empty one. Each capital after the
// first letter gets an underscore, so "TeamUI" becomes "team_u_i", and spaces vanish without one,
// so "level 12" becomes "level12".
TEST_F(EventHelperTest, SnakeCaseOfAnEmptyTextIsAbsent) {
  EXPECT_EQ(Helper::ToSnakeCase(""), std::nullopt);
  for (const auto& [text, snake] : {std::pair{" ", ""},
                                    {"Level Start Popup", "level_start_popup"},
                                    {"TeamUI", "team_u_i"},
                                    {"level 12", "level12"}})
    EXPECT_EQ(Helper::ToSnakeCase(text), snake);
}

}  // namespace
