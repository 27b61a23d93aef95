#pragma once
#include <memory>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "sdk/core/PlatformBase.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"
#include "sdk/core/remote_config/RemoteConfigClasses.h"
#include "sdk/core/remote_config/UserABConfigData.h"

namespace Brivanta::MarketingSDK::Core::IAP {
struct IAPInfo;
enum class IAPInfoSource : int;
}  // namespace Brivanta::MarketingSDK::Core::IAP

// A place that remote values come from.
class RemoteConfigPlatformBase : public PlatformBase {
 public:
  using IAPInfo = Brivanta::MarketingSDK::Core::IAP::IAPInfo;
  using IAPInfoSource = Brivanta::MarketingSDK::Core::IAP::IAPInfoSource;
  using Values = Engine::OrderedMap<std::string, std::string>;  // by key, as text

  RemoteConfigPlatformBase();

  virtual std::string PlatformID() const = 0;
  virtual void SetUserProperties() {}
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}

  bool IsRemoteFetched = false;
  bool IsLoadingCompleted = false;  // the game uses the values now: nothing changes them any more
  std::vector<UserABConfigData> UserAbConfigDataList;

  Engine::Event<> OnUserABDataUpdated;
  Engine::Event<bool, double> OnFetched;  // whether the game still waited for it, seconds since the platform was made
  Engine::Event<std::shared_ptr<const IAPInfo>, std::string, IAPInfoSource> OnIAPInfoUpdated;  // placement, source

  // What the remote side is told of the game's own values.
  static Engine::OrderedMap<std::string, Engine::JsonValue> GetDefaultValuesDictionary(
      const std::vector<RemoteField>& fields);

 protected:
  // Writes what is there into the remote-setting classes. A value that does not fit its key is logged and left out.
  void SetValues(const Values& values);
  void UpdateIAPInfo();

  void IAPInfoUpdated(const std::shared_ptr<const IAPInfo>& info, const std::string& placement, IAPInfoSource source);
  void RemoteFetched();
  void UserABDataUpdated() { OnUserABDataUpdated.Raise(); }

  std::vector<RemoteField> PublicStaticFieldInfos;

 private:
  void UpdateUserAbConfigs();

  double _createdAt;
};
