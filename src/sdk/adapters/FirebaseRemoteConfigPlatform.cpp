#include "sdk/adapters/FirebaseRemoteConfigPlatform.h"

#include "engine/data/Record.h"
#include "engine/storage/Preferences.h"
#include "sdk/adapters/FirebaseSDKController.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Format;
using Engine::Preferences;

namespace {

constexpr const char* ActiveValuesKey = "MarketingSDK_ActiveRemoteConfig";
constexpr double Timeout = 8;

const Engine::RegisterKind<RemoteConfigPlatformBase, FirebaseRemoteConfigPlatform> module("Firebase");

std::string ActiveValues() { return Preferences::GetText(ActiveValuesKey, "{}"); }

}  // namespace

void FirebaseRemoteConfigPlatform::Initialize(const UnifiedConsentStatus& consentStatus) {
  SetValues(Read());
  Activate(ActiveValues());
  FirebaseSDKController::Initialize(consentStatus.dataSharable, Settings(),
                                    {this, &FirebaseRemoteConfigPlatform::FirebaseSDKPostInitialize});
}

void FirebaseRemoteConfigPlatform::DataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  FirebaseSDKController::SetDataSharable(consentStatus.dataSharable);
}

void FirebaseRemoteConfigPlatform::FirebaseSDKPostInitialize() {
  InitializeFinished();
  FetchDataAsync();
}

void FirebaseRemoteConfigPlatform::FetchDataAsync() {
  const std::vector<BackendServer> servers = BackendServers::All();
  if (!servers.empty()) {
    Engine::Http::Current().Get(servers.front().address + "/remote-config", Timeout,
                                {this, &FirebaseRemoteConfigPlatform::FetchComplete});
    return;
  }
  UpdateIAPInfo();
  RemoteFetched();
}

void FirebaseRemoteConfigPlatform::FetchComplete(const Engine::HttpAnswer& answer) {
  if (answer.IsSuccess())
    Activate(answer.Body);
  else
    SDKLog::Warning(Format("No remote config was fetched; the last values stay. Status: {0}", answer.Status));
  UpdateIAPInfo();
  RemoteFetched();
}

void FirebaseRemoteConfigPlatform::Activate(const std::string& json) {
  try {
    WriteValues(Parse(json));
    if (json != ActiveValues()) Preferences::SetText(ActiveValuesKey, json);
  } catch (const std::exception& error) {
    SDKLog::Error(Format("The fetched remote config is unreadable: {0}", error.what()));
  }
}

// Has no effect once loading has completed; the values are then for the next start.
void FirebaseRemoteConfigPlatform::WriteValues(const Values& served) {
  for (const RemoteField& field : PublicStaticFieldInfos)
    if (served.contains(field.Name)) _replaced.emplace(field.Name, TextOf(field.Write(field.Value)));
  Values values = _replaced;  // the backend may have withdrawn a value
  for (const auto& [key, text] : served)
    if (!Overrides.contains(key)) values.insert_or_assign(key, text);
  if (!values.empty()) SetValues(values);
}
