// Parses and writes JSON text. Boost only tokenizes; number parsing and all writing are our own, because Boost writes
// 12.5 as 1.25E1.
#include <boost/json/basic_parser_impl.hpp>
#include <boost/json/src.hpp>
#include <charconv>
#include <unordered_map>

#include "engine/base/Format.h"
#include "engine/data/JsonValue.h"

namespace Engine {

namespace {
using boost::json::error_code;
using boost::json::string_view;

// Writing and destroying a tree recurse once per level, so this limit also bounds the stack that a
// parsed tree needs.
constexpr std::size_t MaxJsonDepth = 128;
// 64 MiB, compared with the bytes left after a byte-order mark.
constexpr std::size_t MaxJsonLength = 64 << 20;

// Compares each name with those before it and allocates nothing. For 24 members that is at most
// 276 comparisons.
bool HasDuplicateKeys(const JsonValue::Members& members) {
  for (std::size_t i = 1; i < members.size(); ++i)
    for (std::size_t j = 0; j < i; ++j)
      if (members[i].Name == members[j].Name) return true;
  return false;
}

// A duplicate key keeps its first position and its last value.
void DropDuplicateKeys(JsonValue::Members& members) {
  constexpr std::size_t few = 24;  // comparing them all is faster than a map
  if (members.size() <= few && !HasDuplicateKeys(members)) return;
  // The keys are views of the member names. They stay valid because the loop moves only values;
  // names move at the erase below, when the map is no longer used.
  std::unordered_map<std::string_view, std::size_t> places;
  std::vector<bool> repeated(members.size());
  bool any = false;
  for (std::size_t i = 0; i < members.size(); ++i) {
    const auto [place, isNew] = places.emplace(members[i].Name, i);
    if (isNew) continue;
    // For {"a":1,"b":2,"a":3} the third member finds place 0, puts 3 there and is marked as
    // repeated, which leaves {"a":3,"b":2}.
    members[place->second].Value = std::move(members[i].Value);
    any = repeated[i] = true;
  }
  if (!any) return;
  std::size_t i = 0;
  // The predicate sees the members in order, once each, so a counter can stand for the index. It
  // is captured by reference so that copies of the predicate share it.
  std::erase_if(members, [&](const JsonMember&) { return repeated[i++]; });
}

// Builds a JsonValue from the events of the Boost parser. The contents of all open containers
// share two stacks, `_items` and `_members`, and `_open` remembers where each container begins.
// When one ends, its part is cut off the stack and goes through Put to the container around it, or
// to `Result` if there is none.
class TreeBuilder {
 public:
  // -1 becomes the largest std::size_t, so the parser sets no limits of its own here; the length
  // of the whole text is limited before parsing.
  static constexpr std::size_t max_object_size = -1, max_array_size = -1, max_key_size = -1, max_string_size = -1;

  JsonValue Result;

  bool on_document_begin(error_code&) { return true; }
  bool on_document_end(error_code&) { return true; }
  bool on_object_begin(error_code&) { return Open(false); }
  bool on_array_begin(error_code&) { return Open(true); }
  bool on_object_end(std::size_t, error_code&) {
    // Take the content before the level is popped, and pop before Put, which must see the
    // enclosing container as the last one open.
    JsonValue::Members members = TakeFrom(_members, _open.back().Start);
    _open.pop_back();
    DropDuplicateKeys(members);
    return Put(std::move(members));
  }
  bool on_array_end(std::size_t, error_code&) {
    JsonValue::List list = TakeFrom(_items, _open.back().Start);
    _open.pop_back();
    return Put(std::move(list));
  }
  bool on_key_part(string_view part, std::size_t, error_code&) { return Gather(part); }
  bool on_key(string_view part, std::size_t, error_code&) {
    Gather(part);
    // The member waits with a null value until Put fills it. If its value is an object, the inner
    // members are stacked above it and removed before Put runs, so this member is the last one
    // again.
    _members.push_back({std::exchange(_text, {}), {}});
    return true;
  }
  bool on_string_part(string_view part, std::size_t, error_code&) { return Gather(part); }
  bool on_string(string_view part, std::size_t, error_code&) {
    Gather(part);
    return Put(std::exchange(_text, {}));
  }
  bool on_number_part(string_view part, error_code&) { return Gather(part); }
  bool on_int64(std::int64_t value, string_view, error_code&) { return PutNumber(value); }
  // Only integers too large for std::int64_t arrive here. They are kept as a double, so digits
  // beyond its precision are lost: 18446744073709551615 becomes 2 to the power of 64.
  bool on_uint64(std::uint64_t value, string_view, error_code&) { return PutNumber(static_cast<double>(value)); }
  bool on_double(double value, string_view part, error_code& error) {
    Gather(part);  // the parser's own value can be off by the last digit
    // `_text` holds the whole number, including parts delivered earlier. If it is out of range,
    // from_chars leaves the parser's value in place, and an infinite one is refused below.
    std::from_chars(_text.data(), _text.data() + _text.size(), value);
    if (!std::isfinite(value)) {
      error = boost::json::error::exponent_overflow;
      return false;
    }
    return PutNumber(value);
  }
  bool on_bool(bool value, error_code&) { return Put(value); }
  bool on_null(error_code&) { return Put(nullptr); }
  bool on_comment_part(string_view, error_code&) { return true; }
  bool on_comment(string_view, error_code&) { return true; }

