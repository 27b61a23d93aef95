/*
 * Screens and tidies what players write, in two independent steps. CheckWords breaks the text into
 * runs of letters, reads some digits as letters, and throws as soon as a run equals an entry of
 * the word list, which is loaded once and then shared by later calls. CutText refuses nothing: it
 * rebuilds the text letter by letter, folds blanks, drops surplus marks and stops at the limit.
 * Neither calls the other, so a caller who wants both effects has to call both.
 */
#include "server/players/WordFilter.h"

#include <algorithm>
#include <set>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Text.h"
#include "engine/text/Characters.h"
#include "server/core/Refusal.h"

namespace Server {

namespace {

constexpr const char* RefusedWord = "1061";

const std::set<std::string, std::less<>>& RefusedWords() {
  // Built on the first call and kept until the process ends, so later changes to the file have no
  // effect. A file that cannot be read gives an empty set, and then no word is refused. Entries
  // are trimmed but not passed through Plain: an entry "b4d" or "Bad" would never match, because
  // the text is looked up as "bad".
  static const auto words = [] {
    const std::string text = Engine::ReadAssetFile(Engine::AssetRoot() / "ProfanityWords.txt").value_or("");
    std::set<std::string, std::less<>> made;
    for (const std::string_view line : Engine::Split(text, '\n')) made.emplace(Engine::Trim(line));
    // CheckWords looks up an empty word whenever two separators follow each other, so an empty
    // line in the file would refuse nearly every text.
    made.erase("");
    return made;
  }();
  return words;
}

// Digits that are read as letters become those letters.
char Plain(char c) {
  constexpr std::string_view digits = "013457", letters = "oieast";
  const std::size_t at = digits.find(c);
  return at == digits.npos ? static_cast<char>(std::tolower(static_cast<unsigned char>(c))) : letters[at];
}

// Bytes of a UTF-8 letter outside ASCII all have the high bit, so such a letter stays inside its
// word instead of splitting it.
bool IsLetter(char c) { return std::isalpha(static_cast<unsigned char>(c)) || (c & 0x80); }

constexpr int MostMarks = 6;  // on one letter: a flag with a region has so many

// White space, line breaks and empty letters of any script, control characters, and those that turn the direction of a
// line.
bool IsBlank(char32_t letter) {
  constexpr std::pair<char32_t, char32_t> ranges[] = {
      {0, 0x20},        {0x7F, 0xA0},     {0xAD, 0xAD},     {0x115F, 0x1160}, {0x2000, 0x200A}, {0x2028, 0x202F},
      {0x205F, 0x2069}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFFA0, 0xFFA0}};
  return std::ranges::any_of(ranges,
                             [letter](const auto& range) { return letter >= range.first && letter <= range.second; });
}

}  // namespace

void CheckWords(std::string_view text) {
  std::string word;
  // The added space ends the last word, which would otherwise not be looked up. "B4D!" becomes
  // "bad" and is checked at the "!". Whole words are compared, so an entry "bad" leaves "badly"
  // alone.
  for (const char c : std::string(text) + ' ') {
    if (IsLetter(Plain(c))) {
      word += Plain(c);
      continue;
    }
    if (RefusedWords().contains(word)) throw Refusal("The text holds a refused word", RefusedWord);
    word.clear();
  }
}

std::string CutText(std::string_view text, std::size_t most) {
  std::string cut, blank;
  std::size_t letters = 0;
  int marks = 0;
  for (std::size_t at = 0; at < text.size() && letters < most;) {
    const char32_t letter = Engine::ReadLetter(text, at);
    if (IsBlank(letter)) {
      // The blank counts at once but is written only before the next letter, so none stands at
      // either end. With a limit of 3, "ab  cd" gives "ab": the blank was the third letter.
      if (!cut.empty() && blank.empty()) blank = ' ', ++letters;
      continue;
    }
    marks = Engine::HasWidth(letter) ? 0 : marks + 1;
    // Marks without a letter to sit on, at the start or after a blank, are dropped, as is the
    // seventh in a row. Dropped marks do not count towards the limit, but kept ones do.
    if (marks > MostMarks || (marks > 0 && (cut.empty() || !blank.empty()))) continue;
    cut += std::exchange(blank, {});
    Engine::AppendLetter(cut, letter);
    ++letters;
  }
  return cut;
}

}  // namespace Server
