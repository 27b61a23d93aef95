#pragma once
#include <optional>
#include <string>

#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "sdk/core/analytics/AppTrackingPlatformBase.h"
#include "sdk/core/analytics/records/SessionRecords.h"
#include "sdk/core/consent/DataCollectionManager.h"

// Whether the sign-up event of this installation was sent.
struct TallymetricAdapterSave {
  static inline bool IsSignedUp = false;
  BOOST_DESCRIBE_CLASS(TallymetricAdapterSave, (), (IsSignedUp), (), ())
};

// Turns the events of the SDK's managers into analytics events.
class TallymetricAdapter : public Engine::Tracked {
 public:
  TallymetricAdapter();
  void Initialize();

  static void SendSessionEvent();
  static void SendSignUpEvent(const std::string& referenceToken);  // once per installation
  static TallymetricData::Identifications GetIdentifications();
  static AppTrackingPlatform GetAppTrackingPlatform();
  static AdMediationPlatform GetAdPlatform();
  static void SetABDataFromRemote();

  // Only in hyper-casual games; others send their own events.
  static void SetHyperCasualUserData(int level);
  static void SendLevelEvent(int levelProgressIndex, LevelStatus status, const std::string& levelId,
                             const std::string& sessionId, std::optional<float> time);

 private:
  void MarketingSDK_OnManagersCreated();

  bool _hasLoaded = false;  // the game scene, since the start
};
