/*
 * Connects the game's app tracking to the Appsflyer client. Initialize checks the keys, attaches
 * the listeners, passes on the consent and only then starts the client, since starting can already
 * bring answers. Conversion data and deep links come back through those listeners and fill the
 * records that the getters return. In the other direction, custom events and ad revenue go out
 * only after initialization and while the player lets data be shared. The flag for that also
 * switches the purchase connector.
 */
#include <charconv>
#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/objects/Object.h"
#include "sdk/adapters/AppsflyerClient.h"
#include "sdk/adapters/AppsflyerEventHandler.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/analytics/AppTrackingPlatformBase.h"
#include "sdk/core/analytics/records/AnalyticData.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/UserUtils.h"

using Engine::Format;
using Engine::JsonValue;
using TallymetricData::ToLowerCase;

namespace {

// GenerateInviteLink writes this key and DeepLinkReferrerIdKey names it to readers, so both ends
// of an invitation agree. Because it contains "deep_link", it also passes the filter in
// OnConversionData.
constexpr const char* ReferrerIdKey = "deep_link_sub10";  // holds the id of the player who sent the link
constexpr const char* IsDeferredKey = "is_deferred";

// The members of a JSON object as texts.
std::map<std::string, std::string> ToParams(const std::string& json) {
  std::map<std::string, std::string> params;
  JsonValue value;
  if (std::string error; !ParseJson(json, value, error))
    SDKLog::Warning(Format("The attribution data is unreadable: {0}", error));
  // A text is taken without its quotes. Other values are written as JSON, so a boolean true
  // becomes "true", the form that OnConversionData compares with.
  for (const Engine::JsonMember& member : value.Object())
    params[member.Name] = member.Value.IsText() ? *member.Value.AsText() : ToText(member.Value);
  return params;
}

std::string ToJson(const std::map<std::string, std::string>& params) {
  JsonValue json = JsonValue::EmptyObject();
  for (const auto& [key, value] : params) json.Set(key, value);
  return ToText(json);
}

// Writes fixed notation whatever the locale, so there is no exponent and no decimal comma:
// 0.0123456 gives "0.01235". The largest double has 309 digits before the point; with a sign, the
// point and five decimals it fits into the 400 characters.
std::string WithFiveDecimals(double value) {
  std::array<char, 400> text;
  const auto end = std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::fixed, 5).ptr;
  return {text.data(), end};
}

// "Ad Network" becomes "ad_network".
std::string NetworkWord(const std::string& name) {
  std::string word = Engine::Replace(ToLowerCase(name), " ", "_");
  // Spaces are underscores by now, so this removes other white space such as tabs. The parameter
  // is unsigned because std::isspace is undefined for negative values.
  std::erase_if(word, [](unsigned char letter) { return std::isspace(letter); });
  return word;
}

// Tells the attribution service which player has come from where, and what he does.
class AppsflyerAppTrackingPlatform : public AppTrackingPlatformBase {
 public:
  // The fields belong to the base class, whose Track methods several overrides below call after
  // logging.
  AppsflyerAppTrackingPlatform() {
    InterstitialClickEventToken = "bv_inter_click";
    InterstitialImpressionEventToken = "bv_inter_imp";
    InterstitialMissedOpportunityEventToken = "bv_inter_miss_opp";
    RewardedImpressionEventToken = "bv_rew_imp";
    RewardedMissedOpportunityEventToken = "bv_rew_miss_opp";
    BannerImpressionEventToken = "bv_banner_imp";
    AppOpenImpressionEventToken = "bv_appopen_imp";
    AppOpenMissedOpportunityEventToken = "bv_appopen_miss_opp";
    AppOpenClickEventToken = "bv_appopen_click";
  }

