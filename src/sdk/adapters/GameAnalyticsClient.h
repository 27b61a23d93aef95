/*
 * Describes the settings asset of game analytics and the calls that its service takes. The
 * settings hold one entry per platform, made readable by reflection through Boost.Describe. The
 * client's methods are virtual, so a derived client can take over.
 */
#pragma once
#include <vector>

#include "sdk/adapters/ServiceClient.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"

// The settings of the game-analytics client, the asset "GameAnalytics/Settings".
struct GameAnalyticsSettings {
  struct Platform {
    std::string platform, build, gameKey, secretKey;
    // The described names are the member names themselves, so renaming a member also changes the
    // name under which reflection finds it.
    BOOST_DESCRIBE_CLASS(Platform, (), (platform, build, gameKey, secretKey), (), ())
  };
  std::vector<Platform> platforms;
  bool UsePlayerSettingsBuildNumber = false;  // the version of the application takes the place of `build`

  static constexpr const char *Asset = "GameAnalytics/Settings", *Android = "Android";
  Platform* Find(std::string_view name) {
    // The first entry with the name wins, and null means that there is none. The pointer leads
    // into the vector, so the entry can be changed through it, but adding or removing platforms
    // can make it invalid.
    const auto found =
        std::find_if(platforms.begin(), platforms.end(), [&](auto& one) { return one.platform == name; });
    return found == platforms.end() ? nullptr : &*found;
  }
  BOOST_DESCRIBE_CLASS(GameAnalyticsSettings, (), (platforms, UsePlayerSettingsBuildNumber), (), ())
};

// The game-analytics service.
class GameAnalyticsClient : public ServiceClient<GameAnalyticsClient> {
 public:
  enum class ProgressionStatus { Undefined, Start, Complete, Fail };
  // The enums are described so that EnumName can turn a value into its name. A new enumerator must
  // be added to its list as well.
  BOOST_DESCRIBE_NESTED_ENUM(ProgressionStatus, Undefined, Start, Complete, Fail)
  enum class AdAction { Undefined, Clicked, Show, FailedShow, RewardReceived, Request, Loaded };
  BOOST_DESCRIBE_NESTED_ENUM(AdAction, Undefined, Clicked, Show, FailedShow, RewardReceived, Request, Loaded)
  enum class AdType { RewardedVideo = 2, Interstitial = 4, Banner = 6, AppOpen = 7 };
  // The numbers have gaps, but the notes carry the name: 6 is noted as Banner.
  BOOST_DESCRIBE_NESTED_ENUM(AdType, RewardedVideo, Interstitial, Banner, AppOpen)
  enum class AdError { Undefined, Unknown, Offline, NoFill, InternalError };
  BOOST_DESCRIBE_NESTED_ENUM(AdError, Undefined, Unknown, Offline, NoFill, InternalError)

  virtual void AddTo(Engine::Component& host);
  virtual void SetEnabledEventSubmission(bool isEnabled);
  virtual void Initialize();
  virtual void SetCustomId(const std::string& userId);

  virtual void NewDesignEvent(const std::string& id, std::optional<float> value = {},
                              const AnalyticsPlatformBase::Params& customFields = {});
  virtual void NewProgressionEvent(ProgressionStatus status, const std::string& progression);
  virtual void NewAdEvent(AdAction action, AdType type, const std::string& adSdkName, const std::string& placement,
                          std::optional<AdError> whyNoAd = {});
};
