/*
 * Looks a whole text up in a set of words that is loaded on the first call and kept for later
 * ones. If the list cannot be loaded, the set stays empty and no text matches.
 */
#include "foundation/profiles/ProfanityChecker.h"

#include <set>
#include <string>

#include "engine/assets/Resources.h"
#include "engine/base/Text.h"
#include "engine/text/Characters.h"

namespace {

// The file has one word per line, in lower case.
std::set<std::string, std::less<>> LoadWords() {
  std::set<std::string, std::less<>> words;
  const auto text = Engine::Resources::LoadText("ProfanityWords");
  if (!text) return words;
  for (const std::string_view line : Engine::Split(*text, '\n')) words.emplace(Engine::Trim(line));
  // A blank line would otherwise make an empty text, or one of dots only, count as a match.
  words.erase("");
  return words;
}

}  // namespace

bool ProfanityChecker::ContainsProfanity(std::string_view sentence) {
  static const std::set<std::string, std::less<>> words = LoadWords();
  const std::string lower = Engine::ToLower(sentence);
  std::string plain(Engine::Trim(lower));
  std::erase_if(plain, [](char c) { return c == '.' || c == ','; });
  // The second lookup finds "B.ad," as "bad"; the first still finds a listed word that itself
  // contains a dot or comma.
  return words.contains(lower) || words.contains(plain);
}
