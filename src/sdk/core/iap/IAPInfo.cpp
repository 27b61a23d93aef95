/*
 * Checks a catalogue before use, walking through both kinds of list. A later finding overwrites an
 * earlier one, so the error names the last problem.
 */
#include "sdk/core/iap/IAPInfo.h"

#include "engine/data/Record.h"

ENGINE_RECORD(Brivanta::MarketingSDK::Core::IAP::IAPInfo);

static constexpr double MostOfAReward = 1e9;

bool Brivanta::MarketingSDK::Core::IAP::IAPInfo::IsUsable(std::string& error) const {
  error = marketList.empty() && offerList.empty() ? "it has no market list and no offer list" : "";
  const auto check = [&error](const auto& lists) {
    for (const auto& list : lists)
      for (const auto& item : list.items) {
        if (item.iapData.iapKey.androidKey.empty())
          error = "a product of \"" + list.placement + "\" has no android_key";
        if (item.iapData.iapKey.usdPrice < 0) error = "the price of " + item.iapData.iapKey.androidKey + " is negative";
        // Multiplying by 1.0 first computes in double: 100000 times 100000 gives 1e10 and is
        // rejected, where int would overflow.
        for (const ProductContent& content : item.iapData.products)
          if (const double amount = 1.0 * content.count * content.value; amount < 0 || amount > MostOfAReward)
            error = "a reward of " + item.iapData.iapKey.androidKey + " is out of range";
      }
  };
  check(marketList);
  check(offerList);
  return error.empty();
}
