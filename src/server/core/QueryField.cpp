/*
 * Turns the text of a GraphQL request into a tree of QueryField, and later cuts a result down to
 * what that tree selects. ReadQuery runs a QueryReader, which goes through the text once from left
 * to right: its methods call each other and move _at forward, and variables are copied in where
 * they are used. Limits on nesting, parts and copied bytes bound the work, and text that breaks
 * them ends in a Refusal. Select walks the tree and the result together.
 */
#include "server/core/QueryField.h"

#include <algorithm>

#include "server/core/Refusal.h"

namespace Server {

namespace {

// The largest query of the game has about 30 names and values.
constexpr int MaxDepth = 16, MaxParts = 200;
// Of the variables, where the query inserts them. A request has about as many bytes, unless it repeats them.
constexpr std::size_t MaxInserted = 1 << 20;

// The bytes that a copy of the value takes, roughly. Stops counting at the limit.
std::size_t SizeOf(const Engine::JsonValue& value) {
  std::size_t size = sizeof value + (value.IsText() ? value.AsText()->size() : 0);
  for (const Engine::JsonValue& item : value.Items())
    if (size <= MaxInserted) size += SizeOf(item);
  for (const Engine::JsonMember& member : value.Object())
    if (size <= MaxInserted) size += member.Name.size() + SizeOf(member.Value);
  return size;
}

// The cast matters: std::isalnum is undefined for a negative char, which a byte beyond ASCII can
// be.
bool IsNamePart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Reads the few parts of the GraphQL language that requests consist of.
class QueryReader {
 public:
  QueryReader(std::string_view text, const Engine::JsonValue& variables) : _text(text), _variables(variables) {}

  QueryField ReadDocument() {
    if (Peek() != '{') ReadName();  // query, mutation or subscription
    if (Peek() != '{' && Peek() != '(') ReadName();
    if (Peek() == '(') SkipVariableDefinitions();
    std::vector<QueryField> fields = ReadSelection();
    if (fields.size() != 1 || Peek() != '\0') Fail("a request has exactly one field");
    return std::move(fields.front());
  }

 private:
  // Counts the nesting, so that a hostile text cannot exhaust the stack.
  struct Level {
    // The seventeenth level fails. The destructor takes a level back when ReadSelection or
    // ReadValue is left, so only nesting counts, not fields side by side.
    explicit Level(QueryReader& reader) : Reader(reader) {
      if (++Reader._depth > MaxDepth) Reader.Fail("it is nested too deeply");
    }
    ~Level() { --Reader._depth; }
    QueryReader& Reader;
  };

  [[noreturn]] void Fail(const std::string& reason) const {
    throw Refusal("Invalid query at character " + std::to_string(_at) + ": " + reason);
  }

  // Skips blanks, commas and comments, then returns the next character without consuming it.
  // Afterwards _at stands on that character, which ReadName and ReadValue need for their `begin`.
  char Peek() {
    while (_at < _text.size()) {
      const char c = _text[_at];
      if (c == '#')
        _at = std::min(_text.find('\n', _at), _text.size());
      else if (c == ',' || std::isspace(static_cast<unsigned char>(c)))
        ++_at;
      else
        return c;
    }
    return '\0';
  }

  bool Accept(char c) {
    if (Peek() != c) return false;
    ++_at;
    return true;
  }
  void Expect(char c) {
    if (!Accept(c)) Fail(std::string("expected ") + c);
  }

  // Bounds long flat texts, which the depth does not. "{ find(id: $id) { name } }" counts 5: find,
  // id, the value, the id after the $, and name.
  void CountPart() {
    if (++_parts > MaxParts) Fail("it has too many parts");
  }

  std::string ReadName() {
    Peek();
    const std::size_t begin = _at;
    while (_at < _text.size() && IsNamePart(_text[_at])) ++_at;
    if (_at == begin) Fail("expected a name");
    CountPart();
    return std::string(_text.substr(begin, _at - begin));
  }

  void SkipVariableDefinitions() {
    // The types are not checked. ReadValue later looks the values up by name in _variables.
    _at = _text.find(')', _at);
    if (_at == _text.npos) Fail("the variables do not end");
    ++_at;
  }

