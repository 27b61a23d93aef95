/*
 * Turns a text into positioned characters in two stages. Read splits it into letters and
 * characters, chooses a font file for each letter and shapes runs of like letters into glyphs,
 * with widths in ems. Arrange and Measure then break those characters into lines through
 * BreakLines, but only Arrange sets the font size and the places. As BreakLines overwrites the
 * lines and the extent, a Measure after an Arrange leaves lines that may not match the places
 * until Arrange runs again.
 */
#include "engine/text/TextLayout.h"

#include <fribidi.h>
#include <glib.h>

#include "engine/text/Characters.h"
#include "engine/text/FontFile.h"
#include "engine/text/Markup.h"

namespace Engine {

namespace {
constexpr float NormalLineHeight = 1.15f;

// Control characters count as blank too, as do format characters such as the zero-width joiner.
// Their characters become invisible.
bool IsBlank(char32_t letter) {
  if (letter < 0x80) return letter <= ' ';
  return g_unichar_isspace(letter) || g_unichar_type(letter) == G_UNICODE_FORMAT;
}

// Whether a line may end between two letters.
bool CanEndBetween(char32_t letter, char32_t next) {
  // Of several spaces only the last one allows a break, so they all stay at the end of the line.
  if (letter == ' ') return next != ' ';
  // A hyphen allows a break in "well-known" but not in "10-20" or "-5".
  if (letter < 0x80 && next < 0x80) return letter == '-' && g_ascii_isalpha(static_cast<gchar>(next));
  const GUnicodeBreakType before = g_unichar_break_type(letter), after = g_unichar_break_type(next);
  if (before == G_UNICODE_BREAK_ZERO_WIDTH_SPACE ||
      (g_unichar_isspace(letter) && before != G_UNICODE_BREAK_NON_BREAKING_GLUE))
    return true;
  const auto isIdeograph = [](GUnicodeBreakType type) {
    return type == G_UNICODE_BREAK_IDEOGRAPHIC || type == G_UNICODE_BREAK_HANGUL_LV_SYLLABLE ||
           type == G_UNICODE_BREAK_HANGUL_LVT_SYLLABLE || type == G_UNICODE_BREAK_CONDITIONAL_JAPANESE_STARTER;
  };
  // Without an ideograph or Hangul syllable on either side there is no break, which keeps words
  // with accented or Cyrillic letters whole.
  if (!isIdeograph(before) && !isIdeograph(after)) return false;
  switch (after) {  // these never begin a line
    case G_UNICODE_BREAK_CLOSE_PUNCTUATION:
    case G_UNICODE_BREAK_CLOSE_PARANTHESIS:
    case G_UNICODE_BREAK_EXCLAMATION:
    case G_UNICODE_BREAK_INFIX_SEPARATOR:
    case G_UNICODE_BREAK_NON_STARTER:
    case G_UNICODE_BREAK_QUOTATION:
    case G_UNICODE_BREAK_POSTFIX:
    case G_UNICODE_BREAK_NON_BREAKING_GLUE: return false;
    default: break;
  }
  return before != G_UNICODE_BREAK_OPEN_PUNCTUATION && before != G_UNICODE_BREAK_QUOTATION &&
         before != G_UNICODE_BREAK_PREFIX && before != G_UNICODE_BREAK_NON_BREAKING_GLUE;
}

bool IsRightToLeft(char32_t letter) {
  if (letter < 0x590) return false;
  const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), letter);
  return hb_script_get_horizontal_direction(script) == HB_DIRECTION_RTL;
}
}  // namespace

