#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// "a,,b" has three parts; an empty text has one.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string_view Trim(std::string_view text);  // removes leading and trailing white space
std::string Replace(std::string_view text, std::string_view what, std::string_view by);

// Converts to the form used in analytics: "level start popup" and "LevelStartPopup" give "level_start_popup".
std::string ToSnakeCase(std::string_view text);

}  // namespace Engine
