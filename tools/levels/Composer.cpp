/*
 * Turns a plan, a seed and a strength into the text of a level file. Compose gets a layout for the
 * plan and hands it to LevelText, which picks the colours in its constructor and does the rest in
 * Write. Write fills the cells first, and doing so also counts what the missions ask for and
 * numbers the soil groups, so the missions can only be written afterwards. The random choices come
 * from one source that is seeded with the level number and the seed.
 */
#include "Composer.h"

#include <algorithm>
#include <map>
#include <set>

#include "Files.h"
#include "Layout.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"

namespace Levels {

namespace {

using Engine::Format;

constexpr std::string_view ColorLetters = "GYBRP";
constexpr int BonusMoves = 13;
constexpr int SeedsWithAllElements = 60;  // later seeds leave out the third, and then the second

// Bonus levels are laid out like the others.
constexpr Element CoinBags{"coin bags", 0, Placement::Loose, "CPU", "CPU", "solid dots", 16};
constexpr Element Coins{"coins", 0, Placement::Loose, "CP", "CP", "area solid", 24};

// The position in ColorLetters gives the number, from 1001 for G to 1005 for P, so the order of
// the letters must not change.
int ColorId(char letter) { return 1001 + static_cast<int>(ColorLetters.find(letter)); }

// Turns a layout into the text of a level file.
class LevelText {
 public:
  LevelText(const LevelPlan& plan, const Layout& layout, int seed, int strength)
      : _plan(plan), _layout(layout), _seed(seed), _strength(strength), _colors(ColorLetters) {
    // Two levels get the same start value only if their seeds are a multiple of 7919 apart.
    Engine::RandomSource random(static_cast<std::uint64_t>(plan.Number) * 7919 + static_cast<std::uint64_t>(seed));
    // The first colour is the one that a mission asks for, so neighbouring levels never ask for the same.
    std::swap(_colors[0], _colors[plan.Number % _colors.size()]);
    // Only the other four are shuffled, so the first colour depends on the level number alone.
    // Level 7 swaps the places 0 and 2 and gets B.
    std::string others = _colors.substr(1);
    random.Shuffle(others);
    _colors = _colors[0] + others;
    // Coins are hard to tell from yellow pieces at a glance.
    if (plan.Kind == Kind::Bonus) std::swap(_colors[_colors.find('Y')], _colors.back());
    // The draws have a fixed order; a new one in between would change what an existing seed gives.
    _rains = random.Chance(0.5f);
    _wantsColor = random.Chance(0.35f);
    _stripes = random.Range(0, 3);
    _random = random;
  }

  // Returns nothing if the board has no room for a first move.
  std::optional<std::string> Write() {
    // Must come before the cells are written, as their text includes these shields.
    PlaceSpawnedShields();
    for (int y = 0; y < Rows; ++y)
      for (int x = 0; x < Columns; ++x) _cells[x][y] = CellText(x, y);
    // Changes cells that are already written, so it stands between filling them and formatting the
    // board.
    if (!AddFirstLink()) return {};
    std::string idea = _layout.Shape.Name;
    for (const Layout::Layer& layer : _layout.Layers) idea += Format(", {} of {}", layer.Name, layer.Element->Name);
    return Format("{\n  {}{}: {}\n", ComposedMark, _seed, idea) +
           Format(R"(  "i": "{}", "d": "{}", "s": "{},{}", "mo": {},)", IdOf(_plan.Number), _plan.KindCode(), Columns,
                  Rows, BonusMoves) +
           Format("\n  \"mi\": \"{}\",\n  \"dW\": \"{}\",\n  \"me\": [\n{}  ],\n", Missions(), Weights(), Board()) +
           Format("  \"cR\": \"{}\"\n}\n", ColumnRules());
  }

 private:
  // The cells that a pattern draws as "2" are the first to get tougher.
  int HealthOf(const Layout::Mark& mark) const {
    // With a health of 1 to 3 and strength 4, a cell drawn as "2" has effort 6 and gets 1 + 6 * 2
    // / 6 = 3, another one gets 1 + 4 * 2 / 6 = 2. An element with a single step counts as having
    // two, so it takes that step at effort 3.
    const Element& element = *mark.Element;
    const int steps = element.MostHealth - element.LeastHealth;
    const int effort = _strength + (mark.Sign == '2' ? 2 : 0);
    return std::min(element.LeastHealth + effort * std::max(steps, 2) / 6, element.MostHealth);
  }

