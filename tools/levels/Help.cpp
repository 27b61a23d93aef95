/*
 * Rewrites two parts of a level's text in place: the rules, and a line of weights for players who
 * keep losing. Earlier help is stripped first, so repeated calls do not pile up and strength 0
 * just removes it.
 */
#include "Help.h"

#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Levels {

namespace {

// With their weights, beside about 40 for all other pieces.
constexpr std::string_view SpecialPieces[MostHelp + 1] = {"", "RH:1", "RH:1,RV:1", "RH:1,Bo:1", "RH:1,RV:1,Bo:1"};

constexpr std::string_view WeightsKey = "\"dW\": \"", HelpKey = "  \"lSW\": \"", RulesKey = "\"cR\": \"";

// The key must be in the text; the value ends at the next quote.
std::string ValueOf(const std::string& text, std::string_view key) {
  const std::size_t start = text.find(key) + key.size();
  return text.substr(start, text.find('"', start) - start);
}

}  // namespace

std::string WithHelp(std::string text, int strength) {
  using Engine::Format;
  if (const std::size_t old = text.find(HelpKey); old != text.npos) text.erase(old, text.find('\n', old) + 1 - old);

  const std::string specials(SpecialPieces[strength]), rules = ValueOf(text, RulesKey);
  std::string newRules;
  for (const std::string_view rule : Engine::Split(rules, ',')) {
    const std::string_view usual = rule.substr(0, rule.find('|'));
    newRules += Format("{}{}", newRules.empty() ? "" : ",", usual);
    // With strength 2, the rule "5|5/RH:1" is first cut to "5" and then becomes "5|5/RH:1/RV:1". A
    // rule "1" stays without help.
    if (strength > 0 && usual != "1") newRules += Format("|{}/{}", usual, Engine::Replace(specials, ",", "/"));
  }
  text.replace(text.find(RulesKey) + RulesKey.size(), rules.size(), newRules);
  if (strength == 0) return text;
  // The new line goes right below the usual weights, which must end with a line break.
  const std::size_t nextLine = text.find('\n', text.find(WeightsKey)) + 1;
  return text.insert(nextLine, Format("{}{}/{},{}\",\n", HelpKey, LossesForHelp, ValueOf(text, WeightsKey), specials));
}

}  // namespace Levels
