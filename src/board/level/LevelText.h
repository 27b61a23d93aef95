#pragma once
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Text.h"

// The small parts that level texts are made of. What is strict refuses the level, what is lenient gives nothing.
namespace LevelText {

// Ends the reading with the reason.
template <class... Args>
[[noreturn]] void Refuse(std::string_view pattern, const Args&... args) {
  throw std::runtime_error(Engine::Format(pattern, args...));
}

// As much of a text as a reason needs to quote.
std::string Brief(std::string_view text);

std::optional<int> TryWhole(std::string_view text);
// A short code such as "OB", or the number of an item.
std::optional<int> TryCode(std::string_view text);

int Whole(std::string_view text, std::string_view what);
float Real(std::string_view text, std::string_view what);
int Code(std::string_view text, std::string_view what);

// The short code, or the number of an item that has none.
std::string CodeOf(int itemId);

// What stands before the first `mark`, and what stands between it and the next one.
struct Cut {
  std::string_view Before;
  std::optional<std::string_view> Behind;
};
Cut CutAt(std::string_view text, char mark);

}  // namespace LevelText
