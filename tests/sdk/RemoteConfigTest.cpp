/*
 * Checks how remote config values reach the static fields of a described class: from the bundled
 * JSON file, from a server's answer and from the answer kept since an earlier start. Load writes
 * the file and initialises the loop's RemoteConfigManager; the fetch ends later, while World runs.
 * Tests then compare the fields, or their text from ValueOf, and take the logged errors. As the
 * fields are static they outlive a manager and a test, so they have to be reset wherever a new
 * start is imitated.
 */
#include "engine/device/DebugPanel.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/iap/IAPInfo.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "support/AssetFolder.h"
#include "support/EngineTest.h"
#include "support/FakeHost.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The gap before 4 makes a value differ from its position, so the tests show that a number in the
// config is the enumerator's value.
enum class Season { Spring, Summer = 4 };
BOOST_DESCRIBE_ENUM(Season, Spring, Summer)

struct TestRemoteSettings {
  // These initial values are the defaults that ResetStaticVariables brings back and that a
  // rejected value leaves in place. Tests name some of them, such as 3 for Count and "old" for
  // Word, so both have to change together.
  static inline bool IsOn = true;
  static inline int Count = 3;
  static inline std::int64_t Long = 4;
  static inline float Share = 0.5f;
  static inline double Exact = 0.1;
  static inline std::string Word = "old";
  static inline Season When = Season::Spring;
  static inline std::vector<int> Steps{1, 2};
  static inline std::vector<float> Parts{0.5f, 2};
  static inline std::vector<bool> Days{true, false};
  static inline std::vector<std::string> Names{"a"};
  BOOST_DESCRIBE_CLASS(TestRemoteSettings, (), (IsOn, Count, Long, Share, Exact, Word, When, Steps, Parts, Days, Names),
                       (), ())
};
const RemoteConfigDefinitionClass<TestRemoteSettings> settings;
// Both ends are allowed: Count takes 12 but not 13, and has no lower limit. For a list the range
// holds for the elements, so [3, 4, 5] passes and [3, 6] is rejected as a whole.
const RemoteRange testRanges[] = {{TestRemoteSettings::Count, std::numeric_limits<int>::min(), 12},
                                  {TestRemoteSettings::Steps, 1, 5}};

class RemoteConfigTest : public EngineTest, public Tracked {
 protected:
  RemoteConfigTest() {
    RemoteConfigClasses::ResetStaticVariables();
    _assets.Write("MarketingSettings.json", "{}");
  }

  RemoteConfigManager& Load(const std::string& file) {
    // The file must be there before Initialize reads it. A second call in the same test
    // initialises the same manager again, which also makes it forget that a fetch has ended.
    _assets.Write("Constants/RemoteConfig.json", file);
    auto& manager = Loop::Of<RemoteConfigManager>();
    manager.Initialize();
    return manager;
  }

  // Returns a field's value as it would be given to the remote config service.
  static std::string ValueOf(const std::string& key) {
    // The text is JSON, hence the quotes in the expected results: a list becomes one joined text
    // such as "3,4,5", with 0 and 1 for booleans. A key that is not a field makes at throw.
    return ToText(RemoteConfigPlatformBase::GetDefaultValuesDictionary(
                      RemoteConfigClasses::Of(typeid(TestRemoteSettings)).Fields())
                      .at(key));
  }

 private:
  AssetFolder _assets;
};

