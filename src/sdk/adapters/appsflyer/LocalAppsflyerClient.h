#pragma once
#include "engine/base/Ref.h"
#include "sdk/adapters/LocalClient.h"
#include "sdk/adapters/appsflyer/AppsflyerClient.h"
#include "sdk/adapters/appsflyer/AppsflyerEventHandler.h"

// Takes the place of the attribution service on this device. It tells that no campaign has led to the installation.
class LocalAppsflyerClient : public LocalClient, public AppsflyerClient {
 public:
  using LocalClient::LocalClient;

  std::string conversionData = R"({"af_status":"Organic"})";  // an empty one makes the request fail

  void Initialize(const std::string& devKey, const std::string& appId, AppsflyerEventHandler& handler) override;
  void SetIsDebug(bool isDebug) override;
  void StartPurchaseConnector(bool isSandbox) override;
  void SetOneLinkCustomDomains(const std::vector<std::string>& domains) override;
  void StartAdRevenue(bool isDebug) override;
  void Start() override;

  std::string GetId() const override;
  void RequestConversionData() override;
  void SetConsent(const AppsflyerConsent& consent) override;
  void SetCustomerUserId(const std::string& userId) override;
  void SendEvent(const std::string& name, const Params& params) override;
  void LogAdRevenue(const std::string& network, AdMediationPlatform mediation, double revenue,
                    const std::string& currency, const Params& params) override;

 private:
  void SendConversionData();

  Engine::Ref<AppsflyerEventHandler> _handler;
};
