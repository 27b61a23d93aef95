/*
 * Composes player-like names from first names loaded for the backend's region. GetBotName loads
 * the groups once, draws one of them and hands it to MakeBotName, which uses one name or joins two
 * and in one case out of ten applies a digit variation. The groups stay in a static, so the region
 * has to be known before the first call, and an empty result of a failed load is kept too.
 */
#include "foundation/profiles/BotName.h"

#include "engine/assets/Resources.h"
#include "engine/data/Record.h"
#include "foundation/profiles/NameParts.h"
#include "foundation/utils/Lists.h"
#include "sdk/core/MarketingSDK.h"

namespace Game::Common::Utils {

namespace {

using Names = std::vector<std::string>;
using namespace NameParts;

std::vector<std::string> CodesOf(const std::string& region) {
  if (region == "us-east-1") return {"BR", "RND"};
  if (region == "ap-south-1") return {"IN", "RND"};
  return {"DE", "ES", "FR", "IT", "TR", "RND"};
}

// Loads the names for the player's region, grouped by language.
std::vector<Names> LoadNames() {
  std::vector<Names> groups;
  const auto file = Engine::Resources::Load<Engine::JsonValue>("bot2024");
  if (!file) return groups;
  const std::vector<std::string> codes = CodesOf(MarketingSDK::BackendServiceManager().Region());
  for (const Engine::JsonMember& group : file->Object()) {
    if (!Contains(codes, group.Name)) continue;
    Names names;
    for (const Engine::JsonValue& name : group.Value.Items())
      if (name.AsText() && !name.AsText()->empty()) names.push_back(*name.AsText());
    // Empty groups are dropped because MakeBotName draws an index from the list and needs at least
    // one name.
    if (!names.empty()) groups.push_back(std::move(names));
  }
  return groups;
}

std::string Join(const std::string& first, const std::string& second) {
  const int length = CountCharacters(first);
  if (length > 10) return first;
  // Keeps the joined name within 13 characters, counting the possible space: a first name of 8
  // leaves 2 to 4 for the second, and 8 + 1 + 4 is 13.
  const std::string part = FirstCharacters(second, length >= 7 ? RandomInRange(2, 13 - length) : RandomInRange(2, 7));
  return first + (RandomInRange(0, 10) < 5 ? " " + Engine::WithUpperFirst(part) : Engine::ToLower(part));
}

std::string WithDigitsForLetters(const std::string& name) {
  std::string changed;
  int left = 3;
  for (const std::string_view character : Engine::SplitCharacters(name)) {
    char digit = 0;
    if (character == "A") digit = '4';
    if (character == "E") digit = '3';
    if (character == "O" || character == "o" || character == "Ö" || character == "ö") digit = '0';
    // The count drops only for a character that has a digit, so the first three matches change and
    // later ones stay: "AEOA" becomes "430A".
    if (digit && left-- > 0)
      changed += digit;
    else
      changed += character;
  }
  return changed;
}

std::string WithNumber(std::string name) {
  int length = CountCharacters(name);
  if (length > 12) return name;
  // The limit shrinks while the count grows, so about half of the gap to 13 is filled: 5
  // characters get 4 digits and end at 9.
  for (int digits = 0; digits < 13 - length; ++digits, ++length) name += static_cast<char>('0' + RandomInRange(0, 10));
  return name;
}

}  // namespace

std::string GetBotName() {
  static const std::vector<Names> groups = LoadNames();
  // The group is drawn before the name, so a language with few names comes up as often as one with
  // many.
  return groups.empty() ? "Player" : MakeBotName(groups[RandomInRange(0, static_cast<int>(groups.size()))]);
}

std::string MakeBotName(const Names& names) {
  const auto pickName = [&]() -> const std::string& { return names[RandomInRange(0, static_cast<int>(names.size()))]; };
  const bool isSingle = RandomInRange(0, 10) < 2;
  const std::string& first = pickName();
  std::string name;
  if (isSingle)
    name = RandomInRange(0, 10) < 7 ? Engine::WithUpperFirst(first) : first;
  else
    name = Join(first, pickName());
  if (RandomInRange(0, 10) >= 1) return name;
  return RandomInRange(0, 10) < 5 ? WithDigitsForLetters(name) : WithNumber(std::move(name));
}

}  // namespace Game::Common::Utils
