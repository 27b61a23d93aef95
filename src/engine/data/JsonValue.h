#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Engine {

struct JsonMember;

// A JSON value of any type, as a tree. The members of an object keep their order.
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
  JsonValue(double value);  // 3.0 is stored as the integer 3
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

  // These return the value, or null if it has another type.
  const bool* AsBool() const { return std::get_if<bool>(&_value); }
  const std::int64_t* AsWhole() const { return std::get_if<std::int64_t>(&_value); }
  const double* AsReal() const { return std::get_if<double>(&_value); }  // a fraction, or too large for an integer
  const std::string* AsText() const { return std::get_if<std::string>(&_value); }

  // The elements of a list and the members of an object; empty for other types.
  const List& Items() const;
  const Members& Object() const;
  std::size_t Size() const;

  const JsonValue* Find(std::string_view name) const;
  JsonValue* Find(std::string_view name);
  // Returns the value of a member, or a JSON null if it is missing.
  const JsonValue& operator[](std::string_view name) const;
  // Replaces the member with this name in place, or appends it. A value of another type becomes an object first.
  JsonValue& Set(std::string name, JsonValue value);
  bool Remove(std::string_view name);
  // Appends an element. A value of another type becomes a list first.
  JsonValue& Append(JsonValue value);

  // Merges another value into this one: objects by member, lists by index. Otherwise the later value replaces this one,
  // unless it is null.
  void Merge(const JsonValue& later);

  friend bool operator==(const JsonValue& a, const JsonValue& b);

 private:
  std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Members> _value;
};

// One name and value of a JSON object.
struct JsonMember {
  std::string Name;
  JsonValue Value;
  friend bool operator==(const JsonMember& a, const JsonMember& b) = default;
};

// Parses a whole text, skipping a byte-order mark and comments. On failure it returns false and sets `error` to one
// line with the position and the reason.
bool ParseJson(std::string_view text, JsonValue& into, std::string& error);
// Returns compact JSON text. Non-ASCII characters are not escaped.
std::string ToText(const JsonValue& value);

}  // namespace Engine
