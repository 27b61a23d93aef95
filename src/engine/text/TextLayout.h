#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"
#include "engine/text/Font.h"

namespace Engine {

class FontFile;

enum class TextAlign : std::uint8_t { Left, Center, Right };
enum class VerticalAlign : std::uint8_t { Top, Middle, Bottom };
BOOST_DESCRIBE_ENUM(TextAlign, Left, Center, Right)
BOOST_DESCRIBE_ENUM(VerticalAlign, Top, Middle, Bottom)

// How a text is set. Lengths are units of what it stands on.
struct TextStyle {
  Font font;
  float size = 40;
  bool hasAutoSize = false;  // as large as fits, from `smallestSize` to `size`
  float smallestSize = 10;
  TextAlign align = TextAlign::Center;
  VerticalAlign verticalAlign = VerticalAlign::Middle;
  bool wraps = true;
  bool hasMarkup = true;       // off for what players wrote
  float characterSpacing = 0;  // between characters, in hundredths of the size
  float lineSpacing = 1;       // times the usual height of a line
  float slope = 0;             // lines climb to the right by these degrees
  bool operator==(const TextStyle&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextStyle, (),
                      (font, size, hasAutoSize, smallestSize, align, verticalAlign, wraps, hasMarkup, characterSpacing,
                       lineSpacing, slope))

// What marks within the text change: "<color=#fccd02>90%</color>", "<b>", "<i>", "<size=30>", "<size=80%>",
// "<link=rules>", and "<br>" for a new line.
struct TextMarks {
  bool isBold = false, isItalic = false, hasColor = false;
  float scale = 1;
  Color color;
  int link = -1;
  bool operator==(const TextMarks&) const = default;
};

// Finds out where each character of a text goes. It needs no device: sizes are the same with and without a window.
class TextLayout {
 public:
  struct Glyph {
    const FontFile* file;
    std::uint32_t id;
    Vec2 offset;              // from the place of its character, in parts of its size
    std::uint8_t bolder = 0;  // how much the strokes gain on each side, in hundredths of the size
  };
  struct Character {
    int firstGlyph = 0, glyphCount = 0;
    int marks = 0;  // index into Marks()
    int line = 0;
    float width = 0;  // in parts of its size
    Vec2 place;       // its left end on the line that letters stand on
    char32_t letter = 0;
    std::uint8_t level = 0;  // odd: runs from right to left
    bool isVisible = true;   // no blank
    bool canEndLine = false;
  };
  struct Line {
    int first = 0, count = 0, visibleCount = 0;
    float width = 0, scale = 1;
  };

  // Takes a text apart; does not depend on the size or the place.
  void Read(std::string_view text, const TextStyle& style);
  // Gives every character its place within the room.
  void Arrange(const Rect& room, const TextStyle& style);

  // How much room it would like: in one line for each line of the text, or within a width.
  Vec2 Measure(const TextStyle& style, float width = 1e9f);

  const std::vector<Character>& Characters() const { return _characters; }
  const std::vector<Glyph>& Glyphs() const { return _glyphs; }
  const std::vector<TextMarks>& Marks() const { return _marks; }
  const std::vector<Line>& Lines() const { return _lines; }
  float Size() const { return _size; }  // of the letters, after automatic sizing
  Vec2 Extent() const { return _extent; }
  float CapitalHeight() const { return _capitalHeight; }

  // The id of the link at a point; empty when there is none.
  const std::string& LinkAt(Vec2 point) const;
  void ClearLinks() { _links.clear(); }

 private:
  struct Letter {
    char32_t code;
    int character;
    const FontFile* file;
    std::uint8_t bolder;
  };

  void ReadMarkup(std::string_view text, const TextStyle& style);
  void ChooseFiles(const TextStyle& style);
  void AddLetter(char32_t code, int marks, bool isStart);
  void ShapeLine(std::size_t first, std::size_t last);
  void Shape(std::size_t first, std::size_t last, bool isLeftward);
  void FindLineEnds();
  // False when a word had to be cut.
  bool BreakLines(float size, float width, const TextStyle& style);
  void PlaceLine(const Line& line, Vec2 start, const TextStyle& style);
  float Advance(const Character& character, const TextStyle& style) const;
  float LineHeight(const Line& line, const TextStyle& style) const;

  std::vector<Letter> _letters;
  std::vector<Character> _characters;
  std::vector<Glyph> _glyphs;
  std::vector<TextMarks> _marks;
  std::vector<std::string> _links;
  std::vector<Line> _lines;
  std::vector<std::uint8_t> _levels;
  float _size = 0, _capitalHeight = 0.7f;
  Vec2 _extent;
  bool _hasLeftward = false;
};

}  // namespace Engine
