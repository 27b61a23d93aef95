#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Texts are UTF-8, but length limits count UTF-16 units. Here a "letter" is a Unicode code point, and a "character" is
// a grapheme cluster: a letter with its accents, an emoji with its skin tone.

// Decodes the code point at `at` and advances `at` past it. Invalid UTF-8 reads as U+FFFD.
char32_t ReadLetter(std::string_view text, std::size_t& at);
void AppendLetter(std::string& text, char32_t letter);
bool HasWidth(char32_t letter);  // otherwise it is an accent, a joiner or nothing that can be seen

// Finds the starts of grapheme clusters in a sequence of code points.
class CharacterStarts {
 public:
  bool IsStart(char32_t letter);

 private:
  char32_t _last = 0;
  bool _endsFlag = false;
};

std::vector<std::string_view> SplitCharacters(std::string_view text);
std::string_view FirstCharacter(std::string_view text);

// The length in UTF-16 units, which length limits and typing speeds use.
int CountUnits(std::string_view text);
// Returns the longest prefix of at most `units` UTF-16 units that does not split a character.
std::string_view CutToUnits(std::string_view text, int units);

// Case conversion for any script. The language matters only where it has its own rule, like the Turkish dotted i.
std::string ToUpper(std::string_view text, std::string_view language = {});
std::string ToLower(std::string_view text, std::string_view language = {});
std::string WithUpperFirst(std::string_view text, std::string_view language = {});

}  // namespace Engine
