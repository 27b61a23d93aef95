/*
 * Checks how the records of an event become one JSON envelope. A builder takes the container and
 * then the event data and user data, merges them in that order and writes the result; clashes,
 * null values and missing parts have rules of their own. Other tests break single members of a
 * record and compare the error text. The helpers supply a valid container and turn a JsonError
 * into a text.
 */
#include "analytics/events/KnotwellEventData.h"
#include "analytics/events/KnotwellUserData.h"
#include "sdk/core/analytics/records/EconomyRecords.h"
#include "sdk/core/analytics/records/EventBuilder.h"
#include "sdk/core/analytics/records/GlobalData.h"
#include "sdk/core/analytics/records/SessionRecords.h"
#include "support/EngineTest.h"
#include "support/RecordedAnalytics.h"

using namespace TallymetricHelper::Events;

namespace {

const std::string UserUuid = "0f8fad5b-d9cb-469f-a165-70867728950e", ZeroUuid = "00000000-0000-0000-0000-000000000000";

// A container that can be written as it stands, so a test changes just the member it is about.
GlobalData Container(const char* language = "en-US") {
  return GlobalData(UserUuid, 7, UserUuid, "Knotwell", "app.knotwell", MarketName::GooglePlay, false, "Android",
                    language, ZeroUuid, "", 210, GameType::Casual, "eu", 12, GlobalData::AbTests());
}

// Returns an empty text when nothing was thrown, so "" as an expected error means that the record
// is valid. Exceptions of other types pass through.
std::string ErrorOf(const std::function<void()>& write) {
  try {
    write();
    return "";
  } catch (const Engine::JsonError& error) {
    return error.what();
  }
}

// Takes the record by value, so a change never reaches the next case. type_identity_t keeps the
// second parameter out of the deduction: Record follows from the first argument alone, and a
// generic lambda can then be converted to the function.
template <class Record>
std::string ErrorAfter(Record record, const std::type_identity_t<std::function<void(Record&)>>& change) {
  change(record);
  return ErrorOf([&] { record.ToJObject(); });
}

using EnvelopeTest = EngineTest;

TEST_F(EnvelopeTest, TheContainerComesFirstThenTheLiftedNamesThenTheEventData) {
  GlobalData container = Container();
  container.AbTestObj->emplace("ab_test_1", {true, 3, "hints", "b"});
  const ClickData click("main_menu", "play");
  const KnotwellUserData full(900, 2, 5, 4, 0);
  const KnotwellLiteUserData lite(4);
  EventBuilder builder;
  builder.SetContainerData(container);
  // Both kinds of user data are offered, but a click takes the lite one, as "knotwell_lite" in the
  // expected text shows.
  builder.AddEventData(click).AddDependencies(click, &full, &lite);
  World->Run(5.5);  // the time stamp is taken when the envelope is written
  // Compares texts and not members, so the order of the names counts. The names of the event and
  // of the user data are lifted out of their records and stand between the container and
  // event_data.
  EXPECT_EQ(builder.ToString(), ToText(ParsedJson(R"({
      "ab_test_obj": {"ab_test_1": {"is_for_new_user": true, "test_id": 3, "test_name": "hints", "test_variant": "b"}},
      "user_id": "0f8fad5b-d9cb-469f-a165-70867728950e", "session_id": 7,
      "event_uuid": "0f8fad5b-d9cb-469f-a165-70867728950e", "app_name": "Knotwell", "app_id": "app.knotwell",
      "market_name": "google_play", "event_ts": "1576800005", "global_schema_version": 1, "is_admin": false,
      "os_name": "android", "device_language": "en", "idfa_gps_adid": "00000000-0000-0000-0000-000000000000",
      "idfv": "", "app_version": 210, "game_type": "casual", "server_region": "eu", "session_time": 12,
      "user_data_app_name": "knotwell_lite", "user_data_version": 1, "event_name": "click", "event_schema_version": 1,
      "event_data": {"screen_name": "main_menu", "button_name": "play", "network_reachability": "wifi",
                     "is_endless": false, "level": {"property_name": "level", "property_amount": 4}}})")));
}

TEST_F(EnvelopeTest, AnEmptyBuilderGivesNothingAndAMissingContainerFails) {
  EventBuilder builder;
  const GlobalData container = Container();
  const ClickData click("main_menu", "play");
  builder.SetContainerData(container);
  // Reset drops the container along with the event. That is why the next line, which adds just the
  // event again, throws.
  builder.AddEventData(click).Reset();
  EXPECT_EQ(builder.ToString(), "");
  EXPECT_THROW(builder.AddEventData(click).ToJObject(), Engine::JsonError);
}

// Has the same two names as a click, one with a value and one that stays null.
struct ClashingUserData : UserDataLite {
  ClashingUserData() : UserDataLite("clash") {}
  OptionalText screen_name = "from_user_data", button_name;
  ANALYTICS_RECORD(ClashingUserData, (UserDataLite), (screen_name, button_name))
};

TEST_F(EnvelopeTest, TheLaterRecordWinsAClashButNullNeverDoes) {
  const GlobalData container = Container();
  const ClickData click("main_menu", "play");
  const ClashingUserData clash;
  EventBuilder builder;
  builder.SetContainerData(container);
  // The clash replaces "main_menu", but its null button leaves "play" alone. The repeated click is
  // ignored; if it were merged again, screen_name would return to "main_menu".
  builder.AddEventData(click).AddEventData(clash).AddEventData(click);  // a second copy of the click would win
  EXPECT_THAT((*builder.ToJObject())["event_data"],
              HasMembers(R"({"screen_name": "from_user_data", "button_name": "play"})"));
}

// One step further from UserData than HyperCasualUserData, so UserData is no longer its direct
// base.
struct GrandchildUserData : HyperCasualUserData {
  GrandchildUserData() : HyperCasualUserData(1) {}
  int extra = 0;
  ANALYTICS_RECORD(GrandchildUserData, (HyperCasualUserData), (extra))
};

TEST_F(EnvelopeTest, ADependencyMatchesOnlyTheExactKindOrItsDirectBase) {
  // Gives the name of the user data that was merged, or null when none matched.
  const auto mergedKind = [](const IAnalyticData& event, const UserData* full, const UserDataLite* lite) {
    const GlobalData container = Container();
    EventBuilder builder;
    builder.SetContainerData(container);
    return (*builder.AddEventData(event).AddDependencies(event, full, lite).ToJObject())["user_data_app_name"];
  };
  const TutorialData needsFull(1, "step", "team");
  const ClickData needsLite("main_menu", "play");
  const HyperCasualUserData full(1);
  const HyperCasualLiteUserData lite(1);
  const GrandchildUserData grandchild;
  EXPECT_EQ(mergedKind(needsFull, &full, &lite), "hyper_casual");
  EXPECT_EQ(mergedKind(needsLite, &full, &lite), "hyper_casual_lite");
  // The lite data does not stand in for missing full data.
  EXPECT_TRUE(mergedKind(needsFull, nullptr, &lite).IsNull());
  // The grandchild converts to a UserData pointer, yet it is not accepted as a match.
  EXPECT_TRUE(mergedKind(needsFull, &grandchild, &lite).IsNull());
}

// The region is cut off and the case lowered; a code shorter than two letters becomes "zz".
TEST_F(EnvelopeTest, LanguageCodesBecomeTwoLowerCaseLetters) {
  for (const auto& [given, written] : {std::pair{"en-US", "en"}, {"EN", "en"}, {"e", "zz"}, {"", "zz"}})
    EXPECT_EQ(Container(given).ToJObject()["device_language"], written) << given;
}

// Each case breaks or changes one member of a copy and expects either the exact error or, for a
// value that is still allowed, no error.
TEST_F(EnvelopeTest, ABrokenMemberFailsTheRecordWithItsPath) {
  // These texts end in the path of the member. A required member that is null has a message of its
  // own, and the one for the network reachability carries no path.
  const std::string text = "Cannot marshal type string - path: ", integer = "Cannot marshal type long - path: ";
  const GlobalData global = Container();
  // A transaction_id of 36 characters passes and one of 35 fails.
  const DiffData diff("gold", "currency", 5, "meta", "buy", 0, DiffType::Source, {}, {}, {}, {});
  // Starts with an IPv6 address; an IPv4 address is accepted too, an empty one is not.
  const SessionData session("2001:db8::1", {}, false, "", "TR", "Linux 6", true, false, true, false, ATTStatus::Denied,
                            {}, {});
  const IAPData purchase("Gold", "gold_1", "Consumable", 0, "", {}, {}, {}, {});
  // Two items, so that breaking the last one shows its index in the path: items[1].
  const BundleJoinData bundle("", "limited_offer", "Pack", "store",
                              std::vector<IAPItemData>{{1, 2, "gold"}, {1, 2, "star"}}, {});
  const TallymetricHelper::KnotwellEventData derived(1, "rush_event", 0, "free", 1, "start", "race", 1, 0, 0, {}, {});
  // The results for os_name fit a limit of 10 UTF-16 units: "elevenchars" has 11, ten accented
  // letters are 10 although they take 20 bytes, and nine digits with an emoji make 9 + 2 = 11. In
  // the ids, position 14 holds the version digit, where 1 is refused, and position 19 the variant,
  // where c is refused.
  const std::pair<std::string, std::string> cases[] = {
      {ErrorAfter(global, [](auto& r) { r.OSName = "elevenchars"; }), text + "os_name"},
      {ErrorAfter(global, [](auto& r) { r.OSName = "éééééééééé"; }), ""},
      {ErrorAfter(global, [](auto& r) { r.OSName = "123456789\U0001F600"; }), text + "os_name"},
      {ErrorAfter(global, [](auto& r) { r.UserId[14] = '1'; }), text + "user_id"},
      {ErrorAfter(global, [](auto& r) { r.EventUUID[19] = 'c'; }), text + "event_uuid"},
      {ErrorAfter(global, [](auto& r) { r.IdfaGpsAdid->back() = 'g'; }), text + "idfa_gps_adid"},
      {ErrorAfter(global, [](auto& r) { r.IdfaGpsAdid.reset(); }), "idfa_gps_adid: is required and must not be null"},
      {ErrorAfter(global, [](auto& r) { r.AbTestObj.reset(); }), "ab_test_obj: is required and must not be null"},
      {ErrorAfter(global, [](auto& r) { r.SessionTime = -1; }), integer + "session_time"},
      {ErrorAfter(diff, [](auto& r) { r.transaction_id = std::string(35, 'x'); }), text + "transaction_id"},
      {ErrorAfter(diff, [](auto& r) { r.transaction_id = std::string(36, 'x'); }), ""},
      {ErrorAfter(diff, [](auto& r) { r.diff_type = static_cast<DiffType>(2); }),
       "Cannot marshal type DiffType - path: diff_type"},
      {ErrorAfter(session, [](auto& r) { r.client_ip = "192.0.2.1"; }), ""},
      {ErrorAfter(session, [](auto& r) { r.client_ip = ""; }), "Cannot marshal type ipv4 or ipv6 - path: client_ip"},
      {ErrorAfter(session, [](auto& r) { r.att_status = ATTStatus::NotAvailable; }),
       "Cannot marshal type AttStatus - path: att_status"},
      {ErrorAfter(session, [](auto& r) { r.identifications.facebook_id = std::string(257, 'x'); }),
       text + "identifications.facebook_id"},
      {ErrorAfter(purchase, [](auto& r) { r.price = -0.01; }), "Cannot marshal type double - path: price"},
      {ErrorAfter(bundle, [](auto& r) { r.items->back().item_type = ""; }), text + "items[1].item_type"},
      {ErrorAfter(derived, [](auto& r) { r.join_count = -1; }), integer + "join_count"},
      {ErrorAfter(KnotwellLiteUserData(1),
                  [](auto& r) { r.network_reachability = static_cast<Engine::Reachability>(9); }),
       "Cannot marshal type NetworkReachability"}};
  for (const auto& [error, expected] : cases) EXPECT_EQ(error, expected);
}

}  // namespace
