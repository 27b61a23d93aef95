#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/GameTypes.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/TimeManager.h"

// The player's count of one booster type, and the period in which it is unlimited.
class BoosterData {
 public:
  explicit BoosterData(Game::Enum::BoosterType type = Game::Enum::BoosterType::Rocket) : _type(type) {}

  bool isUnlocked = false;
  bool isSelected = false;                                      // for the next level
  Engine::DateTime unlimitedTime = TimeManager::UnsetDateTime;  // the end of the unlimited period, in UTC
  int boosterCount = 0;
  bool isUnlimitedInLevel = false;  // The unlimited period was running when the player tapped Play.

  void IncreaseBoosterCount(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync);
  void DecreaseBoosterCount(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync);
  void Deselect() { isSelected = false; }

  bool IsInsideUnlimitedTime() const { return TimeManager::GetUtcTime() < UnlimitedUntil(); }
  Engine::DateTime UnlimitedUntil() const;  // `unlimitedTime` by the present clock
  // Does nothing while the booster is locked.
  void AddUnlimitedTime(int minutes, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync);
  void ResetUnlimitedTime();
  // Reports to analytics that the booster was used during its unlimited period.
  void SendDiffEventForTimedBoosterUsage(const std::optional<DiffInfo>& diffInfo) const;

  void UpdateUserDataByBackend(const BackendServiceManager::UserData& userData);

 private:
  int RemainingMinutes() const;
  void Changed() const;

  Game::Enum::BoosterType _type;

  BOOST_DESCRIBE_CLASS(BoosterData, (), (isUnlocked, isSelected, unlimitedTime, boosterCount), (), ())
};
