#pragma once
#include <optional>

#include "server/core/Operation.h"
#include "server/events/Contest.h"

namespace Server {

// A check for the rules of a race, which would not end without a target.
inline const char* HasTarget(const Engine::JsonValue& rules) {
  return rules["target"] == 0 ? "needs a target" : nullptr;
}

// The player's state in a race, as the game knows it.
enum class RaceStatus { levelNotEnough, notjoined, joined, rewarded, closed, lose };

// The group that the player has joined last. A reward waits there also after the event has ended.
std::optional<ContestEntry> LastEntry(const Contest& race);

// The first `winners` of a group who reach the target get a reward, and the others have lost then, or at the end of the
// event. Whoever has lost or was paid can join another group until that end.
RaceStatus StatusOf(const Contest& race, const std::optional<ContestEntry>& entry, int winners);
bool CanJoin(const Contest& race, RaceStatus status);

}  // namespace Server
