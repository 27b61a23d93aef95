/*
 * Cuts a UTF-8 text to the part typed so far, or fills the rest with random capitals. Both
 * functions first turn the part into a number of units through Reached, then walk the text with
 * TakePiece, which removes each piece from the view it is given. Tags weigh nothing in that count.
 */
#include "engine/tween/Typing.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

// One token of a text: a character or a whole tag.
struct Piece {
  std::string_view Text;
  bool IsTag = false;

  // A character of four bytes in UTF-8 takes two units in UTF-16.
  int Units() const { return IsTag ? 0 : Text.size() == 4 ? 2 : 1; }
  bool Closes() const { return IsTag && Text[1] == '/'; }
  bool StandsAlone() const { return IsTag && (Text == "<br>" || Text[Text.size() - 2] == '/'); }
};

// A stray continuation byte counts as one, so broken text still moves forward.
std::size_t BytesOf(char first) {
  const auto c = static_cast<unsigned char>(first);
  return c < 0xC0 ? 1 : c < 0xE0 ? 2 : c < 0xF0 ? 3 : 4;
}

// The text must not be empty. A character cut off at the end gives just the bytes that are left.
Piece TakePiece(std::string_view& text, bool hasMarkup) {
  Piece piece;
  std::size_t size = std::min(BytesOf(text[0]), text.size());
  const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
  // "a < b" is not a tag.
  if (hasMarkup && text[0] == '<' && text.size() > 2 && (isLetter(text[1]) || text[1] == '/')) {
    // A second '<' before any '>' rules out a tag: in "<b <i>" only "<i>" is one.
    const std::size_t end = text.find_first_of("<>", 1);
    if (end != std::string_view::npos && text[end] == '>') {
      size = end + 1;
      piece.IsTag = true;
    }
  }
  piece.Text = text.substr(0, size);
  text.remove_prefix(size);
  return piece;
}

int VisibleUnits(std::string_view text, bool hasMarkup) {
  int units = 0;
  while (!text.empty()) units += TakePiece(text, hasMarkup).Units();
  return units;
}

int Reached(std::string_view text, float part, bool hasMarkup) {
  const auto all = static_cast<float>(VisibleUnits(text, hasMarkup));
  // The small addend keeps a product such as 28.9999 from being cut to 28.
  return static_cast<int>(std::clamp(part, 0.0f, 1.0f) * all + 0.001f);
}

}  // namespace

// Tags count as plain characters here: "<b>a</b>" has 8 units.
int CountUnits(std::string_view text) { return VisibleUnits(text, false); }

std::string TypedText(std::string_view text, float part, bool hasMarkup) {
  const int reached = Reached(text, part, hasMarkup);
  std::string typed;
  typed.reserve(text.size());
  int units = 0, leftOut = 0;  // leftOut counts tags opened beyond the end, whose closing tags are omitted too
  while (!text.empty()) {
    const Piece piece = TakePiece(text, hasMarkup);
    units += piece.Units();
    // With 1 unit reached, "<b>ab</b>c" gives "<b>a</b>": the closing tag is kept because its
    // opening tag was typed.
    if (units <= reached)
      typed += piece.Text;
    else if (piece.Closes() && leftOut > 0)
      --leftOut;
    else if (piece.Closes())
      typed += piece.Text;
    else if (piece.IsTag && !piece.StandsAlone())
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
    const Piece piece = TakePiece(text, hasMarkup);
    units += piece.Units();
    // Blanks stay, so words and lines keep their places.
    const bool isBlank = piece.Text == " " || piece.Text == "\n";
    if (piece.IsTag || isBlank || units <= reached)
      mixed += piece.Text;
    else
      mixed += static_cast<char>('A' + random.Range(0, 26));
  }
  return mixed;
}

}  // namespace Engine
