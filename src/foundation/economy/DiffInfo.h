#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <utility>

enum class DiffReason : int;
enum class DiffReasonAction : int;

// The reason for a change to the player's inventory. It is passed with every change and reported to analytics.
struct DiffInfo {
  DiffReason diffReason;
  DiffReasonAction diffReasonAction;
  std::string reasonId = {};  // the level, event, offer, message or scene; may be empty
  std::optional<std::int64_t> reasonStep = {};
  // Of a reward that two devices may both grant: the backend counts the changes of only one of them.
  std::string claimId = {};

  // For a reward that the player gets once. The claim must be the same on all of the player's devices.
  DiffInfo Once(std::string claim) && {
    claimId = std::move(claim);
    return std::move(*this);
  }

  bool operator==(const DiffInfo&) const = default;
};