 private:
  // An object or a list that has not ended, and where its content begins among that of all open ones.
  struct Level {
    bool IsList;
    std::size_t Start;
  };

  // Moves out everything from `start` to the end and shortens the stack to `start`. In [1,[2,3]]
  // the inner list starts at 1, so 2 and 3 are taken and 1 stays for the outer list.
  template <class T>
  static std::vector<T> TakeFrom(std::vector<T>& all, std::size_t start) {
    const auto first = all.begin() + static_cast<std::ptrdiff_t>(start);
    std::vector<T> taken(std::make_move_iterator(first), std::make_move_iterator(all.end()));
    all.erase(first, all.end());
    return taken;
  }

  bool Gather(string_view part) {
    _text.append(part.data(), part.size());
    return true;
  }
  bool Open(bool isList) {
    _open.push_back({isList, isList ? _items.size() : _members.size()});
    return true;
  }
  bool PutNumber(JsonValue number) {
    // Integers arrive already converted, but their earlier parts may have been gathered. Without
    // clearing, those digits would begin the next text or key.
    _text.clear();
    return Put(std::move(number));
  }
  // Each finished value passes through here, scalar or container. In an object it belongs to the
  // last key, which on_key has already pushed.
  bool Put(JsonValue value) {
    if (_open.empty())
      Result = std::move(value);
    else if (_open.back().IsList)
      _items.push_back(std::move(value));
    else
      _members.back().Value = std::move(value);
    return true;
  }

  std::vector<Level> _open;
  JsonValue::List _items;
  JsonValue::Members _members;
  // Collects the parts of one key, text or number; it must be empty again before the next one
  // starts.
  std::string _text;
};

void WriteText(const std::string& text, std::string& into) {
  into += '"';
  for (const char c : text) {
    switch (c) {
      case '"': into += "\\\""; break;
      case '\\': into += "\\\\"; break;
      case '\n': into += "\\n"; break;
      case '\r': into += "\\r"; break;
      case '\t': into += "\\t"; break;
      case '\b': into += "\\b"; break;
      case '\f': into += "\\f"; break;
      default:
        if (static_cast<unsigned char>(c) < 0x20) {
          constexpr char digits[] = "0123456789abcdef";
          into += "\\u00";
          into += digits[c >> 4];
          into += digits[c & 15];
        } else {
          into += c;
        }
    }
  }
  into += '"';
}

void Write(const JsonValue& value, std::string& into) {
  if (const bool* flag = value.AsBool()) {
    into += *flag ? "true" : "false";
  } else if (const std::int64_t* whole = value.AsWhole()) {
    into += ToText(*whole);
  } else if (const double* real = value.AsReal()) {
    // JSON has no notation for infinity or NaN, so they are written as null.
    into += std::isfinite(*real) ? ToText(*real) : "null";
  } else if (const std::string* text = value.AsText()) {
    WriteText(*text, into);
  } else if (value.IsList()) {
    into += '[';
    for (const JsonValue& item : value.Items()) {
      // Compares addresses, not values, so an item equal to the first one still gets its comma.
      if (&item != &value.Items().front()) into += ',';
      Write(item, into);
    }
    into += ']';
  } else if (value.IsObject()) {
    into += '{';
    for (const JsonMember& member : value.Object()) {
      if (&member != &value.Object().front()) into += ',';
      WriteText(member.Name, into);
      into += ':';
      Write(member.Value, into);
    }
    into += '}';
  } else {
    into += "null";
  }
}
}  // namespace

bool ParseJson(std::string_view text, JsonValue& into, std::string& error) {
  // The mark is removed before counting, so error columns do not include it.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  if (text.size() > MaxJsonLength) {
    error = "the text is too long";
    return false;
  }
  boost::json::parse_options options;
  options.max_depth = MaxJsonDepth;
  options.allow_comments = true;
  boost::json::basic_parser<TreeBuilder> parser(options);
  error_code code;
  // `false` says that no more text follows, so a value cut off at the end is an error. The parser
  // stops after one complete value and any space or comments behind it; for "1 2" it leaves the 2,
  // which is reported as extra data.
  std::size_t read = parser.write_some(false, text.data(), text.size(), code);
  if (!code && read < text.size()) code = boost::json::error::extra_data;
  if (code) {
    const std::string_view before = text.substr(0, read);
    const auto line = 1 + std::count(before.begin(), before.end(), '\n');
    error = Format("line {}, column {}: {}", line, read - (before.rfind('\n') + 1) + 1, code.message());
    return false;
  }
  // `into` is assigned only here, so a failed parse leaves it as it was.
  into = std::move(parser.handler().Result);
  return true;
}

std::string ToText(const JsonValue& value) {
  std::string text;
  Write(value, text);
  return text;
}

}  // namespace Engine
