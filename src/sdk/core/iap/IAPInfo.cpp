#include "sdk/core/iap/IAPInfo.h"

#include "engine/data/Record.h"

ENGINE_RECORD(Brivanta::MarketingSDK::Core::IAP::IAPInfo);

bool Brivanta::MarketingSDK::Core::IAP::IAPInfo::IsUsable(std::string& error) const {
  error = marketList.empty() && offerList.empty() ? "it has no market list and no offer list" : "";
  const auto checkKeys = [&error](const auto& lists) {
    for (const auto& list : lists)
      for (const auto& item : list.items)
        if (item.iapData.iapKey.androidKey.empty()) error = "a product of \"" + list.placement + "\" has no android_key";
  };
  checkKeys(marketList);
  checkKeys(offerList);
  return error.empty();
}
