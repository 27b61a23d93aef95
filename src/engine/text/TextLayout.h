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

// The font, size, alignment and spacing of a text. Lengths are in canvas or world units.
struct TextStyle {
  Font font;
  float size = 40;
  bool hasAutoSize = false;  // uses the largest size that fits, from `smallestSize` to `size`; less if it is too wide
  float smallestSize = 10;
  TextAlign align = TextAlign::Center;
  VerticalAlign verticalAlign = VerticalAlign::Middle;
  bool wraps = true;
  bool hasMarkup = true;       // turn it off for text that players wrote
  float characterSpacing = 0;  // between characters, in hundredths of the size
  float lineSpacing = 1;       // times the normal line height
  float slope = 0;             // lines rise to the right by this many degrees
  bool operator==(const TextStyle&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextStyle, (),
                      (font, size, hasAutoSize, smallestSize, align, verticalAlign, wraps, hasMarkup, characterSpacing,
                       lineSpacing, slope))

// The style that markup tags give to a character: "<color=#fccd02>90%</color>", "<b>", "<i>", "<size=30>",
// "<size=80%>", "<link=rules>". "<br>" starts a new line.
struct TextMarks {
  bool isBold = false, isItalic = false, hasColor = false;
  float scale = 1;
  Color color;
  int link = -1;
  bool operator==(const TextMarks&) const = default;
};

// Computes the position of each character of a text. It needs no GPU, so sizes are the same in a headless game.
class TextLayout {
 public:
  struct Glyph {
    const FontFile* file;
    std::uint32_t id;
    Vec2 offset;              // from its character's position, in ems
    std::uint8_t bolder = 0;  // extra stroke width on each side, in hundredths of an em
  };
  struct Character {
    int firstGlyph = 0, glyphCount = 0;
    int marks = 0;  // index into Marks()
    int line = 0;
    float width = 0;  // in ems
    Vec2 place;       // its left end on the baseline
    char32_t letter = 0;
    std::uint8_t level = 0;  // bidi level; odd means right to left
    bool isVisible = true;   // false for whitespace
    bool canEndLine = false;
  };
  struct Line {
    int first = 0, count = 0, visibleCount = 0;
    float width = 0, scale = 1;
  };

  // Parses and shapes a text. The result does not depend on the size or the rectangle.
  void Read(std::string_view text, const TextStyle& style);
  // Breaks the lines and positions every character within the rectangle.
  void Arrange(const Rect& room, const TextStyle& style);

  // Returns the size that the text needs: without wrapping, or wrapped to a width.
  Vec2 Measure(const TextStyle& style, float width = 1e9f);

  const std::vector<Character>& Characters() const { return _characters; }
  const std::vector<Glyph>& Glyphs() const { return _glyphs; }
  const std::vector<TextMarks>& Marks() const { return _marks; }
  const std::vector<Line>& Lines() const { return _lines; }
  float Size() const { return _size; }  // the font size after automatic sizing
  Vec2 Extent() const { return _extent; }
  float CapitalHeight() const { return _capitalHeight; }

  // Returns the id of the link at a point, or an empty string.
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
  void Shape(std::size_t first, std::size_t last, bool isRightToLeft);
  void FindLineEnds();
  // Returns false if a word had to be split.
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
  bool _hasRightToLeft = false;
};

}  // namespace Engine