void TextLayout::Read(std::string_view text, const TextStyle& style) {
  _letters.clear();
  _characters.clear();
  _glyphs.clear();
  _lines.clear();
  _hasRightToLeft = false;
  _capitalHeight = style.font.File().CapitalHeight();
  ReadMarkup(text, style);
  ChooseFiles(style);
  _levels.assign(_letters.size(), 0);
  for (std::size_t first = 0; first < _letters.size();) {
    std::size_t end = first;
    while (end < _letters.size() && _letters[end].code != '\n') ++end;
    ShapeLine(first, end);
    if (end < _letters.size()) _characters[_letters[end].character].firstGlyph = static_cast<int>(_glyphs.size());
    first = end + 1;
  }
  FindLineEnds();
}

void TextLayout::ChooseFiles(const TextStyle& style) {
  constexpr std::uint8_t Bolder = 3;
  for (std::size_t i = 0; i < _letters.size(); ++i) {
    Letter& letter = _letters[i];
    const bool isBold = _marks[_characters[letter.character].marks].isBold;
    const Font font = isBold ? style.font.Bold() : style.font;
    const Letter* last = i > 0 && _letters[i - 1].character == letter.character ? &_letters[i - 1] : nullptr;
    // A character keeps one file where it can, because ShapeLine starts a new run at each change
    // of file, and a combining mark would then be shaped apart from its base letter.
    const bool staysWithLast =
        last && (IsBlank(letter.code) || last->file->Has(letter.code) || g_unichar_ismark(letter.code));
    letter.file = staysWithLast ? last->file : &font.FileFor(letter.code);
    // Where Bold() gives back the same font, a thicker stroke stands in for it. The weight gap
    // below adds whole steps of 200: 700 against 400 adds 1, as the fraction of 1.5 is dropped.
    letter.bolder = isBold && font == style.font ? Bolder : 0;
    // Letters from a thinner fallback font are made bolder to match. Symbols and emoji are left as they are.
    if (letter.file != &font.File() && g_unichar_isalpha(letter.code))
      letter.bolder += static_cast<std::uint8_t>(std::max(font.File().Weight() - letter.file->Weight(), 0.0f) / 200);
  }
}

void TextLayout::ReadMarkup(std::string_view text, const TextStyle& style) {
  Markup markup(_marks, _links, style.size);
  CharacterStarts starts;
  for (std::size_t at = 0; at < text.size();) {
    if (text[at] == '<' && style.hasMarkup) {
      if (text.substr(at).starts_with("<br>")) {
        at += 4;
        starts = {};
        AddLetter('\n', markup.Current(), true);
        continue;
      }
      if (markup.Take(text, at)) continue;
    }
    const char32_t code = ReadLetter(text, at);
    if (code == '\r') continue;
    AddLetter(code, markup.Current(), starts.IsStart(code));
  }
}

void TextLayout::AddLetter(char32_t code, int marks, bool isStart) {
  if (isStart || _characters.empty()) {
    Character character;
    character.letter = code;
    character.marks = marks;
    character.isVisible = !IsBlank(code);
    _characters.push_back(character);
  }
  const bool isSkinTone = !isStart && code >= 0x1F3FB && code <= 0x1F3FF;  // has no outline of its own
  if (!isSkinTone) _letters.push_back({code, static_cast<int>(_characters.size()) - 1, nullptr, 0});
  _hasRightToLeft = _hasRightToLeft || IsRightToLeft(code);
}

