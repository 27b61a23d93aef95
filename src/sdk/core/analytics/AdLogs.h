/*
 * Translates the named ad events of callers into a kind of ad and a step, so that an analytics
 * platform handles them in a handful of overrides. A call such as LogRewardedAdShownEvent passes
 * AdType::Rewarded and AdStep::Shown on to LogAd, where the platform's override takes over. Native
 * and audio ad events and banner impressions are virtual themselves. Since the defaults do
 * nothing, a step that a platform does not handle is dropped silently. The class holds no state,
 * and it does not check that steps arrive in order.
 */
#pragma once
#include "sdk/core/analytics/AdRecords.h"

// The steps in the life cycle of an ad.
enum class AdStep {
  // Passed on for banners only; interstitial, rewarded and app-open ads report a load request
  // through LogAdRequest, which carries no step.
  LoadRequested,
  Loaded,
  LoadFailed,
  Shown,
  Opened,
  ShowFailed,
  Clicked,
  Closed,
  CloseFailed,
  RewardEarned,
  // Passed on for interstitials only, with an AdErrorEvent. Rewarded and app-open ads report a
  // missed opportunity through LogMissedAd instead, so a platform that wants all three overrides
  // both functions.
  MissedOpportunity,
  // Impression and ImpressionSuccess arrive through LogAdImpression, not LogAd, so a switch over
  // the step in LogAd does not meet them.
  Impression,
  ImpressionSuccess
};

// The ad life-cycle events that an analytics platform can log. Those that the kinds of ads have in common arrive in a
// few virtual functions, of which a platform overrides the ones it needs.
class AdLogs {
 public:
  using Text = const std::string&;
  // Groups the values that the three audio ad events share, so that each of them only adds its
  // outcome.
  struct AudioAd {
    std::string origin, gameScreen;
    AdType adType = {};
    std::string network, placementId;
  };

  virtual ~AdLogs() = default;

  // Banner events carry just the platform and the unit, without an event record; only the
  // impression adds the screen and the revenue.
  void LogBannerAdLoadRequestedEvent(Text platform, Text unit) { LogBannerAd(AdStep::LoadRequested, platform, unit); }
  void LogBannerAdLoadedEvent(Text platform, Text unit) { LogBannerAd(AdStep::Loaded, platform, unit); }
  void LogBannerAdShownEvent(Text platform, Text unit) { LogBannerAd(AdStep::Shown, platform, unit); }
  void LogBannerAdClickedEvent(Text platform, Text unit) { LogBannerAd(AdStep::Clicked, platform, unit); }
  virtual void LogBannerAdImpressionEvent(Text /*platformId*/, Text /*adUnitId*/, Text /*gameScreen*/, const AdInfo&) {}

  using Success = const AdSuccessEvent&;
  using Error = const AdErrorEvent&;

  // The public names are all different, so the address of each can be given to
  // AnalyticsManager::Send without a cast. That would not work with the overloads of LogAd.
  void LogInterstitialAdLoadRequestedEvent() { LogAdRequest(AdType::Interstitial); }
  void LogInterstitialAdLoadedSuccessEvent(Success ad) { LogAd(AdType::Interstitial, AdStep::Loaded, ad); }
  void LogInterstitialAdLoadedFailEvent(Error ad) { LogAd(AdType::Interstitial, AdStep::LoadFailed, ad); }
  void LogInterstitialAdShownEvent(Success ad) { LogAd(AdType::Interstitial, AdStep::Shown, ad); }
  void LogInterstitialAdOpenedEvent(Success ad) { LogAd(AdType::Interstitial, AdStep::Opened, ad); }
  void LogInterstitialAdShowFailedEvent(Error ad) { LogAd(AdType::Interstitial, AdStep::ShowFailed, ad); }
  void LogInterstitialAdClickedEvent(Success ad) { LogAd(AdType::Interstitial, AdStep::Clicked, ad); }
  void LogInterstitialClosedSuccessEvent(Success ad) { LogAd(AdType::Interstitial, AdStep::Closed, ad); }
  void LogInterstitialClosedFailEvent(Error ad) { LogAd(AdType::Interstitial, AdStep::CloseFailed, ad); }
  void LogInterstitialMissedOpportunityEvent(Error ad) { LogAd(AdType::Interstitial, AdStep::MissedOpportunity, ad); }
  void LogInterstitialAdImpressionEvent(Success ad, const AdInfo& info) {
    LogAdImpression(AdType::Interstitial, AdStep::Impression, ad, info);
  }
  void LogInterstitialAdImpressionSuccessEvent(Success ad, const AdInfo& info) {
    LogAdImpression(AdType::Interstitial, AdStep::ImpressionSuccess, ad, info);
  }

