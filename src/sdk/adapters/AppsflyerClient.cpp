/*
 * Stands in for the attribution service: it notes the calls it gets and answers from its own data.
 * Start and RequestConversionData both lead to SendConversionData, which replies through the
 * handler that Initialize has stored. Initialize must therefore come first, or the conversion data
 * is dropped.
 */
#include "sdk/adapters/AppsflyerClient.h"

#include "engine/data/Record.h"

using Engine::Calls;

void AppsflyerClient::Initialize(const std::string&, const std::string& appId, AppsflyerEventHandler& handler) {
  Calls::Note("Appsflyer.Initialize", appId);  // the key is a secret
  _handler = &handler;
}

void AppsflyerClient::SetIsDebug(bool isDebug) { Calls::Note("Appsflyer.SetIsDebug", isDebug); }

void AppsflyerClient::StartPurchaseConnector(bool isSandbox) {
  Calls::Note("Appsflyer.StartPurchaseConnector", isSandbox);
}

void AppsflyerClient::StopPurchaseConnector() { Calls::Note("Appsflyer.StopPurchaseConnector"); }

void AppsflyerClient::SetOneLinkCustomDomains(const std::vector<std::string>& domains) {
  std::string all;
  // Puts a blank between domains but none before the first, so "a" and "b" become "a b".
  for (const std::string& domain : domains) all += (all.empty() ? "" : " ") + domain;
  Calls::Note("Appsflyer.SetOneLinkCustomDomains", all);
}

void AppsflyerClient::StartAdRevenue(bool isDebug) { Calls::Note("Appsflyer.StartAdRevenue", isDebug); }

void AppsflyerClient::Start() {
  Calls::Note("Appsflyer.Start");
  SendConversionData();
  // The empty link has the default status NotFound, so listeners learn that no link opened the
  // game.
  Answer([this] { DeepLinkReceived.Raise({}); });
}

std::string AppsflyerClient::GetId() const { return KeptServiceId("Appsflyer"); }

void AppsflyerClient::RequestConversionData() {
  Calls::Note("Appsflyer.RequestConversionData");
  SendConversionData();
}

void AppsflyerClient::SendConversionData() {
  // The handler and `conversionData` are read when the answer runs, not when it is requested, so a
  // change made in between counts. An empty text is reported as the failure "offline".
  Answer([this] {
    if (!_handler) return;
    conversionData.empty() ? _handler->onConversionDataFail("offline")
                           : _handler->onConversionDataSuccess(conversionData);
  });
}

void AppsflyerClient::SetConsent(const AppsflyerConsent& consent) {
  Calls::Note("Appsflyer.SetConsent", consent.IsUserSubjectToGdpr, consent.HasConsentForDataUsage,
              consent.HasConsentForAdsPersonalization);
}

void AppsflyerClient::SetCustomerUserId(const std::string& userId) {
  Calls::Note("Appsflyer.SetCustomerUserId", userId);
}

void AppsflyerClient::SendEvent(const std::string& name, const Params& params) {
  Calls::Note("Appsflyer.SendEvent", name, JoinParams(params));
}

void AppsflyerClient::LogAdRevenue(const std::string& network, AdMediationPlatform mediation, double revenue,
                                   const std::string& currency, const Params& params) {
  Calls::Note("Appsflyer.LogAdRevenue", network, Engine::EnumName(mediation), revenue, currency, JoinParams(params));
}
