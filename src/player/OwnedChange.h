#pragma once
#include <functional>
#include <optional>

#include "engine/frame/Time.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "sdk/core/MarketingSDK.h"

// How analytics and the backend call something that the player owns.
struct OwnedKind {
  DiffItemId Id;
  DiffItemType Type;
  const char* SyncKey;
};

// The one rule by which a count changes that the player owns: it never falls below 0, the game hears of it through
// `changed`, then the backend and the audit. Gives the signed change.
int ChangeOwned(int& count, int amount, DiffType direction, const OwnedKind& kind,
                const std::optional<DiffInfo>& diffInfo, bool shouldSendSync, const std::function<void()>& changed);

// The two ends of that rule, for what is counted otherwise.
void SyncOwned(const std::string& key, int value, int count, const std::optional<DiffInfo>& diffInfo);
void AuditOwned(const OwnedKind& kind, int change, int lastValue, DiffType direction,
                const std::optional<DiffInfo>& diffInfo);

// What the backend knows of the player: false when it is not there. A text that is no number from `least` on is logged
// and leaves the value as it is.
bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, std::int64_t least,
                  std::int64_t most, std::int64_t& value);
bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, int& count);
// Reads a time that the backend sends as Unix seconds.
bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, Engine::DateTime& time);
