#include "Layout.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "engine/base/Random.h"
#include "engine/base/Text.h"

namespace Levels {

namespace {

constexpr int LeastOpenCells = 28, MostStarvedCells = 12, LeastElementCells = 12, LeastPractisedCells = 8;
constexpr int DrawingsPerGroup = 5;
constexpr int LopsidedSeeds = 100;  // some mixtures suit only the other drawings
constexpr int TriesPerShape = 40;
constexpr int LeastLinks = 18;  // through a cell that only a link clears; on a tip, the last one takes too long
constexpr std::string_view FeatureSigns = "oxv";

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
      if (isBlocked && cell.Ground >= 'a') return false;  // the teleport feeds a whole column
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

// On steps higher than one cell, or on teeth, a pattern that follows the floor falls apart.
bool HasEvenFloor(const Layout& layout) {
  int before = ActiveRows(layout, 0).front(), turns = 0, direction = 0;
  for (int x = 1; x < Columns; ++x) {
    const std::vector<int> rows = ActiveRows(layout, x);
    if (rows.empty()) continue;
    const int step = rows.front() - std::exchange(before, rows.front());
    if (std::abs(step) > 1) return false;
    if (step != 0) turns += std::exchange(direction, step) == -step;
  }
  return turns <= 1;
}

// The links of three that pass through a cell once all that breaks is gone. In a corner of a full board there are 18.
int LinksThrough(const Layout& layout, int x, int y) {
  const auto neighbours = [&layout](int fromX, int fromY) {
    std::vector<std::pair<int, int>> cells;
    for (int nextX = std::max(fromX - 1, 0); nextX <= std::min(fromX + 1, Columns - 1); ++nextX)
      for (int nextY = std::max(fromY - 1, 0); nextY <= std::min(fromY + 1, Rows - 1); ++nextY) {
        const Layout::Cell& cell = layout.Cells[nextX][nextY];
        const bool isSmall = !cell.Item.Element || IsSmallBlocker(cell.Item.Element);
        if (cell.IsActive() && isSmall && (nextX != fromX || nextY != fromY)) cells.emplace_back(nextX, nextY);
      }
    return cells;
  };
  const auto beside = neighbours(x, y);
  int links = static_cast<int>(beside.size() * (beside.size() - 1) / 2);
  for (const auto& [nextX, nextY] : beside) links += static_cast<int>(neighbours(nextX, nextY).size()) - 1;
  return links;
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
      const bool needsLink = element.Placement == Placement::Grass || element.Placement == Placement::Bubble;
      if (needsLink && LinksThrough(layout, x, y) < LeastLinks) return {};
      ++placed;
      hidden += cell.Item.Element != nullptr;
      (IsShield(element.Placement) ? cell.Shield : cell.Item) = {&element, sign};
    }
  }
  if (placed * 100 < drawn * (canBeClipped ? 85 : 100) || placed > element.MostCells) return {};
  if (element.Placement == Placement::Curtain && hidden < 4) return {};
  if (!IsPlayable(layout)) return {};
  layout.Layers.push_back({&element, pattern.Name, pattern.Has("dots"), placed});
  return layout;
}

// Two scattered patterns read as noise, and so does one on a lopsided shape.
bool LooksOrderly(const Layout& layout, const Drawing& pattern) {
  if (pattern.Has("floor") && !pattern.Has("posts") && !HasEvenFloor(layout)) return false;
  if (!layout.Shape.IsSymmetric() && !layout.Shape.HasTeleports())
    return !pattern.Has("dots") && layout.Layers.size() < 2;
  return !pattern.Has("dots") || pattern.Has("floor") ||
         std::ranges::none_of(layout.Layers, &Layout::Layer::IsScattered);
}

