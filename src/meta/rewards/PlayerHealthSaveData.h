#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "foundation/economy/DiffInfo.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/util/TimeManager.h"

// The saved lives and the end of the unlimited-lives time.
struct PlayerHealthSaveData {
  static inline int _playerHealth = -1;  // -1 until the starting lives are granted
  static inline Engine::DateTime PlayerHealthLastGained =
      TimeManager::UnsetDateTime;  // UTC start of the running cooldown
  // The same from before another device has lost lives, while this one still had all.
  static inline std::optional<Engine::DateTime> LastGainedWhileFull;  // not saved
  static inline int _unlimitedHealthDurationInSeconds = 0;            // only in saves before build 206
  static inline Engine::DateTime UnlimitedHealthLastChanged = TimeManager::UnsetDateTime;  // only in those saves too
  static inline Engine::DateTime _unlimitedHealthDateTime = TimeManager::UnsetDateTime;    // UTC end of unlimited lives

  static int PlayerHealth() { return _playerHealth; }
  static Engine::DateTime UnlimitedHealthDateTime();  // the same end by the present clock

  // Both keep the lives between 0 and the maximum.
  using Diff = std::optional<DiffInfo>;
  static void IncreasePlayerHealth(int amount, const Diff& diffInfo, bool shouldSendSync);
  static void DecreasePlayerHealth(int amount, const Diff& diffInfo, bool shouldSendSync);
  static void AddUnlimitedHealthDurationInMinutes(int minutes, const Diff& diffInfo, bool shouldSendSync);
  static void SetPlayerHealth(int health);
  static void SetUnlimitedHealth(Engine::DateTime dateTime);
  static void ConvertOldDuration();

  // Whether the last level was started with unlimited lives. This is kept in the device preferences.
  static bool IsGameplayStartedWithUnlimitedHealth();
  static void SetIsGameplayStartedWithUnlimitedHealth(bool isUnlimited);

  static void UpdateUserDataByBackend(const BackendServiceManager::UserData& userData);
  static void OnRestored();

  static constexpr MergeRule Merging[] = {{Merge::Newest, "*"}};
  BOOST_DESCRIBE_CLASS(PlayerHealthSaveData, (),
                       (_playerHealth, PlayerHealthLastGained, _unlimitedHealthDurationInSeconds,
                        UnlimitedHealthLastChanged, _unlimitedHealthDateTime),
                       (), ())
};
