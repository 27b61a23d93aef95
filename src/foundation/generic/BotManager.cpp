/*
 * Makes up a name from a list that is loaded once, on the first request. Half of the names are one
 * entry cut to ten characters, the others join parts of two entries, sometimes with digits.
 * Lengths are counted in whole characters, not bytes, and Finished brings both sorts to at least
 * three characters.
 */
#include "foundation/generic/BotManager.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/data/Resources.h"
#include "engine/text/Characters.h"

namespace Brivanta::Utility::GenericUtilities {

namespace {

constexpr int MostCharacters = 10;

// The upper bound is never drawn: Draw(0, 2) gives 0 or 1.
int Draw(int from, int to) { return Engine::Random().Range(from, to); }

// A name as whole characters.
class Letters {
 public:
  // The letters are views into the text, which must outlive this object.
  explicit Letters(std::string_view text) : _letters(Engine::SplitCharacters(text)) {}

  int Count() const { return static_cast<int>(_letters.size()); }
  void Reverse() { std::reverse(_letters.begin(), _letters.end()); }
  void Cut(int count) {
    if (count < Count()) _letters.resize(static_cast<std::size_t>(count));
  }
  std::string Text() const {
    std::string text;
    for (const std::string_view letter : _letters) text += letter;
    return text;
  }

 private:
  std::vector<std::string_view> _letters;
};

int CountOf(const std::string& text) { return Letters(text).Count(); }

std::string PartOf(const std::string& name, int length) {
  // A name that fits stays whole and unturned. Turning comes before cutting, so a turned name
  // keeps its end: "Martin" cut to 3 gives "nit".
  Letters letters(name);
  if (length >= letters.Count()) return name;
  if (Draw(0, 2) != 0) letters.Reverse();
  letters.Cut(length);
  return letters.Text();
}

std::string WithDigitsForLetters(std::string name) {
  static constexpr std::string_view letters = "oOdDlLiIzZeEaAsSgGtTbBjJ";
  static constexpr std::string_view digits = "000011112233445566778899";
  // Letter and digit share a position in the two strings, so both need the same length: "eva"
  // becomes "3v4".
  for (char& c : name)
    if (const std::size_t at = letters.find(c); at != std::string_view::npos) c = digits[at];
  return name;
}

void AppendDigit(std::string& name, int from) { name += static_cast<char>('0' + Draw(from, 10)); }

// Nobody is called by one or two letters.
std::string Finished(std::string name) {
  for (int length = CountOf(name); length < 3; ++length) AppendDigit(name, 0);
  return Engine::WithUpperFirst(name);
}

}  // namespace

void BotManager::ReadBotNames() {
  // Set before loading, so that a missing list is not looked for again with each name.
  _isRead = true;
  const auto text = Engine::Resources::LoadText("BotNameDatabase");
  if (!text) return;
  _botNames.clear();
  // A '\r' left over would count as a character of the name.
  const std::string lines = Engine::Replace(Engine::Replace(*text, "\r\n", "\n"), "\r", "\n");
  for (const std::string_view name : Engine::Split(lines, '\n'))
    if (!name.empty()) _botNames.emplace_back(name);
}

std::string BotManager::GetRandomBotName() {
  if (!_isRead) ReadBotNames();
  if (_botNames.empty()) return "Player";
  const auto drawName = [] { return _botNames[Draw(0, static_cast<int>(_botNames.size()))]; };

  const bool isSingle = Draw(0, 100) <= 49;
  const std::string first = drawName();
  if (isSingle) {
    Letters letters(first);
    letters.Cut(MostCharacters);
    return Finished(letters.Text());
  }

  const std::string second = drawName();
  // At most 5 + 5 characters, which keeps within MostCharacters without a cut.
  const int lengthOfFirst = Draw(2, 6), lengthOfSecond = Draw(1, 6);
  std::string name = PartOf(first, lengthOfFirst);
  name += PartOf(second, lengthOfSecond);
  if (Draw(0, 100) <= 19) {
    const int length = CountOf(name);
    if (length >= MostCharacters) {
      name = WithDigitsForLetters(name);
    } else {
      // Fills up to ten at most: a name of 7 gets 1 to 3 digits.
      for (int left = Draw(1, MostCharacters + 1 - length); left > 0; --left) AppendDigit(name, 1);
    }
  }
  return Finished(name);
}

}  // namespace Brivanta::Utility::GenericUtilities
