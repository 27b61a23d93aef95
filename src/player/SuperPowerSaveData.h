#pragma once
#include <array>
#include <optional>

#include "engine/base/Describe.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/GameTypes.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/MergeRule.h"

// The saved counts and unlock states of the super powers, indexed by SuperPowerType.
class SuperPowerSaveData {
 public:
  using SuperPowerType = Game::Enum::SuperPowerType;

  static int GetSuperPowerCount(SuperPowerType type);  // 0 for an invalid type
  static bool IsSuperPowerTypeUnlocked(SuperPowerType type);

  static void IncreaseSuperPowerCount(SuperPowerType type, int amount, const std::optional<DiffInfo>& diffInfo,
                                      bool shouldSendSync);
  static void DecreaseSuperPowerCount(SuperPowerType type, int amount, const std::optional<DiffInfo>& diffInfo,
                                      bool shouldSendSync);
  // Unlocks the super powers whose level the player has reached, and grants their starting amounts.
  static void CheckForSuperPowerTypeUnlocking();

  static void UpdateUserDataByBackend(const BackendServiceManager::UserData& userData);

  static constexpr MergeRule Merging[] = {{Merge::Newest, "_counts"}, {Merge::Grows, "_areUnlocked"}};

 private:
  static inline std::array<int, 3> _counts{};
  static inline std::array<bool, 3> _areUnlocked{};

  BOOST_DESCRIBE_CLASS(SuperPowerSaveData, (), (), (), (_counts, _areUnlocked))
};
