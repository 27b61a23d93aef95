#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/frame/Time.h"

namespace Engine {

// Parses a time such as "2024-05-01T09:30:00Z" to UTC. Fractional seconds and a UTC offset are optional.
std::optional<DateTime> ParseDateTime(std::string_view text);
std::string ToText(DateTime time);

}  // namespace Engine
