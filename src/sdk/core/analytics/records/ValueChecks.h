#pragma once
#include <cstdint>
#include <limits>
#include <string_view>

#include "engine/data/JsonValue.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// The value checks that a record names in its Notes. Each returns null for a valid value and otherwise the error text,
// to which the JSON writer appends the member's path.

using TextPattern = bool (*)(std::string_view text);
bool IsUuid(std::string_view text);
bool IsVersion4Uuid(std::string_view text);

// Lengths count UTF-16 units.
const char* CheckText(const Engine::JsonValue& value, std::size_t min, std::size_t max, TextPattern pattern);
const char* CheckNumber(const Engine::JsonValue& value, double min);
const char* CheckInteger(const Engine::JsonValue& value, std::int64_t min);

template <std::size_t Min, std::size_t Max, TextPattern Pattern = nullptr>
const char* StringMinMaxLengthCheckConverter(const Engine::JsonValue& value) {
  return CheckText(value, Min, Max, Pattern);
}
template <std::size_t Min, TextPattern Pattern = nullptr>
const char* StringMinLengthCheckConverter(const Engine::JsonValue& value) {
  return CheckText(value, Min, std::numeric_limits<std::size_t>::max(), Pattern);
}
template <int Min>
const char* DoubleMinValueCheckConverter(const Engine::JsonValue& value) {
  return CheckNumber(value, Min);
}
template <std::int64_t Min>
const char* LongMinValueCheckConverter(const Engine::JsonValue& value) {
  return CheckInteger(value, Min);
}
const char* IPFormatCheckConverter(const Engine::JsonValue& value);

// Short names for the tables of Notes.
template <std::size_t Min, std::size_t Max = Min>
constexpr auto TextLength = StringMinMaxLengthCheckConverter<Min, Max>;
constexpr auto NonEmptyText = StringMinLengthCheckConverter<1>;
constexpr auto NonNegativeNumber = DoubleMinValueCheckConverter<0>;
template <std::int64_t Min>
constexpr auto IntegerAtLeast = LongMinValueCheckConverter<Min>;

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
