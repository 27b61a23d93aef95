#include <map>
#include <queue>
#include <set>

#include "board/variants/ConnectItemsGameModeRemoteSettings.h"
#include "engine/base/Text.h"
#include "support/LevelRows.h"
#include "support/PlayTest.h"

namespace {

using Trail = std::vector<Vec2Int>;
using GridPlace = std::pair<int, int>;

// Joins the items in pairs by trails that share no cell. Trails may overlap at first; a contested cell costs more in
// each round until they give way to each other.
class TrailRouter {
 public:
  explicit TrailRouter(const Level& level) {
    for (const auto& cell : level.boardCellMetas)
      if (cell->isActive) _items[{cell->location.x, cell->location.y}] = cell->pieceId.value_or(0);
  }

  std::vector<Trail> Solve() {
    for (int round = 0; round < 300; ++round) {
      _uses.clear();
      std::vector<Trail> trails;
      for (const auto& [place, item] : _items)
        if (item != 0 && !_uses.contains(place)) trails.push_back(Route(place));
      bool isClear = true;
      for (const auto& [place, uses] : _uses) {
        _toll[place] += uses - 1;
        isClear &= uses == 1;
      }
      if (isClear) return trails;
    }
    return {};
  }

 private:
  // The cheapest trail to an item of the same kind that has none yet.
  Trail Route(GridPlace start) {
    std::priority_queue<std::tuple<int, GridPlace, GridPlace>> open;  // negative cost, cell, the cell before it
    std::map<GridPlace, GridPlace> before;
    for (open.emplace(0, start, start); !open.empty();) {
      const auto [cost, place, from] = open.top();
      open.pop();
      if (!before.emplace(place, from).second) continue;
      if (place != start && _items[place] != 0) {
        Trail trail;
        for (GridPlace at = place;; at = before[at]) {
          trail.emplace_back(at.first, at.second);
          ++_uses[at];
          if (at == start) return trail;
        }
      }
      const auto [x, y] = place;
      for (const GridPlace& next : {GridPlace(x - 1, y), {x + 1, y}, {x, y - 1}, {x, y + 1}}) {
        const auto item = _items.find(next);
        const bool isUsed = _uses.contains(next);
        if (item == _items.end() || (item->second != 0 && (item->second != _items[start] || isUsed))) continue;
        open.emplace(cost - (1 + _toll[next]) * (isUsed ? 4 : 1), next, place);
      }
    }
    return {{start.first, start.second}};
  }

  std::map<GridPlace, int> _items, _uses, _toll;
};

class ConnectLevelsTest : public PlayTest {};

TEST_F(ConnectLevelsTest, EveryLevelIsSolvedByTouch) {
  const auto entries = Engine::Split(ConnectItemsGameModeRemoteSettings::ConnectLevelInfo, ',');
  EXPECT_EQ(entries.size(), 23u);
  for (const std::string_view entry : entries) {
    const std::string id(entry.substr(entry.find('_') + 1));
    const Level& level = Start(id);
    ASSERT_EQ(level.id, id);
    ASSERT_TRUE(Wait()) << id;
    const std::vector<Trail> trails = TrailRouter(level).Solve();
    for (const Trail& trail : trails) Player->Draw(trail);
    EXPECT_TRUE(level.IsAllMissionsCompleted()) << id << ", " << trails.size() << " trails";
  }
}

TEST_F(ConnectLevelsTest, PairsThatMustCrossHaveNoSolution) {
  const auto level = LevelJson::DeserializeLevelFromLevelJson(LevelFromRows({"N R N", "B N B", "N R N"}, "2_R,2_B"));
  EXPECT_THAT(TrailRouter(*level).Solve(), testing::IsEmpty());
}

}  // namespace