  // Colours run in stripes, so that they look arranged.
  char ColorAt(int x, int y) const {
    // Style 0 mirrors single columns, style 1 has stripes two cells wide, and the others have
    // bands that move on by one colour with each row. The first two have no remainder, so they
    // rely on a board of at most 8 columns to stay within the first four colours.
    const int fromEdge = std::min(x, Columns - 1 - x);
    return _colors[_stripes == 0 ? fromEdge : _stripes == 1 ? x / 2 : (y + fromEdge / 2) % 4];
  }

  // Uses at most three colours, and the two halves of the board start at different ones. For x = 5
  // and a count of 4 the indexes are 2, 2, 3 and 0.
  std::string ColorList(int x, int count) const {
    std::string list;
    for (int i = 0; i < count; ++i)
      list += Format("{}{}", i ? "," : "", ColorId(_colors[(x / 4 * 2 + i * 3 / count) % 4]));
    return list;
  }

  // Counts the "-" cells of the same element that follow a cell, without the cell itself. There is
  // no test for y below 0, so stepY must not be negative.
  int RunLength(int x, int y, int stepX, int stepY, Layout::Mark Layout::Cell::*layer) const {
    const Element* element = (_layout.Cells[x][y].*layer).Element;
    int length = 0;
    for (x += stepX, y += stepY; x >= 0 && x < Columns && y < Rows; x += stepX, y += stepY, ++length)
      if (const Layout::Mark& mark = _layout.Cells[x][y].*layer; mark.Element != element || mark.Sign != '-') break;
    return length;
  }

  // Soil breaks a group at a time, so a large patch is divided into connected groups of at most 4 x 2 cells.
  int SoilGroup(int x, int y) {
    if (!_soilGroups.contains({x, y})) FillSoilGroup(x, y, ++_soilGroupCount);
    return _soilGroups[{x, y}];
  }
  void FillSoilGroup(int x, int y, int group) {
    // A cell that has a group already ends the recursion here.
    if (!_soilGroups.emplace(std::pair(x, y), group).second) return;
    for (const auto& [nextX, nextY] : {std::pair(x - 1, y), {x + 1, y}, {x, y - 1}, {x, y + 1}}) {
      // The tests for negative values are needed because -1 / 4 is 0, which would pass as the
      // first block. The right edge needs none, since column 8 belongs to another block than
      // column 7. Row 0 is a block of its own, followed by the rows 1 and 2.
      const bool isInSamePart =
          nextX >= 0 && nextY >= 0 && nextY < Rows && nextX / 4 == x / 4 && (nextY + 1) / 2 == (y + 1) / 2;
      if (isInSamePart && _layout.Cells[nextX][nextY].Item.Element == _layout.Cells[x][y].Item.Element)
        FillSoilGroup(nextX, nextY, group);
    }
  }

  // A random piece could be one of the items that fall in, which would spoil the picture at the start.
  std::string FirstPiece(int x, int y) {
    // Very hard levels begin as a wall of bricks, with pairs that do not touch their like.
    if (_plan.Kind == Kind::VeryHard) return {_colors[(x / 2 + 2 * y) % 4]};
    const auto rains = [this](const Layout::Layer& layer) { return Rains(*layer.Element); };
    if (_plan.Kind == Kind::Bonus) return {_colors[_random.Range(0, 3)]};
    // The piece is fixed here if something rains; otherwise the cell is left as X.
    return {std::ranges::any_of(_layout.Layers, rains) ? _colors[_random.Range(0, 4)] : 'X'};
  }

