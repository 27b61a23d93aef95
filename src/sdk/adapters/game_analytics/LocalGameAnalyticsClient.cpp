/*
 * Stands in for the game-analytics service by turning each call into one record in Engine::Calls.
 * Enum values are written by name, and custom fields are joined into one text. Nothing is answered
 * and no state is kept, so the calls work in any order.
 */
#include "sdk/adapters/LocalClient.h"
#include "sdk/adapters/game_analytics/GameAnalyticsClient.h"

using Engine::Calls;
using Engine::EnumName;

namespace {

// Takes the place of the game-analytics service on this device. It sends nothing.
class LocalGameAnalyticsClient : public LocalClient, public GameAnalyticsClient {
 public:
  using LocalClient::LocalClient;

  void AddTo(Engine::Component&) override { Calls::Note("GameAnalytics.AddTo"); }
  void SetEnabledEventSubmission(bool isEnabled) override {
    Calls::Note("GameAnalytics.SetEnabledEventSubmission", isEnabled);
  }
  void Initialize() override { Calls::Note("GameAnalytics.Initialize"); }
  void SetCustomId(const std::string& userId) override { Calls::Note("GameAnalytics.SetCustomId", userId); }

  void NewDesignEvent(const std::string& id, std::optional<float> value,
                      const AnalyticsPlatformBase::Params& customFields) override {
    // Tests whether a value was given, not whether it is zero: 0 is recorded together with the
    // custom fields, while a missing value leaves just the id.
    if (value)
      Calls::Note("GameAnalytics.NewDesignEvent", id, *value, JoinParams(customFields));
    else
      Calls::Note("GameAnalytics.NewDesignEvent", id);
  }
  void NewProgressionEvent(ProgressionStatus status, const std::string& progression) override {
    Calls::Note("GameAnalytics.NewProgressionEvent", EnumName(status), progression);
  }
  void NewAdEvent(AdAction action, AdType type, const std::string& adSdkName, const std::string& placement,
                  std::optional<AdError> whyNoAd) override {
    // Without an error the last part is an empty text, so the record has the same number of parts
    // in both cases.
    Calls::Note("GameAnalytics.NewAdEvent", EnumName(action), EnumName(type), adSdkName, placement,
                whyNoAd ? EnumName(*whyNoAd) : "");
  }
};

}  // namespace

// Stands outside the unnamed namespace because it defines a member of a class from the header. The
// local class itself stays hidden in here, and callers see only the interface.
GameAnalyticsClient& GameAnalyticsClient::Current() { return Engine::Loop::Of<LocalGameAnalyticsClient>(); }
