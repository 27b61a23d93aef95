/*
 * Applies inventory changes and reads the backend's values back. ChangeOwned limits the change,
 * stores it, lets the caller react, then records it through SyncOwned and AuditOwned. The
 * ReadUserData overloads for counts and times pass through the 64-bit one, which does the
 * checking.
 */
#include "player/OwnedChange.h"

#include <limits>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "foundation/enums/EnumExtensions.h"
#include "player/PlayerObserver.h"
#include "sdk/core/MarketingSDK.h"

int ChangeOwned(int& count, int amount, DiffType direction, const OwnedKind& kind,
                const std::optional<DiffInfo>& diffInfo, bool shouldSendSync, const std::function<void()>& changed) {
  if (amount < 0) {
    Engine::Log::Error("A change of {} by {} is refused", kind.SyncKey, amount);
    return 0;
  }
  const int before = std::max(count, 0);  // -1 means that the initial amount was not granted yet
  // Limiting the change first prevents overflow and a count below 0. Taking 50 from 30 gives a
  // change of -30 and a count of 0.
  const int change = direction == DiffType::Source ? std::min(amount, std::numeric_limits<int>::max() - before)
                                                   : -std::min(amount, before);
  count = before + change;
  // Called after the count is stored, so the callback sees the new value, and before the backend
  // and analytics hear of it.
  changed();
  // A simple count sends 1 as value and the signed change as count. The level does the reverse,
  // with the level as value and 1 as count.
  SyncOwned(kind.SyncKey, 1, change, diffInfo, shouldSendSync);
  AuditOwned(kind, change, before, direction, diffInfo);
  return change;
}

void SyncOwned(const std::string& key, int value, int count, const std::optional<DiffInfo>& diffInfo,
               bool shouldSendSync) {
  const std::string source = diffInfo ? Game::Enum::ToStringFast(diffInfo->diffReasonAction) : "";
  MarketingSDK::BackendServiceManager().SyncData(key, "none", source, value, count, shouldSendSync,
                                                 diffInfo ? diffInfo->claimId : "");
}

void AuditOwned(const OwnedKind& kind, int change, int lastValue, DiffType direction,
                const std::optional<DiffInfo>& diffInfo) {
  // The count has already changed by now; only the report is dropped.
  if (!diffInfo) {
    Engine::Log::Error("DiffInfo can not be null!");
    return;
  }
  PlayerObserver::Notify(&PlayerObserver::OnOwnedChanged, kind.Id, kind.Type, change, lastValue, direction, *diffInfo);
}

bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, std::int64_t least,
                  std::int64_t most, std::int64_t& value) {
  const auto found = userData.find(key);
  if (found == userData.end()) return false;
  const auto number = Engine::ParseNumber<std::int64_t>(found->second);
  if (!number || *number < least || *number > most) {
    Engine::Log::Error("The backend's value for {} is unusable: {}", key, found->second.substr(0, 40));
    return false;
  }
  value = *number;
  return true;
}

bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, int& count) {
  std::int64_t value = 0;
  // The range makes the cast below exact and refuses negative counts, so the backend cannot bring
  // back -1.
  if (!ReadUserData(userData, key, 0, std::numeric_limits<int>::max(), value)) return false;
  count = static_cast<int>(value);
  return true;
}

bool ReadUserData(const BackendServiceManager::UserData& userData, const std::string& key, Engine::DateTime& time) {
  // Times past the year 9999 are refused like other unusable numbers.
  constexpr std::int64_t latest = std::chrono::floor<std::chrono::seconds>(LatestOwnedTime.time_since_epoch()).count();
  std::int64_t seconds = 0;
  if (!ReadUserData(userData, key, 0, latest, seconds)) return false;
  time = Engine::DateTime(std::chrono::seconds(seconds));
  return true;
}
