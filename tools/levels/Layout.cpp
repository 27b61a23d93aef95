#include "Layout.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/base/Text.h"

namespace Levels {

namespace {

constexpr int LeastOpenCells = 28, MostStarvedCells = 12, LeastElementCells = 10;
// Each level draws from one of these groups of shapes in turn, so that a shape never returns soon.
constexpr int ShapeGroups = 7;

bool IsShield(Placement placement) { return placement >= Placement::Bubble; }
bool IsObstacle(Placement placement) {
  return placement == Placement::Post || placement == Placement::Block || placement == Placement::Arm ||
         placement == Placement::Fixed;
}
bool IsSmallBlocker(const Element* element) {
  return element && (element->Placement == Placement::Fixed || element->Placement == Placement::Loose);
}

std::vector<int> ActiveRows(const Layout& layout, int x) {
  std::vector<int> rows;
  for (int y = 0; y < Rows; ++y)
    if (layout.Cells[x][y].IsActive()) rows.push_back(y);
  return rows;
}

bool IsFreeFor(const Layout::Cell& cell, const Element& element) {
  if (cell.Shield.Element) return false;
  if (cell.Item.Element && cell.Item.Element->Code == "OCM") return false;  // its steam would show through a curtain
  if (element.Placement == Placement::Grass || element.Placement == Placement::Curtain)
    return !cell.Item.Element || IsSmallBlocker(cell.Item.Element);
  return !cell.Item.Element && (cell.Ground == '#' || IsShield(element.Placement));
}

// Pieces must have room to be linked, few may be cut off from new ones, and birds need a way down.
bool IsPlayable(const Layout& layout) {
  int open = 0, starved = 0;
  for (int x = 0; x < Columns; ++x) {
    const std::vector<int> rows = ActiveRows(layout, x);
    bool isBlocked = false, isBlockedForGood = false;
    for (auto y = rows.rbegin(); y != rows.rend(); ++y) {
      const Layout::Cell& cell = layout.Cells[x][*y];
      const Element* item = cell.Item.Element;
      if (isBlockedForGood && !(item && item->Placement == Placement::Post)) return false;
      if (cell.IsOpen()) ++(isBlocked ? starved : open);
      if (!item) continue;
      isBlocked |= IsObstacle(item->Placement);
      isBlockedForGood |= item->Placement == Placement::Post;
      const bool isBird = item->Placement == Placement::Bird || item->Placement == Placement::LargeBird;
      if (isBird && rows.rend() - y < 5) return false;
      if (item->Placement != Placement::LargeBird) continue;
      const bool hasGap = rows.back() - rows.front() >= std::ssize(rows);
      if (hasGap || (cell.Item.Sign == 'A' && ActiveRows(layout, x + 1).front() != rows.front())) return false;
    }
  }
  return open >= LeastOpenCells && starved <= MostStarvedCells;
}

// "floor" and "top" patterns follow the outline of each column; the others keep their form, `lift` rows up.
std::optional<Layout> Stamp(Layout layout, const Element& element, const Drawing& pattern, int lift) {
  const bool canBeClipped = pattern.Has("solid") || pattern.Has("area") || pattern.Has("posts");
  int drawn = 0, placed = 0, hidden = 0;
  for (int x = 0; x < Columns; ++x) {
    const std::vector<int> rows = ActiveRows(layout, x);
    for (int line = 0; line < pattern.Height(); ++line) {
      const char sign = pattern.Lines[line][x];
      if (sign == '.') continue;
      ++drawn;
      int y = lift + line;
      if (pattern.Has("floor") || pattern.Has("top")) {
        const int index = pattern.Has("floor") ? line : static_cast<int>(rows.size()) - pattern.Height() + line;
        y = index >= 0 && index < std::ssize(rows) ? rows[index] : Rows;
      }
      if (y >= Rows || !layout.Cells[x][y].IsActive()) continue;
      Layout::Cell& cell = layout.Cells[x][y];
      if (!IsFreeFor(cell, element)) return {};
      ++placed;
      hidden += cell.Item.Element != nullptr;
      (IsShield(element.Placement) ? cell.Shield : cell.Item) = {&element, sign};
    }
  }
  if (placed * 100 < drawn * (canBeClipped ? 80 : 100) || placed > element.MostCells) return {};
  if (element.Placement == Placement::Curtain && hidden < 4) return {};
  if (!IsPlayable(layout)) return {};
  layout.Layers.push_back({&element, &pattern});
  return layout;
}

// Two scattered patterns read as noise, and so does one on a lopsided shape.
bool LooksOrderly(const Layout& layout, const Drawing& pattern) {
  if (!layout.Shape->IsSymmetric() && !layout.Shape->Has("teleports"))
    return !pattern.Has("dots") && layout.Layers.size() < 2;
  const auto isScattered = [](const Layout::Layer& layer) { return layer.Pattern->Has("dots"); };
  return !pattern.Has("dots") || pattern.Has("floor") || std::ranges::none_of(layout.Layers, isScattered);
}

bool Place(Layout& layout, const Element& element, Engine::RandomSource& random) {
  std::vector<const Drawing*> patterns;
  for (const std::string_view tag : Engine::Split(element.Patterns, ' '))
    for (const Drawing& pattern : Patterns())
      if (pattern.Has(tag) && LooksOrderly(layout, pattern)) patterns.push_back(&pattern);
  random.Shuffle(patterns);

  const int bottom = (Rows - layout.Shape->Height()) / 2;
  for (const Drawing* pattern : patterns) {
    // A pattern looks intended when it is centred or rests on the bottom; other heights are the last resort.
    const int room = layout.Shape->Height() - pattern->Height();
    std::vector<int> lifts{room / 2, 0};
    if (random.Chance(0.4f)) std::swap(lifts[0], lifts[1]);
    lifts.insert(lifts.end(), {1, (room + 1) / 2, 2, room - 1});
    if (element.Placement == Placement::LargeBird) lifts = {room, room - 1, room - 2};
    for (const int lift : lifts)
      if (auto stamped = lift >= 0 && lift <= room ? Stamp(layout, element, *pattern, bottom + lift) : std::nullopt) {
        layout = *stamped;
        return true;
      }
  }
  return false;
}

}  // namespace

bool Layout::Cell::IsOpen() const {
  const bool isHidden =
      Shield.Element && Shield.Element->Placement != Placement::Bubble && Shield.Element->Placement != Placement::Grass;
  return IsActive() && !Item.Element && !isHidden;
}

std::optional<Layout> MakeLayout(const LevelPlan& plan, int seed) {
  Engine::RandomSource random(static_cast<std::uint64_t>(plan.Number) * 100003 + static_cast<std::uint64_t>(seed));
  std::vector<const Element*> elements = plan.Elements;
  std::ranges::stable_sort(elements, {}, &Element::Placement);  // the most demanding first
  const bool hasTeleports = !elements.empty() && elements[0]->Placement == Placement::Teleport;

  std::vector<const Drawing*> shapes;
  const int groups = hasTeleports ? 2 : ShapeGroups;
  int index = 0;
  for (const Drawing& shape : Shapes())
    if (shape.Has("teleports") == hasTeleports && index++ % groups == plan.Number % groups) shapes.push_back(&shape);

  Layout layout;
  layout.Shape = shapes.at(random.Range(0, static_cast<int>(shapes.size())));
  const int bottom = (Rows - layout.Shape->Height()) / 2;
  for (int line = 0; line < layout.Shape->Height(); ++line)
    for (int x = 0; x < Columns; ++x) layout.Cells[x][bottom + line].Ground = layout.Shape->Lines[line][x];
  for (const Element* element : elements)
    if (element->Placement != Placement::Teleport && !Place(layout, *element, random)) return {};

  // A few items on a large board are no picture.
  int covered = 0;
  for (const auto& column : layout.Cells)
    for (const Layout::Cell& cell : column) covered += cell.Item.Element || cell.Shield.Element;
  if (covered < LeastElementCells && elements.size() > 1 && seed < PatientSeeds) return {};
  return layout;
}

}  // namespace Levels
