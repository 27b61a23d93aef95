/*
 * Parses the whole schema in the constructor, by recursive descent with a single token of
 * lookahead. `Next` cuts the text into tokens, and the Read methods consume them as the grammar
 * demands. Names of types are collected in two sets and compared only at the end, so a type may be
 * used before it is defined. `Operations` is complete once the constructor has returned.
 */
#pragma once
#include <algorithm>
#include <regex>
#include <set>
#include <stdexcept>
#include <string>

// Reads a GraphQL schema by the language's grammar, as far as the game's schema needs it. It throws at the first token
// that does not fit.
class SchemaReader {
 public:
  explicit SchemaReader(std::string text) : _text(std::move(text)), _next(_text.cbegin()) {
    for (Next(); !_token.empty();) ReadDefinition();
    for (const std::string& type : _used)
      if (!_defined.contains(type)) throw std::runtime_error("There is no type " + type);
  }

  std::set<std::string> Operations;  // the fields of Query, Mutation and Subscription

 private:
  void ReadDefinition() {
    SkipDescription();
    const std::string kind = ReadName(), name = ReadName();
    _defined.insert(name);
    if (kind == "scalar") return;
    if (kind != "type" && kind != "input") Fail();
    const bool hasOperations = name == "Query" || name == "Mutation" || name == "Subscription";
    Expect("{");
    // At least one field is read before "}" is tried, so an empty body is refused. The arguments
    // below work alike, which refuses "a()".
    do {
      const std::string field = ReadField(kind == "type");
      if (hasOperations) Operations.insert(field);
    } while (!Take("}"));
  }

  std::string ReadField(bool mayHaveArguments) {
    SkipDescription();
    const std::string name = ReadName();
    // Arguments have the form of fields but are read with `false`, so they cannot take arguments
    // themselves.
    if (mayHaveArguments && Take("(")) do
        ReadField(false);
      while (!Take(")"));
    Expect(":");
    ReadType();
    return name;
  }

  // For "[Int!]!" the inner call takes "Int" and the first "!", then "]" is expected, and the last
  // line takes the outer "!".
  void ReadType() {
    if (Take("[")) {
      ReadType();
      Expect("]");
    } else {
      _used.insert(ReadName());
    }
    Take("!");
  }

  void SkipDescription() {
    // Skips one string at most; a second one reaches `ReadName` and fails there.
    if (_token.starts_with('"')) Next();
  }

  std::string ReadName() {
    if (!std::regex_match(_token, std::regex("[A-Za-z_]\\w*"))) Fail();
    const std::string name = _token;
    Next();
    return name;
  }

  bool Take(const char* token) {
    const bool isNext = _token == token;
    if (isNext) Next();
    return isNext;
  }
  void Expect(const char* token) {
    if (!Take(token)) Fail();
  }

  void Next() {
    // Blanks, commas and comments are skipped before the token in group 1. The triple quotes have
    // to be tried first, or their first two would pass for an empty string. At the end `$` yields
    // the empty token.
    static const std::regex token(R"x((?:[\s,]|#.*)*("""[\s\S]*?"""|"[^"\n]*"|\w+|\S|$))x");
    std::smatch match;
    std::regex_search(_next, _text.cend(), match, token, std::regex_constants::match_continuous);
    _token = match[1];
    _next = match[0].second;
  }

  // `_next` already stands behind the unexpected token, so the line reported is the one where that
  // token ends.
  [[noreturn]] void Fail() const {
    throw std::runtime_error("Line " + std::to_string(1 + std::count(_text.cbegin(), _next, '\n')) +
                             " of the schema: unexpected " + (_token.empty() ? "end" : _token));
  }

  // Has to be declared before `_next`, which is initialised from it.
  const std::string _text;
  std::string::const_iterator _next;
  std::string _token;  // empty at the end
  std::set<std::string> _defined{"Int", "Float", "String", "Boolean", "ID"}, _used;
};
