#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "sdk/core/analytics/tallymetric/TallymetricTypes.h"

// The maker's own analytics.
class TallymetricManager {
 public:
  virtual ~TallymetricManager() = default;
  virtual void SetUsername(const std::string& /*username*/) {}
  // Something that the player owns has changed.
  virtual void SendDiffEvent(const std::string& /*itemId*/, const std::string& /*itemType*/,
                             std::int64_t /*itemAmount*/, const std::string& /*reason*/,
                             const std::string& /*reasonAction*/, std::int64_t /*lastValue*/, DiffType /*diffType*/,
                             const std::string& /*reasonId*/, std::optional<std::int64_t> /*reasonStep*/,
                             const std::string& /*reasonEventUuid*/, const std::string& /*transactionId*/) {}
};