  // Also adds to _counts, so it must run just once for each cell.
  std::string ItemText(int x, int y) {
    const Layout::Mark& mark = _layout.Cells[x][y].Item;
    if (!mark.Element) return FirstPiece(x, y);
    // The cell is covered by an element that is written in another cell, so it is not counted
    // again.
    if (mark.Sign == '-') return "N";
    const std::string_view code = mark.Element->Code;
    const int health = HealthOf(mark);
    _counts[mark.Element] += code == "OBH" || code == "OT" ? health : 1;  // these count what they hold
    // Cells end up inside JSON strings, so the quotes of a record are written with a backslash.
    if (code == "OBH") return Format(R"(OBH@{\"bottles\":[{}]})", ColorList(x, health));
    if (code == "OT") return Format(R"(OT@{\"dynamites\":[{}]})", ColorList(x, health));
    if (code == "OLP") {
      std::string bulbs;
      for (const char* corner : {"BottomLeft", "TopLeft", "BottomRight", "TopRight"})
        bulbs += Format(R"({}\"{}\":{})", bulbs.empty() ? "" : ",", corner, health);
      return R"(OLP@{\"LightPanelInfoDictionary\":{)" + bulbs + "}}";
    }
    if (code == "ORB") {
      // 0 points right, 1 left and 2 up; the step along x is then 1, -1 or 0.
      const int direction = static_cast<int>(std::string_view("><^").find(mark.Sign));
      const int step = (direction == 0) - (direction == 1);
      // In "> - - - - <" each arm first finds the four cells in between, and both are then cut to
      // 2. Of three cells each gets 1.
      int length = RunLength(x, y, step, direction == 2, &Layout::Cell::Item);
      // Two arms that meet share the cells between them.
      if (const int end = x + step * (length + 1); step != 0 && end >= 0 && end < Columns)
        if (_layout.Cells[end][y].Item.Element == mark.Element) length /= 2;
      return Format(R"(ORB@{\"length\":{},\"direction\":{}})", length, direction);
    }
    // An asterisk in the code is the place for the colour letter.
    std::string text = Engine::Replace(code, "*", std::string(1, ColorAt(x, y)));
    if (code == "OSo") text += Format(R"(@{\"soilGroupId\":{}})", SoilGroup(x, y));
    if (code == "OCa") {
      constexpr int verticalRocket = 1007, horizontalRocket = 1008;
      // Cells drawn as "2" hold a rocket unless the stripes have style 0: a vertical one in the
      // outermost columns, a horizontal one elsewhere.
      const int rocket = x == 0 || x == Columns - 1 ? verticalRocket : horizontalRocket;
      const bool holdsRocket = mark.Sign == '2' && _stripes != 0;
      text += Format(R"(@{\"pieceType\":{}})", holdsRocket ? rocket : ColorId(ColorAt(x, y)));
    }
    return health > 0 ? Format("{}%{}", text, health) : text;
  }

  std::string ShieldText(int x, int y) {
    const Layout::Mark& mark = _layout.Cells[x][y].Shield;
    // These cells have no shield in the layout. They are missing from _counts because Missions
    // takes their number from the set.
    if (_spawnedShields.contains({x, y})) return Format("_{}", _spawnedShield);
    if (!mark.Element || mark.Sign == '-') return {};
    ++_counts[mark.Element];
    // Only the first cell of a curtain is written, with the size of the whole. The 1 added to each
    // run is that cell: with two "-" cells to its right the width is 3. At strength 5 the target
    // count is 15 + 5 * 2 = 25.
    if (mark.Element->Placement == Placement::Curtain)
      return Format(R"(_Scu@{\"width\":{},\"height\":{},\"missionTargetId\":{},\"missionTargetCount\":{}})",
                    RunLength(x, y, 1, 0, &Layout::Cell::Shield) + 1, RunLength(x, y, 0, 1, &Layout::Cell::Shield) + 1,
                    ColorId(_colors[2 + x / 4]), 15 + 5 * (_strength / 2));
    const int health = HealthOf(mark);
    return health > 0 ? Format("_{}%{}", mark.Element->Code, health) : Format("_{}", mark.Element->Code);
  }

