/*
 * Copies fetched texts into the static fields of the registered config classes, then derives the
 * player's A/B tests and the catalogue from them. The constructor gathers the fields; SetValues
 * writes them and rebuilds the test list from what ABRemoteConfigs holds afterwards. UpdateIAPInfo
 * is a step of its own, which reads its text from StoreRemoteConfigs and falls back on a copy in
 * the preferences. Results are announced through events.
 */
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"

#include "engine/data/Record.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/Modules.h"
#include "sdk/core/iap/IAPInfo.h"
#include "sdk/core/remote_config/AdapterRemoteConfigs.h"
#include "sdk/core/services/AdminPanel.h"
#include "sdk/core/util/SDKLog.h"

using Brivanta::MarketingSDK::Core::GenericUtilities::GetStaticFieldWithReflection;
using Engine::Format;

namespace {

constexpr int MaxTests = 10;
// Names the entry on the player's device. Under another name, a catalogue stored earlier would not
// be found again.
constexpr const char* LastGoodCatalogueKey = "MarketingSDK_LastGoodIAPInfo";

// One test as it is read from the JSON text of a config field. The notes give the JSON key of each
// member and require all four.
struct ABTestData {
  bool isForNewUser = false;
  std::int64_t testId = 0;
  std::string testName, testVariant;

  static constexpr Engine::Note Notes[] = {{"isForNewUser", "is_for_new_user", Engine::Required},
                                           {"testId", "test_id", Engine::Required},
                                           {"testName", "test_name", Engine::Required},
                                           {"testVariant", "test_variant", Engine::Required}};
  BOOST_DESCRIBE_CLASS(ABTestData, (), (isForNewUser, testId, testName, testVariant), (), ())
};

// The title is also the key that finds the line again, so two tests of the same name share one
// line, which shows the later one.
void ShowInAdminPanel(const ABTestData& test) {
  const std::string title = "AB Test Name: " + test.testName;
  const std::string text = Format("Test Id: {0} - Variant: {1}", test.testId, test.testVariant);
  if (const auto line = Engine::DebugPanel::Current().Find(title))
    line->text = text;  // the values are read more than once
  else
    AdminPanel::AddAdminPanelItemWithLineItem(title, text);
}

// Returns null if the text cannot be read or the catalogue fails its own check. Both steps get
// `error`, which the caller logs.
auto ReadCatalogue(const std::string& text, std::string& error) {
  auto info = std::make_shared<Brivanta::MarketingSDK::Core::IAP::IAPInfo>();
  return Engine::ReadJson(text, *info, error) && info->IsUsable(error) ? info : nullptr;
}

}  // namespace

// Takes the fields of the classes registered so far; a class that registers after this adapter was
// constructed is not picked up here.
RemoteConfigPlatformBase::RemoteConfigPlatformBase() : _createdAt(Engine::Time::Real()) {
  for (const RemoteConfigClassRecord& record : RemoteConfigClasses::All())
    for (const RemoteField& field : record.Fields()) PublicStaticFieldInfos.push_back(field);
}

Engine::OrderedMap<std::string, Engine::JsonValue> RemoteConfigPlatformBase::GetDefaultValuesDictionary(
    const std::vector<RemoteField>& fields) {
  Engine::OrderedMap<std::string, Engine::JsonValue> values;
  // The first field of a name wins: emplace leaves its value in place, and the later one is only
  // logged.
  for (const RemoteField& field : fields)
    if (!values.emplace(field.Name, field.Write(field.Value)).second)
      SDKLog::Error(Format("Remote config has duplicate field named -> {}", field.Name));
  return values;
}

void RemoteConfigPlatformBase::SetValues(const Values& values) {
  // This also skips the A/B tests, so the list of tests keeps matching the field values that the
  // game was loaded with.
  if (IsLoadingCompleted) {
    SDKLog::Info("Canceling set values due to already completed loading screen.");
    return;
  }
  for (const RemoteField& field : PublicStaticFieldInfos) {
    const auto value = values.find(field.Name);
    // A key that was not delivered leaves its field as it is.
    if (value == values.end()) continue;
    // The try block is inside the loop, so one bad value does not keep the fields after it from
    // being set.
    try {
      field.Read(value->second, field.Value);
    } catch (const std::exception& error) {
      SDKLog::Error(Format("\"{0}\" value is not valid which coming from {1}. Value : {2}, Exception : {3}", field.Name,
                           PlatformID(), value->second, error.what()));
    }
  }
  // Has to follow the loop, because the tests are read from the static fields and not from
  // `values`.
  UpdateUserAbConfigs();
}

// Rebuilds the list from scratch, so that repeated fetches neither double a test nor keep one that
// is gone.
void RemoteConfigPlatformBase::UpdateUserAbConfigs() {
  UserAbConfigDataList.clear();
  for (int i = 1; i <= MaxTests; ++i) {
    const std::string key = Format("ABTestConfig{0}", i);
    const std::string text = GetStaticFieldWithReflection<std::string, ABRemoteConfigs>(key, "");
    std::optional<ABTestData> test;
    std::string error;
    // Numbers may have gaps: with ABTestConfig2 empty, ABTestConfig3 is still read.
    if (text.empty()) continue;
    if (!Engine::ReadJson(text, test, error)) {
      SDKLog::Error(
          Format("Given ABTestConfig json is not valid. Please check your configuration! -> {0}-{1}", key, text));
    } else if (test) {
      UserAbConfigDataList.push_back(
          {PlatformID(), test->isForNewUser, test->testId, test->testName, test->testVariant, "", false});
      ShowInAdminPanel(*test);
    }
  }
  // Raised even if the list is now empty, so that listeners learn of removed tests too.
  UserABDataUpdated();
}

// The last usable text is kept on the device, so a broken one changes nothing that is sold, also after a restart.
void RemoteConfigPlatformBase::UpdateIAPInfo() {
  // Reads the field itself, so newly fetched text counts only if SetValues has run before.
  const std::string& text = StoreRemoteConfigs::IAPInfoConfig;
  const std::string lastGood = Engine::Preferences::GetText(LastGoodCatalogueKey);
  if (text.empty()) {
    // An empty text withdraws the catalogue: the kept copy goes too, and no event is raised.
    if (!lastGood.empty()) Engine::Preferences::Delete(LastGoodCatalogueKey);
    return;
  }
  std::string error;
  std::shared_ptr<const IAPInfo> info = ReadCatalogue(text, error);
  if (!info) {
    SDKLog::Error(Format("Invalid IAPInfoConfig. Exception: {0}", error));
    // Falls back on the kept text, which is checked again. If that fails as well, `info` stays
    // null and nothing is announced.
    info = ReadCatalogue(lastGood, error);
  } else if (text != lastGood) {
    Engine::Preferences::SetText(LastGoodCatalogueKey, text);
  }
  if (info) IAPInfoUpdated(info, "", IAPInfoSource::Firebase);
}

void RemoteConfigPlatformBase::IAPInfoUpdated(const std::shared_ptr<const IAPInfo>& info, const std::string& placement,
                                              IAPInfoSource source) {
  SDKLog::Info(Format("Updated IAPInfo. Source: {0}", Engine::EnumName(source)));
  OnIAPInfoUpdated.Raise(info, placement, source);
}

void RemoteConfigPlatformBase::RemoteFetched() {
  // Set before the event, so that its listeners already see it. An adapter constructed at second 2
  // and fetched at 5.5 reports 3.5.
  IsRemoteFetched = true;
  OnFetched.Raise(!IsLoadingCompleted, Engine::Time::Real() - _createdAt);
}
