#pragma once
#include <functional>
#include <optional>

#include "engine/frame/Time.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "sdk/core/MarketingSDK.h"

// The ids that analytics and the backend use for an inventory item.
struct OwnedKind {
  DiffItemId Id;
  DiffItemType Type;
  const char* SyncKey;
};

// Changes an inventory count, never below 0. It then calls `changed`, records the change for the backend and reports to
// analytics. The backend hears of each change at once, whatever `shouldSendSync` says. Returns the signed change.
int ChangeOwned(int& count, int amount, DiffType direction, const OwnedKind& kind,
                const std::optional<DiffInfo>& diffInfo, bool shouldSendSync, const std::function<void()>& changed);

// The record for the backend and the analytics report on their own, for values that are not simple counts.
void SyncOwned(const std::string& key, int value, int count, const std::optional<DiffInfo>& diffInfo,
               bool shouldSendSync);
void AuditOwned(const OwnedKind& kind, int change, int lastValue, DiffType direction,
                const std::optional<DiffInfo>& diffInfo);

// The last second of the year 9999, because a saved time has four digits for the year.
constexpr Engine::DateTime LatestOwnedTime{std::chrono::seconds(253'402'300'799)};

// Reads a number from the backend's user data; returns false if the key is missing. Text that is not a number from
// `least` to `most` is logged, returns false and leaves the value unchanged.
bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, std::int64_t least,
                  std::int64_t most, std::int64_t& value);
bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, int& count);
// Reads a time that the backend sends as Unix seconds.
bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, Engine::DateTime& time);
