/*
 * Implements the JSON tree over a variant that holds one kind of value at a time. Lookups are
 * forgiving: a missing member or a wrong type gives null or an empty container, so calls can be
 * chained without checks. Set and Append instead turn the value into the container they need and
 * discard what it held.
 */
#include "engine/data/JsonValue.h"

#include <cmath>

namespace Engine {

// Defined here because JsonMember is still incomplete inside the class, and the vector of members
// needs the complete type for these operations.
JsonValue::JsonValue() = default;
JsonValue::JsonValue(const JsonValue&) = default;
JsonValue::JsonValue(JsonValue&&) noexcept = default;
JsonValue& JsonValue::operator=(const JsonValue&) = default;
JsonValue& JsonValue::operator=(JsonValue&&) noexcept = default;
JsonValue::~JsonValue() = default;
JsonValue::JsonValue(std::nullptr_t) {}
JsonValue::JsonValue(bool value) : _value(value) {}
JsonValue::JsonValue(int value) : _value(std::int64_t{value}) {}
JsonValue::JsonValue(std::int64_t value) : _value(value) {}
JsonValue::JsonValue(std::string value) : _value(std::move(value)) {}
JsonValue::JsonValue(std::string_view value) : _value(std::string(value)) {}
JsonValue::JsonValue(const char* value) : _value(std::string(value)) {}
JsonValue::JsonValue(List list) : _value(std::move(list)) {}

JsonValue::JsonValue(double value) {
  if (std::abs(value) < 0x1p63 && value == std::floor(value))
    _value = static_cast<std::int64_t>(value);
  else
    _value = value;
}

JsonValue::JsonValue(Members members) : _value(std::move(members)) {}

JsonValue JsonValue::EmptyObject() { return JsonValue(Members()); }

// The shared empty list lives as long as the program, so the returned reference is valid for other
// types too.
const JsonValue::List& JsonValue::Items() const {
  static const List none;
  const List* list = std::get_if<List>(&_value);
  return list ? *list : none;
}

const JsonValue::Members& JsonValue::Object() const {
  static const Members none;
  const Members* members = std::get_if<Members>(&_value);
  return members ? *members : none;
}

std::size_t JsonValue::Size() const { return IsList() ? Items().size() : Object().size(); }

const JsonValue* JsonValue::Find(std::string_view name) const {
  for (const JsonMember& member : Object())
    if (member.Name == name) return &member.Value;
  return nullptr;
}

// Dropping const is allowed because this overload runs only on a value that is not const.
JsonValue* JsonValue::Find(std::string_view name) {
  return const_cast<JsonValue*>(static_cast<const JsonValue*>(this)->Find(name));
}

const JsonValue& JsonValue::operator[](std::string_view name) const {
  static const JsonValue null;
  const JsonValue* found = Find(name);
  return found ? *found : null;
}

// The returned reference points into the member vector, so adding or removing members can
// invalidate it.
JsonValue& JsonValue::Set(std::string name, JsonValue value) {
  if (JsonValue* found = Find(name)) return *found = std::move(value);
  if (!IsObject()) _value = Members();
  return std::get<Members>(_value).emplace_back(JsonMember{std::move(name), std::move(value)}).Value;
}

bool JsonValue::Remove(std::string_view name) {
  Members* members = std::get_if<Members>(&_value);
  return members && std::erase_if(*members, [&](const JsonMember& member) { return member.Name == name; }) > 0;
}

JsonValue& JsonValue::Append(JsonValue value) {
  if (!IsList()) _value = List();
  return std::get<List>(_value).emplace_back(std::move(value));
}

// Merging {"b":[null,5,6]} into {"a":1,"b":[1,2]} gives {"a":1,"b":[1,5,6]}: the null keeps the 1,
// the 5 replaces the 2 and the 6 is appended. A later value therefore cannot clear or shorten
// anything. The replacement at the end copies `later` first, because it may be a part of this
// value.
void JsonValue::Merge(const JsonValue& later) {
  if (later.IsNull()) return;
  if (IsObject() && later.IsObject()) {
    for (const JsonMember& member : later.Object()) {
      if (JsonValue* found = Find(member.Name))
        found->Merge(member.Value);
      else
        Set(member.Name, member.Value);
    }
  } else if (IsList() && later.IsList()) {
    List& list = std::get<List>(_value);
    for (std::size_t i = 0; i < later.Items().size(); ++i) {
      if (i < list.size())
        list[i].Merge(later.Items()[i]);
      else
        list.push_back(later.Items()[i]);
    }
  } else {
    *this = JsonValue(later);
  }
}

// Member order counts: {"a":1,"b":2} and {"b":2,"a":1} are not equal.
bool operator==(const JsonValue& a, const JsonValue& b) { return a._value == b._value; }

}  // namespace Engine
