/*
 * Translates the SDK's analytics calls into the narrower vocabulary of the game-analytics service.
 * Small mapping functions choose the service's word for a level status, an ad type or an ad step,
 * and steps without a word are dropped. Initialization sets consent and build version before it
 * starts the service, and reports its end one frame later. Values that the service cannot take as
 * they are get reshaped: parameters become parts of an event id, and flags become numbers.
 */
#include "engine/assets/Resources.h"
#include "engine/data/Record.h"
#include "engine/device/DeviceFacts.h"
#include "engine/objects/Component.h"
#include "sdk/adapters/GameAnalyticsClient.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/services/AdManager.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Format;
using Client = GameAnalyticsClient;

namespace {

Client::ProgressionStatus LevelStatusToGAProgressionStatus(LevelStatus status) {
  switch (status) {
    case LevelStatus::Fail: return Client::ProgressionStatus::Fail;
    case LevelStatus::Success: return Client::ProgressionStatus::Complete;
    case LevelStatus::Start: return Client::ProgressionStatus::Start;
    // A status without a counterpart is still sent, as Undefined, so the level event is not lost.
    default: return Client::ProgressionStatus::Undefined;
  }
}

Client::AdType ServiceAdType(AdType type) {
  switch (type) {
    case AdType::Rewarded: return Client::AdType::RewardedVideo;
    case AdType::AppOpen: return Client::AdType::AppOpen;
    case AdType::Banner: return Client::AdType::Banner;
    // Interstitial also stands for every type not named above.
    default: return Client::AdType::Interstitial;
  }
}

// The service's own word for a step of an ad. It does not count the other steps.
std::optional<Client::AdAction> ServiceAdAction(AdStep step) {
  switch (step) {
    case AdStep::LoadRequested: return Client::AdAction::Request;
    case AdStep::Shown: return Client::AdAction::Show;
    case AdStep::ShowFailed: return Client::AdAction::FailedShow;
    case AdStep::Clicked: return Client::AdAction::Clicked;
    case AdStep::RewardEarned: return Client::AdAction::RewardReceived;
    // Loaded falls in here too. LogBannerAd handles it before asking, so a loaded banner is sent
    // while a loaded ad of another type is not.
    default: return std::nullopt;
  }
}

// Turns the SDK's analytics calls into the design, progression and ad events of the game-analytics service.
class GameAnalyticsPlatform : public AnalyticsPlatformBase {
 public:
  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::GameAnalytics; }