void TextLayout::ShapeLine(std::size_t first, std::size_t last) {
  if (first == last) return;
  if (_hasRightToLeft) {
    const auto count = static_cast<FriBidiStrIndex>(last - first);
    std::vector<FriBidiChar> codes(last - first);
    for (std::size_t i = first; i < last; ++i) codes[i - first] = _letters[i].code;
    std::vector<FriBidiCharType> types(codes.size());
    std::vector<FriBidiBracketType> brackets(codes.size());
    std::vector<FriBidiLevel> levels(codes.size());
    fribidi_get_bidi_types(codes.data(), count, types.data());
    fribidi_get_bracket_types(codes.data(), count, types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_ON;
    // The result is 0 on failure; the levels then stay 0 and the letters are shaped from left to
    // right.
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data()) > 0)
      for (std::size_t i = first; i < last; ++i) {
        _levels[i] = static_cast<std::uint8_t>(levels[i - first]);
        _characters[_letters[i].character].level = _levels[i];
      }
  }
  // A run ends where the file, stroke, level or marks change. With one change at letter 2 of 5,
  // the loop below calls Shape(0, 2) and Shape(2, 5).
  const auto isLikeLast = [&](std::size_t i) {
    const Letter &a = _letters[i - 1], &b = _letters[i];
    return a.file == b.file && a.bolder == b.bolder && _levels[i - 1] == _levels[i] &&
           (a.character == b.character || _characters[a.character].marks == _characters[b.character].marks);
  };
  for (std::size_t begin = first, i = first + 1; i <= last; ++i)
    if (i == last || !isLikeLast(i)) {
      Shape(begin, i, _levels[begin] % 2 == 1);
      begin = i;
    }
}

void TextLayout::Shape(std::size_t first, std::size_t last, bool isRightToLeft) {
  // Ligatures are turned off, because their letters could not be spaced or animated separately.
  static constexpr hb_feature_t NoLigatures[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u},
                                                 {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u}};
  // One buffer serves all layouts and calls, so two threads must not shape at once.
  static hb_buffer_t* const buffer = hb_buffer_create();
  const FontFile& file = *_letters[first].file;
  const std::uint8_t bolder = _letters[first].bolder;
  hb_buffer_clear_contents(buffer);
  // The cluster value is the letter's index in _letters; characterOf uses it to lead each glyph
  // back to its character.
  for (std::size_t i = first; i < last; ++i) hb_buffer_add(buffer, _letters[i].code, static_cast<unsigned>(i));
  hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  hb_buffer_set_direction(buffer, isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(file.Shaping(), buffer, NoLigatures, 2);

  unsigned count = 0;
  const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  const auto characterOf = [&](unsigned i) { return _letters[glyphs[i].cluster].character; };
  const auto take = [&](unsigned begin, unsigned end) {
    Character& character = _characters[characterOf(begin)];
    if (character.glyphCount == 0) character.firstGlyph = static_cast<int>(_glyphs.size());
    for (unsigned i = begin; i < end; ++i) {
      const hb_glyph_position_t& place = places[i];
      const Vec2 offset(static_cast<float>(place.x_offset), static_cast<float>(place.y_offset));
      // A bolder glyph is wider by its extra stroke: bolder 3 adds 0.03 em, and the glyph moves
      // right by half of it, 0.015, to stay centred. Marks without an advance get none, so that
      // they stay over their letter.
      const float gain = place.x_advance > 0 ? bolder / 100.0f : 0;
      _glyphs.push_back(
          {&file, glyphs[i].codepoint, Vec2(character.width + gain / 2, 0) + offset * file.Unit(), bolder});
      character.width += static_cast<float>(place.x_advance) * file.Unit() + gain;
      ++character.glyphCount;
    }
  };
  // Glyphs are stored in reading order.
  if (isRightToLeft) {
    // HarfBuzz returns right-to-left glyphs in visual order, from the left, so the characters are
    // taken from the end. The glyphs within one character keep their order, because each offset
    // builds on the width so far.
    for (unsigned end = count; end > 0;) {
      unsigned begin = end - 1;
      while (begin > 0 && characterOf(begin - 1) == characterOf(end - 1)) --begin;
      take(begin, end);
      end = begin;
    }
  } else {
    for (unsigned begin = 0; begin < count;) {
      unsigned end = begin + 1;
      while (end < count && characterOf(end) == characterOf(begin)) ++end;
      take(begin, end);
      begin = end;
    }
  }
}

void TextLayout::FindLineEnds() {
  for (std::size_t i = 1; i < _letters.size(); ++i)
    if (_letters[i].character != _letters[i - 1].character)
      _characters[_letters[i - 1].character].canEndLine = CanEndBetween(_letters[i - 1].code, _letters[i].code);
}

