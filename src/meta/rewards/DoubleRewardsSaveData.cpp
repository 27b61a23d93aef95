#include "meta/rewards/DoubleRewardsSaveData.h"

#include "engine/base/Log.h"
#include "meta/rewards/DoubleRewardsRemoteSettings.h"
#include "player/OwnedBalance.h"
#include "player/OwnedChange.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

namespace {

const SaveDefinitionClass<DoubleRewardsSaveData> DoubleRewardsSaved(SaveFieldType::Synced);
const RemoteConfigDefinitionClass<DoubleRewardsRemoteSettings> DoubleRewardsRemote;

constexpr OwnedKind DoubleRewardsTime{DiffItemId::double_rewards, DiffItemType::property, "doubleBoostTimer"};

const OwnedBalance doubleRewardsBalance(DoubleRewardsTime.SyncKey,
                                        [] { return DoubleRewardsSaveData::DoubleRewardsDateTime(); });

Engine::DateTime StartOfExtension() {
  return DoubleRewardsSaveData::IsInsideDoubleRewardsTime() ? DoubleRewardsSaveData::DoubleRewardsDateTime()
                                                            : TimeManager::GetUtcTime();
}

}  // namespace

void DoubleRewardsSaveData::SetDoubleRewardsTimer(Engine::DateTime dateTime) {
  _doubleRewardsDateTime = std::min(dateTime, LatestOwnedTime);
  SaveManager::SaveClassAtFrameEnd<DoubleRewardsSaveData>();
}

bool DoubleRewardsSaveData::IsInsideDoubleRewardsTime() {
  return DoubleRewardsRemoteSettings::DoubleRewardsIsActive && _doubleRewardsDateTime != TimeManager::UnsetDateTime &&
         TimeManager::GetUtcTime() < _doubleRewardsDateTime;
}

void DoubleRewardsSaveData::AddDoubleRewardsDurationInMinutes(int durationInMinutes,
                                                              const std::optional<DiffInfo>& diffInfo,
                                                              bool shouldSendSync) {
  const Engine::DateTime start = StartOfExtension();
  // Analytics know the time that was left as a negative number.
  const auto lastValue = std::chrono::duration_cast<std::chrono::minutes>(TimeManager::GetUtcTime() - start);
  SetDoubleRewardsTimer(start + std::chrono::minutes(durationInMinutes));
  SyncOwned(DoubleRewardsTime.SyncKey, durationInMinutes * 60, 1, diffInfo, shouldSendSync);
  if (!diffInfo) return Engine::Log::Error("DiffInfo cannot be null!");
  AuditOwned(DoubleRewardsTime, durationInMinutes, static_cast<int>(lastValue.count()), DiffType::Source, diffInfo);
}

void DoubleRewardsSaveData::AddDoubleRewardsDurationInSeconds_Debug(int durationInSeconds,
                                                                    const std::optional<DiffInfo>& diffInfo,
                                                                    bool shouldSendSync) {
  SetDoubleRewardsTimer(StartOfExtension() + std::chrono::seconds(durationInSeconds));
  SyncOwned(DoubleRewardsTime.SyncKey, durationInSeconds, 1, diffInfo, shouldSendSync);
}

void DoubleRewardsSaveData::UpdateUserDataByBackend(const BackendServiceManager::UserData& userData) {
  if (Engine::DateTime end; ReadUserData(userData, DoubleRewardsTime.SyncKey, end)) SetDoubleRewardsTimer(end);
}

void DoubleRewardsSaveData::OnRestored() {
  if (const auto* userData = MarketingSDK::BackendServiceManager().UserDataDictionary())
    UpdateUserDataByBackend(*userData);
}
