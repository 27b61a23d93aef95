#pragma once
#include <boost/mp11/algorithm.hpp>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/data/Record.h"
#include "sdk/core/analytics/records/ValueChecks.h"
#include "sdk/core/analytics/tallymetric/TallymetricTypes.h"

// Describes a record that derives from PolymorphicRecord. Members carry their JSON names. A member that cannot be null
// is always written; an optional one needs a Note with OmitIfNull or Required, or it is written as null.
#define ANALYTICS_RECORD(Type, Bases, Members)                                                   \
  BOOST_DESCRIBE_CLASS(Type, Bases, Members, (), ())                                             \
  Engine::JsonValue Write(Engine::JsonWriter& writer) const override {                           \
    return Engine::WriteRecord(TallymetricData::DescriptionWithBaseNotes<Type>(), this, writer); \
  }                                                                                              \
  std::type_index DirectBaseType() const override { return typeid(TallymetricData::FirstBaseOf<Type>); }

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

using Engine::Note;
using Engine::OmitIfNull;
using Engine::Required;

constexpr int EVENT_SCHEMA_VERSION = 1;

// A record that is written with the members of its actual type.
class PolymorphicRecord {
 public:
  virtual ~PolymorphicRecord() = default;
  virtual Engine::JsonValue Write(Engine::JsonWriter& writer) const = 0;
  virtual std::type_index DirectBaseType() const = 0;
};

// A record that can be part of an event's envelope. Writing throws Engine::JsonError when a member breaks its rule.
class IAnalyticData : public PolymorphicRecord {
 public:
  // The kinds of user data that are merged into this record's envelope.
  virtual std::vector<std::type_index> DependencyTypes() const { return {}; }
  Engine::JsonValue ToJObject() const;
  std::string ToJson() const;
};

// The base of all events. It holds the event's name and the kind of user data that it depends on.
class EventRecord : public IAnalyticData {
 public:
  std::vector<std::type_index> DependencyTypes() const override;
  const std::string& EventName() const { return event_name; }

 protected:
  enum class Dependency { Full, Lite };
  EventRecord(const char* eventName, Dependency dependency) : event_name(eventName), _dependency(dependency) {}

 private:
  std::string event_name;
  int event_schema_version = EVENT_SCHEMA_VERSION;
  Dependency _dependency;

  BOOST_DESCRIBE_CLASS(EventRecord, (), (), (), (event_name, event_schema_version))
};

// Lower-cases a language or country code and cuts it to two letters. A shorter code becomes "zz".
std::string ToTwoLetterCode(std::string_view code);
std::string ToLowerCase(std::string_view text);

template <class T>
using BasesOf = boost::describe::describe_bases<T, boost::describe::mod_any_access>;
template <class T>
using FirstBaseOf = typename boost::mp11::mp_front<BasesOf<T>>::type;

template <class T>
void ApplyBaseNotes(Engine::RecordDescription& description) {
  if constexpr (Engine::DescribedRecord<T>) {
    boost::mp11::mp_for_each<BasesOf<T>>([&]<class Base>(Base) { ApplyBaseNotes<typename Base::type>(description); });
    if constexpr (requires { T::Notes; })
      for (const Note& note : T::Notes) description.Apply(note);
  }
}

// The Notes of a derived record hide those of its bases, whose checks must still run.
template <class T>
const Engine::RecordDescription& DescriptionWithBaseNotes() {
  static const Engine::RecordDescription description = [] {
    Engine::RecordDescription made = Engine::DescriptionOf<T>();
    ApplyBaseNotes<T>(made);
    return made;
  }();
  return description;
}

// The base of JsonOf for member types that are never read back.
template <class T>
struct WriteOnlyJson {
  static void Read(const Engine::JsonValue&, T&, Engine::JsonReader& reader) { reader.Fail("can only be written"); }
};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
