#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Engine {

struct JsonMember;

// Any JSON text as a tree. The members of an object keep their order.
class JsonValue {
 public:
  using List = std::vector<JsonValue>;
  using Members = std::vector<JsonMember>;

  JsonValue();  // null
  JsonValue(const JsonValue&);
  JsonValue(JsonValue&&) noexcept;
  JsonValue& operator=(const JsonValue&);
  JsonValue& operator=(JsonValue&&) noexcept;
  ~JsonValue();
  JsonValue(std::nullptr_t);
  JsonValue(bool value);
  JsonValue(int value);
  JsonValue(std::int64_t value);
  JsonValue(double value);  // 3.0 is the whole number 3
  JsonValue(std::string value);
  JsonValue(std::string_view value);
  JsonValue(const char* value);
  JsonValue(List list);
  JsonValue(Members members);
  static JsonValue EmptyObject();
  static JsonValue EmptyList() { return JsonValue(List()); }

  bool IsNull() const { return std::holds_alternative<std::monostate>(_value); }
  bool IsObject() const { return std::holds_alternative<Members>(_value); }
  bool IsList() const { return std::holds_alternative<List>(_value); }
  bool IsText() const { return std::holds_alternative<std::string>(_value); }

  // What it holds, or none when it holds something else.
  const bool* AsBool() const { return std::get_if<bool>(&_value); }
  const std::int64_t* AsWhole() const { return std::get_if<std::int64_t>(&_value); }
  const double* AsReal() const { return std::get_if<double>(&_value); }  // a number that is not whole or is too large
  const std::string* AsText() const { return std::get_if<std::string>(&_value); }

  // Elements of a list and members of an object; empty for anything else.
  const List& Items() const;
  const Members& Object() const;
  std::size_t Size() const;

  const JsonValue* Find(std::string_view name) const;
  JsonValue* Find(std::string_view name);
  // The value of a member; null when there is none.
  const JsonValue& operator[](std::string_view name) const;
  // Replaces the member of that name in its place, or appends one. Anything but an object becomes one.
  JsonValue& Set(std::string name, JsonValue value);
  bool Remove(std::string_view name);
  // Appends to a list; anything else becomes one.
  JsonValue& Append(JsonValue value);

  // Lays a later value over this one: objects member by member, lists position by position; else the later one wins,
  // but null never replaces.
  void Merge(const JsonValue& later);

  friend bool operator==(const JsonValue& a, const JsonValue& b);

 private:
  std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Members> _value;
};

struct JsonMember {
  std::string Name;
  JsonValue Value;
  friend bool operator==(const JsonMember& a, const JsonMember& b) = default;
};

// Reads a whole text; a byte-order mark and comments are skipped. False with one line that says what is wrong and
// where.
bool ParseJson(std::string_view text, JsonValue& into, std::string& error);
// Compact, without escapes for what is not ASCII.
std::string ToText(const JsonValue& value);

}  // namespace Engine
