#pragma once
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Text.h"

// Helpers for parsing level texts. Strict ones reject the level on bad input; lenient ones return nothing.
namespace LevelText {

constexpr int MostHealth = 1000;  // of an item

// Rejects the level by throwing the reason.
template <class... Args>
[[noreturn]] void Refuse(std::string_view pattern, const Args&... args) {
  throw std::runtime_error(Engine::Format(pattern, args...));
}

// Shortens a text for quoting in an error.
std::string Abbreviate(std::string_view text);

std::optional<int> TryParseInt(std::string_view text);
// A short code such as "OB", or the number of an item.
std::optional<int> TryCode(std::string_view text);

int ParseInt(std::string_view text, std::string_view what);
float ParseFloat(std::string_view text, std::string_view what);
int Code(std::string_view text, std::string_view what);

// The short code, or the number of an item that has none.
std::string CodeOf(int itemId);

// Returns the text before the first `mark`, and the text between it and the next one.
struct Cut {
  std::string_view Before;
  std::optional<std::string_view> Behind;
};
Cut CutAt(std::string_view text, char mark);

}  // namespace LevelText
