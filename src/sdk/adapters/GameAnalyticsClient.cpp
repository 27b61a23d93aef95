/*
 * Hands the name of each game-analytics call to Calls::Note, mostly with its arguments, and does
 * nothing else. Enum values are noted by name, which keeps the notes readable.
 */
#include "sdk/adapters/GameAnalyticsClient.h"

using Engine::Calls;
using Engine::EnumName;

void GameAnalyticsClient::AddTo(Engine::Component&) { Calls::Note("GameAnalytics.AddTo"); }

void GameAnalyticsClient::SetEnabledEventSubmission(bool isEnabled) {
  Calls::Note("GameAnalytics.SetEnabledEventSubmission", isEnabled);
}

void GameAnalyticsClient::Initialize() { Calls::Note("GameAnalytics.Initialize"); }

void GameAnalyticsClient::SetCustomId(const std::string& userId) { Calls::Note("GameAnalytics.SetCustomId", userId); }

void GameAnalyticsClient::NewDesignEvent(const std::string& id, std::optional<float> value,
                                         const AnalyticsPlatformBase::Params& customFields) {
  // Custom fields are noted only together with a value. The value is an optional, so 0 counts as
  // given and is noted too.
  if (value)
    Calls::Note("GameAnalytics.NewDesignEvent", id, *value, JoinParams(customFields));
  else
    Calls::Note("GameAnalytics.NewDesignEvent", id);
}

void GameAnalyticsClient::NewProgressionEvent(ProgressionStatus status, const std::string& progression) {
  Calls::Note("GameAnalytics.NewProgressionEvent", EnumName(status), progression);
}

void GameAnalyticsClient::NewAdEvent(AdAction action, AdType type, const std::string& adSdkName,
                                     const std::string& placement, std::optional<AdError> whyNoAd) {
  // A missing reason becomes an empty text, so the note has the same number of arguments with and
  // without an error.
  Calls::Note("GameAnalytics.NewAdEvent", EnumName(action), EnumName(type), adSdkName, placement,
              whyNoAd ? EnumName(*whyNoAd) : "");
}
