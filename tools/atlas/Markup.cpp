/*
 * Takes SVG text apart with plain searches for delimiters and builds no tree. ReadRoot reads the
 * opening tag, SkipElement finds where a node ends, and Ids and References collect names.
 * Positions are offsets into the caller's string, so they hold only while that string is
 * unchanged. Errors are worded as the second half of a sentence, so that the caller can put the
 * file's path in front.
 */
#include "Markup.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

namespace Atlas {
namespace {

std::size_t FindOrThrow(const std::string& text, const std::string& what, std::size_t from) {
  std::size_t at = text.find(what, from);
  if (at == std::string::npos) throw std::runtime_error("has no '" + what + "' where one is needed");
  return at;
}

// Returns the values between two delimiters, like the names in id="..".
std::set<std::string> Between(const std::string& text, const std::string& open, char close) {
  std::set<std::string> found;
  for (std::size_t at = 0; (at = text.find(open, at)) != std::string::npos;) {
    at += open.size();
    std::size_t end = text.find(close, at);
    // A value that is never closed ends the search without an error, and the values before it are
    // kept.
    if (end == std::string::npos) break;
    found.insert(text.substr(at, end - at));
  }
  return found;
}

}  // namespace

std::string ReadFile(const std::filesystem::path& path) {
  std::ifstream stream(path, std::ios::binary);
  if (!stream) throw std::runtime_error("cannot be read");
  return {std::istreambuf_iterator<char>(stream), {}};
}

Root ReadRoot(const std::string& text) {
  std::size_t at = 0;
  while (true) {
    // Skips the XML declaration, a doctype and comments. After each skip the position is at the
    // end mark, which contains no "<", so the next search moves on.
    at = text.find('<', at);
    if (at == std::string::npos) break;
    if (text.compare(at, 4, "<!--") == 0)
      at = FindOrThrow(text, "-->", at);
    else if (text[at + 1] == '?' || text[at + 1] == '!')
      at = FindOrThrow(text, ">", at);
    else
      break;
  }
  if (at == std::string::npos || text.compare(at, 4, "<svg") != 0)
    throw std::runtime_error("does not start with an <svg> element");
  Root root;
  root.NameEnd = at += 4;
  while (true) {
    at = text.find_first_not_of(" \t\r\n", at);
    if (at == std::string::npos) throw std::runtime_error("ends inside its <svg> tag");
    if (text[at] == '>') break;
    if (text[at] == '/') {
      // The loop goes on to the ">" behind the slash: for "<svg/>" NameEnd is 4 and TagEnd 6.
      root.Empty = true;
      ++at;
      continue;
    }
    std::size_t equals = FindOrThrow(text, "=", at);
    std::size_t open = text.find_first_of("\"'", equals);
    if (open == std::string::npos) throw std::runtime_error("has a root attribute without a value");
    // Looks for the same kind of quote that opened the value, so the other kind may occur inside
    // it.
    std::size_t close = FindOrThrow(text, std::string(1, text[open]), open + 1);
    std::string name = text.substr(at, equals - at);
    name.erase(name.find_last_not_of(" \t\r\n") + 1);
    root.Attributes[name] = text.substr(open + 1, close - open - 1);
    at = close + 1;
  }
  root.TagEnd = at + 1;
  return root;
}

std::set<std::string> Ids(const std::string& text) {
  // The space in front keeps out attributes that merely end in id, such as data-id.
  std::set<std::string> ids = Between(text, " id=\"", '"');
  ids.merge(Between(text, " id='", '\''));
  return ids;
}

std::set<std::string> References(const std::string& text) {
  std::set<std::string> used = Between(text, "url(#", ')');
  // This also finds xlink:href, which ends in the same characters.
  used.merge(Between(text, "href=\"#", '"'));
  used.merge(Between(text, "href='#", '\''));
  return used;
}

std::size_t SkipElement(const std::string& text, std::size_t at) {
  // Counts the open elements. In "<g><path/></g>x" the depth goes to 1, stays there for the path,
  // and returns to 0 at position 14. A comment or text at the start leaves it at 0, so one pass is
  // enough.
  int depth = 0;
  do {
    if (text.compare(at, 4, "<!--") == 0) {
      at = FindOrThrow(text, "-->", at) + 3;
    } else if (text.compare(at, 9, "<![CDATA[") == 0) {
      at = FindOrThrow(text, "]]>", at) + 3;
    } else if (text[at] == '<') {
      bool closing = text[at + 1] == '/';
      // A ">" in quotes does not end a tag.
      for (char quote = 0; ++at < text.size() && (quote || text[at] != '>');)
        if (quote ? text[at] == quote : text[at] == '"' || text[at] == '\'') quote = quote ? char(0) : text[at];
      if (at >= text.size()) throw std::runtime_error("ends inside a tag");
      if (closing)
        --depth;
      else if (text[at - 1] != '/')
        ++depth;
      ++at;
    } else {
      at = text.find('<', at);
    }
    if (depth > 0 && at >= text.size()) throw std::runtime_error("has an element that is not closed");
  } while (depth > 0);
  // Text behind the last tag leaves npos here, which becomes the length of the text.
  return std::min(at, text.size());
}

}  // namespace Atlas
