#pragma once
#include <cstdint>
#include <optional>
#include <string>

enum class DiffReason : int;
enum class DiffReasonAction : int;

// Why something that the player owns changed; it travels with every such change and ends in analytics.
struct DiffInfo {
  DiffReason diffReason;
  DiffReasonAction diffReasonAction;
  std::string reasonId = {};  // the level, event, offer, message or scene; may be empty
  std::optional<std::int64_t> reasonStep = {};

  bool operator==(const DiffInfo&) const = default;
};