  // Called by nobody yet: the settings are read at the start, and the SDK gives no reason with a failed ad.
  static void OnSDKConfigFetched(const MarketingSettings&) {}
  static void OnSDKConfigClear() {}
  static Client::AdError AdFailReasonToGAAdError(AdFailReason adFailReason) {
    switch (adFailReason) {
      case AdFailReason::Offline: return Client::AdError::Offline;
      case AdFailReason::DisplayFailed: return Client::AdError::InternalError;
      case AdFailReason::NotReady: return Client::AdError::NoFill;
      case AdFailReason::Unknown: return Client::AdError::Unknown;
      default: return Client::AdError::Undefined;
    }
  }

  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    const MarketingSettings::Configs& keys = Settings().SDKConfigs;
    // The keys matter only to a client that says it needs them. Without them the method ends
    // before InitializeFinished, so the platform does not report itself as ready.
    if (Client::Current().NeedsKeys() &&
        (keys.GameAnalyticsAndroidGameKey.empty() || keys.GameAnalyticsAndroidSecretKey.empty()))
      return SDKLog::Warning("GameAnalytics, Game Analytics game key or secret key not set canceling initialization.");
    SDKLog::Info("GameAnalytics, analytics starting SDK initialize.");
    Client::Current().AddTo(HostHandler());
    // Consent and build version are set before the client's Initialize, so the service starts with
    // both in place.
    DataSharableChanged(consentStatus);
    // The test cohort becomes part of the build: version "1.4" with cohort "B" gives "1.4 B",
    // which lets the service's data be split by cohort.
    SetBuildVersion(Engine::DeviceFacts::Version + (" " + keys.ABTestCohort));
    Client::Current().Initialize();
    HostHandler().StartRoutine(InitializeWaitDelay());
  }
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    Client::Current().SetEnabledEventSubmission(consentStatus.dataSharable);
  }
  void SetUserId(const std::string& userId) override { Client::Current().SetCustomId(userId); }

  void LogGenericEvent(const std::string& key) override {
    Client::Current().NewDesignEvent(key);
    SDKLog::Info(Format("GameAnalytics, log design event with key '{0}' sent.", key));
  }
  void LogGenericEventWithValue(const std::string& key, float value, const Params& params) override {
    Params fields;
    for (const auto& [name, field] : params) {
      // The first field of a name wins and later ones are skipped, so the service gets each name
      // once.
      if (std::any_of(fields.begin(), fields.end(), [&name = name](const auto& one) { return one.first == name; }))
        continue;
      // Null for a value that is not a bool, which is then passed on unchanged. True becomes 1 and
      // false 0.
      const bool* flag = std::get_if<bool>(&field.Get());
      fields.emplace_back(name, flag ? AnalyticsValue(static_cast<int>(*flag)) : field);
    }
    Client::Current().NewDesignEvent(key, value, fields);
    SDKLog::Info(Format("GameAnalytics, log with value design event with key '{0}' : value '{1}' sent.", key, value));
  }
  // The service knows only ids of up to five parts, so the values become parts of the id.
  void LogGenericEventWithParams(const std::string& key, const Params& params) override {
    // The key is the first of the five parts, which leaves four for values, provided that the key
    // itself contains no colon.
    constexpr std::size_t MostParams = 4;
    if (params.empty())
      return SDKLog::Error("GameAnalytics, no parameters found to send with event, use LogGenericEvent instead.");
    if (params.size() > MostParams)
      SDKLog::Warning("GameAnalytics, design event only supports up to four parameters. Ignoring other parameters.");
    std::string id = key;
    // The key "shop" with the values 3, "gold" and 7 gives "shop:3:gold:7". Names are left out and
    // a fifth value is dropped, so the order of the parameters decides what the service sees.
    for (std::size_t i = 0; i < std::min(params.size(), MostParams); ++i) id += ":" + ToText(params[i].second);
    Client::Current().NewDesignEvent(id);
    SDKLog::Info(Format("GameAnalytics, parametered log design event with key '{0}' sent.", id));
  }
  void LogLevelEvent(int levelProgressIndex, const std::string& levelId, const std::string& levelSessionId,
                     LevelStatus status, std::optional<float> time, const std::optional<Params>& params) override {
    const Client::ProgressionStatus progress = LevelStatusToGAProgressionStatus(status);
    // The progression consists of the level index alone; the level id, session and time are not
    // part of this event.
    Client::Current().NewProgressionEvent(progress, Engine::ToText(levelProgressIndex));
    // Params decides whether a second, design event follows. That one passes through the limit of
    // four values, so what LevelEventParams puts first is what arrives.
    if (params)
      LogGenericEventWithParams(LevelEventKey,
                                LevelEventParams(levelProgressIndex, levelId, levelSessionId, progress, time, params));
  }

 protected:
  void LogBannerAd(AdStep step, Text platformId, Text adUnitId) override {
    const auto action = step == AdStep::Loaded ? Client::AdAction::Loaded : ServiceAdAction(step);
    if (action) Client::Current().NewAdEvent(*action, Client::AdType::Banner, platformId, adUnitId);
  }
  void LogAdRequest(AdType type) override {
    // At the time of a request there is no ad to ask, so the platform id comes from the ad manager
    // and the placement stays empty.
    Client::Current().NewAdEvent(Client::AdAction::Request, ServiceAdType(type), MarketingSDK::Ads().PlatformId(), "");
  }
  void LogAd(AdType type, AdStep step, const AdSuccessEvent& ad) override {
    if (const auto action = ServiceAdAction(step))
      Client::Current().NewAdEvent(*action, ServiceAdType(type), ad.PlatformId, PlacementOf(type, step, ad));
  }
  void LogAd(AdType type, AdStep step, const AdErrorEvent& ad) override {
    // The error event leads to no more than one ad event: a failed show, with Unknown as the
    // reason, or the missed opportunity below. Other steps end at the return.
    if (step == AdStep::ShowFailed)
      Client::Current().NewAdEvent(Client::AdAction::FailedShow, ServiceAdType(type), ad.PlatformId,
                                   PlacementOf(type, step, ad), Client::AdError::Unknown);
    if (step != AdStep::MissedOpportunity) return;
    // The service has no word for a missed opportunity, so it goes out as Undefined with the
    // platform id in place of a placement. The design event that follows gives it a name.
    Client::Current().NewAdEvent(Client::AdAction::Undefined, ServiceAdType(type), ad.PlatformId, ad.PlatformId);
    LogGenericEvent(InterstitialMissedOpportunityKey);
  }
  void LogMissedAd(AdType type, Text, Text adUnitId, Text origin) override {
    Client::Current().NewAdEvent(Client::AdAction::Undefined, ServiceAdType(type), origin, adUnitId);
    // Any type other than Rewarded is counted under the app open key, so a new type needs its own
    // case here.
    LogGenericEvent(type == AdType::Rewarded ? RewardedMissedOpportunityKey : AppOpenAdMissedOpportunityKey);
  }

 private:
  static std::string PlacementOf(AdType type, AdStep step, const AdEvent& ad) {
    // An app open ad is named by its instance id, except when shown; then, as with the other
    // types, the name of the ad's type is used. A clicked app open ad thus gives the instance id,
    // a shown one the type.
    return type == AdType::AppOpen && step != AdStep::Shown ? ad.InstanceId : Engine::EnumName(ad.AdType);
  }

  static void SetBuildVersion(const std::string& version) {
    const auto settings = Engine::Resources::Load<GameAnalyticsSettings>(GameAnalyticsSettings::Asset);
    if (!settings) return;
    GameAnalyticsSettings::Platform* android = settings->Find(GameAnalyticsSettings::Android);
    // An Android entry takes the given version, and the flag is switched off so that the build
    // counts. Without such an entry the flag goes on, and the application's own version is used.
    if (android) android->build = version;
    settings->UsePlayerSettingsBuildNumber = !android;
  }

  Engine::Task<> InitializeWaitDelay() {
    // The wait lets Initialize return to its caller before InitializeFinished runs, so listeners
    // are not called in the middle of the start.
    co_await Engine::NextFrame();
    InitializeFinished();
    SDKLog::Info("GameAnalytics, analytics initialized.", "InitializeWaitDelay");
  }
};

const Engine::RegisterKind<AnalyticsPlatformBase, GameAnalyticsPlatform> gameAnalytics("GameAnalytics");

}  // namespace
