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

// An adapter for a source of remote config.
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
  bool IsLoadingCompleted = false;  // once set, fetched values are no longer applied
  std::vector<UserABConfigData> UserAbConfigDataList;

  Engine::Event<> OnUserABDataUpdated;
  Engine::Event<bool, double> OnFetched;  // whether it arrived before loading completed, seconds since construction
  Engine::Event<std::shared_ptr<const IAPInfo>, std::string, IAPInfoSource> OnIAPInfoUpdated;  // placement, source

  // Returns the fields' current values by key, to be given to the remote config service as defaults.
  static Engine::OrderedMap<std::string, Engine::JsonValue> GetDefaultValuesDictionary(
      const std::vector<RemoteField>& fields);

 protected:
  // Writes the values into the remote config classes. A value of the wrong type is logged and skipped.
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
