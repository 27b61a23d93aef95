// Rules of the source tree that the compiler cannot check.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "sdk/core/remote_config/RemoteConfigClasses.h"
#include "sdk/core/save/SaveClasses.h"
#include "structure/SchemaReader.h"

namespace {

using Lines = std::vector<std::string>;

// The lines of every source file, by its path below src/.
const std::map<std::string, Lines>& Sources() {
  // The tree is read once, at the first call, and the tests share the result.
  static const auto sources = [] {
    const std::filesystem::path root = KNOTWELL_SOURCE "/src";
    std::map<std::string, Lines> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
      if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
      Lines& lines = files[entry.path().lexically_relative(root).string()];
      std::ifstream file(entry.path());
      for (std::string line; std::getline(file, line);) lines.push_back(line);
    }
    return files;
  }();
  return sources;
}

// The lower layers, lowest first. Everything else (the board, the features and the app) lies above them all.
constexpr std::string_view Layers[] = {"engine/", "sdk/", "foundation/", "player/", "ui/framework/", "ui/widgets/"};
// The index behind the last named layer, 6, stands for everything above them.
constexpr std::size_t TopLayer = std::size(Layers);

// Gives 1 for "sdk/core/x.h" and `TopLayer` for "board/x.h", which matches no prefix.
std::size_t LayerOf(std::string_view path) {
  std::size_t layer = 0;
  while (layer < TopLayer && !path.starts_with(Layers[layer])) ++layer;
  return layer;
}

// The server stands on the engine alone, and only the app starts it: the game knows it by its answers. The board and the
// features call the game manager; nothing else of the app is known to them.
bool MayInclude(std::string_view file, std::string_view header) {
  // The order of these rules matters: the exceptions for the server, the app and the board come
  // first, and the plain comparison of layers decides only what they leave over.
  if (file.starts_with("server/")) return header.starts_with("server/") || header.starts_with("engine/");
  if (header.starts_with("server/")) return file.starts_with("app/") || file == "main.cpp";
  // `header` still carries the closing quote and the rest of the line, so it is compared by its
  // start and not for equality.
  if (header.starts_with("app/") && !file.starts_with("app/") && file != "main.cpp")
    return header.starts_with("app/game/GameManager.h") && LayerOf(file) == TopLayer;
  // Screens outside "ui/framework/" and "ui/widgets/" share the top layer with the board, so the
  // last rule alone would let the board include them.
  if (file.starts_with("board/") && header.starts_with("ui/")) return LayerOf(header) < TopLayer;
  // A file may include its own layer and those below: "sdk/" (1) may include "engine/" (0) but not
  // "foundation/" (2).
  return LayerOf(header) <= LayerOf(file);
}

TEST(SourceTest, IncludesPointDownAndTheBoardIncludesNoScreen) {
  constexpr std::string_view directive = "#include \"";
  // With no sources the loop would check nothing and the test would pass.
  ASSERT_FALSE(Sources().empty());
  for (const auto& [file, lines] : Sources())
    for (const std::string& line : lines)
      if (line.starts_with(directive))
        EXPECT_TRUE(MayInclude(file, line.substr(directive.size()))) << file << ": " << line;
}

// Collects group 1 of each match, so the pattern needs a group. A name found twice counts once.
std::set<std::string> AllMatches(const std::string& text, const std::regex& pattern) {
  std::set<std::string> found;
  for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
    found.insert((*match)[1]);
  return found;
}

TEST(SourceTest, TheSchemaOfTheBackendListsWhatTheServerAnswers) {
  std::set<std::string> answered;
  for (const auto& [file, lines] : Sources()) {
    if (!file.starts_with("server/")) continue;
    std::string text;
    // The lines are joined because a declaration may break after its opening bracket; `\s*` in the
    // pattern then covers the indentation of the next line.
    for (const std::string& line : lines) text += line;
    answered.merge(AllMatches(text, std::regex("const (?:Operation|Subscription) \\w+\\(\\s*\"(\\w+)\"")));
  }
  std::ifstream file(KNOTWELL_SOURCE "/docs/backend.graphql");
  const std::string schema(std::istreambuf_iterator<char>(file), {});
  // Compares both ways: an operation that only the schema lists fails as much as one that only the
  // server answers. A schema that does not parse throws and fails the test too.
  EXPECT_EQ(SchemaReader(schema).Operations, answered);
}

TEST(SourceTest, AnInvalidSchemaIsRefused) {
  // Returns a function, so that the parsing happens inside the EXPECT macros, where a throw can be
  // caught.
  const auto fields = [](const std::string& text) { return [=] { SchemaReader("type Query {\n" + text + "}"); }; };
  EXPECT_NO_THROW(fields("\"One.\" a(b: [Int!]!, \"\"\"Two.\"\"\" c: ID): String # three\n")());
  // In order: two descriptions, a description without a field, empty brackets, a missing colon, an
  // open list, an unknown type and an empty body.
  for (const char* invalid :
       {"\"One.\" \"Two.\" a: Int", "a: Int \"One.\"", "a(): Int", "a Int", "a: [Int", "a: Text", ""})
    EXPECT_THROW(fields(invalid)(), std::runtime_error) << invalid;
}

