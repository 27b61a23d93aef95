/*
 * Reports once that a player reached a play time or a day of return. An update that crosses the
 * target sends the events and then raises OnTargetReached; later updates return at once.
 */
#include "analytics/PlayerValueData.h"

#include "analytics/PlayerValueSystem.h"
#include "analytics/TallymetricEventHelper.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/save/SaveManager.h"

namespace {

std::string WithSmallFirstLetter(std::string text) {
  // tolower needs a value in the range of unsigned char, so a negative char is cast first. An
  // empty text stays empty.
  text[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(text[0])));
  return text;
}

}  // namespace

// The second key is made from the member, as the parameter has been moved from by then; this
// relies on the order of declaration. isSent is held by reference and must outlive this object.
PlayerValueDataBase::PlayerValueDataBase(std::string analyticsKey, std::string tag, bool& isSent)
    : _analyticsKey(std::move(analyticsKey)),
      _tallymetricKey(WithSmallFirstLetter(_analyticsKey)),
      _tag(std::move(tag)),
      _analyticsSentRef([&isSent] { return isSent; },
                        [&isSent](bool value) {
                          isSent = value;
                          SaveManager::SaveClass<PlayerValueSystemSaveData>();
                        }) {}

// The flag is saved first, so that a crash cannot make the event count twice.
void PlayerValueDataBase::SendAnalytics() {
  if (IsTargetAnalyticsSent()) return;
  _analyticsSentRef.Set(true);
  MarketingSDK::Analytics().LogGenericEvent(_analyticsKey);
  TallymetricEventHelper::SendUserTagEvent(_tallymetricKey);
  MarketingSDK::AppTracking().TrackEvent(_tallymetricKey, AppTrackingManager::Params{{"af_quantity", "1"}});
}

void D0PlayerValueData::UpdatePlayTime(float playTime) {
  if (IsTargetReached()) return;
  _currentPlayTime = playTime;
  if (!IsTargetReached()) return;
  SendAnalytics();
  FireTargetReached();
}

void RetainedPlayerValueData::UpdateDay(int day) {
  if (IsTargetReached()) return;
  _currentDay = day;
  // With target day 3, going from day 1 to 4 also gets past this check. SendAnalytics then sends
  // nothing, because the day is not exactly 3, but OnTargetReached is still raised.
  if (!IsTargetReached()) return;
  SendAnalytics();
  FireTargetReached();
}