TEST_F(RemoteConfigTest, ValidValuesAreAppliedAndInvalidOnesAreLoggedAndSkipped) {
  struct Case {
    const char *Key, *Json, *Result;  // a null Result means rejected
  };
  // Some limits lie close together: 2147483648 is one more than an int holds, so Long takes it and
  // Count does not, and 1e39 is beyond the largest float. Booleans know "yes" but not "Yes", and
  // in a list any number but 1 is false here, so "2,1" gives "0,1". Word keeps objects and arrays
  // as their JSON text.
  for (const auto& [key, json, result] : std::vector<Case>{{"IsOn", "false", "false"},
                                                           {"IsOn", "\"yes\"", "true"},
                                                           {"IsOn", "0", "false"},
                                                           {"IsOn", "\"Yes\"", nullptr},
                                                           {"Count", "-12", "-12"},
                                                           {"Count", "\" 12 \"", "12"},
                                                           {"Count", "1.5", nullptr},
                                                           {"Count", "13", nullptr},
                                                           {"Count", "2147483648", nullptr},
                                                           {"Count", "\"many\"", nullptr},
                                                           {"Count", "\"\"", nullptr},
                                                           {"Count", "null", nullptr},
                                                           {"Long", "2147483648", "2147483648"},
                                                           {"Share", "0.75", "\"0.75\""},
                                                           {"Share", "2", "\"2\""},
                                                           {"Share", "\"0,75\"", nullptr},
                                                           {"Share", "1e39", nullptr},
                                                           {"Share", "\"nan\"", nullptr},
                                                           {"Exact", "1e-3", "0.001"},
                                                           {"Word", "\" new \"", "\" new \""},
                                                           {"Word", "12", "\"12\""},
                                                           {"Word", R"({"en":"new"})", R"("{\"en\":\"new\"}")"},
                                                           {"Word", R"([{"level":1}])", R"("[{\"level\":1}]")"},
                                                           {"When", "4", "4"},
                                                           {"When", "\"Summer\"", "4"},
                                                           {"When", "\"summer\"", nullptr},
                                                           {"Steps", "[3, 4, 5]", "\"3,4,5\""},
                                                           {"Steps", "\"3, 4 ,5\"", "\"3,4,5\""},
                                                           {"Steps", "\"\"", "\"\""},
                                                           {"Steps", "[3, \"x\"]", nullptr},
                                                           {"Steps", "[3, 6]", nullptr},
                                                           {"Parts", "\"0.25,1\"", "\"0.25,1\""},
                                                           {"Days", "[false, true]", "\"0,1\""},
                                                           {"Days", "\"2,1\"", "\"0,1\""},
                                                           {"Names", "\"b , c\"", "\"b,c\""}}) {
    // Without the reset, a value accepted in one case would be the starting value of the next.
    RemoteConfigClasses::ResetStaticVariables();
    const std::string before = ValueOf(key);
    Load("{\"" + std::string(key) + "\": " + json + "}");
    EXPECT_EQ(ValueOf(key), result ? result : before) << key << " " << json;
    if (result)
      EXPECT_THAT(TakeErrors(), testing::IsEmpty()) << key << " " << json;
    else
      EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"" + std::string(key) + "\" value is not valid")))
          << key << " " << json;
  }
}

TEST_F(RemoteConfigTest, AnUnreadableFileKeepsTheDefaults) {
  // The first file is cut off; the second is valid JSON but not an object. Either way one error
  // names the file and no field changes.
  for (const char* file : {"{\"Count\": 5", "[5]"}) {
    Load(file);
    EXPECT_EQ(TestRemoteSettings::Count, 3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("RemoteConfig.json"))) << file;
  }
}

TEST_F(RemoteConfigTest, ListenersAreNotifiedOfTheFetchAndOfLoadingCompletion) {
  std::vector<std::string> calls;
  const auto record = [&](const char* what) { return Action<>(this, [&calls, what] { calls.push_back(what); }); };
  // The third test entry lacks a name and a variant, so it is logged once and left out of the
  // list, while the first is kept and shown in the debug panel.
  RemoteConfigManager& manager = Load(R"({
      "ABTestConfig1": {"is_for_new_user": true, "test_id": 12, "test_name": "streak", "test_variant": "b"},
      "ABTestConfig3": {"test_id": 12},
      "IAPInfoConfig": {"marketList": [{"placement": "market", "items": [
          {"itemType": 1, "iapData": {"iapKey": {"android_key": "bundle_offer_1", "price": 4.99}}}]}]}})");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Given ABTestConfig json is not valid")));
  ASSERT_EQ(manager.UserAbConfigDataList().size(), 1u);
  EXPECT_EQ(manager.UserAbConfigDataList()[0].testVariant, "b");
  EXPECT_EQ(Engine::DebugPanel::Current().Find("AB Test Name: streak")->text, "Test Id: 12 - Variant: b");

  // Added after Initialize and still in time, because the notifications wait for the next step of
  // the loop.
  manager.OnRemoteFetched.Add(this, [&](bool isAwaited, double) { calls.push_back(isAwaited ? "fetched" : "late"); });
  manager.OnIAPInfoUpdated.Add(this, [&](const auto& info, const std::string&, auto) {
    calls.push_back(info->marketList.at(0).items.at(0).iapData.iapKey.androidKey);
  });
  manager.OnLoadingCompleted.Add(record("completed"));
  manager.WhenLoadingCompleted(record("once"));
  World->Step(0.1f);
  EXPECT_TRUE(manager.IsRemoteFetched());
  EXPECT_THAT(calls, ElementsAre("bundle_offer_1", "fetched"));

  calls.clear();
  manager.SetLoadingCompleted();
  // Listeners of OnLoadingCompleted are called both times, but an action given to
  // WhenLoadingCompleted runs once. Given after completion, it runs immediately.
  manager.SetLoadingCompleted();  // the scene was loaded again
  manager.WhenLoadingCompleted(record("at once"));
  EXPECT_THAT(calls, ElementsAre("completed", "once", "completed", "at once"));
}

