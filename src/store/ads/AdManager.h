#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "foundation/managers/Singleton.h"

// The names are sent to the SDK as the origin of an ad.
BOOST_DEFINE_ENUM_CLASS(RewardedAdOrigin, piggy_bank_add_coin)

// A screen's request to show a rewarded ad.
struct RewardedAdRequest {
  RewardedAdOrigin AdOrigin = {};
  std::string ScreenId;
  Action<bool> Callback;  // true when the ad was watched to its reward
};

// Passes the screens' requests for rewarded ads to the SDK.
class AdManager : public Singleton<AdManager> {
 public:
  void ShowRewardedAd(const RewardedAdRequest& request);

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(AdManager, (Component), (), (), ())
};
