// The helper's one-off events. The user data and the level record are in the folder "events".
#include "analytics/TallymetricEventHelper.h"

#include "analytics/events/KnotwellEventData.h"
#include "analytics/events/LogMessages.h"
#include "engine/base/Text.h"
#include "foundation/enums/EnumExtensions.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/records/EconomyRecords.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"

using Game::Enum::ToStringFast;
using namespace TallymetricHelper::Events;

namespace {

// Serves strings and vectors alike: an empty value becomes nullopt, and any other is copied into
// an optional. The explicit std::optional in the second branch is needed because nullopt and a
// bare container have no common type for the conditional.
template <class Container>
std::optional<Container> UnlessEmpty(const Container& value) {
  return value.empty() ? std::nullopt : std::optional(value);
}

}  // namespace

std::optional<std::string> TallymetricEventHelper::ToSnakeCase(std::string_view input) {
  return input.empty() ? std::nullopt : std::optional(Engine::ToSnakeCase(input));
}

void TallymetricEventHelper::SendClickEvent(const std::string& screenName, const std::string& clickButtonName) {
  MarketingSDK::Tallymetric().SendClickEvent(screenName, clickButtonName);
}

// Both data collection flags are read at the call, so the event carries the consent state at the
// time of sending, next to the player's answer about notifications.
void TallymetricEventHelper::SendNotificationConsentEvent(ConsentResult result, const std::string& screen) {
  MarketingSDK::Tallymetric().SendConsentEvent(DataCollectionManager::GDPRApplies(),
                                               DataCollectionManager::IsDataSharable(), false, ToStringFast(result),
                                               "notification", screen);
}

void TallymetricEventHelper::SendDiffEvent(DiffItemId itemId, DiffItemType itemType, std::int64_t itemAmount,
                                           DiffReason reason, DiffReasonAction reasonAction, std::int64_t lastValue,
                                           DiffType diffType, const std::string& reasonId,
                                           std::optional<std::int64_t> reasonStep, const std::string& reasonEventUuid,
                                           const std::string& transactionId) {
  // Spending 100 from a balance of 500 is an itemAmount of -100 with a lastValue of 500, which
  // lets the reader of the event work out 400 as the new balance. Only reasonId is put into snake
  // case; the two ids after reasonStep keep their spelling, since a changed id would no longer
  // match its source. `diffType` goes on as an enum value, unlike the other words.
  MarketingSDK::Tallymetric().SendDiffEvent(
      ToStringFast(itemId), ToStringFast(itemType), itemAmount, ToStringFast(reason), ToStringFast(reasonAction),
      lastValue, diffType, ToSnakeCase(reasonId), reasonStep, UnlessEmpty(reasonEventUuid), UnlessEmpty(transactionId));
}

void TallymetricEventHelper::SendGameEventEvent(std::int64_t eventId, GameEventType eventType, std::int64_t joinCount,
                                                GameEventJoinType joinType, std::int64_t missionId,
                                                MissionStatus missionStatus, const std::string& missionType,
                                                std::int64_t totalMissions, std::int64_t claimedMissions,
                                                std::optional<Engine::DateTime> eventStartDate,
                                                const std::string& eventGroupId,
                                                const std::optional<std::vector<std::string>>& winnerUsers) {
  // The lambda captures the parameters by reference, so it has to run before this method returns.
  Engine::Guarded([&] {
    // Fractions are rounded down to whole seconds, and a missing date becomes 0. The date is taken
    // as UTC without any conversion: a local date two hours ahead of UTC would come out 7200
    // seconds too large.
    const std::int64_t startSeconds =
        eventStartDate ? std::chrono::floor<std::chrono::seconds>(eventStartDate->time_since_epoch()).count() : 0;
    // The game's own record is built here because it adds the start date, group and winners to the
    // SDK's event. `winnerUsers` does not pass through UnlessEmpty, so a list that is present but
    // empty stays present, while an empty eventGroupId becomes nullopt.
    MarketingSDK::Tallymetric().SendEvent(TallymetricHelper::KnotwellEventData(
        eventId, ToStringFast(eventType), joinCount, ToStringFast(joinType), missionId, ToStringFast(missionStatus),
        ToSnakeCase(missionType), totalMissions, claimedMissions, startSeconds, UnlessEmpty(eventGroupId),
        winnerUsers));
  });
}

