/*
 * Tests a JSON value for its kind and its bounds, and answers with null or a fixed error text.
 * CheckText measures UTF-16 units instead of bytes and then runs the optional pattern, for which
 * the UUID tests have the right signature. A value of the wrong kind gets the same error text as
 * one that is out of bounds.
 */
#include "sdk/core/analytics/records/ValueChecks.h"

#include <cctype>

#include "engine/data/Bytes.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

namespace {

std::size_t Utf16Length(std::string_view utf8) {
  std::size_t length = 0;
  for (const unsigned char byte : utf8) {
    // Continuation bytes have the form 10xxxxxx and are skipped, so a character counts at its lead
    // byte: C3 A9 gives 1, and F0 9F 98 80 gives 1 + 1 = 2.
    if ((byte & 0xC0) != 0x80) ++length;
    if (byte >= 0xF0) ++length;  // a four-byte character is a surrogate pair
  }
  return length;
}

}  // namespace

bool IsUuid(std::string_view text) {
  constexpr std::string_view form = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
  if (text.size() != form.size()) return false;
  for (std::size_t i = 0; i < form.size(); ++i)
    if (form[i] == '-' ? text[i] != '-' : !std::isxdigit(static_cast<unsigned char>(text[i]))) return false;
  return true;
}

bool IsVersion4Uuid(std::string_view text) {
  // IsUuid must come first: it proves that there are 36 characters, so indexes 14 and 19 exist.
  return IsUuid(text) && text[14] == '4' && std::string_view("89ABab").find(text[19]) != std::string_view::npos;
}

const char* CheckText(const Engine::JsonValue& value, std::size_t min, std::size_t max, TextPattern pattern) {
  if (const std::string* text = value.AsText()) {
    const std::size_t length = Utf16Length(*text);
    if (length >= min && length <= max && (!pattern || pattern(*text))) return nullptr;
  }
  return "Cannot marshal type string - path: ";
}

const char* CheckNumber(const Engine::JsonValue& value, double min) {
  if (value.AsReal() && *value.AsReal() >= min) return nullptr;
  // A whole number is accepted as a double too, so a whole 3 meets a minimum of 0.
  if (value.AsWhole() && static_cast<double>(*value.AsWhole()) >= min) return nullptr;
  return "Cannot marshal type double - path: ";
}

const char* CheckInteger(const Engine::JsonValue& value, std::int64_t min) {
  return value.AsWhole() && *value.AsWhole() >= min ? nullptr : "Cannot marshal type long - path: ";
}

const char* IPFormatCheckConverter(const Engine::JsonValue& value) {
  if (const std::string* text = value.AsText())
    if (Engine::ReadIpVersion(*text) != Engine::IpVersion::None) return nullptr;
  return "Cannot marshal type ipv4 or ipv6 - path: ";
}

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