// In ems of the unscaled size: width 0.5 with spacing 10 and scale 2 gives (0.5 + 0.1) * 2 = 1.2,
// or 48 units at size 40.
float TextLayout::Advance(const Character& character, const TextStyle& style) const {
  return (character.width + style.characterSpacing / 100) * _marks[character.marks].scale;
}

float TextLayout::LineHeight(const Line& line, const TextStyle& style) const {
  return line.scale * style.lineSpacing * NormalLineHeight;
}

bool TextLayout::BreakLines(float size, float width, const TextStyle& style) {
  // Widths are compared in ems: 200 units at size 40 make room for 5. The small surplus keeps
  // rounding from wrapping a text that is given exactly its measured width.
  const float room = style.wraps ? width / size + 1e-4f : 1e9f;
  bool isWhole = true;
  _lines.clear();
  _extent = {};
  const auto end = [&](int first, int last) {
    Line line{first, last - first};
    float reached = 0;
    for (int i = first; i < last; ++i) {
      Character& character = _characters[i];
      character.line = static_cast<int>(_lines.size());
      reached += Advance(character, style);
      if (!character.isVisible) continue;
      ++line.visibleCount;
      // Set only at visible characters, so trailing blanks and the last spacing do not count.
      line.width = reached - style.characterSpacing / 100 * _marks[character.marks].scale;
    }
    line.scale = last > first ? 0 : 1;
    for (int i = first; i < last; ++i) line.scale = std::max(line.scale, _marks[_characters[i].marks].scale);
    _lines.push_back(line);
    _extent = {std::max(_extent.x, line.width * size), _extent.y + LineHeight(line, style) * size};
  };

  const int count = static_cast<int>(_characters.size());
  int first = 0, lastEnd = 0;  // lastEnd is the index after the last break opportunity
  float reached = 0;
  for (int i = 0; i < count; ++i) {
    const Character& character = _characters[i];
    if (character.letter == '\n') {
      end(first, i + 1);
      first = lastEnd = i + 1, reached = 0;
      continue;
    }
    // Blanks never force a break. The check i > first leaves at least one character on a broken
    // line, so the loop ends even in a room of no width.
    if (character.isVisible && i > first && reached + character.width * _marks[character.marks].scale > room) {
      isWhole = isWhole && lastEnd > first;
      const int next = lastEnd > first ? lastEnd : i;
      end(first, next);
      first = lastEnd = next, reached = 0;
      // Goes back to the start of the new line to count its characters again. With "ab cd", widths
      // of 1 and room for 4, 'd' does not fit; the line ends after the space and reading resumes
      // at 'c'.
      i = next - 1;
      continue;
    }
    reached += Advance(character, style);
    if (character.canEndLine) lastEnd = i + 1;
  }
  // A closing newline adds an empty last line; an empty text has no lines at all.
  if (first < count || (count > 0 && _characters.back().letter == '\n')) end(first, count);
  return isWhole;
}

Vec2 TextLayout::Measure(const TextStyle& style, float width) {
  BreakLines(style.size, width, style);
  return _extent;
}

