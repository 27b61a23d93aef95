#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

namespace Engine {

// Formats numbers independently of the locale: with a decimal point, without grouping or exponent, and with the fewest
// digits that round-trip.
std::string ToText(bool value);
std::string ToText(long long value);
std::string ToText(unsigned long long value);
std::string ToText(float value);
std::string ToText(double value);
inline std::string ToText(std::string_view value) { return std::string(value); }
inline std::string ToText(const std::string& value) { return value; }
inline std::string ToText(const char* value) { return value ? value : ""; }
inline std::string ToText(char value) { return std::string(1, value); }

template <class T>
requires(std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char>) std::string ToText(T value) {
  if constexpr (std::is_signed_v<T>)
    return ToText(static_cast<long long>(value));
  else
    return ToText(static_cast<unsigned long long>(value));
}

std::string FormatWith(std::string_view pattern, std::initializer_list<std::string> values);

// Replaces "{0}", "{1}" ... by position and "{}" in order; other braces stay.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
  if constexpr (sizeof...(Args) == 0)
    return std::string(pattern);
  else
    return FormatWith(pattern, {ToText(args)...});
}

}  // namespace Engine
