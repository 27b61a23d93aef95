#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/JsonValue.h"
#include "sdk/core/analytics/tallymetric/TallymetricTypes.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// Builds the JSON envelope of one event. It refers to the records that it is given, so they must outlive it.
class EventBuilder {
 public:
  void SetContainerData(const IAnalyticData& container) { _container = &container; }
  // The first record is the event; later ones are merged into it. A record that is already in the list is ignored.
  EventBuilder& AddEventData(const IAnalyticData& record);
  // Adds the user data that `record` depends on. Either snapshot may be null.
  EventBuilder& AddDependencies(const IAnalyticData& record, const UserData* userData,
                                const UserDataLite* userDataLite);
  void Reset() { *this = {}; }

  // Gives nothing without a record. Throws Engine::JsonError when the container is missing or a member breaks its rule.
  std::optional<Engine::JsonValue> ToJObject() const;
  std::string ToString() const;

 private:
  const IAnalyticData* _container = nullptr;
  std::vector<const IAnalyticData*> _records;
};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
