#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "foundation/economy/DiffInfo.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/util/TimeManager.h"

// The saved end time of the double-rewards boost.
struct DoubleRewardsSaveData {
  static inline Engine::DateTime _doubleRewardsDateTime = TimeManager::UnsetDateTime;  // UTC

  static Engine::DateTime DoubleRewardsDateTime();  // the same end by the present clock
  static void SetDoubleRewardsTimer(Engine::DateTime dateTime);
  static bool IsInsideDoubleRewardsTime();

  // Both extend a running boost from its end, and start any other from now.
  static void AddDoubleRewardsDurationInMinutes(int durationInMinutes, const std::optional<DiffInfo>& diffInfo,
                                                bool shouldSendSync);

  static void AddDoubleRewardsDurationInSeconds_Debug(int durationInSeconds, const std::optional<DiffInfo>& diffInfo,
                                                      bool shouldSendSync);
  static void UpdateUserDataByBackend(const BackendServiceManager::UserData& userData);
  static void OnRestored();

  static constexpr MergeRule Merging[] = {{Merge::Newest, "*"}};
  BOOST_DESCRIBE_CLASS(DoubleRewardsSaveData, (), (_doubleRewardsDateTime), (), ())
};
