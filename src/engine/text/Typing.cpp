/*
 * Builds the in-between states of a text that is being typed. TypedText and ScrambledText both
 * take it apart with TakeToken into letters and whole tags, so a tag is never cut in half. Reached
 * turns a part from 0 to 1 into a number of units, of which tags have none. Beyond that number,
 * TypedText leaves letters out, while ScrambledText puts random capitals in place of all but
 * spaces and newlines.
 */
#include "engine/text/Typing.h"

#include <algorithm>

#include "engine/text/Characters.h"

namespace Engine {

namespace {

// One token of a text: a character or a whole tag.
struct Token {
  std::string_view Text;
  bool IsTag = false;

  int Units() const { return IsTag ? 0 : CountUnits(Text); }
  // The shortest tag has three characters, so the indices here and in StandsAlone exist.
  bool Closes() const { return IsTag && Text[1] == '/'; }
  bool StandsAlone() const { return IsTag && (Text == "<br>" || Text[Text.size() - 2] == '/'); }
};

Token TakeToken(std::string_view& text, bool hasMarkup) {
  Token token;
  std::size_t size = 0;
  ReadLetter(text, size);
  const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
  // "a < b" is not a tag.
  if (hasMarkup && text[0] == '<' && text.size() > 2 && (isLetter(text[1]) || text[1] == '/')) {
    // Another opening bracket before the closing one means that the first was plain text.
    const std::size_t end = text.find_first_of("<>", 1);
    if (end != std::string_view::npos && text[end] == '>') {
      size = end + 1;
      token.IsTag = true;
    }
  }
  token.Text = text.substr(0, size);
  text.remove_prefix(size);
  return token;
}

int VisibleUnits(std::string_view text, bool hasMarkup) {
  int units = 0;
  while (!text.empty()) units += TakeToken(text, hasMarkup).Units();
  return units;
}

int Reached(std::string_view text, float part, bool hasMarkup) {
  const auto all = static_cast<float>(VisibleUnits(text, hasMarkup));
  // The small surplus keeps rounding from losing a unit when the product should be whole.
  return static_cast<int>(std::clamp(part, 0.0f, 1.0f) * all + 0.001f);
}

}  // namespace

// A closing tag beyond the end is kept only if its opening tag was. In a text of 4 units with the
// last 2 in bold, 3 units keep both tags and 1 unit keeps neither.
std::string TypedText(std::string_view text, float part, bool hasMarkup) {
  const int reached = Reached(text, part, hasMarkup);
  std::string typed;
  typed.reserve(text.size());
  int units = 0, leftOut = 0;  // leftOut counts tags opened beyond the end, whose closing tags are omitted too
  while (!text.empty()) {
    const Token token = TakeToken(text, hasMarkup);
    units += token.Units();
    if (units <= reached)
      typed += token.Text;
    else if (token.Closes() && leftOut > 0)
      --leftOut;
    else if (token.Closes())
      typed += token.Text;
    else if (token.IsTag && !token.StandsAlone())
      ++leftOut;
  }
  return typed;
}

std::string ScrambledText(std::string_view text, float part, bool hasMarkup, RandomSource& random) {
  const int reached = Reached(text, part, hasMarkup);
  std::string mixed;
  mixed.reserve(text.size());
  int units = 0;
  while (!text.empty()) {
    const Token token = TakeToken(text, hasMarkup);
    units += token.Units();
    const bool isBlank = token.Text == " " || token.Text == "\n";
    if (token.IsTag || isBlank || units <= reached)
      mixed += token.Text;
    else
      mixed += static_cast<char>('A' + random.Range(0, 26));
  }
  return mixed;
}

}  // namespace Engine
