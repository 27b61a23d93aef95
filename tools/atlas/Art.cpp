/*
 * Finds the SVG files below a folder and turns each into a Drawing with its size, border, pivot,
 * scale and complete SVG text. ReadArt collects and sorts the names first and then reads the files
 * in parallel, each task filling its own element. A bad file does not stop the others: its message
 * is kept in Error, so callers need ThrowErrors or a check of their own before they use the
 * drawings.
 */
#include "Art.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include "../common/Parallel.h"
#include "Markup.h"
#include "Shared.h"

namespace Atlas {
namespace {

namespace fs = std::filesystem;

// Returns nothing if the attribute is missing, so callers can fall back to another source. A wrong
// count or a unit other than px throws: "50%" is refused, not read as 50.
std::vector<double> Numbers(const Root& root, const std::string& name, std::size_t count) {
  auto found = root.Attributes.find(name);
  if (found == root.Attributes.end()) return {};
  std::string text = found->second;
  std::replace(text.begin(), text.end(), ',', ' ');
  std::istringstream stream(text);
  std::vector<double> numbers;
  for (double number; stream >> number;) numbers.push_back(number);
  std::string rest;
  // The loop above ends with a failed read, and without this the next read would fail as well and
  // miss any text left over.
  stream.clear();
  stream >> rest;
  if (numbers.size() != count || (!rest.empty() && rest != "px"))
    throw std::runtime_error(name + "=\"" + found->second + "\" should be " + std::to_string(count) +
                             (count == 1 ? " number" : " numbers"));
  return numbers;
}

// The messages leave out the file, because ThrowErrors puts it in front.
void ReadDrawing(Drawing& drawing, const Shared& shared) {
  std::string text = ReadFile(drawing.File);
  Root root = ReadRoot(text);
  if (root.Empty) throw std::runtime_error("is empty");

  std::vector<double> box = Numbers(root, "viewBox", 4);
  std::vector<double> width = Numbers(root, "width", 1), height = Numbers(root, "height", 1);
  if (box.empty() && (width.empty() || height.empty()))
    throw std::runtime_error("needs width and height, or a viewBox");
  // An explicit width or height wins over the viewBox, whose last two numbers are its size.
  // Rounding up, 31.2 to 32, keeps the last partial pixel.
  drawing.Width = int(std::ceil(width.empty() ? box[2] : width[0]));
  drawing.Height = int(std::ceil(height.empty() ? box[3] : height[0]));
  if (drawing.Width < 1 || drawing.Height < 1) throw std::runtime_error("has no size");

  if (auto border = Numbers(root, "data-border", 4); !border.empty())
    std::copy(border.begin(), border.end(), drawing.Border.begin());
  if (auto pivot = Numbers(root, "data-pivot", 2); !pivot.empty()) {
    // The pivot is a fraction of the size, which may lie outside the drawing, or whole pixels from the lower left.
    const auto isWhole = [](double number) { return number == std::trunc(number); };
    // With a size of 100 by 50, "50 25" is in pixels and gives 0.5, 0.5. "1 1" stays a fraction
    // because nothing is above 1, and "1.5 0.5" because not all numbers are whole.
    const bool isPixels = std::ranges::max(pivot) > 1 && std::ranges::all_of(pivot, isWhole);
    drawing.Pivot = {pivot[0] / (isPixels ? drawing.Width : 1), pivot[1] / (isPixels ? drawing.Height : 1)};
  }
  // A board cell is 128 pixels and 1.024 units. Pieces and items are inside a container with a scale of 0.76.
  for (const auto& [folder, pixels] : {std::pair{"board/", 125}, {"effects/", 125}, {"pieces/", 95}, {"items/", 95}})
    if (drawing.Name.starts_with(folder)) drawing.PixelsPerUnit = pixels;
  // Comes after the folders, so a drawing can override their scale.
  if (auto ppu = Numbers(root, "data-ppu", 1); !ppu.empty()) drawing.PixelsPerUnit = ppu[0];

  // The later position must be filled first, because text added at NameEnd would shift TagEnd.
  text.insert(root.TagEnd, "<defs>" + shared.For(text) + "</defs>");
  for (auto [name, space] :
       {std::pair{"xmlns:xlink", "http://www.w3.org/1999/xlink"}, std::pair{"xmlns", "http://www.w3.org/2000/svg"}})
    if (!root.Attributes.contains(name)) text.insert(root.NameEnd, " " + std::string(name) + "=\"" + space + "\"");
  drawing.Svg = std::move(text);
}

}  // namespace

std::vector<Drawing> ReadArt(const fs::path& folder, const std::string& prefix) {
  if (!fs::is_directory(folder)) throw std::runtime_error(folder.string() + ": is no folder");
  Shared shared(folder / "shared");
  std::vector<Drawing> drawings;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".svg") continue;
    // The path without folder and extension, with forward slashes on every platform, for example
    // "pieces/red".
    std::string name = entry.path().lexically_relative(folder).replace_extension().generic_string();
    if (name.starts_with("shared/") || !name.starts_with(prefix)) continue;
    drawings.emplace_back().Name = name;
    drawings.back().File = entry.path().string();
  }
  // A directory is listed in no particular order, and sorting makes the result repeatable.
  std::sort(drawings.begin(), drawings.end(), [](auto& a, auto& b) { return a.Name < b.Name; });
  // The vector no longer grows from here on, so the tasks need no lock for their elements. They
  // all use the same Shared at once.
  Tools::ForEachIndex(drawings.size(), [&](std::size_t index) {
    try {
      ReadDrawing(drawings[index], shared);
    } catch (const std::exception& error) {
      drawings[index].Error = error.what();
    }
  });
  return drawings;
}

void ThrowErrors(const std::vector<Drawing>& drawings) {
  std::string lines;
  for (const Drawing& drawing : drawings)
    if (!drawing.Error.empty()) lines += (lines.empty() ? "" : "\n") + drawing.File + ": " + drawing.Error;
  if (!lines.empty()) throw std::runtime_error(lines);
}

}  // namespace Atlas
