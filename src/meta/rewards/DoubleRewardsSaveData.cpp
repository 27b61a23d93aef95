/*
 * Keeps the end of the double-rewards boost as one saved time and answers from it whether the
 * boost is running. Grants in minutes or seconds go through the same helper, which extends that
 * time and hands over the save as a callback; the one in minutes also writes an audit entry. An
 * end sent by the backend is read under the same key, both on an update and after the save is
 * restored.
 */
#include "meta/rewards/DoubleRewardsSaveData.h"

#include "engine/base/Log.h"
#include "meta/rewards/DoubleRewardsRemoteSettings.h"
#include "player/OwnedBalance.h"
#include "player/OwnedChange.h"
#include "player/OwnedTime.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

namespace {

const SaveDefinitionClass<DoubleRewardsSaveData> DoubleRewardsSaved(SaveFieldType::Synced);
const RemoteConfigDefinitionClass<DoubleRewardsRemoteSettings> DoubleRewardsRemote;

constexpr OwnedKind DoubleRewardsTime{DiffItemId::double_rewards, DiffItemType::property, "doubleBoostTimer"};

const OwnedBalance doubleRewardsBalance(DoubleRewardsTime.SyncKey,
                                        [] { return DoubleRewardsSaveData::_doubleRewardsDateTime; });

void ExtendDoubleRewards(std::chrono::seconds gain, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  ExtendOwnedTime(DoubleRewardsSaveData::_doubleRewardsDateTime, gain, DoubleRewardsTime.SyncKey, diffInfo,
                  shouldSendSync, [] { SaveManager::SaveClassAtFrameEnd<DoubleRewardsSaveData>(); });
}

}  // namespace

Engine::DateTime DoubleRewardsSaveData::DoubleRewardsDateTime() {
  return EndOfOwnedTime(DoubleRewardsTime.SyncKey, _doubleRewardsDateTime);
}

void DoubleRewardsSaveData::SetDoubleRewardsTimer(Engine::DateTime dateTime) {
  // An end later than LatestOwnedTime is stored as LatestOwnedTime. This path writes no audit
  // entry.
  _doubleRewardsDateTime = std::min(dateTime, LatestOwnedTime);
  SaveManager::SaveClassAtFrameEnd<DoubleRewardsSaveData>();
}

bool DoubleRewardsSaveData::IsInsideDoubleRewardsTime() {
  // The stored field tells whether there ever was an end, while the comparison uses the end by the
  // present clock. The end itself is exclusive: at that very moment the boost is over.
  return DoubleRewardsRemoteSettings::DoubleRewardsIsActive && _doubleRewardsDateTime != TimeManager::UnsetDateTime &&
         TimeManager::GetUtcTime() < DoubleRewardsDateTime();
}

void DoubleRewardsSaveData::AddDoubleRewardsDurationInMinutes(int durationInMinutes,
                                                              const std::optional<DiffInfo>& diffInfo,
                                                              bool shouldSendSync) {
  // Analytics know the time that was left as a negative number.
  const Engine::DateTime now = TimeManager::GetUtcTime(), start = std::max(now, DoubleRewardsDateTime());
  // Taken before the extension, which moves the end. With 30 minutes left this is -30; with no
  // boost running, start equals now and it is 0. The cast cuts towards zero, so 90 seconds left
  // give -1.
  const auto lastValue = std::chrono::duration_cast<std::chrono::minutes>(now - start);
  ExtendDoubleRewards(std::chrono::minutes(durationInMinutes), diffInfo, shouldSendSync);
  // The boost is extended by now, so a missing diffInfo costs only the audit entry.
  if (!diffInfo) return Engine::Log::Error("DiffInfo cannot be null!");
  AuditOwned(DoubleRewardsTime, durationInMinutes, static_cast<int>(lastValue.count()), DiffType::Source, diffInfo);
}

void DoubleRewardsSaveData::AddDoubleRewardsDurationInSeconds_Debug(int durationInSeconds,
                                                                    const std::optional<DiffInfo>& diffInfo,
                                                                    bool shouldSendSync) {
  ExtendDoubleRewards(std::chrono::seconds(durationInSeconds), diffInfo, shouldSendSync);
}

void DoubleRewardsSaveData::UpdateUserDataByBackend(const BackendServiceManager::UserData& userData) {
  // Without an end in the user data, the saved time stays as it is and nothing is written.
  if (Engine::DateTime end; ReadUserData(userData, DoubleRewardsTime.SyncKey, end)) {
    SetOwnedTime(_doubleRewardsDateTime, end, DoubleRewardsTime.SyncKey);
    SaveManager::SaveClassAtFrameEnd<DoubleRewardsSaveData>();
  }
}

void DoubleRewardsSaveData::OnRestored() {
  if (const auto* userData = MarketingSDK::BackendServiceManager().UserDataDictionary())
    UpdateUserDataByBackend(*userData);
}
