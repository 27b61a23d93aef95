/*
 * Builds bot names from a word list that is read into static state and shared by later calls.
 * GetRandomBotName takes either one name or parts of two, sometimes brings in digits, and passes
 * the result through Finished for the minimum length and the capital letter. Lengths are counted
 * in characters, not bytes, so that a multibyte letter is not cut in the middle.
 */
#include "foundation/profiles/BotManager.h"

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "foundation/profiles/NameParts.h"

namespace Brivanta::Utility::GenericUtilities {

namespace {

using namespace NameParts;

constexpr int MaxCharacters = 10;

// Takes the start of the name or, half the time, its end written backwards: 3 characters of
// "Maria" give "Mar" or "air". A name that is short enough comes back whole and is not reversed.
std::string PartOf(const std::string& name, int length) {
  if (length >= CountCharacters(name)) return name;
  return FirstCharacters(RandomInRange(0, 2) != 0 ? BotManager::Reverse(name) : name, length);
}

// The two tables pair up by position, so they must keep the same length and order. "Bob" becomes
// "808".
std::string WithDigitsForLetters(std::string name) {
  static constexpr std::string_view letters = "oOdDlLiIzZeEaAsSgGtTbBjJ";
  static constexpr std::string_view digits = "000011112233445566778899";
  for (char& c : name)
    if (const std::size_t at = letters.find(c); at != std::string_view::npos) c = digits[at];
  return name;
}

void AppendDigit(std::string& name, int from) { name += static_cast<char>('0' + RandomInRange(from, 10)); }

// Pads the name with digits to three characters, and capitalizes it.
std::string Finished(std::string name) {
  for (int length = CountCharacters(name); length < 3; ++length) AppendDigit(name, 0);
  return Engine::WithUpperFirst(name);
}

}  // namespace

std::string BotManager::Reverse(const std::string& s) {
  std::string reversed;
  for (const std::string_view character : Engine::SplitCharacters(s)) reversed.insert(0, character);
  return reversed;
}

void BotManager::ReadBotNames() {
  // Set before the read, so that a missing file is not looked for again on each request for a
  // name.
  _isRead = true;
  const auto text = Engine::ReadAssetFile(Engine::AssetRoot() / (std::string(BotNameDatabaseFileName) + ".txt"));
  if (!text) return Engine::Log::Error("File not found at : Assets/Resources/BotNameDatabase.asset");
  _botNames.clear();
  const std::string lines = Engine::Replace(Engine::Replace(*text, "\r\n", "\n"), "\r", "\n");
  for (const std::string_view name : Engine::Split(lines, '\n'))
    if (!name.empty()) _botNames.emplace_back(name);
}

std::string BotManager::GetRandomBotName() {
  if (!_isRead) ReadBotNames();
  if (_botNames.empty()) return "Player";
  const auto pickName = [] { return _botNames[RandomInRange(0, static_cast<int>(_botNames.size()))]; };

  const bool isSingle = RandomInRange(0, 100) <= 49;
  const std::string first = pickName();
  if (isSingle) return Finished(FirstCharacters(first, MaxCharacters));

  const std::string second = pickName();
  // The upper bounds are exclusive, so the parts have at most 5 characters each and together stay
  // within MaxCharacters.
  const int lengthOfFirst = RandomInRange(2, 6), lengthOfSecond = RandomInRange(1, 6);
  std::string name = PartOf(first, lengthOfFirst);
  name += PartOf(second, lengthOfSecond);
  if (RandomInRange(0, 100) <= 19) {
    const int length = CountCharacters(name);
    if (length >= MaxCharacters) {
      name = WithDigitsForLetters(name);
    } else {
      // Adds at least one digit and at most as many as still fit: a name of 7 characters gets 1 to
      // 3.
      for (int left = RandomInRange(1, MaxCharacters + 1 - length); left > 0; --left) AppendDigit(name, 1);
    }
  }
  return Finished(name);
}

}  // namespace Brivanta::Utility::GenericUtilities
