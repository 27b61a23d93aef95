#pragma once
#include <string>
#include <vector>

#include "sdk/backend/BackendServers.h"
#include "sdk/core/iap/IAPInfo.h"
#include "sdk/core/notification/GameNotificationChannel.h"
#include "sdk/core/util/SDKLog.h"

// The SDK's settings, read from the asset "MarketingSettings".
struct MarketingSettings {
  enum class GameKind { HyperCasual, Casual };
  BOOST_DESCRIBE_NESTED_ENUM(GameKind, HyperCasual, Casual)
  enum class Environment { Development, Production };
  BOOST_DESCRIBE_NESTED_ENUM(Environment, Development, Production)

  // Ids and keys of external services. An empty one is not used.
  struct Configs {
    std::string AppsflyerDevKey, AppsflyerAndroidAppID, FacebookAppId, FacebookClientToken, ABTestCohort,
        HelpshiftDomainName, HelpshiftAndroidAppId, GameAnalyticsAndroidGameKey, GameAnalyticsAndroidSecretKey;
    BOOST_DESCRIBE_CLASS(Configs, (),
                         (AppsflyerDevKey, AppsflyerAndroidAppID, FacebookAppId, FacebookClientToken, ABTestCohort,
                          HelpshiftDomainName, HelpshiftAndroidAppId, GameAnalyticsAndroidGameKey,
                          GameAnalyticsAndroidSecretKey),
                         (), ())
  };
  // The hours in which no notification is shown.
  struct QuietPeriod {
    int startHour = 22, endHour = 9;
    BOOST_DESCRIBE_CLASS(QuietPeriod, (), (startHour, endHour), (), ())
  };

  Brivanta::MarketingSDK::Core::IAP::IAPInfoSource IAPInfoSource{};
  SDKLog::Level LogLevel = SDKLog::Level::Info;
  bool isActiveTallymetric = true;
  GameKind GameType = GameKind::Casual;
  Environment TrackingEnvironment = Environment::Development;
  std::string overrideAppName;
  std::string InviteLinkTemplate;
  std::vector<std::string> InviteLinkCustomDomains;
  std::string termsOfUseAddress, privacyPolicyAddress;
  std::string consentRegionAddress;           // an https URL; if empty, the backend is asked
  std::vector<BackendServer> backendServers;  // the fastest one is used; without any, the game is offline
  bool useTestStore = true;                   // purchases succeed at once for free; if false, there is no store
  std::string legacySavePassPhrase;
  QuietPeriod notificationQuietPeriod;
  int maximumDelayedNotifications = 5;
  bool clearNotificationsOnForeground = true;
  std::vector<GameNotificationChannel> notificationChannels{{.Id = "default"}};  // the first is the default one
  std::string notificationSmallIcon = "small", notificationLargeIcon = "large";
  Configs SDKConfigs;

  int AppVersion() const;
  std::string OverrideAppName() const;  // falls back to the product name

  BOOST_DESCRIBE_CLASS(MarketingSettings, (),
                       (IAPInfoSource, LogLevel, isActiveTallymetric, GameType, TrackingEnvironment, overrideAppName,
                        InviteLinkTemplate, InviteLinkCustomDomains, termsOfUseAddress, privacyPolicyAddress,
                        legacySavePassPhrase, notificationQuietPeriod, maximumDelayedNotifications,
                        consentRegionAddress, backendServers, useTestStore, clearNotificationsOnForeground,
                        notificationChannels, notificationSmallIcon, notificationLargeIcon, SDKConfigs),
                       (), ())
};