void TextLayout::Arrange(const Rect& room, const TextStyle& style) {
  // Also false when a word had to be split, so automatic sizing prefers smaller text to broken
  // words.
  const auto fits = [&](float size) {
    return BreakLines(size, room.width, style) && _extent.x <= room.width + 0.01f && _extent.y <= room.height + 0.01f;
  };
  _size = style.size;
  if (!fits(_size) && style.hasAutoSize) {
    float low = std::min(style.smallestSize, _size), high = _size;
    // Eight halvings narrow a range of 10 to 40 down to about 0.12. If nothing fits, low stays at
    // its starting value.
    for (int i = 0; i < 8; ++i) {
      const float middle = (low + high) / 2;
      (fits(middle) ? low : high) = middle;
    }
    _size = low;
    // The last size tried may not be the one chosen, so the lines are broken again.
    BreakLines(_size, room.width, style);
    if (_extent.x > room.width && room.width > 0) {  // a name in very wide letters must not cover what lies beside it
      _size *= room.width / _extent.x;
      BreakLines(_size, room.width, style);
    }
  }

  // The y axis points up, so lines are placed downwards from the top. With Middle, text higher
  // than the room sticks out equally above and below.
  float top = room.y + room.height;
  if (style.verticalAlign == VerticalAlign::Middle) top -= (room.height - _extent.y) / 2;
  if (style.verticalAlign == VerticalAlign::Bottom) top = room.y + _extent.y;
  for (const Line& line : _lines) {
    const float height = LineHeight(line, style) * _size;
    float left = room.x;
    if (style.align == TextAlign::Center) left += (room.width - line.width * _size) / 2;
    if (style.align == TextAlign::Right) left += room.width - line.width * _size;
    // Capitals are centred vertically in their line, so that a word on a button looks centred.
    PlaceLine(line, {left, top - height / 2 - _capitalHeight * line.scale * _size / 2}, style);
    top -= height;
  }
  if (style.slope != 0) {
    const float climb = std::tan(style.slope * DegreesToRadians), middle = room.Center().x;
    for (Character& character : _characters) character.place.y += (character.place.x - middle) * climb;
  }
}

void TextLayout::PlaceLine(const Line& line, Vec2 start, const TextStyle& style) {
  const auto place = [&](Character& character) {
    character.place = start;
    start.x += Advance(character, style) * _size;
  };
  if (!_hasRightToLeft) {
    for (int i = line.first; i < line.first + line.count; ++i) place(_characters[i]);
    return;
  }
  // Bidi reordering: leave out trailing whitespace, then reverse the runs of each level, from the deepest level up.
  int count = line.count;
  while (count > 0 && !_characters[line.first + count - 1].isVisible) --count;
  std::vector<int> order(count);
  int deepest = 0;
  for (int i = 0; i < count; ++i)
    order[i] = line.first + i, deepest = std::max<int>(deepest, _characters[order[i]].level);
  // Levels 0 1 1 2 2 0 start in order 0 1 2 3 4 5. Level 2 gives 0 1 2 4 3 5 and level 1 gives 0 3
  // 4 2 1 5, so the inner left-to-right run 3 4 reads forwards again.
  for (int level = deepest; level > 0; --level)
    for (int begin = 0; begin < count; ++begin) {
      int end = begin;
      while (end < count && _characters[order[end]].level >= level) ++end;
      std::reverse(order.begin() + begin, order.begin() + end);
      begin = std::max(begin, end - 1);
    }
  for (const int i : order) place(_characters[i]);
  // Trailing blanks go to the right of the rest, because line.width, by which the line was
  // aligned, does not count them.
  for (int i = line.first + count; i < line.first + line.count; ++i) place(_characters[i]);
}

// Needs the places and size from Arrange. The box of a character is one normal line high: at size
// 40 and capital height 0.7 it reaches 9 units below the baseline and 37 above.
const std::string& TextLayout::LinkAt(Vec2 point) const {
  static const std::string none;
  // Also needed after ClearLinks, when marks still hold indices into the emptied list.
  if (_links.empty()) return none;
  for (const Character& character : _characters) {
    const TextMarks& marks = _marks[character.marks];
    const float size = _size * marks.scale;
    const Vec2 from = point - character.place;
    const float below = (NormalLineHeight - _capitalHeight) / 2 * size;
    if (marks.link >= 0 && from.x >= 0 && from.x <= character.width * size && from.y >= -below &&
        from.y <= NormalLineHeight * size - below)
      return _links[marks.link];
  }
  return none;
}

}  // namespace Engine