  std::string PlatformID() const override { return "Appsflyer"; }
  std::string AppTrackingUserId() const override { return AppsflyerClient::Current().GetId(); }
  std::string DeferredIdKey() const override { return IsDeferredKey; }
  std::string DeepLinkReferrerIdKey() const override { return ReferrerIdKey; }
  Params DeepLinkParamsDictionary() const override { return _deepLinkParamsDictionary; }
  // Returns the last data that OnConversionData has stored, or nothing before the first. The new
  // request is answered through the handler, so its result may show only in a later call. The
  // leading :: is needed because the method hides the type of the same name.
  std::optional<::AppTrackingConversionData> AppTrackingConversionData() override {
    if (IsInitialized()) AppsflyerClient::Current().RequestConversionData();
    return _appTrackingConversionData;
  }

  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    AppsflyerClient& client = AppsflyerClient::Current();
    const std::string& devKey = Settings().SDKConfigs.AppsflyerDevKey;
    const std::string& appId = Settings().SDKConfigs.AppsflyerAndroidAppID;
    // A client that needs no keys passes with empty ones. Otherwise a missing key ends here: no
    // handler is made, the client is not started, and InitializeFinished is not reached.
    if (client.NeedsKeys() && devKey.empty())
      return SDKLog::Warning("Appsflyer, Appsflyer Dev Key not set canceling initialization.");
    if (client.NeedsKeys() && appId.empty())
      return SDKLog::Warning("Appsflyer, Appsflyer App Id not set canceling initialization.");
    // The handler sits on its own object below the host's. Its listeners are added before the
    // client gets it, so that no early answer is lost.
    auto& handler =
        Engine::Object::New("AppsflyerEventHandler", &HostHandler().GetObject()).Add<AppsflyerEventHandler>();
    handler.OnConversionDataSuccess.Add(this, &AppsflyerAppTrackingPlatform::OnConversionData);
    handler.OnConversionDataFail.Add(
        this, [](const std::string& error) { SDKLog::Warning("Appsflyer conversion data error : " + error); });
    handler.OnAppOpenAttribution.Add(this, [](const std::string& data) {
      SDKLog::Info("Appsflyer attribution data received successfully.\nattributionData : " + data);
    });
    handler.OnAppOpenAttributionFailure.Add(
        this, [](const std::string& error) { SDKLog::Warning("Appsflyer attribution data error : " + error); });
    SDKLog::Info("Appsflyer game object created under MarketingSDK game object.");

