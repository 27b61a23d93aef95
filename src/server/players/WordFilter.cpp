#include "server/players/WordFilter.h"

#include <set>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Text.h"
#include "server/core/Refusal.h"

namespace Server {

namespace {

constexpr const char* RefusedWord = "1061";

const std::set<std::string, std::less<>>& RefusedWords() {
  static const auto words = [] {
    const std::string text = Engine::ReadAssetFile(Engine::AssetRoot() / "ProfanityWords.txt").value_or("");
    std::set<std::string, std::less<>> made;
    for (const std::string_view line : Engine::Split(text, '\n')) made.emplace(Engine::Trim(line));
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

bool IsLetter(char c) { return std::isalpha(static_cast<unsigned char>(c)) || (c & 0x80); }

}  // namespace

void CheckWords(std::string_view text) {
  std::string word;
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
  text = Engine::Trim(text);
  std::size_t characters = 0, end = 0;
  for (; end < text.size(); ++end)
    if ((text[end] & 0xC0) != 0x80 && ++characters > most) break;
  return std::string(Engine::Trim(text.substr(0, end)));
}

}  // namespace Server
