/*
 * Turns the number of an enumeration value into its word, and a number without a word into a JSON
 * error.
 */
#include "sdk/core/analytics/records/Word.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

Engine::JsonValue WordList::Write(int number, Engine::JsonWriter& writer) const {
  // Slots that a list leaves unfilled are null, so a number inside the array can still lack a
  // word.
  if (number >= 0 && number < std::ssize(Words) && Words[number]) return Words[number];
  if (std::string_view(Error).ends_with(": ")) writer.Fail(Error);
  throw Engine::JsonError(Error);
}

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
