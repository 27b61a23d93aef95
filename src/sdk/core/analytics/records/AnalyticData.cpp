/*
 * Implements the JSON output of analytics records, the choice of user data for an event, and the
 * clean-up of language and country codes.
 */
#include "sdk/core/analytics/records/AnalyticData.h"

#include "sdk/core/analytics/records/UserData.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

Engine::JsonValue IAnalyticData::ToJObject() const {
  Engine::JsonWriter writer;
  return Write(writer);
}

std::string IAnalyticData::ToJson() const { return Engine::ToText(ToJObject()); }

std::vector<std::type_index> EventRecord::DependencyTypes() const {
  return {_dependency == Dependency::Full ? typeid(UserData) : typeid(UserDataLite)};
}

std::string ToLowerCase(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return lower;
}

// For example, "EN-us" gives "en" and "D" gives "zz".
std::string ToTwoLetterCode(std::string_view code) { return code.size() < 2 ? "zz" : ToLowerCase(code.substr(0, 2)); }

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
