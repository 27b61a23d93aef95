/*
 * Stands in for the attribution service by recording calls in Engine::Calls and making up the
 * answers. Initialize stores the handler that later receives the conversion data, and Start sends
 * that data and a deep link without being asked. Both answers go through LocalClient::Answer, so
 * clearing answerFrames silences them together.
 */
#include "sdk/adapters/appsflyer/LocalAppsflyerClient.h"

#include "engine/data/Record.h"

using Engine::Calls;

// Defines the interface's accessor, so callers reach this class without knowing its name.
AppsflyerClient& AppsflyerClient::Current() { return Engine::Loop::Of<LocalAppsflyerClient>(); }

void LocalAppsflyerClient::Initialize(const std::string&, const std::string& appId, AppsflyerEventHandler& handler) {
  Calls::Note("Appsflyer.Initialize", appId);  // the key is a secret
  _handler = &handler;
}

void LocalAppsflyerClient::SetIsDebug(bool isDebug) { Calls::Note("Appsflyer.SetIsDebug", isDebug); }

void LocalAppsflyerClient::StartPurchaseConnector(bool isSandbox) {
  Calls::Note("Appsflyer.StartPurchaseConnector", isSandbox);
}

void LocalAppsflyerClient::SetOneLinkCustomDomains(const std::vector<std::string>& domains) {
  std::string all;
  // The domains "a" and "b" are recorded as "a b"; the space is added only in front of later
  // entries.
  for (const std::string& domain : domains) all += (all.empty() ? "" : " ") + domain;
  Calls::Note("Appsflyer.SetOneLinkCustomDomains", all);
}

void LocalAppsflyerClient::StartAdRevenue(bool isDebug) { Calls::Note("Appsflyer.StartAdRevenue", isDebug); }

void LocalAppsflyerClient::Start() {
  Calls::Note("Appsflyer.Start");
  SendConversionData();
  // The default link has the status NotFound, is not deferred and has no parameters, so listeners
  // learn that no link opened the game.
  Answer([this] { DeepLinkReceived.Raise({}); });
}

// The id is stored in the preferences, so it stays the same in later runs.
std::string LocalAppsflyerClient::GetId() const { return KeptId("LocalAppsflyer_Id"); }

void LocalAppsflyerClient::RequestConversionData() {
  Calls::Note("Appsflyer.RequestConversionData");
  SendConversionData();
}

void LocalAppsflyerClient::SendConversionData() {
  Answer([this] {
    // Checked when the answer is due, not when it is requested. Start may be called without
    // Initialize, and then nobody is told. The conversion data is also read at this moment, so a
    // change made before the answer still counts.
    if (!_handler) return;
    conversionData.empty() ? _handler->onConversionDataFail("offline")
                           : _handler->onConversionDataSuccess(conversionData);
  });
}

void LocalAppsflyerClient::SetConsent(const AppsflyerConsent& consent) {
  Calls::Note("Appsflyer.SetConsent", consent.IsUserSubjectToGdpr, consent.HasConsentForDataUsage,
              consent.HasConsentForAdsPersonalization);
}

void LocalAppsflyerClient::SetCustomerUserId(const std::string& userId) {
  Calls::Note("Appsflyer.SetCustomerUserId", userId);
}

void LocalAppsflyerClient::SendEvent(const std::string& name, const Params& params) {
  Calls::Note("Appsflyer.SendEvent", name, JoinParams(params));
}

void LocalAppsflyerClient::LogAdRevenue(const std::string& network, AdMediationPlatform mediation, double revenue,
                                        const std::string& currency, const Params& params) {
  // The mediation platform is recorded by its name, which stays readable and does not depend on
  // the order of the enum.
  Calls::Note("Appsflyer.LogAdRevenue", network, Engine::EnumName(mediation), revenue, currency, JoinParams(params));
}