TEST_F(RemoteConfigTest, FetchedValuesReplaceTheFileAndOutliveARestart) {
  constexpr const char* Address = "http://backend.test";
  HttpAnswer served;
  // Captures served by reference, so each start of the loop below sets what the next request will
  // get.
  const FakeHost backend(Address, [&](const HttpRequest& request, const FakeHost::Answer& answer) {
    EXPECT_EQ(request.Address, std::string(Address) + "/remote-config");
    answer(served);
  });
  BackendServers::Chosen = std::vector{BackendServer{"test", Address}};
  struct Case {
    const char* What;
    HttpAnswer Served;
    int AtStart, Fetched;
    const char* Error = nullptr;
    bool IsLate = false;  // it arrives after loading has completed
  };
  // The order matters, since each start begins with what the previous ones left. The kept answer
  // wins over the file's 5, so the offline start has 7. An unreadable answer is not kept, but one
  // with "x" is: the next start rejects it, logs the error and begins with 5. The late 9 changes
  // nothing until the following start, and the empty answer then brings back 5.
  for (const Case& start : std::vector<Case>{{"the first start", {200, R"({"Count": "7", "Word": "new"})"}, 5, 7},
                                             {"offline", {0}, 7, 7},
                                             {"a server with a fault", {500, R"({"Count": "9"})"}, 7, 7},
                                             {"an unreadable answer", {200, "{\"Count\": "}, 7, 7, "unreadable"},
                                             {"an invalid value", {200, R"({"Count": "x"})"}, 7, 7, "not valid"},
                                             {"valid again", {200, R"({"Count": "8"})"}, 5, 8, "not valid"},
                                             {"a late answer", {200, R"({"Count": "9"})"}, 8, 8, nullptr, true},
                                             {"withdrawn", {200, "{}"}, 9, 5},
                                             {"the start after it", {0}, 5, 5}}) {
    RemoteConfigClasses::ResetStaticVariables();
    served = start.Served;
    RemoteConfigManager& manager = Load(R"({"Count": 5})");
    // Compared before World runs, so the answer cannot have arrived yet and the value comes from
    // the file or the kept answer.
    EXPECT_EQ(TestRemoteSettings::Count, start.AtStart) << start.What;
    EXPECT_FALSE(manager.IsRemoteFetched()) << start.What;
    if (start.IsLate) manager.SetLoadingCompleted();
    World->Run(0.5);
    // Holds for the offline and failed starts too: it tells that the fetch has ended, not that it
    // brought values.
    EXPECT_TRUE(manager.IsRemoteFetched()) << start.What;
    EXPECT_EQ(TestRemoteSettings::Count, start.Fetched) << start.What;
    const auto errors = TakeErrors();
    EXPECT_EQ(errors.size(), start.Error ? 1u : 0u) << start.What;
    if (start.Error && !errors.empty()) EXPECT_THAT(errors[0], HasSubstr(start.Error)) << start.What;
  }
  // The first answer had set Word to "new". Later answers without it replaced that one as a whole,
  // so the default is back.
  EXPECT_EQ(TestRemoteSettings::Word, "old");
  // The list is static and would otherwise lead later tests to this address.
  BackendServers::Chosen.reset();
}

}  // namespace
