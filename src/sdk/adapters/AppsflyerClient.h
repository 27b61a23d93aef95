#pragma once
#include <map>
#include <vector>

#include "engine/base/Ref.h"
#include "sdk/adapters/AppsflyerEventHandler.h"
#include "sdk/adapters/ServiceClient.h"
#include "sdk/core/analytics/AdRecords.h"

// A link that has opened the game. A deferred one was tapped before the game was installed.
struct AppsflyerDeepLink {
  enum class Status { Found, NotFound, Error };
  BOOST_DESCRIBE_NESTED_ENUM(Status, Found, NotFound, Error)

  Status LinkStatus = Status::NotFound;
  bool IsDeferred = false;
  std::map<std::string, std::string> Params;
};

// What the player allows. The last two count only where the GDPR applies.
struct AppsflyerConsent {
  bool IsUserSubjectToGdpr = false, HasConsentForDataUsage = false, HasConsentForAdsPersonalization = false;
  BOOST_DESCRIBE_CLASS(AppsflyerConsent, (),
                       (IsUserSubjectToGdpr, HasConsentForDataUsage, HasConsentForAdsPersonalization), (), ())
};

// The attribution service. Without the real one, every installation is organic and no link opens the game.
class AppsflyerClient : public ServiceClient<AppsflyerClient> {
 public:
  using Params = std::map<std::string, std::string>;

  std::string conversionData = R"({"af_status":"Organic"})";  // an empty one makes the request fail

  virtual void Initialize(const std::string& devKey, const std::string& appId, AppsflyerEventHandler& handler);
  virtual void SetIsDebug(bool isDebug);
  virtual void StartPurchaseConnector(bool isSandbox);  // reports purchases and subscriptions by itself
  virtual void StopPurchaseConnector();
  virtual void SetOneLinkCustomDomains(const std::vector<std::string>& domains);
  virtual void StartAdRevenue(bool isDebug);
  virtual void Start();
  Engine::Event<AppsflyerDeepLink> DeepLinkReceived;

  virtual std::string GetId() const;     // of this installation
  virtual void RequestConversionData();  // the handler receives it
  virtual void SetConsent(const AppsflyerConsent& consent);
  virtual void SetCustomerUserId(const std::string& userId);
  virtual void SendEvent(const std::string& name, const Params& params);
  virtual void LogAdRevenue(const std::string& network, AdMediationPlatform mediation, double revenue,
                            const std::string& currency, const Params& params);

 private:
  void SendConversionData();

  Engine::Ref<AppsflyerEventHandler> _handler;
};
