/*
 * Reads tags such as b, color and link, and keeps the list of those still open. Take is called at
 * a "<" and either consumes a whole tag or leaves the position alone, so that the caller can show
 * the character. After each consumed tag Update works out the combined style from the open tags
 * and finds its index in the list of styles. The styles and links go into the caller's vectors,
 * which must outlive the Markup.
 */
#include "engine/text/Markup.h"

#include <algorithm>
#include <optional>

#include "engine/base/Text.h"
#include "engine/data/Record.h"

namespace Engine {

namespace {
std::optional<float> ReadNumber(std::string_view text) {
  const std::optional<float> number = ParseNumber<float>(text);
  // An empty optional compares as less than any number, so unreadable text fails here along with
  // zero and negative values.
  return number > 0.0f ? number : std::nullopt;
}

// Reads "#fccd02", optionally with two more digits for alpha, or a colour name.
std::optional<Color> ReadColor(std::string_view text) {
  static constexpr std::pair<std::string_view, Color> Words[] = {{"white", {1, 1, 1}},
                                                                 {"black", {0, 0, 0}},
                                                                 {"red", {0.89f, 0.28f, 0.25f}},
                                                                 {"green", {0.29f, 0.71f, 0.26f}},
                                                                 {"blue", {0.16f, 0.58f, 0.9f}},
                                                                 {"yellow", {1, 0.8f, 0.2f}},
                                                                 {"orange", {1, 0.6f, 0.2f}},
                                                                 {"purple", {0.56f, 0.31f, 0.84f}},
                                                                 {"brown", {0.54f, 0.32f, 0.19f}}};
  for (const auto& [word, color] : Words)
    if (word == text) return color;
  Color color;
  std::string error;
  if (!text.starts_with('#') || !FromJson(JsonValue(text), color, error)) return {};
  return color;
}

std::string_view WithoutQuotes(std::string_view text) {
  // The length check keeps a lone quotation mark from counting as both the opening and the closing
  // one.
  const bool isQuoted =
      text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front();
  return isQuoted ? text.substr(1, text.size() - 2) : text;
}
}  // namespace

Markup::Markup(std::vector<TextMarks>& found, std::vector<std::string>& links, float size)
    : _found(found), _links(links), _size(size) {
  // Index 0 is the plain style, which Current gives before the first tag.
  _found.assign(1, {});
  _links.clear();
}

bool Markup::Take(std::string_view text, std::size_t& at) {
  // Stopping at "<" too keeps a stray one from swallowing a later tag: in "1 < 2 <b>" only the
  // second starts a tag.
  const std::size_t end = text.find_first_of("<>", at + 1);
  if (end == std::string_view::npos || text[end] != '>') return false;
  const std::string_view mark = text.substr(at + 1, end - at - 1);
  // Without "=" the whole mark is the name and the value is empty.
  const std::size_t equals = std::min(mark.find('='), mark.size());
  const std::string_view value = equals < mark.size() ? WithoutQuotes(mark.substr(equals + 1)) : std::string_view();
  const bool isTaken = mark.starts_with('/') ? End(mark.substr(1)) : Begin(mark.substr(0, equals), value);
  if (isTaken) {
    at = end + 1;
    Update();
  }
  return isTaken;
}

bool Markup::Begin(std::string_view name, std::string_view value) {
  TextMarks mark;
  if (name == "b") return _open.push_back({Kind::Bold, mark}), true;
  if (name == "i") return _open.push_back({Kind::Italic, mark}), true;
  if (name == "color") {
    const auto color = ReadColor(value);
    if (!color) return false;
    mark.color = *color;
    return _open.push_back({Kind::Color, mark}), true;
  }
  if (name == "size") {
    const bool isPart = value.ends_with('%');
    const auto number = ReadNumber(isPart ? value.substr(0, value.size() - 1) : value);
    if (!number) return false;
    // The scale is relative to the base size, not to an enclosing size tag. With a base size of
    // 20, both "150%" and "30" give 1.5.
    mark.scale = isPart ? *number / 100 : *number / _size;
    return _open.push_back({Kind::Size, mark}), true;
  }
  if (name == "link") {
    // The index is taken before the link is added, so it is the link's own place.
    mark.link = static_cast<int>(_links.size());
    _links.emplace_back(value);
    return _open.push_back({Kind::Link, mark}), true;
  }
  return false;
}

bool Markup::End(std::string_view name) {
  static constexpr std::pair<std::string_view, Kind> Names[] = {
      {"b", Kind::Bold}, {"i", Kind::Italic}, {"color", Kind::Color}, {"size", Kind::Size}, {"link", Kind::Link}};
  for (const auto& [word, kind] : Names) {
    if (word != name) continue;
    // Closes the latest open tag of this kind, even if others were opened after it: "<b><i></b>"
    // leaves the italics on.
    for (auto open = _open.end(); open != _open.begin();)
      if ((--open)->What == kind) {
        _open.erase(open);
        break;
      }
    // A closing tag that has nothing to close is still consumed, so it does not show up in the
    // text.
    return true;
  }
  return false;
}

void Markup::Update() {
  TextMarks now;
  // Goes from the oldest tag to the newest, so the inner value wins, and closing an inner colour
  // brings back the outer one.
  for (const auto& [kind, value] : _open) switch (kind) {
      case Kind::Bold: now.isBold = true; break;
      case Kind::Italic: now.isItalic = true; break;
      case Kind::Color: now.hasColor = true, now.color = value.color; break;
      case Kind::Size: now.scale = value.scale; break;
      case Kind::Link: now.link = value.link; break;
    }
  const auto known = std::find(_found.begin(), _found.end(), now);
  // For a new style this is the old size of the list, which is where push_back puts it. It must be
  // computed first, as push_back invalidates the iterator.
  _current = static_cast<int>(known - _found.begin());
  if (known == _found.end()) _found.push_back(now);
}

}  // namespace Engine
