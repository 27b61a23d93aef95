/*
 * Brings remote config values into the game's fields, first from the file and then from Firebase.
 * The work is a chain of callbacks: the SDK start leads to the defaults, these to the first values
 * and the end of initialization, and then to a fetch and its activation. The client holds the
 * texts, while this class decides when they reach the fields. Once loading has completed, new
 * values are still activated but no longer applied.
 */
#include "sdk/adapters/FirebaseRemoteConfigPlatform.h"

#include "engine/data/DateText.h"
#include "engine/data/Record.h"
#include "sdk/adapters/FirebaseRemoteConfigClient.h"
#include "sdk/adapters/FirebaseSDKController.h"
#include "sdk/core/util/SDKLog.h"

using Client = FirebaseRemoteConfigClient;
using Engine::Format;

static const Engine::RegisterKind<RemoteConfigPlatformBase, FirebaseRemoteConfigPlatform> module("Firebase");

void FirebaseRemoteConfigPlatform::Initialize(const UnifiedConsentStatus& consentStatus) {
  // The file's values come first, so the fields hold them while Firebase starts. The base class is
  // named because the SetValues() of this class hides the one that takes values.
  LocalRemoteConfigPlatform::SetValues(Read());
  FirebaseSDKController::Initialize(consentStatus.dataSharable, Settings(),
                                    {this, &FirebaseRemoteConfigPlatform::FirebaseSDKPostInitialize});
}

void FirebaseRemoteConfigPlatform::DataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  FirebaseSDKController::SetDataSharable(consentStatus.dataSharable);
}

void FirebaseRemoteConfigPlatform::FirebaseSDKPostInitialize() {
  if (PublicStaticFieldInfos.empty())
    return SDKLog::Warning(
        "Could not find any class with RemoteConfigDefinitionClass attribute, stopping Firebase remote config "
        "initialization.");
  Values defaults;  // with the values of the file
  for (const auto& [key, value] : GetDefaultValuesDictionary(PublicStaticFieldInfos))
    defaults.emplace(key, TextOf(value));
  Client::Current().SetDefaults(defaults, {this, &FirebaseRemoteConfigPlatform::OnDefaultsSet});
}

void FirebaseRemoteConfigPlatform::OnDefaultsSet() {
  SDKLog::Info("Firebase, remote config configured and ready.");
  // Must come before InitializeFinished, so that whoever waits for the platform already finds the
  // values activated at an earlier start. The fetch follows later and does not delay them.
  SetValues();
  InitializeFinished();
  SDKLog::Info("Firebase, remote config initialized.");
  FetchDataAsync();
}

// After loading has completed the new values are for the next start.
void FirebaseRemoteConfigPlatform::DisplayData() {
  if (!IsLoadingCompleted) SetValues();
}

// Writes only what differs.
void FirebaseRemoteConfigPlatform::SetValues() {
  SDKLog::Info("Firebase, set values triggered.");
  Values changed;
  for (const RemoteField& field : PublicStaticFieldInfos) {
    std::string value = Client::Current().GetValue(field.Name);
    // Compares texts, because the client knows nothing else: a field whose present value has the
    // text "5" is left alone when the client answers "5", and is set when it answers "6".
    // Overridden fields are skipped whatever the client answers.
    if (!Overrides.contains(field.Name) && value != TextOf(field.Write(field.Value)))
      changed.insert_or_assign(field.Name, std::move(value));
  }
  if (!changed.empty()) LocalRemoteConfigPlatform::SetValues(changed);
}

void FirebaseRemoteConfigPlatform::FetchDataAsync() {
  SDKLog::Info("Firebase, fetching data...");
  Client::Current().Fetch(0, {this, &FirebaseRemoteConfigPlatform::FetchComplete});
}

// A failed fetch is no error in the log, because the game is often played offline.
void FirebaseRemoteConfigPlatform::FetchComplete(const ServiceOutcome& outcome) {
  SDKLog::Info("Firebase, fetch completed.");
  // These branches only choose the log text. The status below decides what happens, so a fetch
  // that ends after loading is still activated and thereby kept for the next start.
  if (IsLoadingCompleted) {
    SDKLog::Warning("Canceling fetch result due to already completed loading screen.");
  } else if (outcome.IsCanceled) {
    SDKLog::Warning("Firebase, fetch canceled.");
  } else if (!outcome.Errors.empty()) {
    SDKLog::Warning("Firebase, fetch encountered an error.");
    for (const std::string& error : outcome.Errors) SDKLog::Warning(error);
  } else {
    SDKLog::Info("Firebase, fetch completed successfully.");
  }

  const Client::FetchInfo info = Client::Current().Info();
  // OnActivated makes the two closing calls itself. The return keeps them from running twice.
  if (info.Status == Client::FetchStatus::Success)
    return Client::Current().Activate({this, &FirebaseRemoteConfigPlatform::OnActivated});
  if (info.Status == Client::FetchStatus::Pending)
    SDKLog::Warning("Firebase, latest fetch call still pending.");
  else if (info.Failure == Client::FetchFailure::Throttled)
    SDKLog::Warning("Firebase, fetch throttled until " + Engine::ToText(info.ThrottledUntil));
  else if (info.Failure == Client::FetchFailure::Error)
    SDKLog::Warning("Firebase, fetch failed for unknown reason!");
  UpdateIAPInfo();  // the last catalogue is sold offline as well
  RemoteFetched();
}

void FirebaseRemoteConfigPlatform::OnActivated(const std::string& error) {
  if (error.empty()) {
    SDKLog::Info(Format("Firebase, remote data loaded and ready (last fetch time {0}).",
                        Engine::ToText(Client::Current().Info().LastSuccess)));
    DisplayData();
  } else {
    SDKLog::Error(Format("Firebase, fetch succeed but activation failed! Exception : {0}", error));
  }
  // Reached after a failed activation too, so whatever follows RemoteFetched goes on with the
  // values already there.
  UpdateIAPInfo();
  RemoteFetched();
}
