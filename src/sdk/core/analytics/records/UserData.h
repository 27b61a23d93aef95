#pragma once
#include "sdk/core/analytics/records/Word.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// A named number in the user data.
struct UserProperties {
  std::string property_name;
  std::int64_t property_amount = 0;

  BOOST_DESCRIBE_CLASS(UserProperties, (), (property_name, property_amount), (), ())
};

// A currency balance in the user data.
struct Currency {
  std::string currency_name;
  std::int64_t currency_amount = 0;

  BOOST_DESCRIBE_CLASS(Currency, (), (currency_name, currency_amount), (), ())
};

// The base of the snapshots of the player's values that are merged into events.
struct UserData : IAnalyticData {
  std::optional<Word<Engine::Reachability>> network_reachability = Engine::DeviceState::Current().network;

  static constexpr Note Notes[] = {{"network_reachability", OmitIfNull}};

 protected:
  explicit UserData(const char* appName, int version = 1) : user_data_app_name(appName), user_data_version(version) {}

 private:
  std::string user_data_app_name;
  int user_data_version;

  BOOST_DESCRIBE_CLASS(UserData, (), (network_reachability), (), (user_data_app_name, user_data_version))
};

// The base of the smaller snapshots, which go with frequent events.
struct UserDataLite : UserData {
  BOOST_DESCRIBE_CLASS(UserDataLite, (UserData), (), (), ())

 protected:
  using UserData::UserData;
};

// The full user data of a hyper-casual game.
struct HyperCasualUserData : UserData {
  explicit HyperCasualUserData(std::int64_t levelNumber) : UserData("hyper_casual"), level{"level", levelNumber} {}

  UserProperties level;
  ANALYTICS_RECORD(HyperCasualUserData, (UserData), (level))
};

// The lite user data of a hyper-casual game.
struct HyperCasualLiteUserData : UserDataLite {
  explicit HyperCasualLiteUserData(std::int64_t levelNumber)
      : UserDataLite("hyper_casual_lite"), level{"level", levelNumber} {}

  UserProperties level;
  ANALYTICS_RECORD(HyperCasualLiteUserData, (UserDataLite), (level))
};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
