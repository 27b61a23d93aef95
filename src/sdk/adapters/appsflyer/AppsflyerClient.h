#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "sdk/core/analytics/AdRecords.h"

class AppsflyerEventHandler;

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

// The calls that the adapter makes to the client library of the attribution service.
class AppsflyerClient {
 public:
  using Params = std::map<std::string, std::string>;

  static AppsflyerClient& Current();
  virtual ~AppsflyerClient() = default;

  virtual void Initialize(const std::string& devKey, const std::string& appId, AppsflyerEventHandler& handler) = 0;
  virtual void SetIsDebug(bool isDebug) = 0;
  virtual void StartPurchaseConnector(bool isSandbox) = 0;  // reports purchases and subscriptions by itself
  virtual void SetOneLinkCustomDomains(const std::vector<std::string>& domains) = 0;
  virtual void StartAdRevenue(bool isDebug) = 0;
  virtual void Start() = 0;
  Engine::Event<AppsflyerDeepLink> DeepLinkReceived;

  virtual std::string GetId() const = 0;     // of this installation
  virtual void RequestConversionData() = 0;  // the handler receives it
  virtual void SetConsent(const AppsflyerConsent& consent) = 0;
  virtual void SetCustomerUserId(const std::string& userId) = 0;
  virtual void SendEvent(const std::string& name, const Params& params) = 0;
  virtual void LogAdRevenue(const std::string& network, AdMediationPlatform mediation, double revenue,
                            const std::string& currency, const Params& params) = 0;
};
