#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Texts are UTF-8; what counts their length for a player is the 16-bit unit (CountUnits in engine/tween/Typing.h).
// A character is what a reader takes for one: a letter with its accents, an emoji with its skin tone.

// The letter at `at`, which moves behind it. A damaged one reads as U+FFFD.
char32_t ReadLetter(std::string_view text, std::size_t& at);
void AppendLetter(std::string& text, char32_t letter);

// Tells, letter by letter, where a character begins.
class CharacterStarts {
 public:
  bool IsStart(char32_t letter);

 private:
  char32_t _last = 0;
  bool _endsFlag = false;
};

std::vector<std::string_view> SplitCharacters(std::string_view text);
std::string_view FirstCharacter(std::string_view text);
// The longest beginning of at most this many 16-bit units that cuts no character in two.
std::string_view CutToUnits(std::string_view text, int units);

// In any script. The language counts only where it has its own rule, as Turkish has for the dotted i.
std::string ToUpper(std::string_view text, std::string_view language = {});
std::string ToLower(std::string_view text, std::string_view language = {});
std::string WithUpperFirst(std::string_view text, std::string_view language = {});

}  // namespace Engine
