#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/frame/Time.h"

namespace Engine {

// Dates and times by a pattern: d dd, M MM MMM, yyyy, H HH (h hh the same), m mm, s ss; all else stands for itself.
//   ReadDate("11/09/2023", "dd/MM/yyyy")   ReadDate("9:30", "H:mm")   "yyyy-MM-dd HH:mm:ss +0000 UTC"

// Strict: none unless the whole text fits. Without a day it is one of 1 January 1970.
std::optional<DateTime> ReadDate(std::string_view text, std::string_view pattern);
std::string WriteDate(DateTime time, std::string_view pattern);  // with English months

// As players are used to see them in the language of the game.
std::string WriteLocalDate(DateTime time, std::string_view pattern);
std::string WriteLocalNumber(double number);  // at most 15 digits

}  // namespace Engine
