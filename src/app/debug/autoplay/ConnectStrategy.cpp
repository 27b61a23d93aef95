// Solves connect-items levels.
#include <algorithm>
#include <map>
#include <queue>

#include "app/debug/autoplay/Strategies.h"
#include "board/connect_items/ConnectItemsGameModeController.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/Cell.h"

namespace {

using Trail = Strategies::Move;
using GridPlace = std::pair<int, int>;

// Joins the items in pairs by trails that share no cell. Trails may overlap at first; a contested cell costs more in
// each round until they give way to each other.
class TrailRouter {
 public:
  // Cells that a finished trail touches are left out.
  TrailRouter() {
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (!ConnectItemsGameModeController::CheckIfMousePositionCloseToAnotherTrail(
              BoardUtils::GetWorldPositionFromLocation(cell->Location())) &&
          !ConnectItemsGameModeController::IsCellInConnectedCells(*cell))
        _items[{cell->Location().x, cell->Location().y}] = cell->Cell ? cell->Cell->ItemId() : 0;
  }

  // Empty when no solution was found.
  std::vector<Trail> Solve() {
    for (int round = 0; round < 300; ++round) {
      _uses.clear();
      std::vector<Trail> trails;
      for (const auto& [place, item] : _items)
        if (item != 0 && !_uses.contains(place)) trails.push_back(Route(place));
      if (std::ranges::any_of(trails, &Trail::empty)) return {};
      bool areDisjoint = true;
      for (const auto& [place, uses] : _uses) {
        _congestion[place] += uses - 1;
        areDisjoint &= uses == 1;
      }
      if (areDisjoint) return trails;
    }
    return {};
  }

 private:
  // The cheapest trail to an item of the same kind that has none yet. Empty when there is no way.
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
        open.emplace(cost - (1 + _congestion[next]) * (isUsed ? 4 : 1), next, place);
      }
    }
    return {};
  }

  std::map<GridPlace, int> _items;       // the item id in each usable cell, or 0
  std::map<GridPlace, int> _uses;        // how many trails of this round pass through the cell
  std::map<GridPlace, int> _congestion;  // the extra cost of a cell that trails shared in earlier rounds
};

}  // namespace

Strategies::Move Strategies::NextTrail() {
  const std::vector<Trail> trails = TrailRouter().Solve();
  return trails.empty() ? Move() : trails.front();
}