  std::vector<QueryField> ReadSelection() {
    const Level level(*this);
    std::vector<QueryField> fields;
    Expect('{');
    while (!Accept('}')) {
      // The reference stays valid during the nested call, because that fills a vector of its own.
      // If the text ends before the brace, ReadName fails and so ends the loop.
      QueryField& field = fields.emplace_back();
      field.Name = ReadName();
      if (Accept('(')) field.Arguments = ReadMembers(')');
      if (Peek() == '{') field.Selected = ReadSelection();
    }
    return fields;
  }

  // A variable without a value leaves its argument out.
  Engine::JsonValue ReadMembers(char end) {
    Engine::JsonValue members = Engine::JsonValue::EmptyObject();
    while (!Accept(end)) {
      std::string name = ReadName();
      Expect(':');
      if (Engine::JsonValue value = ReadValue(); !value.IsNull()) members.Set(std::move(name), std::move(value));
    }
    return members;
  }

  Engine::JsonValue ReadValue() {
    const Level level(*this);
    CountPart();
    if (Accept('$')) {
      const Engine::JsonValue& variable = _variables[ReadName()];
      // Counted at each use, because each one copies the value: a variable of 300,000 bytes fits
      // three times, but the fourth use makes 1,200,000, above the limit of 1,048,576.
      if ((_inserted += SizeOf(variable)) > MaxInserted) Fail("its variables are too large");
      return variable;
    }
    if (Accept('{')) return ReadMembers('}');
    if (Accept('[')) {
      Engine::JsonValue list = Engine::JsonValue::EmptyList();
      while (!Accept(']')) list.Append(ReadValue());
      return list;
    }
    // The Accept calls above have skipped blanks even where they failed, so the literal begins
    // exactly here, with its quote if it has one.
    const std::size_t begin = _at;
    if (Accept('"')) {
      while (_at < _text.size() && _text[_at] != '"') _at += _text[_at] == '\\' ? 2 : 1;
      // A backslash takes the next character with it, so an escaped quote does not end the text.
      // If the document ends first, this fails before the substr below.
      Expect('"');
    } else {
      while (_at < _text.size() && (IsNamePart(_text[_at]) || _text[_at] == '-' || _text[_at] == '.')) ++_at;
    }
    const std::string_view literal = _text.substr(begin, _at - begin);
    Engine::JsonValue value;
    std::string error;
    if (literal.empty()) Fail("expected a value");
    // JSON covers numbers, quoted text, true, false and null. A bare word such as ASC is not JSON
    // and becomes text, while 1.2.3 is refused because it does not begin with a letter.
    if (Engine::ParseJson(literal, value, error)) return value;
    if (!std::isalpha(static_cast<unsigned char>(literal.front()))) Fail("expected a value");
    return literal;  // an enumerator
  }

  std::string_view _text;
  const Engine::JsonValue& _variables;
  std::size_t _at = 0;
  int _depth = 0, _parts = 0;
  std::size_t _inserted = 0;
};

}  // namespace

Engine::JsonValue QueryField::Select(const Engine::JsonValue& result) const {
  if (result.IsList()) {
    Engine::JsonValue list = Engine::JsonValue::EmptyList();
    for (const Engine::JsonValue& item : result.Items()) list.Append(Select(item));
    return list;
  }
  // Without a selection the value is kept whole, and so is a number or a text even with one.
  // Selecting name from {id: 7, name: "A"} leaves {name: "A"}.
  if (Selected.empty() || !result.IsObject()) return result;
  Engine::JsonValue selected = Engine::JsonValue::EmptyObject();
  for (const QueryField& field : Selected) selected.Set(field.Name, field.Select(result[field.Name]));
  return selected;
}

QueryField ReadQuery(std::string_view document, const Engine::JsonValue& variables) {
  if (variables.Size() > MaxParts) throw Refusal("There are too many variables");
  // The reader refers to both parameters only during this call. The returned field owns its names
  // and values.
  return QueryReader(document, variables).ReadDocument();
}

}  // namespace Server
