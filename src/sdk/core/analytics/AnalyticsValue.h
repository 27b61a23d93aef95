/*
 * Holds an analytics parameter as one of four stored types. The constructor overloads pick the
 * type, so callers can pass literals, numbers or described enums without a cast.
 */
#pragma once
#include <concepts>
#include <string>
#include <string_view>
#include <variant>

#include "engine/data/EnumWords.h"
#include "engine/data/Record.h"

// The value of an analytics parameter. It keeps its type, because the services tell numbers from texts.
class AnalyticsValue {
 public:
  using Variant = std::variant<std::int64_t, double, bool, std::string>;

  AnalyticsValue(std::integral auto value) : _value(static_cast<std::int64_t>(value)) {}
  // std::integral accepts bool too, but on an equal match a plain constructor beats a template, so
  // true stays a bool and is not stored as the integer 1.
  AnalyticsValue(bool value) : _value(value) {}
  AnalyticsValue(double value) : _value(value) {}
  AnalyticsValue(float value) : _value(Engine::ShortestDouble(value)) {}
  AnalyticsValue(std::string value) : _value(std::move(value)) {}
  AnalyticsValue(std::string_view value) : _value(std::string(value)) {}
  // Without this overload a literal would become a bool, because pointer-to-bool is a standard
  // conversion and ranks above the user-defined one to std::string.
  AnalyticsValue(const char* value) : _value(value) {}
  AnalyticsValue(Engine::DescribedEnum auto value) : _value(Engine::EnumName(value)) {}

  const Variant& Get() const { return _value; }
  friend bool operator==(const AnalyticsValue&, const AnalyticsValue&) = default;
  // "12.5", "True" or the text itself.
  friend std::string ToText(const AnalyticsValue& value) {
    return std::visit([](const auto& each) { return Engine::ToText(each); }, value._value);
  }

 private:
  Variant _value;
};
