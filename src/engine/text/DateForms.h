#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/frame/Time.h"

namespace Engine {

// Parses and formats dates by a pattern: d dd, M MM MMM, yyyy, H HH (h hh mean the same), m mm, s ss. Everything else
// is literal.
//   ReadDate("11/09/2023", "dd/MM/yyyy")   ReadDate("9:30", "H:mm")   "yyyy-MM-dd HH:mm:ss +0000 UTC"

// Returns nullopt unless the whole text matches. A pattern without a date gives a time on 1 January 1970.
std::optional<DateTime> ReadDate(std::string_view text, std::string_view pattern);
std::string WriteDate(DateTime time, std::string_view pattern);  // with English months

// These format for the game's current language.
std::string WriteLocalDate(DateTime time, std::string_view pattern);
std::string WriteLocalNumber(double number);  // at most 15 digits

}  // namespace Engine
