#pragma once
#include "sdk/core/analytics/AdRecords.h"

// The ad life-cycle events that an analytics platform can log. A platform overrides the ones it needs.
class AdLogs {
 public:
  using Text = const std::string&;

  virtual ~AdLogs() = default;

  virtual void LogBannerAdLoadRequestedEvent(Text /*adPlatformID*/, Text /*adUnitID*/) {}
  virtual void LogBannerAdLoadedEvent(Text /*adPlatformID*/, Text /*adUnitID*/) {}
  virtual void LogBannerAdShownEvent(Text /*adPlatformID*/, Text /*adUnitID*/) {}
  virtual void LogBannerAdClickedEvent(Text /*adPlatformID*/, Text /*adUnitID*/) {}
  virtual void LogBannerAdImpressionEvent(Text /*adPlatformID*/, Text /*adUnitID*/, Text /*gameScreen*/,
                                          const AdInfo&) {}

  virtual void LogInterstitialAdLoadRequestedEvent() {}
  virtual void LogInterstitialAdLoadedSuccessEvent(const AdSuccessEvent&) {}
  virtual void LogInterstitialAdLoadedFailEvent(const AdErrorEvent&) {}
  virtual void LogInterstitialAdShownEvent(const AdSuccessEvent&) {}
  virtual void LogInterstitialAdOpenedEvent(const AdSuccessEvent&) {}
  virtual void LogInterstitialAdShowFailedEvent(const AdErrorEvent&) {}
  virtual void LogInterstitialAdClickedEvent(const AdSuccessEvent&) {}
  virtual void LogInterstitialClosedSuccessEvent(const AdSuccessEvent&) {}
  virtual void LogInterstitialClosedFailEvent(const AdErrorEvent&) {}
  virtual void LogInterstitialMissedOpportunityEvent(const AdErrorEvent&) {}
  virtual void LogInterstitialAdImpressionEvent(const AdSuccessEvent&, const AdInfo&) {}
  virtual void LogInterstitialAdImpressionSuccessEvent(const AdSuccessEvent&) {}

  virtual void LogRewardedAdLoadRequestedEvent() {}
  virtual void LogRewardedAdLoadedSuccessEvent(const AdSuccessEvent&) {}
  virtual void LogRewardedAdLoadedFailEvent(const AdErrorEvent&) {}
  virtual void LogRewardedAdShownEvent(const AdSuccessEvent&) {}
  virtual void LogRewardedAdOpenedEvent(const AdSuccessEvent&) {}
  virtual void LogRewardedAdShowFailedEvent(const AdErrorEvent&) {}
  virtual void LogRewardedAdClickedEvent(const AdSuccessEvent&) {}
  virtual void LogRewardedAdClosedSuccessEvent(const AdSuccessEvent&) {}
  virtual void LogRewardedAdClosedFailEvent(const AdErrorEvent&) {}
  virtual void LogRewardedAdRewardEarnedEvent(const AdSuccessEvent&) {}
  virtual void LogRewardedMissedOpportunityEvent(Text /*adPlatformID*/, Text /*adUnitID*/, Text /*origin*/) {}
  virtual void LogRewardedAdImpressionEvent(const AdSuccessEvent&, const AdInfo&) {}
  virtual void LogRewardedAdImpressionSuccessEvent(const AdSuccessEvent&) {}

  virtual void LogAppOpenAdLoadRequestedEvent() {}
  virtual void LogAppOpenAdLoadedSuccessEvent(const AdSuccessEvent&) {}
  virtual void LogAppOpenAdLoadedFailEvent(const AdErrorEvent&) {}
  virtual void LogAppOpenAdShownEvent(const AdSuccessEvent&) {}
  virtual void LogAppOpenAdOpenedEvent(const AdSuccessEvent&) {}
  virtual void LogAppOpenAdShowFailedEvent(const AdErrorEvent&) {}
  virtual void LogAppOpenAdClickedEvent(const AdSuccessEvent&) {}
  virtual void LogAppOpenAdClosedSuccessEvent(const AdSuccessEvent&) {}
  virtual void LogAppOpenAdClosedFailEvent(const AdErrorEvent&) {}
  virtual void LogAppOpenAdMissedOpportunityEvent(Text /*adPlatformID*/, Text /*adUnitID*/, Text /*origin*/) {}
  virtual void LogAppOpenAdImpressionEvent(const AdSuccessEvent&, const AdInfo&) {}
  virtual void LogAppOpenAdImpressionSuccessEvent(const AdSuccessEvent&) {}

  virtual void LogNativeAdImpressionEarned(Text /*platformId*/, Text /*channelName*/) {}
  virtual void LogNativeAdPlaybackStarted(Text /*platformId*/, Text /*channelName*/) {}
  virtual void LogNativeAdReady(Text /*platformId*/) {}
  virtual void LogNativeAdFailed(Text /*platformId*/, Text /*message*/) {}

  struct AudioAd {
    std::string origin, gameScreen;
    AdType adType = {};
    std::string network, placementId;
  };
  virtual void LogAudioAdMissedOpportunityEvent(const AudioAd&, Text /*reason*/) {}
  virtual void LogAudioAdCompletedSuccess(const AudioAd&, const AudioAdInfo&) {}
  virtual void LogAudioAdCompletedFail(const AudioAd&, AudioAdPlaybackResult, const AudioAdInfo&) {}
};
