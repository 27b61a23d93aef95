/*
 * Reads numbers, item codes and marked parts out of level texts. Each strict reader calls its
 * lenient counterpart and turns an empty result into a Refuse that names the value and quotes the
 * text.
 */
#include "board/level/LevelText.h"

#include <cmath>

#include "board/items/ItemTypeMapped.h"
#include "engine/data/EnumWords.h"
#include "engine/data/NumberText.h"

namespace LevelText {

std::string Abbreviate(std::string_view text) {
  constexpr std::size_t enough = 60;
  // A text of 60 characters stays whole; one of 61 becomes its first 60 and three dots.
  return text.size() <= enough ? std::string(text) : std::string(text.substr(0, enough)) + "...";
}

std::optional<int> TryParseInt(std::string_view text) { return Engine::ReadNumber<int>(text); }

std::optional<int> TryCode(std::string_view text) {
  // Names are tried first, so a plain number is read only when no code matches.
  if (const auto known = Engine::EnumFromName<ItemTypeMapped>(Engine::Trim(text))) return static_cast<int>(*known);
  return TryParseInt(text);
}

int ParseInt(std::string_view text, std::string_view what) {
  const std::optional<int> number = TryParseInt(text);
  if (!number) Refuse("{} is no whole number: \"{}\"", what, Abbreviate(text));
  return *number;
}

float ParseFloat(std::string_view text, std::string_view what) {
  const std::optional<float> number = Engine::ReadNumber<float>(text);
  // Infinity and NaN are refused even if they parse.
  if (!number || !std::isfinite(*number)) Refuse("{} is no number: \"{}\"", what, Abbreviate(text));
  return *number;
}

int Code(std::string_view text, std::string_view what) {
  const std::optional<int> code = TryCode(text);
  if (!code) Refuse("{} has an unknown code: \"{}\"", what, Abbreviate(text));
  return *code;
}

std::string CodeOf(int itemId) { return Engine::EnumName(static_cast<ItemTypeMapped>(itemId)); }

Cut CutAt(std::string_view text, char mark) {
  const std::size_t at = text.find(mark);
  if (at == std::string_view::npos) return {text, {}};
  const std::string_view rest = text.substr(at + 1);
  // "A:2:x" cut at ':' gives "A" and "2" and drops the rest. "A:" has an empty Behind, while "A"
  // has none. Both views point into the caller's text, which must outlive them.
  return {text.substr(0, at), rest.substr(0, rest.find(mark))};
}

}  // namespace LevelText
