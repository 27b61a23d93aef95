/*
 * Decodes UTF-8 into code points, groups these into visible characters, and builds measuring,
 * cutting and case conversion on top. CharacterStarts remembers what came before, so it needs the
 * code points in order and a new object for each text. The splitting functions return views into
 * the text they were given.
 */
#include "engine/text/Characters.h"

#include <glib.h>

#include <algorithm>

namespace Engine {

// There must be a byte at `at`.
char32_t ReadLetter(std::string_view text, std::size_t& at) {
  const auto first = static_cast<unsigned char>(text[at++]);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
  if (more == 0 || first > 0xF4) return 0xFFFD;
  // The mask keeps the payload of the first byte. For E2 82 AC, more is 2 and the mask 0x0F, so
  // the letter grows from 0x2 over 0x82 to 0x20AC, the euro sign.
  char32_t letter = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    // The unfitting byte is not consumed, so the next call reads it as a new beginning.
    if (at == text.size() || (text[at] & 0xC0) != 0x80) return 0xFFFD;
    letter = letter << 6 | (text[at++] & 0x3F);
  }
  // The least value for each length rejects overlong forms: E0 80 80 would decode to 0, below
  // 0x800.
  constexpr char32_t Least[] = {0, 0x80, 0x800, 0x10000};
  const bool isValid = letter >= Least[more] && letter <= 0x10FFFF && (letter < 0xD800 || letter > 0xDFFF);
  return isValid ? letter : 0xFFFD;
}

void AppendLetter(std::string& text, char32_t letter) {
  char bytes[6];
  text.append(bytes, static_cast<std::size_t>(g_unichar_to_utf8(letter, bytes)));
}

bool HasWidth(char32_t letter) { return !g_unichar_iszerowidth(letter); }

bool CharacterStarts::IsStart(char32_t letter) {
  constexpr char32_t Joiner = 0x200D;
  const char32_t last = _last;
  _last = letter;
  // There are no combining marks below 0x300, so only a line feed after a carriage return joins.
  if (letter < 0x300) return !(letter == '\n' && last == '\r');
  const bool isFlagPart = letter >= 0x1F1E6 && letter <= 0x1F1FF;  // a flag is a pair of these code points
  // Of four flag parts in a row, the second and the fourth end a flag. The third starts a new one
  // because _endsFlag is still set from the second.
  const bool endsFlag = isFlagPart && last >= 0x1F1E6 && last <= 0x1F1FF && !_endsFlag;
  _endsFlag = endsFlag;
  const bool isSkinTone = letter >= 0x1F3FB && letter <= 0x1F3FF;
  const bool isTag = letter >= 0xE0020 && letter <= 0xE007F;
  const bool joins = last == Joiner || letter == Joiner || isSkinTone || isTag || endsFlag || g_unichar_ismark(letter);
  // At the beginning _last is 0, so even a leading accent starts a character.
  return last == 0 || !joins;
}

std::vector<std::string_view> SplitCharacters(std::string_view text) {
  std::vector<std::string_view> characters;
  CharacterStarts starts;
  std::size_t begin = 0;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t letterAt = at;
    if (starts.IsStart(ReadLetter(text, at)) && letterAt > begin) {
      characters.push_back(text.substr(begin, letterAt - begin));
      begin = letterAt;
    }
  }
  if (begin < text.size()) characters.push_back(text.substr(begin));
  return characters;
}

std::string_view FirstCharacter(std::string_view text) {
  CharacterStarts starts;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t letterAt = at;
    if (starts.IsStart(ReadLetter(text, at)) && letterAt > 0) return text.substr(0, letterAt);
  }
  return text;
}

int CountUnits(std::string_view text) {
  int units = 0;
  for (std::size_t at = 0; at < text.size();) units += ReadLetter(text, at) > 0xFFFF ? 2 : 1;
  return units;
}

std::string_view CutToUnits(std::string_view text, int units) {
  // A letter never has more UTF-16 units than bytes, so a text with few enough bytes fits without
  // being decoded.
  if (text.size() <= static_cast<std::size_t>(std::max(units, 0))) return text;
  std::size_t length = 0;
  for (const std::string_view character : SplitCharacters(text)) {
    // With 2 units for "a😀b", the "a" leaves 1 and the emoji, which takes 2, leaves -1, so the
    // result is "a".
    units -= CountUnits(character);
    if (units < 0) break;
    length += character.size();
  }
  return text.substr(0, length);
}

namespace {
enum class Case { Upper, Lower };

std::string Convert(std::string_view text, Case to, std::string_view language) {
  const bool isDotted = language.starts_with("tr") || language.starts_with("az");
  std::string whole;
  whole.reserve(text.size());
  bool isPlain = true;
  for (std::size_t at = 0; at < text.size();) {
    char32_t letter = ReadLetter(text, at);
    // Swapped before the general conversion, which does not know the language passed in.
    if (isDotted && to == Case::Upper && letter == 'i') letter = U'İ';
    if (isDotted && to == Case::Lower && letter == 'I') letter = U'ı';
    if (isDotted && to == Case::Lower && letter == U'İ') letter = 'i';
    isPlain = isPlain && letter < 0x80;
    AppendLetter(whole, letter);
  }
  // ASCII needs neither GLib's allocation nor its case rules, which can depend on the locale.
  if (isPlain) {
    for (char& c : whole) c = to == Case::Upper ? g_ascii_toupper(c) : g_ascii_tolower(c);
    return whole;
  }
  const auto size = static_cast<gssize>(whole.size());
  char* converted = to == Case::Upper ? g_utf8_strup(whole.data(), size) : g_utf8_strdown(whole.data(), size);
  std::string result(converted);
  g_free(converted);
  return result;
}
}  // namespace

std::string ToUpper(std::string_view text, std::string_view language) { return Convert(text, Case::Upper, language); }
std::string ToLower(std::string_view text, std::string_view language) { return Convert(text, Case::Lower, language); }

// The first character can grow: "ßa" becomes "SSa". An empty text stays empty.
std::string WithUpperFirst(std::string_view text, std::string_view language) {
  const std::string_view first = FirstCharacter(text);
  return ToUpper(first, language) + std::string(text.substr(first.size()));
}

}  // namespace Engine
