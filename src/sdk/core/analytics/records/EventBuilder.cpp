#include "sdk/core/analytics/records/EventBuilder.h"

#include <algorithm>

#include "sdk/core/analytics/records/UserData.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

EventBuilder& EventBuilder::AddEventData(const IAnalyticData& record) {
  if (std::ranges::find(_records, &record) == _records.end()) _records.push_back(&record);
  return *this;
}

EventBuilder& EventBuilder::AddDependencies(const IAnalyticData& record, const UserData* userData,
                                            const UserDataLite* userDataLite) {
  for (const std::type_index wanted : record.DependencyTypes()) {
    // Only the direct base counts, or lite user data would also pass as full user data.
    const auto isWanted = [&](const UserData* data) {
      return data && (wanted == typeid(*data) || wanted == data->DirectBaseType());
    };
    const UserData* found = isWanted(userData) ? userData : isWanted(userDataLite) ? userDataLite : nullptr;
    if (found) AddDependencies(*found, userData, userDataLite).AddEventData(*found);
  }
  return *this;
}

std::optional<Engine::JsonValue> EventBuilder::ToJObject() const {
  if (_records.empty()) return {};
  Engine::JsonValue event = _records.front()->ToJObject();
  for (std::size_t i = 1; i < _records.size(); ++i) event.Merge(_records[i]->ToJObject());

  if (!_container) throw Engine::JsonError("The event has no container data");
  Engine::JsonValue envelope = _container->ToJObject();
  for (const char* name : {"user_data_app_name", "user_data_version", "event_name", "event_schema_version"}) {
    if (const Engine::JsonValue* lifted = event.Find(name)) envelope.Set(name, *lifted);
    event.Remove(name);
  }
  envelope.Set("event_data", std::move(event));
  return envelope;
}

std::string EventBuilder::ToString() const {
  const std::optional<Engine::JsonValue> envelope = ToJObject();
  return envelope ? Engine::ToText(*envelope) : "";
}

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