    client.Initialize(devKey, appId, handler);
    client.SetIsDebug(IsDebug());
    // Stores the choice and starts the purchase connector if sharing is allowed.
    // DataSharableChanged below sets the same value again, which then has no effect, and adds the
    // consent record.
    SetDataSharable(consentStatus.dataSharable);
    if (const auto& domains = Settings().InviteLinkCustomDomains; !domains.empty())
      client.SetOneLinkCustomDomains(domains);
    // Has to come before Start, which may raise a link.
    client.DeepLinkReceived.Add(this, &AppsflyerAppTrackingPlatform::OnDeepLink);
    client.StartAdRevenue(IsDebug());
    DataSharableChanged(consentStatus);  // before the client sends anything
    client.Start();
    InitializeFinished();
    SDKLog::Info("Appsflyer, app tracking initialized.");
  }

  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    SetDataSharable(consentStatus.dataSharable);
    // Where the GDPR does not apply, the three flags stay false, and the first of them tells the
    // service so. Where it applies, the second flag is the general choice and the third comes from
    // the consent dialog's own result.
    AppsflyerConsent consent;
    if (DataCollectionManager::GDPRApplies())
      consent = {true, consentStatus.dataSharable, consentStatus.cmpConsentResult.DataSharable()};
    SDKLog::Info(Format("Appsflyer, DataSharableChanged - {0}", Engine::WriteJson(consent)));
    AppsflyerClient::Current().SetConsent(consent);
  }

  void SetCustomerUserId(const std::string& userId) override { AppsflyerClient::Current().SetCustomerUserId(userId); }

  // Returns an empty link and leaves `referenceToken` untouched when no template is set. Otherwise
  // the token is the player's constant id, which the link carries as its first parameter.
  std::string GenerateInviteLink(const Params& params, std::string& referenceToken) override {
    // Lowering the case first lets a scheme in capitals be recognized below. The parameters are
    // added later and keep their case.
    std::string link = ToLowerCase(Settings().InviteLinkTemplate);
    if (link.empty()) return {};
    if (!link.starts_with("https://") && !link.starts_with("http://")) link = "https://" + link;
    referenceToken = UserUtils::ConstantUserId();
    // Starts the query with "?", so the template must not have a query of its own. Each further
    // parameter can then follow with "&".
    link += Format("?{0}={1}", ReferrerIdKey, referenceToken);
    // The referrer's key is reserved: a caller's value for it is logged as an error and left out,
    // so it cannot compete with the id above. Other keys and values are encoded, since a raw "&"
    // or "=" would break the query.
    for (const auto& [key, value] : params)
      if (key == ReferrerIdKey)
        SDKLog::Error(Format("Don't use {0} parameter!", key));
      else
        link += Format("&{0}={1}", Engine::PercentEncode(key), Engine::PercentEncode(value));
    return link;
  }

  void TrackInterstitialClickEvent() override {
    SDKLog::Info("Appsflyer, Tracking interstitial click event.");
    AppTrackingPlatformBase::TrackInterstitialClickEvent();
  }
  void TrackInterstitialImpressionEvent() override {
    SDKLog::Info("Appsflyer, Tracking interstitial impression event.");
    AppTrackingPlatformBase::TrackInterstitialImpressionEvent();
  }
  // The count becomes part of the event's name: 10 gives "interstitial_count_10". The rewarded,
  // banner and app open counterparts below work alike.
  void TrackInterstitialFifthEvent(int count) override {
    SDKLog::Info("Appsflyer, Tracking interstitial fifth impression event.");
    TrackToken(Format("interstitial_count_{0}", count));
  }
  void TrackInterstitialMissedOpportunityEvent() override {
    SDKLog::Info("Appsflyer, Tracking interstitial missed opportunity event.");
    AppTrackingPlatformBase::TrackInterstitialMissedOpportunityEvent();
  }
  void TrackRewardedImpressionEvent() override {
    SDKLog::Info("Appsflyer, Tracking rewarded impression event.");
    AppTrackingPlatformBase::TrackRewardedImpressionEvent();
  }
  void TrackRewardedFifthEvent(int count) override {
    SDKLog::Info("Appsflyer, Tracking rewarded fifth impression event.");
    TrackToken(Format("rewarded_count_{0}", count));
  }
  void TrackRewardedMissedOpportunityEvent() override {
    SDKLog::Info("Appsflyer, Tracking rewarded missed opportunity event.");
    AppTrackingPlatformBase::TrackRewardedMissedOpportunityEvent();
  }
  // Sends nothing for a single impression; banners are reported by their count in
  // TrackBannerFifteenthEvent.
  void TrackBannerImpressionEvent() override { SDKLog::Info("Appsflyer, not track banner impression event."); }
  void TrackBannerFifteenthEvent(int count) override {
    SDKLog::Info("Appsflyer, Tracking banner fifteenth impression event.");
    TrackToken(Format("banner_count_{0}", count));
  }
  void TrackAppOpenFifthEvent(int count) override { TrackToken(Format("appopen_count_{0}", count)); }

  void TrackEvent(const std::string& eventToken, const std::optional<Params>& params) override {
    // Events that arrive too early or without permission are dropped, not kept for later.
    if (!IsInitialized() || !_isDataSharable) return;
    // Only absent parameters are replaced by a quantity of 1; an empty map is sent as it is.
    AppsflyerClient::Current().SendEvent(eventToken, params ? *params : Params{{"af_quantity", "1"}});
    SDKLog::Info(Format("Appsflyer, track event with token '{0}' sent.", eventToken));
  }

  // Reports one ad's revenue twice: as an ordinary event whose values are texts, and through the
  // client's own revenue call, which takes the number unrounded. A mediation platform other than
  // the two named here throws, but only once the check for initialization and permission has
  // passed.
  void TrackAdRevenueEvent(const AdEvent& ad, const AdInfo& info) override {
    if (!IsInitialized() || !_isDataSharable) return;
    const bool isApplovin = ad.PlatformId == "Applovin MAX";
    if (!isApplovin && ad.PlatformId != "IronSource") throw std::invalid_argument("Undefined Ad Platform ID.");
    const std::string mediation = isApplovin ? "applovin_max_sdk" : "ironsource_sdk";
    const std::string revenue = WithFiveDecimals(info.Revenue), network = NetworkWord(info.NetworkName);
    const std::string adType = Engine::EnumName(ad.AdType);

    AppsflyerClient& client = AppsflyerClient::Current();
    client.SendEvent("ad_revenue", {{"af_currency", "USD"},
                                    {"af_revenue", revenue},
                                    {"af_adrev_placement_id", info.Placement},
                                    {"ad_unit_id", info.AdUnitId},
                                    {"af_adrev_network_name", network},
                                    {"af_adrev_mediated_network_name", mediation},
                                    {"af_adrev_ad_type", ToLowerCase(adType)}});
    SDKLog::Warning(
        Format("Appsflyer, track revenue event with 'token : ad_revenue - platform: {0}, revenue: {1}, network: {2}, "
               "adUnit: {3}, placement: {4}, adType: {5}' sent.",
               mediation, revenue, network, info.AdUnitId, info.Placement, adType));

    const auto mediationNetwork = isApplovin ? AdMediationPlatform::ApplovinMax : AdMediationPlatform::IronSource;
    // These names keep their blanks, unlike the event's: "Ad Network" is "ad network" here and
    // "ad_network" above.
    const std::string networkName = ToLowerCase(info.NetworkName), placement = ToLowerCase(info.Placement);
    SDKLog::Warning(
        Format("Appsflyer, log ad revenue with Network Name: {0}, Mediation Network: {1}, Revenue: {2}, Ad Type: {3}, "
               "Ad Unit: {4}, Placement: {5}, adType: {3}' sent.",
               networkName, Engine::EnumName(mediationNetwork), info.Revenue, adType, info.AdUnitId, placement));
    client.LogAdRevenue(networkName, mediationNetwork, info.Revenue, "USD",
                        {{"ad_type", adType}, {"ad_unit", info.AdUnitId}, {"placement", placement}});
  }

  void UpdateConversionValue(int) override { SDKLog::Info("Appsflyer, Appsflyer updates Conversion Value by itself"); }

 private:
  // The connector reports purchases by itself, so it runs only while the player allows that.
  void SetDataSharable(bool isSharable) {
    // Stores the new value and compares it with the old one, so the connector is started or
    // stopped only on a real change. As the flag begins as false, a first refusal does nothing.
    if (std::exchange(_isDataSharable, isSharable) == isSharable) return;
    isSharable ? AppsflyerClient::Current().StartPurchaseConnector(IsDebug())
               : AppsflyerClient::Current().StopPurchaseConnector();
  }
  static bool IsDebug() { return Settings().LogLevel == SDKLog::Level::Debug; }

  void OnConversionData(const std::string& json) {
    SDKLog::Info("Appsflyer conversion data received successfully.\nconversionData : " + json);
    // A copy that may be changed: operator[] adds an empty text for a missing key. The keys looked
    // up below lack "deep_link", so none added this way gets into the deep link parameters.
    Params data = ToParams(json);
    const bool isOrganic = ToLowerCase(data["af_status"]) == "organic";
    // Stored before the checks below, so organic installations and later launches have conversion
    // data as well.
    _appTrackingConversionData = {
        AppTrackingUserId(), "appsflyer", data["media_source"], data["campaign"], data["adset"],
        data["adgroup_id"],  isOrganic};
    SDKLog::Info("_appTrackingConversionData : " + Engine::WriteJson(*_appTrackingConversionData));
    // The data of an installation can stand in for a deep link, but only on the first launch of
    // one that is not organic, and not after OnDeepLink has handled a deferred link. Otherwise the
    // same link could be reported twice.
    if (_deferredDeepLinkProcessedFlag || isOrganic || data["is_first_launch"] != "true") return;
    _deepLinkParamsDictionary = {{IsDeferredKey, "false"}};
    for (const auto& [key, value] : data)
      if (key.find("deep_link") != std::string::npos) _deepLinkParamsDictionary[key] = value;
    DeepLinkReceived();
  }

  void OnDeepLink(const AppsflyerDeepLink& link) {
    SDKLog::Info("DeepLink Status - " + Engine::EnumName(link.LinkStatus));
    // A failed search replaces the parameters with a single marker. Readers can see how it ended,
    // but DeepLinkReceived is not called.
    if (link.LinkStatus == AppsflyerDeepLink::Status::NotFound) {
      SDKLog::Info("OnDeepLink - Deep link not found");
      _deepLinkParamsDictionary = {{"deep_link_not_found", "true"}};
      return;
    }
    if (link.LinkStatus == AppsflyerDeepLink::Status::Error) {
      SDKLog::Info("OnDeepLink - Deep link error");
      _deepLinkParamsDictionary = {{"deep_link_error", "true"}};
      return;
    }
    SDKLog::Info(link.IsDeferred ? "OnDeepLink - This is a deferred deep link"
                                 : "OnDeepLink - This is a direct deep link");
    // Once true it stays true, which keeps OnConversionData from reporting a link afterwards.
    _deferredDeepLinkProcessedFlag = _deferredDeepLinkProcessedFlag || link.IsDeferred;
    // A link without parameters leaves the earlier dictionary in place and is not announced.
    if (link.Params.empty()) return;
    _deepLinkParamsDictionary = link.Params;
    _deepLinkParamsDictionary[IsDeferredKey] = _deferredDeepLinkProcessedFlag ? "true" : "false";
    SDKLog::Info("OnDeepLink - " + ToJson(_deepLinkParamsDictionary));
    DeepLinkReceived();
  }

  std::optional<::AppTrackingConversionData> _appTrackingConversionData;
  Params _deepLinkParamsDictionary;
  bool _deferredDeepLinkProcessedFlag = false;
  bool _isDataSharable = false;  // the client itself sends events in spite of a refusal
};

// Makes the class available by this name, as its unnamed namespace keeps it from being named
// elsewhere.
const Engine::RegisterKind<AppTrackingPlatformBase, AppsflyerAppTrackingPlatform> appsflyer("Appsflyer");

}  // namespace