  // Spawners of shields have some near them at the start, so that the goal for them does not begin at 0: in the free
  // cells at their sides or, where there are none, in the next one of their column.
  void PlaceSpawnedShields() {
    std::vector<std::pair<int, int>> spawners;
    for (int x = 0; x < Columns; ++x)
      for (int y = 0; y < Rows; ++y) {
        const Element* item = _layout.Cells[x][y].Item.Element;
        if (!item || (item->Code != "BSP" && item->Code != "OCM")) continue;
        spawners.emplace_back(x, y);
        _spawnedShield = item->Code == "BSP" ? "SBu" : "SC";
      }
    // Tests x but not y, so callers must keep y on the board. A cell that is covered already also
    // counts as a success.
    const auto cover = [this](int x, int y) {
      const bool isFree = x >= 0 && x < Columns && _layout.Cells[x][y].IsOpen() && !_layout.Cells[x][y].Shield.Element;
      if (isFree) _spawnedShields.emplace(x, y);
      return isFree;
    };
    for (const auto& [x, y] : spawners)
      for (const int side : {x - 1, x + 1}) cover(side, y);
    // One free side cell at a single spawner is enough; the columns are searched only if no
    // spawner had one.
    if (!_spawnedShields.empty()) return;
    for (const auto& [x, y] : spawners) {
      // Looks downwards first. Only if nothing is free there does below reach -1, which lets the
      // upward loop run.
      int below = y - 1, above = y + 1;
      while (below >= 0 && !cover(x, below)) --below;
      while (below < 0 && above < Rows && !cover(x, above)) ++above;
    }
  }

  std::string CellText(int x, int y) {
    const char ground = _layout.Cells[x][y].Ground;
    if (ground == '.') return ".";
    const std::string text = ItemText(x, y) + ShieldText(x, y);
    if (ground == '#') return text;
    // Small letters come after capitals in the character set. A small and a capital letter of the
    // same name share a number, so b gives NTI|2 and B gives NTO|2.
    return ground >= 'a' ? Format("{};NTI|{}", text, ground - 'a' + 1) : Format("{};NTO|{}", text, ground - 'A' + 1);
  }

  // Three pieces of one colour in a row guarantee a first move.
  bool AddFirstLink() {
    // Starts in the fourth row from the top and goes down, trying the middle of each row before
    // its sides. The largest x is 5, as the link takes three cells.
    for (int y = Rows - 4; y >= 0; --y)
      for (const int x : {2, 3, 1, 4, 0, 5}) {
        const auto isOpen = [&](int step) {
          return _layout.Cells[x + step][y].IsOpen() && !_cells[x + step][y].ends_with("_SC");
        };
        if (!isOpen(0) || !isOpen(1) || !isOpen(2)) continue;
        // Replaces only the letter of the piece, so a shield or other ending behind it stays.
        for (int step = 0; step < 3; ++step) _cells[x + step][y][0] = _colors[0];
        return true;
      }
    return false;
  }

  // Up to strength 5 one random choice decides for the whole level; above that, whatever can rain
  // does.
  bool Rains(const Element& element) const { return element.CanRain && (_rains || _strength > 5); }

  std::string Missions() {
    if (_plan.Kind == Kind::Bonus) return "0_CP,0_CPU";
    std::string missions;
    int count = 0;
    for (const Layout::Layer& layer : _layout.Layers) {
      const Element* element = layer.Element;
      if (element->Mission.empty()) continue;
      // The divisions round down to multiples of 5. Two posts at strength 4 give 4 * 7 = 28 and so
      // 25; an element that rains, with 6 on the board at strength 3, gives 6 + 10 + 12 = 28 and
      // also 25.
      int amount = _counts[element];
      if (element->Placement == Placement::Post) amount = (amount + 2) * (3 + _strength) / 5 * 5;
      if (Rains(*element)) amount = (amount + 10 + 4 * _strength) / 5 * 5;
      missions += Format("{}{}_{}", count ? "," : "", amount, element->Mission);
      ++count;
    }
    if (!_spawnedShields.empty()) missions += Format(",{}_{}", _spawnedShields.size(), _spawnedShield), ++count;
    // A single goal is always joined by a colour, two goals only by chance or above strength 4,
    // and three or more never.
    const bool wantsColor = count == 1 || (count == 2 && (_wantsColor || _strength > 4));
    if (wantsColor) missions += Format(",{}_{}", OpenColorGoal, std::string(1, _colors[0]));
    return missions;
  }

