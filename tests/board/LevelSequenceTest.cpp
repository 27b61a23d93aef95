#include <map>
#include <set>

#include "board/LevelTest.h"
#include "board/items/ItemTypeMapped.h"
#include "engine/assets/Resources.h"

// Checks the shipped levels as a sequence: their kinds, their variety and the pace of new elements.

namespace {

class LevelSequenceTest : public LevelTest {
 protected:
  using enum ItemTypeMapped;
  static constexpr int LevelCount = 650, LastTutorialLevel = 20;

  // What a player notices of a level.
  struct Outline {
    std::string Kind, Shape;
    std::vector<std::set<ItemTypeMapped>> Cells;  // the elements in each
    std::set<ItemTypeMapped> Elements;
    std::set<int> Missions;
  };

  // The colours of an item count as one element. Basic and special pieces are none.
  static ItemTypeMapped ElementOf(int id) {
    for (const ItemTypeMapped family : {CBo, CBa, CLB, CPB})
      if (LevelMission(1, static_cast<int>(family)).IsInTargetIds(id)) return family;
    const auto code = static_cast<ItemTypeMapped>(id);
    if (code < Bi || code == CBC || code == RB || code == BPA) return N;
    return code == CPU ? CP : code == NTO ? NTI : code;
  }

  static Outline OutlineOf(const LevelJson& record) {
    const auto level = LevelJson::DeserializeLevelFromLevelJson(record);
    Outline outline{*record.difficulty};
    for (const auto& cell : level->boardCellMetas) {
      outline.Shape += cell->isActive ? '#' : '.';
      std::set<ItemTypeMapped>& elements = outline.Cells.emplace_back();
      for (const auto id : {cell->pieceId, cell->obstacleId, cell->navigationId})
        if (id > static_cast<int>(P)) elements.insert(ElementOf(*id));
      for (const ShieldInfo& shield : cell->shieldInfos)
        elements.insert(static_cast<ItemTypeMapped>(shield.shieldType));
      elements.erase(N);
      outline.Elements.insert(elements.begin(), elements.end());
    }
    for (const auto& mission : level->missions) outline.Missions.insert(mission->metaId);
    return outline;
  }

  LevelSequenceTest() {
    const auto infos = Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
    for (int number = 1; number <= LevelCount; ++number)
      Outlines[number] = OutlineOf(*infos->Find(Format("DL{}", number)));
  }

  // The share of the cells of either board that are holes or hold the same elements in both.
  static double Likeness(const Outline& a, const Outline& b) {
    int cells = 0, alike = 0;
    for (std::size_t i = 0; i < a.Shape.size(); ++i) {
      if (a.Shape[i] == '.' && b.Shape[i] == '.') continue;
      ++cells;
      alike += a.Shape[i] == b.Shape[i] && a.Cells[i] == b.Cells[i];
    }
    return double(alike) / cells;
  }

  std::map<int, Outline> Outlines;  // by level number
};

TEST_F(LevelSequenceTest, DifficultiesRecurAtTheirIntervalsAndBoardsDiffer) {
  std::set<std::pair<std::string, std::vector<std::set<ItemTypeMapped>>>> boards;
  for (const auto& [number, level] : Outlines) {
    SCOPED_TRACE(number);
    const char* beat = number % 20 == 0 ? "B" : number % 6 == 0 ? "VH" : number % 3 == 0 ? "H" : "N";
    EXPECT_EQ(level.Kind, number < 20 ? "N" : number == 20 ? "H" : beat);
    EXPECT_TRUE(boards.emplace(level.Shape, level.Cells).second) << "Only colours and counts tell it from another.";
    if (number == 1) continue;
    const Outline& before = Outlines[number - 1];
    EXPECT_NE(level.Shape, before.Shape);
    EXPECT_NE(level.Missions, before.Missions);
    // The tutorial levels teach special pieces and super powers, and keep to few elements.
    if (number > LastTutorialLevel) EXPECT_NE(level.Elements, before.Elements);
  }
}

TEST_F(LevelSequenceTest, ABoardDoesNotReturnSoon) {
  for (const auto& [number, level] : Outlines)
    for (int before = std::max(number - 25, 1); number > LastTutorialLevel && before < number; ++before)
      EXPECT_LT(Likeness(level, Outlines[before]), 0.85) << before << " and " << number;
}

TEST_F(LevelSequenceTest, EachElementIsIntroducedPractisedAndThenMixed) {
  std::map<ItemTypeMapped, std::vector<int>> uses;
  for (const auto& [number, level] : Outlines)
    for (const ItemTypeMapped element : level.Elements) uses[element].push_back(number);
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<ItemTypeMapped>>([&](auto code) {
    const ItemTypeMapped element = ElementOf(static_cast<int>(code.value));
    EXPECT_TRUE(element == N || uses.contains(element)) << "No level has " << code.name;
  });

  std::map<int, ItemTypeMapped> introductions;
  for (const auto& [element, numbers] : uses) EXPECT_TRUE(introductions.emplace(numbers[0], element).second);
  int previous = 0;
  for (const auto& [number, element] : introductions) {
    SCOPED_TRACE(number);
    const int gap = number - std::exchange(previous, number);
    EXPECT_LE(gap, 15);
    if (number > LastTutorialLevel) EXPECT_GE(gap, 8);
    if (element == CP) continue;  // coins belong to the bonus levels

    // Three elements cannot be a mission, so they come with boxes. The makers of bubbles and clouds come with some of
    // these, because the goal for them would begin at 0.
    const std::map<ItemTypeMapped, ItemTypeMapped> companions{{OPS, OB}, {ORS, OB}, {Scu, OB}, {BSP, SBu}, {OCM, SC}};
    std::set<ItemTypeMapped> expected{element};
    if (const auto companion = companions.find(element); companion != companions.end())
      expected.insert(companion->second);
    EXPECT_EQ(Outlines[number].Elements, expected);
    EXPECT_EQ(Outlines[number].Kind, "N");
    const std::vector<int>& numbers = uses[element];
    ASSERT_GE(numbers.size(), 10u);
    if (number > LastTutorialLevel) EXPECT_LE(numbers[2], number + 3);
    EXPECT_GE(Outlines[numbers.back()].Elements.size(), 2u);
  }
}

}  // namespace
