#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "foundation/economy/DiffInfo.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/TimeManager.h"

// The player's lives.
struct PlayerHealthSaveData {
  static inline int _playerHealth = -1;  // -1: has not been given the first ones yet
  static inline Engine::DateTime PlayerHealthLastGained =
      TimeManager::UnsetDateTime;                           // local: the next one counts from here
  static inline int _unlimitedHealthDurationInSeconds = 0;  // of saves before build 206
  static inline Engine::DateTime UnlimitedHealthLastChanged = TimeManager::UnsetDateTime;  // the same
  static inline Engine::DateTime _unlimitedHealthDateTime = TimeManager::UnsetDateTime;    // UTC: free until then

  static int PlayerHealth() { return _playerHealth; }
  static int UnlimitedHealthDurationInSeconds() { return _unlimitedHealthDurationInSeconds; }
  static Engine::DateTime UnlimitedHealthDateTime() { return _unlimitedHealthDateTime; }

  // Never above the maximum, never below 0.
  using Diff = std::optional<DiffInfo>;
  static void IncreasePlayerHealth(int amount, const Diff& diffInfo, bool shouldSendSync);
  static void DecreasePlayerHealth(int amount, const Diff& diffInfo, bool shouldSendSync);
  static void AddUnlimitedHealthDurationInMinutes(int minutes, const Diff& diffInfo, bool shouldSendSync);
  static void SetPlayerHealth(int health);
  static void SetUnlimitedHealth(Engine::DateTime dateTime);
  static void ConvertOldDuration();

  // Whether the level that was started last costs no life.
  static bool IsGameplayStartedWithUnlimitedHealth();
  static void SetIsGameplayStartedWithUnlimitedHealth(bool isUnlimited);

  static void UpdateUserDataByBackend(const BackendServiceManager::UserData& userData);
  static void OnRestored();

  BOOST_DESCRIBE_CLASS(PlayerHealthSaveData, (),
                       (_playerHealth, PlayerHealthLastGained, _unlimitedHealthDurationInSeconds,
                        UnlimitedHealthLastChanged, _unlimitedHealthDateTime),
                       (), ())
};