bool Place(Layout& layout, const Element& element, Engine::RandomSource& random) {
  std::vector<const Drawing*> patterns;
  for (const std::string_view tag : Engine::Split(element.Patterns, ' '))
    for (const Drawing& pattern : Patterns())
      if (pattern.Has(tag) && LooksOrderly(layout, pattern)) patterns.push_back(&pattern);
  random.Shuffle(patterns);

  const int bottom = (Rows - layout.Shape.Height()) / 2;
  for (const Drawing* pattern : patterns) {
    // A pattern looks intended when it is centred or rests on the bottom; other heights are the last resort.
    const int room = layout.Shape.Height() - pattern->Height();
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

// Divides the cells of a pattern into large items. Returns false when some are left over.
bool DivideIntoSquares(Drawing& pattern) {
  std::vector<std::string>& lines = pattern.Lines;
  const auto isFree = [&](int x, int y) {
    return x < Columns && y < pattern.Height() && (lines[y][x] == '1' || lines[y][x] == '2');
  };
  for (int y = 0; y < pattern.Height(); ++y)
    for (int x = 0; x < Columns; ++x) {
      if (!isFree(x, y)) continue;
      if (!isFree(x + 1, y) || !isFree(x, y + 1) || !isFree(x + 1, y + 1)) return false;
      lines[y][x] = 'A';
      lines[y][x + 1] = lines[y + 1][x] = lines[y + 1][x + 1] = '-';
    }
  return true;
}

// Fills the features of a picture that have the given signs.
bool PlaceOnFeatures(Layout& layout, const Element& element, std::string_view signs) {
  Drawing pattern{{}, {}, layout.Shape.Lines};
  for (const char sign : signs)
    pattern.Name += (pattern.Name.empty() ? "" : " and ") + layout.Shape.Tags.at(FeatureSigns.find(sign));
  int cells = 0;
  for (std::string& line : pattern.Lines)
    for (char& sign : line) {
      const bool isFeature = signs.find(static_cast<char>(std::tolower(sign))) != signs.npos;
      cells += isFeature;
      sign = !isFeature ? '.' : std::isupper(sign) ? '2' : '1';
    }

  bool suits = false;
  switch (element.Placement) {
    case Placement::Block:
    case Placement::LargeCloud: suits = DivideIntoSquares(pattern); break;
    case Placement::LargeBird: suits = cells <= 8 && DivideIntoSquares(pattern); break;
    case Placement::Post:
    case Placement::Bird: suits = cells <= 8; break;
    case Placement::Fixed:
    case Placement::Loose:
    case Placement::Cloud: suits = cells >= std::min(6, element.MostCells); break;
    case Placement::Bubble:
    case Placement::Grass: suits = cells >= 8; break;
    default: break;
  }
  const auto stamped = suits ? Stamp(layout, element, pattern, (Rows - pattern.Height()) / 2) : std::nullopt;
  if (stamped) layout = *stamped;
  return stamped.has_value();
}

// Shares the features of the picture out among the elements. The others use a pattern if they do not blur the picture.
bool FillPicture(Layout& layout, const std::vector<const Element*>& elements, Engine::RandomSource& random) {
  std::vector<std::string> signs(elements.size() + 1);  // the last entry takes a feature that stays empty
  for (std::size_t feature = 0; feature < layout.Shape.Tags.size(); ++feature) {
    const bool isOptional = FeatureSigns[feature] == 'v';
    signs[random.Range(0, static_cast<int>(elements.size()) + isOptional)] += FeatureSigns[feature];
  }
  for (std::size_t i = 0; i < elements.size(); ++i) {
    const Element& element = *elements[i];
    const bool blursPicture = element.Placement == Placement::Block ||
                              (element.Placement >= Placement::Fixed && element.Placement != Placement::Curtain);
    if (signs[i].empty() ? blursPicture || !Place(layout, element, random)
                         : !PlaceOnFeatures(layout, element, signs[i]))
      return false;
  }
  return true;
}

// A few items on a large board are no picture, and a new element is not learned from two of them.
bool IsFullEnough(const Layout& layout, const LevelPlan& plan) {
  int covered = 0;
  for (const Layout::Layer& layer : layout.Layers) {
    covered += layer.Cells;
    const Element& element = *layer.Element;
    const bool comesInFew = element.Placement == Placement::Bird || element.Placement == Placement::Post;
    const int least = std::min(comesInFew ? LeastPractisedCells / 2 : LeastPractisedCells, element.MostCells * 3 / 4);
    if (plan.IsPractice && &element == plan.Elements[0] && layer.Cells < least) return false;
  }
  return covered >= LeastElementCells;
}

// The drawings are divided into groups, which the levels take in turn, so that a drawing never returns soon. The levels
// of a group go through its drawings. When the one whose turn it is does not suit the level, the others follow from the
// one that is used the furthest from here. Lopsided drawings are turned round every other time.
Drawing ChooseShape(const std::vector<Drawing>& drawings, int number, bool hasTeleports, bool isLopsided, int turn) {
  std::vector<const Drawing*> suitable;
  for (const Drawing& drawing : drawings)
    if (drawing.HasTeleports() == hasTeleports && (hasTeleports || drawing.IsSymmetric() != isLopsided))
      suitable.push_back(&drawing);
  const int count = static_cast<int>(suitable.size()), groups = std::max(count / DrawingsPerGroup, 1);
  const int group = number % groups, size = (count - group + groups - 1) / groups, round = number / groups;
  // 0, then half-way round the group, and from there alternately to both sides.
  const int step = turn % size == 0 ? 0 : size / 2 + turn % size / 2 * (turn % size % 2 ? -1 : 1);
  Drawing drawing = *suitable[static_cast<std::size_t>((round + step) % size * groups + group)];
  if (isLopsided && !hasTeleports && round / size % 2 == 1)
    for (std::string& line : drawing.Lines) std::ranges::reverse(line);
  return drawing;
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
  const bool hasTeleports =
      std::erase_if(elements, [](const Element* element) { return element->Placement == Placement::Teleport; }) > 0;

  // A picture suits fewer mixtures of elements than a plain shape, so it is tried first. Teleports show best on the
  // shapes that were drawn for them.
  const bool isPicture = plan.Kind == Kind::Bonus || (seed == 0 && !hasTeleports) || seed % 2 == 1;
  Layout empty;
  const bool isLopsided = plan.IsHard() && seed < LopsidedSeeds;
  const int number = plan.Number;
  const int useOfDrawings = hasTeleports               ? number
                            : plan.Kind == Kind::Bonus ? number / 20
                            : isLopsided               ? number / 3
                                                       : number - number / 3;
  empty.Shape =
      ChooseShape(isPicture ? Pictures() : Shapes(), useOfDrawings, hasTeleports, isLopsided, (seed + isPicture) / 2);
  const int bottom = (Rows - empty.Shape.Height()) / 2;
  for (int line = 0; line < empty.Shape.Height(); ++line)
    for (int x = 0; x < Columns; ++x) {
      const char sign = empty.Shape.Lines[line][x];
      const bool isFeature = FeatureSigns.find(static_cast<char>(std::tolower(sign))) != FeatureSigns.npos;
      empty.Cells[x][bottom + line].Ground = isFeature ? '#' : sign;
    }

  for (int tries = 0; tries < TriesPerShape; ++tries) {
    Layout layout = empty;
    const auto place = [&](const Element* element) { return Place(layout, *element, random); };
    const bool isFilled = isPicture ? FillPicture(layout, elements, random) : std::ranges::all_of(elements, place);
    if (isFilled && IsFullEnough(layout, plan)) return layout;
  }
  return {};
}

}  // namespace Levels
