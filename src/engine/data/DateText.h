#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/frame/Time.h"

namespace Engine {

// "2024-05-01T09:30:00Z", with or without a fraction of a second; an offset is taken into account.
std::optional<DateTime> ParseDateTime(std::string_view text);
std::string ToText(DateTime time);

}  // namespace Engine
