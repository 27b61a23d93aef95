#pragma once
#include <chrono>
#include <functional>
#include <optional>
#include <string>

#include "engine/frame/Time.h"
#include "foundation/economy/DiffInfo.h"

// What the player owns for a time, such as unlimited lives. Its end is saved in UTC, and the backend keeps it under a
// key.

// The end by the present clock. A clock that is before the last gain was ahead then, or is behind now. What was left at
// the gain lasts from there in both cases, and in the second one the saved end still holds later.
Engine::DateTime EndOfOwnedTime(const std::string& key, Engine::DateTime savedEnd);

// Takes over the end that the backend knows. One that is over stays as it is, because devices whose clocks differ would
// otherwise change it for each other without end.
void SetOwnedTime(Engine::DateTime& savedEnd, Engine::DateTime end, const std::string& key);

// Extends the end, or begins a new time; a negative gain shortens it. It then calls `changed` and records the gain for
// the backend.
void ExtendOwnedTime(Engine::DateTime& savedEnd, std::chrono::seconds gain, const std::string& key,
                     const std::optional<DiffInfo>& diffInfo, bool shouldSendSync,
                     const std::function<void()>& changed);