void TallymetricEventHelper::SendEventJoinEvent(std::int64_t eventId, GameEventJoinType joinType,
                                                GameEventType eventType) {
  // The join type comes before the event type here, the reverse of SendGameEventEvent. Once
  // ToStringFast has turned both into text, the compiler can no longer notice a swap.
  MarketingSDK::Tallymetric().SendEventJoinEvent(eventId, ToStringFast(joinType), ToStringFast(eventType));
}

// All four texts go on unchanged, so an empty reason or detail is passed as an empty string and
// not as nullopt.
void TallymetricEventHelper::SendSocialEvent(const std::string& type, const std::string& action,
                                             const std::string& reason, const std::string& detail) {
  MarketingSDK::Tallymetric().SendSocialEvent(type, action, reason, detail);
}

// Reports the step twice, to Tallymetric and as a generic event to the analytics manager. Both
// calls use the same name, index and step name, so the two reports can be compared; a change to
// one belongs in the other too.
void TallymetricEventHelper::SendTutorialEvent(TutorialStep tutorial, int stepIndex, const std::string& stepName) {
  const std::string& name = ToStringFast(tutorial);
  MarketingSDK::Tallymetric().SendTutorialEvent(stepIndex, stepName, name);
  MarketingSDK::Analytics().LogGenericEventWithParams(
      "TutorialStep", {{"tutorial_name", name}, {"step", stepIndex}, {"step_name", stepName}});
}

void TallymetricEventHelper::SendUpgradeEvent(ProgressionType type, std::int64_t progressionId,
                                              std::int64_t progressionLevel, UpgradeType upgradeType) {
  MarketingSDK::Tallymetric().SendUpgradeEvent(ToStringFast(type), progressionId, progressionLevel, upgradeType);
}

void TallymetricEventHelper::SendErrorEvent(const std::string& logType, const ErrorMessageData& message) {
  MarketingSDK::Tallymetric().SendErrorEvent(logType, message);
}

void TallymetricEventHelper::SendBundleJoinEvent(const std::string& bundleId, BundleType bundleType,
                                                 const std::string& bundleName, const std::string& screen,
                                                 const std::vector<IAPItemData>& items,
                                                 const std::string& bundleBackendUuid) {
  // A bundle without items passes nullopt here, not a list of length zero.
  MarketingSDK::Tallymetric().SendBundleJoinEvent(bundleId, ToStringFast(bundleType), bundleName, screen,
                                                  UnlessEmpty(items), UnlessEmpty(bundleBackendUuid));
}

void TallymetricEventHelper::SendUserTagEvent(const std::string& tag) {
  MarketingSDK::Tallymetric().SendEvent(LogData("user_tag", UserTagMessageData(tag)));
}

void TallymetricEventHelper::SendEndlessLeagueLogEvent(const std::string& levelId, int score, int totalScore,
                                                       int currentRank) {
  // Season, league and group come from the league manager, while the scores and the rank are the
  // caller's. Without league data there is no season to report, and nothing is sent.
  const auto league = EndlessLeagueManager::GetEndlessLeagueData();
  if (!league) return;
  const EndlessLeagueEventMessageData message(league->seasonID, league->league.value_or(0),
                                              UnlessEmpty(league->groupID).value_or("0"), levelId, score, totalScore,
                                              currentRank);
  MarketingSDK::Tallymetric().SendEvent(LogData("endless_league", message));
}

// The reference to the base class matters: a parameter taken by value would cut off the members
// that the derived record adds.
void TallymetricEventHelper::SendTeamEventData(const SocialData& data) { MarketingSDK::Tallymetric().SendEvent(data); }

void TallymetricEventHelper::SendNativeSoundStatus(bool isNativeSoundOpen) {
  MarketingSDK::Tallymetric().SendEvent(LogData("native_sound_status", NativeSoundMessageData(isNativeSoundOpen)));
}
