#include "Art.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

#include "../common/Parallel.h"

namespace Atlas {
namespace {

namespace fs = std::filesystem;

struct Root {
  std::map<std::string, std::string> Attributes;
  std::size_t NameEnd = 0;  // just behind "<svg"
  std::size_t TagEnd = 0;   // just behind the ">" of the opening tag
  bool Empty = false;       // "<svg/>"
};

std::string ReadFile(const fs::path& path) {
  std::ifstream stream(path, std::ios::binary);
  if (!stream) throw std::runtime_error("cannot be read");
  return {std::istreambuf_iterator<char>(stream), {}};
}

std::size_t FindOrThrow(const std::string& text, const std::string& what, std::size_t from) {
  std::size_t at = text.find(what, from);
  if (at == std::string::npos) throw std::runtime_error("has no '" + what + "' where one is needed");
  return at;
}

Root ReadRoot(const std::string& text) {
  std::size_t at = 0;
  while (true) {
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
      root.Empty = true;
      ++at;
      continue;
    }
    std::size_t equals = FindOrThrow(text, "=", at);
    std::size_t open = text.find_first_of("\"'", equals);
    if (open == std::string::npos) throw std::runtime_error("has a root attribute without a value");
    std::size_t close = FindOrThrow(text, std::string(1, text[open]), open + 1);
    std::string name = text.substr(at, equals - at);
    name.erase(name.find_last_not_of(" \t\r\n") + 1);
    root.Attributes[name] = text.substr(open + 1, close - open - 1);
    at = close + 1;
  }
  root.TagEnd = at + 1;
  return root;
}

std::vector<double> Numbers(const Root& root, const std::string& name, std::size_t count) {
  auto found = root.Attributes.find(name);
  if (found == root.Attributes.end()) return {};
  std::string text = found->second;
  std::replace(text.begin(), text.end(), ',', ' ');
  std::istringstream stream(text);
  std::vector<double> numbers;
  for (double number; stream >> number;) numbers.push_back(number);
  std::string rest;
  stream.clear();
  stream >> rest;
  if (numbers.size() != count || (!rest.empty() && rest != "px"))
    throw std::runtime_error(name + "=\"" + found->second + "\" should be " + std::to_string(count) +
                             (count == 1 ? " number" : " numbers"));
  return numbers;
}

// The values that stand between two marks, like the names in id="..".
std::set<std::string> Between(const std::string& text, const std::string& open, char close) {
  std::set<std::string> found;
  for (std::size_t at = 0; (at = text.find(open, at)) != std::string::npos;) {
    at += open.size();
    std::size_t end = text.find(close, at);
    if (end == std::string::npos) break;
    found.insert(text.substr(at, end - at));
  }
  return found;
}

std::set<std::string> Ids(const std::string& text) {
  std::set<std::string> ids = Between(text, " id=\"", '"');
  ids.merge(Between(text, " id='", '\''));
  return ids;
}

struct Shared {
  std::string Text;
  std::set<std::string> Ids;
};

Shared ReadShared(const fs::path& folder) {
  std::set<fs::path> files;
  if (fs::exists(folder))
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      if (entry.path().extension() == ".svg") files.insert(entry.path());
  Shared shared;
  for (const fs::path& file : files) {
    try {
      std::string text = ReadFile(file);
      Root root = ReadRoot(text);
      std::size_t end = text.rfind("</svg>");
      if (end == std::string::npos || end < root.TagEnd) throw std::runtime_error("has no </svg>");
      std::string inner = text.substr(root.TagEnd, end - root.TagEnd);
      for (const std::string& id : Ids(inner))
        if (!shared.Ids.insert(id).second) throw std::runtime_error("defines id '" + id + "' a second time");
      shared.Text += inner;
    } catch (const std::exception& error) {
      throw std::runtime_error(file.string() + ": " + error.what());
    }
  }
  // On one line, so that messages about a drawing still name the right line.
  std::replace(shared.Text.begin(), shared.Text.end(), '\n', ' ');
  return shared;
}

// The renderer draws nothing for a missing gradient and says nothing either.
void CheckReferences(const std::string& text, const Shared& shared) {
  std::set<std::string> own = Ids(text);
  for (const std::string& id : own)
    if (shared.Ids.contains(id)) throw std::runtime_error("defines id '" + id + "', which shared art has already");
  std::set<std::string> used = Between(text, "url(#", ')');
  used.merge(Between(text, "href=\"#", '"'));
  used.merge(Between(text, "href='#", '\''));
  for (const std::string& id : used)
    if (!own.contains(id) && !shared.Ids.contains(id))
      throw std::runtime_error("uses '#" + id + "', which neither it nor shared art defines");
}

void ReadDrawing(Drawing& drawing, const Shared& shared) {
  std::string text = ReadFile(drawing.File);
  Root root = ReadRoot(text);
  if (root.Empty) throw std::runtime_error("is empty");
  CheckReferences(text, shared);

  std::vector<double> box = Numbers(root, "viewBox", 4);
  std::vector<double> width = Numbers(root, "width", 1), height = Numbers(root, "height", 1);
  if (box.empty() && (width.empty() || height.empty()))
    throw std::runtime_error("needs width and height, or a viewBox");
  drawing.Width = int(std::ceil(width.empty() ? box[2] : width[0]));
  drawing.Height = int(std::ceil(height.empty() ? box[3] : height[0]));
  if (drawing.Width < 1 || drawing.Height < 1) throw std::runtime_error("has no size");

  if (auto border = Numbers(root, "data-border", 4); !border.empty())
    std::copy(border.begin(), border.end(), drawing.Border.begin());
  if (auto pivot = Numbers(root, "data-pivot", 2); !pivot.empty()) drawing.Pivot = {pivot[0], pivot[1]};
  // 128 pixels are a cell of 1.024 units; what lies in a cell stands in a holder of scale 0.76.
  for (const auto& [folder, pixels] : {std::pair{"board/", 125}, {"effects/", 125}, {"pieces/", 95}, {"items/", 95}})
    if (drawing.Name.starts_with(folder)) drawing.PixelsPerUnit = pixels;
  if (auto ppu = Numbers(root, "data-ppu", 1); !ppu.empty()) drawing.PixelsPerUnit = ppu[0];

  text.insert(root.TagEnd, "<defs>" + shared.Text + "</defs>");
  for (auto [name, space] :
       {std::pair{"xmlns:xlink", "http://www.w3.org/1999/xlink"}, std::pair{"xmlns", "http://www.w3.org/2000/svg"}})
    if (!root.Attributes.contains(name)) text.insert(root.NameEnd, " " + std::string(name) + "=\"" + space + "\"");
  drawing.Svg = std::move(text);
}

}  // namespace

std::vector<Drawing> ReadArt(const fs::path& folder, const std::string& prefix) {
  if (!fs::is_directory(folder)) throw std::runtime_error(folder.string() + ": is no folder");
  Shared shared = ReadShared(folder / "shared");
  std::vector<Drawing> drawings;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".svg") continue;
    std::string name = entry.path().lexically_relative(folder).replace_extension().generic_string();
    if (name.starts_with("shared/") || !name.starts_with(prefix)) continue;
    drawings.emplace_back().Name = name;
    drawings.back().File = entry.path().string();
  }
  std::sort(drawings.begin(), drawings.end(), [](auto& a, auto& b) { return a.Name < b.Name; });
  Tools::ForEachIndex(drawings.size(), [&](std::size_t index) {
    try {
      ReadDrawing(drawings[index], shared);
    } catch (const std::exception& error) {
      drawings[index].Error = error.what();
    }
  });
  return drawings;
}

}  // namespace Atlas
