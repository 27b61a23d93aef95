/*
 * Reads hand-drawn boards from three text files into lists that the rest of the tool shares. Each
 * list is parsed on its first request and then kept, so references to its drawings stay valid
 * until the program ends. A malformed row throws instead of giving a crooked drawing.
 */
#include "Drawings.h"

#include <algorithm>

#include "Files.h"
#include "engine/base/Text.h"

namespace Levels {

namespace {

std::vector<Drawing> ReadDrawings(const std::string& file) {
  std::vector<Drawing> drawings;
  const std::string text = ReadText(SourcePath("tools/levels/" + file));
  for (const std::string_view line : Engine::Split(text, '\n')) {
    if (line.empty() || line.starts_with("//")) continue;
    // A line with a colon starts a drawing: "Ring: dots floor" gives the name "Ring" and two tags.
    // The rows below belong to it until the next such line.
    if (const std::size_t colon = line.find(':'); colon != line.npos) {
      Drawing& drawing = drawings.emplace_back(Drawing{std::string(line.substr(0, colon))});
      for (const std::string_view tag : Engine::Split(line.substr(colon + 1), ' '))
        if (!tag.empty()) drawing.Tags.emplace_back(tag);
    } else if (drawings.empty() || line.size() != Columns || drawings.back().Height() == Rows) {
      throw std::runtime_error(file + ": this row does not fit a drawing: " + std::string(line));
    } else {
      // The file shows the top row first, so each row goes in front of the earlier ones and
      // Lines[0] ends up as the bottom.
      drawings.back().Lines.emplace(drawings.back().Lines.begin(), line);
    }
  }
  return drawings;
}

}  // namespace

bool Drawing::IsSymmetric() const {
  // Signs are compared exactly, so "x......X" does not count as symmetric.
  return std::ranges::all_of(
      Lines, [](const std::string& line) { return std::equal(line.begin(), line.end(), line.rbegin()); });
}

bool Drawing::HasTeleports() const {
  return std::ranges::any_of(Lines, [](const std::string& line) { return line.find('a') != line.npos; });
}

bool Drawing::Has(std::string_view tag) const { return std::ranges::find(Tags, tag) != Tags.end(); }

const std::vector<Drawing>& Shapes() {
  static const std::vector<Drawing> shapes = ReadDrawings("shapes.txt");
  return shapes;
}

const std::vector<Drawing>& Pictures() {
  static const std::vector<Drawing> pictures = ReadDrawings("pictures.txt");
  return pictures;
}

const std::vector<Drawing>& Patterns() {
  static const std::vector<Drawing> patterns = ReadDrawings("patterns.txt");
  return patterns;
}

}  // namespace Levels