  void LogRewardedAdLoadRequestedEvent() { LogAdRequest(AdType::Rewarded); }
  void LogRewardedAdLoadedSuccessEvent(Success ad) { LogAd(AdType::Rewarded, AdStep::Loaded, ad); }
  void LogRewardedAdLoadedFailEvent(Error ad) { LogAd(AdType::Rewarded, AdStep::LoadFailed, ad); }
  void LogRewardedAdShownEvent(Success ad) { LogAd(AdType::Rewarded, AdStep::Shown, ad); }
  void LogRewardedAdOpenedEvent(Success ad) { LogAd(AdType::Rewarded, AdStep::Opened, ad); }
  void LogRewardedAdShowFailedEvent(Error ad) { LogAd(AdType::Rewarded, AdStep::ShowFailed, ad); }
  void LogRewardedAdClickedEvent(Success ad) { LogAd(AdType::Rewarded, AdStep::Clicked, ad); }
  void LogRewardedAdClosedSuccessEvent(Success ad) { LogAd(AdType::Rewarded, AdStep::Closed, ad); }
  void LogRewardedAdClosedFailEvent(Error ad) { LogAd(AdType::Rewarded, AdStep::CloseFailed, ad); }
  void LogRewardedAdRewardEarnedEvent(Success ad) { LogAd(AdType::Rewarded, AdStep::RewardEarned, ad); }
  void LogRewardedMissedOpportunityEvent(Text platform, Text unit, Text origin) {
    LogMissedAd(AdType::Rewarded, platform, unit, origin);
  }
  void LogRewardedAdImpressionEvent(Success ad, const AdInfo& info) {
    LogAdImpression(AdType::Rewarded, AdStep::Impression, ad, info);
  }
  void LogRewardedAdImpressionSuccessEvent(Success ad, const AdInfo& info) {
    LogAdImpression(AdType::Rewarded, AdStep::ImpressionSuccess, ad, info);
  }

  void LogAppOpenAdLoadRequestedEvent() { LogAdRequest(AdType::AppOpen); }
  void LogAppOpenAdLoadedSuccessEvent(Success ad) { LogAd(AdType::AppOpen, AdStep::Loaded, ad); }
  void LogAppOpenAdLoadedFailEvent(Error ad) { LogAd(AdType::AppOpen, AdStep::LoadFailed, ad); }
  void LogAppOpenAdShownEvent(Success ad) { LogAd(AdType::AppOpen, AdStep::Shown, ad); }
  void LogAppOpenAdOpenedEvent(Success ad) { LogAd(AdType::AppOpen, AdStep::Opened, ad); }
  void LogAppOpenAdShowFailedEvent(Error ad) { LogAd(AdType::AppOpen, AdStep::ShowFailed, ad); }
  void LogAppOpenAdClickedEvent(Success ad) { LogAd(AdType::AppOpen, AdStep::Clicked, ad); }
  void LogAppOpenAdClosedSuccessEvent(Success ad) { LogAd(AdType::AppOpen, AdStep::Closed, ad); }
  void LogAppOpenAdClosedFailEvent(Error ad) { LogAd(AdType::AppOpen, AdStep::CloseFailed, ad); }
  void LogAppOpenAdMissedOpportunityEvent(Text platform, Text unit, Text origin) {
    LogMissedAd(AdType::AppOpen, platform, unit, origin);
  }
  void LogAppOpenAdImpressionEvent(Success ad, const AdInfo& info) {
    LogAdImpression(AdType::AppOpen, AdStep::Impression, ad, info);
  }
  void LogAppOpenAdImpressionSuccessEvent(Success ad, const AdInfo& info) {
    LogAdImpression(AdType::AppOpen, AdStep::ImpressionSuccess, ad, info);
  }

  // These four go through no shared function here. AnalyticsPlatformBase turns them into generic
  // events.
  virtual void LogNativeAdImpressionEarned(Text /*platformId*/, Text /*channelName*/) {}
  virtual void LogNativeAdPlaybackStarted(Text /*platformId*/, Text /*channelName*/) {}
  virtual void LogNativeAdReady(Text /*platformId*/) {}
  virtual void LogNativeAdFailed(Text /*platformId*/, Text /*message*/) {}

  // AnalyticsPlatformBase leaves these three empty, so an adapter that does not override them
  // loses the audio ad events.
  virtual void LogAudioAdMissedOpportunityEvent(const AudioAd&, Text /*reason*/) {}
  virtual void LogAudioAdCompletedSuccess(const AudioAd&, const AudioAdInfo&) {}
  virtual void LogAudioAdCompletedFail(const AudioAd&, AudioAdPlaybackResult, const AudioAdInfo&) {}

 protected:
  // Receives the load request, load, show and click of a banner. Impressions come through
  // LogBannerAdImpressionEvent.
  virtual void LogBannerAd(AdStep, Text /*platformId*/, Text /*adUnitId*/) {}

  // Interstitial, rewarded and app-open ads.
  virtual void LogAdRequest(AdType) {}
  // The type of the record picks the overload: LoadFailed, for example, arrives with an
  // AdErrorEvent and its AdErrorCode. A subclass that overrides just one overload hides the other
  // from name lookup in its own scope, but calls made by AdLogs still reach both.
  virtual void LogAd(AdType, AdStep, const AdSuccessEvent&) {}
  virtual void LogAd(AdType, AdStep, const AdErrorEvent&) {}
  // The step is what tells the two impression events apart, as both bring the same types of
  // values.
  virtual void LogAdImpression(AdType, AdStep, const AdSuccessEvent&, const AdInfo&) {}
  virtual void LogMissedAd(AdType, Text /*platformId*/, Text /*adUnitId*/, Text /*origin*/) {}
};