  std::string Weights() const {
    const auto weight = [this](int color, int value) { return Format("{}:{}", std::string(1, _colors[color]), value); };
    std::string weights = weight(0, 10) + ',' + weight(1, 10) + ',' + weight(2, 10);
    if (_plan.Kind == Kind::Bonus) return weights + ",CP:6";
    weights += ',' + weight(3, 10);
    // The fifth colour comes in at strength 7 with weight 4 and reaches the 10 of the others at
    // strength 9.
    if (_strength > 6) weights += ',' + weight(4, 4 + 3 * (_strength - 7));
    for (const Layout::Layer& layer : _layout.Layers)
      if (Rains(*layer.Element)) weights += Format(",{}:4:1", layer.Element->Code);
    return weights;
  }

  // On hard levels each half of the board has colours of its own, and few of the others.
  std::string ColumnRules() const {
    // The first row is for the left half and favours the colours 0 and 1, the second favours 2 and
    // 3. With only two rows, the table allows at most 8 columns.
    constexpr int weights[2][5] = {{10, 10, 3, 3, 5}, {3, 3, 10, 10, 5}};
    std::string rules;
    for (int x = 0; x < Columns; ++x) {
      std::string rule;
      for (int color = 0; color < 5; ++color)
        rule += Format("{}{}:{}", color ? "/" : "", std::string(1, _colors[color]), weights[x / 4][color]);
      for (const Layout::Layer& layer : _layout.Layers)
        if (Rains(*layer.Element)) rule += Format("/{}:3:1", layer.Element->Code);
      // Only hard levels use the rule; for others each column gets a plain 1.
      rules += (x ? "," : "") + (_plan.Kind == Kind::Hard ? rule : "1");
    }
    return rules;
  }

  // Columns are aligned, except for the cells with long records.
  std::string Board() const {
    constexpr std::size_t widest = 12;
    // Cells longer than the limit count as 0 here, so one long record does not widen the whole
    // board.
    std::size_t width = 1;
    for (const auto& column : _cells)
      for (const std::string& cell : column) width = std::max(width, cell.size() <= widest ? cell.size() : 0);
    std::string text;
    // Row 0 is at the bottom, so the top row is written first.
    for (int y = Rows - 1; y >= 0; --y) {
      std::string row;
      for (int x = 0; x < Columns; ++x) {
        // With a width of 4 the columns start at 0, 5 and 10. Behind a long record the next cell
        // follows after one space, and later ones line up again once there is room.
        if (x > 0) row.resize(std::max(row.size() + 1, x * (width + 1)), ' ');
        row += _cells[x][y];
      }
      text += "    \"" + row + (y > 0 ? "\",\n" : "\"\n");
    }
    return text;
  }

  // The plan and the layout are only referred to, so both must live until Write has returned.
  const LevelPlan& _plan;
  const Layout& _layout;
  int _seed, _strength;
  std::string _colors;
  bool _rains, _wantsColor;
  int _stripes;
  Engine::RandomSource _random{0};
  // The column comes first, then the row counted from the bottom.
  std::array<std::array<std::string, Rows>, Columns> _cells;
  // The key is the address of an element, so the layers and the marks of a layout must point to
  // the same objects.
  std::map<const Element*, int> _counts;
  std::map<std::pair<int, int>, int> _soilGroups;
  int _soilGroupCount = 0;
  // Stays empty if the board has no spawner.
  std::string_view _spawnedShield;
  std::set<std::pair<int, int>> _spawnedShields;
};

}  // namespace

// Returns nothing if there is no layout for this seed or no place for a first link, so a caller
// must be ready for that.
std::optional<std::string> Compose(const LevelPlan& plan, int seed, int strength) {
  // A mixture of three that keeps failing loses one.
  LevelPlan chosen = plan;
  if (plan.Kind == Kind::Bonus) chosen.Elements = {&CoinBags, &Coins};
  // Seeds from 0 to 59 keep three elements, those from 60 to 119 lose the third, and from 120 on
  // the second goes and the third stays. Bonus levels have two and are not affected.
  if (seed >= SeedsWithAllElements && chosen.Elements.size() > 2)
    chosen.Elements.erase(chosen.Elements.begin() + (seed < 2 * SeedsWithAllElements ? 2 : 1));
  const std::optional<Layout> layout = MakeLayout(chosen, seed);
  return layout ? LevelText(chosen, *layout, seed, strength).Write() : std::nullopt;
}

}  // namespace Levels