TEST(SourceTest, EveryTermThatTheCodeNamesHasAText) {
  std::set<std::string> named, defined;
  for (const auto& [file, lines] : Sources())
    for (const std::string& line : lines)
      if (line.find("Text{\"") != line.npos || line.find(".Text(\"") != line.npos)
        named.merge(
            AllMatches(line, std::regex(R"x((?:LocalisedText\{|[Tt]erms(?:::Current\(\))?\.Text\()"([^"]+)")x")));
  for (const auto& entry : std::filesystem::directory_iterator(KNOTWELL_SOURCE "/assets/text/terms")) {
    std::ifstream file(entry.path());
    for (std::string line; std::getline(file, line);)
      defined.merge(AllMatches(line, std::regex(R"x(^\s*"([^"]+)": \{)x")));
  }
  // Proves that the search finds terms at all; an empty set would pass the loop below.
  EXPECT_THAT(named, testing::Contains("Name/You"));
  for (const std::string& term : named) EXPECT_TRUE(defined.contains(term)) << "There is no text for " << term;
}

// The names that a declaration like "static inline std::map<int, int> a = {1, 2}, b;" declares.
Lines DeclaredNames(const std::string& declaration) {
  Lines names;
  // `lastWord` is the latest word outside brackets and initializers. In the example it runs
  // through static, inline, std and map to a, which the comma after the closing brace then adds to
  // the names.
  std::string word, lastWord;
  int depth = 0;
  bool isInInitializer = false, isInText = false;
  for (std::size_t i = 0; i < declaration.size(); ++i) {
    const char c = declaration[i];
    // Looks at the character before, so a declaration must not begin with a quote.
    if (c == '"' && declaration[i - 1] != '\\') isInText = !isInText;
    if (isInText) continue;
    if (depth == 0 && !isInInitializer && (std::isalnum(static_cast<unsigned char>(c)) || c == '_')) {
      word += c;
      continue;
    }
    if (!word.empty()) lastWord = std::exchange(word, {});
    // Inside an initializer `<` and `>` may be operators, so they count as brackets only before
    // the "=".
    if (c == '(' || c == '{' || c == '[' || (c == '<' && !isInInitializer)) ++depth;
    if (c == ')' || c == '}' || c == ']' || (c == '>' && !isInInitializer)) --depth;
    // Commas and semicolons within brackets separate arguments or values, not names.
    if (depth > 0) continue;
    if (c == '=') isInInitializer = true;
    if (c == ',' || c == ';') {
      names.push_back(lastWord);
      isInInitializer = false;
    }
    // Whatever follows the first semicolon outside brackets is ignored, so callers may pass more
    // text than one declaration.
    if (c == ';') break;
  }
  return names;
}

// The mutable static fields of a class, but for function pointers and those marked with the comment `exemption`.
Lines StaticFieldsOf(const std::string& className, std::string_view exemption) {
  // Needs the opening brace on the line of the class name and no semicolon before it, which rules
  // out forward declarations. The plain search in `isHead` spares most lines the slower regex.
  const std::regex head("(class|struct) " + className + "( [^;]*)?\\{.*");
  const auto isHead = [&](const std::string& line) {
    return line.find(className) != line.npos && std::regex_match(line, head);
  };
  for (const auto& [file, lines] : Sources()) {
    auto line = std::find_if(lines.begin(), lines.end(), isHead);
    if (line == lines.end()) continue;
    Lines fields;
    // Relies on the formatting of the sources: the class ends at a "};" in the first column, and
    // its fields are indented by exactly two spaces, so those of nested classes are passed over.
    for (; line != lines.end() && !line->starts_with("};"); ++line) {
      if (!line->starts_with("  static inline ") || line->starts_with("  static inline const ")) continue;
      if (line->find(exemption) != line->npos || line->find(" (*") != line->npos) continue;
      std::string declaration;
      // An initializer may span lines, so up to 40 are joined, each without its trailing comment.
      // `DeclaredNames` stops at the end of the declaration.
      for (auto part = line; part != lines.end() && part < line + 40; ++part)
        declaration += part->substr(0, part->find("  //")) + ' ';
      // Raw strings hold quotes that do not end them.
      for (std::size_t at; (at = declaration.find("R\"(")) != declaration.npos;)
        declaration.erase(at, std::min(declaration.find(")\"", at), declaration.size()) + 2 - at);
      for (std::string& name : DeclaredNames(declaration)) fields.push_back(std::move(name));
    }
    return fields;
  }
  // A class that is not found must fail the test; an empty list alone would look like a class
  // without fields.
  ADD_FAILURE() << "The definition of " << className << " was not found";
  return {};
}

TEST(SourceTest, DeclarationsAreParsed) {
  // "d" is not expected, because reading stops at the first semicolon that is outside the text and
  // the brackets.
  EXPECT_THAT(DeclaredNames(R"(static inline std::map<int, int> a = {{1, 2}}, b{}, c = f("x;,", 1); int d;)"),
              testing::ElementsAre("a", "b", "c"));
  EXPECT_THAT(StaticFieldsOf("GlobalSaveData", "// not saved"), testing::Contains("_playerGold"));
}

TEST(SourceTest, EveryFieldOfASaveClassIsDescribed) {
  for (const SaveClassRecord& record : SaveClasses::All()) {
    // Compares the names described at run time with those in the source text. Only fields missing
    // from the description are reported, not the reverse.
    std::set<std::string> described;
    for (const Engine::RecordMember& member : record.Fields().Members) described.insert(member.Name);
    for (const std::string& field : StaticFieldsOf(record.Name, "// not saved"))
      EXPECT_TRUE(described.contains(field))
          << record.Name << "::" << field << " is never saved. Describe it, or mark it with \"// not saved\".";
  }
}

TEST(SourceTest, EveryFieldOfARemoteSettingClassIsDescribed) {
  for (const RemoteConfigClassRecord& record : RemoteConfigClasses::All()) {
    std::set<std::string> described;
    for (const RemoteField& field : record.Fields()) described.insert(field.Name);
    for (const std::string& field : StaticFieldsOf(record.Name, "// not remote"))
      EXPECT_TRUE(described.contains(field))
          << record.Name << "::" << field << " is no remote key. Describe it, or mark it with \"// not remote\".";
  }
}

}  // namespace
