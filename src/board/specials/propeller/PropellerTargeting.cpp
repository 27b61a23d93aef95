// Where a propeller projectile flies.
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/BoardSearches.h"
#include "board/grid/ColumnManager.h"
#include "board/items/Cell.h"
#include "board/items/DamageType.h"
#include "board/level/LevelManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerAnimationType.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "engine/base/Random.h"
#include "engine/data/EnumWords.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/utils/Lists.h"

using SpecialsUtils::Board;

namespace {

// An item that covers several cells is hit only once, so it counts only once.
bool CanAddOtherBoardCellForPointCalculation(const BoardCell& boardCell, const BoardCell& candidate) {
  // An empty cell shares no item with another one, so it never blocks the count. Otherwise the
  // item already counted decides whether the candidate's item could be hit along with it.
  return !boardCell.Cell || !candidate.Cell || boardCell.Cell->CanTakeDamageOtherCellAtSameTime(candidate.Cell.Get());
}

// Sums up the priorities of cells.
class PriorityTotal {
 public:
  // Compares a big item only with the big-item cells counted so far. A refused cell adds nothing
  // to either sum: an item of priority 5 on two cells that refuse each other gives 5, not 10.
  void Add(BoardCell& cell) {
    if (cell.Cell && cell.Cell->IsBigItem()) {
      for (const BoardCell* counted : _bigItemCells)
        if (!CanAddOtherBoardCellForPointCalculation(*counted, cell)) return;
      // Keeps a pointer to the caller's cell, so a total must not outlive the cells it was given.
      _bigItemCells.push_back(&cell);
    }
    Value += cell.GetPriorityValue();
    PieceLead += cell.PiecePriorityValue - cell.BoardPriorityValue;
  }

  int Value = 0;
  int PieceLead = 0;  // how much more the pieces contribute than the obstacles and shields

 private:
  std::vector<const BoardCell*> _bigItemCells;
};

// Collects the candidates with the highest score; scores below -1 never win.
template <class T>
struct BestCandidates {
  // A better score drops the earlier winners, a weaker one is ignored and an equal one joins the
  // list. Scores 3, 5, 5, 4 leave the two fives and a Score of 5. As Score starts at -1, a first
  // candidate with -1 still gets in.
  void Offer(T candidate, int score) {
    if (score > Score) Winners.clear();
    if (score < Score) return;
    Score = score;
    Winners.push_back(std::move(candidate));
  }
  // Needs at least one winner, since front() of an empty vector is undefined. The reference points
  // into Winners and ends with it.
  const T& PickAtRandom() {
    Game::Common::Shuffle(Winners);
    return Winners.front();
  }

  std::vector<T> Winners;
  int Score = -1;
};

PropellerTargetingInfo TargetOf(BoardCell& cell) { return {cell, cell.GetPriorityValue(), false}; }

// The last resort of the searches below. It relies on the board having at least one cell, as the
// first one stands in when no active cell is found.
PropellerTargetingInfo RandomTarget() {
  BoardCell* cell = BoardUtils::GetRandomActiveBoardCell();  // none while every piece is linked or merging
  return TargetOf(cell ? *cell : *BoardUtils::AllBoardCells.front());
}

// The score passed on is that of the whole shape, not the priority of the chosen cell alone.
PropellerTargetingInfo PickTarget(BestCandidates<BoardCell*>& best) {
  return best.Winners.empty() ? RandomTarget() : PropellerTargetingInfo{best.PickAtRandom(), best.Score, false};
}

// Scores each candidate by its own priority, plus that of its four neighbours if the landing hits
// them. Neighbours are looked up on the whole board, so a cell missing from the candidates can
// still raise the total of the one beside it.
PropellerTargetingInfo GetBestBoardCellToExplodeUsingPropellerProjectile(const BoardCells& candidates,
                                                                         PropellerAnimationType type, bool converted) {
  // Asks for the landing shape (isOnStart is false), because the damage at take-off does not
  // depend on the target.
  const bool hitsNeighbours =
      PropellerUtils::GetProjectileEffectType(type, converted, false) == ProjectileEffectType::Neighbour;
  // A projectile that comes from a spawner ignores spawner cells, both as targets and as
  // neighbours that add to a total.
  const auto isSkipped = [type](const BoardCell& cell) {
    return type == PropellerAnimationType::FromPropellerSpawner &&
           PropellerUtils::IsGivenBoardCellPropellerSpawner(cell);
  };
  BestCandidates<PropellerTargetingInfo> best;
  for (const auto& cell : candidates) {
    if (isSkipped(*cell)) continue;
    PriorityTotal total;
    total.Add(*cell);
    if (hitsNeighbours)
      for (const Direction direction : {Direction::Top, Direction::Down, Direction::Right, Direction::Left})
        if (BoardCell* neighbour = BoardUtils::TryGetBoardCellFromDirection(cell->Location(), direction);
            neighbour && !isSkipped(*neighbour))
          total.Add(*neighbour);
    // The projectile follows the piece only if pieces outweigh the rest of the shape: 6 against 4
    // gives a lead of 2 and follows, 4 against 4 gives 0 and flies to the cell.
    best.Offer({cell, total.Value, total.PieceLead > 0}, total.Value);
  }
  // Reached when each candidate was skipped or scored below -1.
  if (best.Winners.empty()) return RandomTarget();
  Game::Common::ShuffleWithSeed(best.Winners, Engine::Random().Range(1, 1000));
  return best.Winners.front();
}

// Sums each row and column once, so that scoring a cell takes two lookups instead of a walk along
// both lines.
PropellerTargetingInfo FindHighestPriorityBoardCellConsideringRowAndColumn() {
  std::vector<int> rows, columns;
  for (int y = 0; y < BoardUtils::GetRowCount(); ++y)
    rows.push_back(PropellerUtils::GetRowTotalPropellerPriorityValue(y));
  for (int x = 0; x < BoardUtils::GetColumnCount(); ++x)
    columns.push_back(PropellerUtils::GetColumnTotalPropellerPriorityValue(x));
  BestCandidates<BoardCell*> best;
  for (const auto& cell : BoardUtils::AllBoardCells) {
    const Vec2Int at = cell->Location();
    // The cell lies in both lines, so its own priority is taken off once: row 12, column 9 and own
    // priority 4 give 17.
    best.Offer(cell.Get(), rows[static_cast<std::size_t>(at.y)] + columns[static_cast<std::size_t>(at.x)] -
                               cell->GetPriorityValue());
  }
  return PickTarget(best);
}

// Returns all tied cells, and an empty list if the row has no cell with a score of at least -1.
BoardCells GetHighestPriorityBoardCellsInRow(int row) {
  BestCandidates<Ref<BoardCell>> best;
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (cell->Location().y == row) best.Offer(cell, cell->GetPriorityValue());
  return best.Winners;
}

// One of the best cells of one of the best lines.
template <class BestCellsOf>
PropellerTargetingInfo PickTargetInLine(BestCandidates<int>& lines, BestCellsOf bestCellsOf) {
  // Ties are broken twice, first between the lines and then between the best cells of the chosen
  // line.
  BoardCells cells = lines.Winners.empty() ? BoardCells() : bestCellsOf(lines.PickAtRandom());
  if (cells.empty()) return RandomTarget();
  Game::Common::Shuffle(cells);
  // Reports the total of the line, since the rocket hits all of it wherever in the line it lands.
  return {cells.front(), lines.Score, false};
}

PropellerTargetingInfo GetBestBoardCellToExplodeWithVerticalRocket() {
  BestCandidates<int> columns;
  for (int x = 0; x < BoardUtils::GetColumnCount(); ++x)
    columns.Offer(x, PropellerUtils::GetColumnTotalPropellerPriorityValue(x));
  return PickTargetInLine(columns, [](int x) {
    return Board().columnManagers[static_cast<std::size_t>(x)]->GetHighestPropellerPriorityBoardCellList();
  });
}

PropellerTargetingInfo GetBestBoardCellToExplodeWithHorizontalRocket() {
  BestCandidates<int> rows;
  // Rows above the highest active one are not considered. The direction of the loop does not
  // favour a row, because ties are shuffled later.
  for (int y = BoardUtils::MaxActiveBoardCellIndexY; y >= 0; --y)
    rows.Offer(y, PropellerUtils::GetRowTotalPropellerPriorityValue(y));
  return PickTargetInLine(rows, GetHighestPriorityBoardCellsInRow);
}

// Scores the square around each cell, 2 * radius + 1 cells wide. A radius of 1 covers up to 9
// cells with the centre; places outside the board add nothing.
PropellerTargetingInfo GetBestBoardCellToExplodeWithBomb() {
  const int radius = PropellerConfiguration::ComboWithBombConfigurationMeta.GetBombRadius();
  BestCandidates<BoardCell*> best;
  for (const auto& cell : BoardUtils::AllBoardCells) {
    // A cell without priority of its own cannot be the centre, however rich its surroundings are,
    // but it still counts as part of other squares. If all cells have 0, there is no winner and
    // the target is random.
    if (cell->GetPriorityValue() == 0) continue;
    PriorityTotal total;
    for (int dx = -radius; dx <= radius; ++dx)
      for (int dy = -radius; dy <= radius; ++dy)
        if (BoardCell* other = BoardUtils::TryGetBoardCellFromLocation(cell->Location() + Vec2Int(dx, dy)))
          total.Add(*other);
    best.Offer(cell.Get(), total.Value);
  }
  return PickTarget(best);
}

// Leaves out the centre and the columns that are too short to reach this row.
void AddRestOfRow(const BoardCell& center, BoardCells& cells) {
  for (const auto& column : Board().columnManagers)
    if (column->ColumnIndex() != center.Location().x && center.Location().y < column->BoardCellCount())
      cells.emplace_back(column->GetBoardCell(center.Location().y));
}

void AddRestOfColumn(const BoardCell& center, BoardCells& cells) {
  const ColumnManager& column = *Board().columnManagers[static_cast<std::size_t>(center.Location().x)];
  for (int y = 0; y < column.BoardCellCount(); ++y)
    if (y != center.Location().y) cells.emplace_back(column.GetBoardCell(y));
}

}  // namespace

PropellerTargetingInfo PropellerUtils::GetBestBoardCellToExplodeForPropeller(
    PropellerAnimationType type, bool isProjectileConvertedFromColorBlaster) {
  // A recorded target overrides the search. The follow flag is taken before the location is looked
  // up, so it is consumed even if no cell is there and the normal search goes on.
  if (const std::optional<Vec2Int> recorded = ErrorReport::TakePropellerTargetBoardCell()) {
    const bool followsPiece = ErrorReport::TakePropellerTargetFollowsPiece();
    if (BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(*recorded))
      return {cell, cell->GetPriorityValue(), followsPiece};
  }

  // Works on a copy, because the erase below must not shorten the board's own list. The rocket and
  // bomb searches scan the whole board; for them this list only decides whether to fall back to a
  // random target.
  BoardCells candidates = BoardUtils::AllBoardCells;
  // Drops cells that another propeller already aims at, and pieces that a propeller cannot damage
  // now. Cells that hold no piece pass the second test.
  std::erase_if(candidates, [](const Ref<BoardCell>& cell) {
    return cell->IsTargetedFromPropeller() ||
           (cell->IsPiece() && !cell->CanTakeDamage(DamageType::SpecialPiecePropeller, -1, true));
  });
  if (candidates.empty()) return RandomTarget();

  const bool landsAsCross = PropellerConfiguration::ComboWithRocketConfiguration.ProjectileHitsCrossForRocket;
  switch (type) {
    case PropellerAnimationType::FromPropellerSpawner:
    case PropellerAnimationType::SinglePropeller:
    case PropellerAnimationType::PropellerWithPropeller:
      return GetBestBoardCellToExplodeUsingPropellerProjectile(candidates, type, isProjectileConvertedFromColorBlaster);
    case PropellerAnimationType::WithVerticalRocket:
      return landsAsCross ? FindHighestPriorityBoardCellConsideringRowAndColumn()
                          : GetBestBoardCellToExplodeWithVerticalRocket();
    case PropellerAnimationType::WithHorizontalRocket:
      return landsAsCross ? FindHighestPriorityBoardCellConsideringRowAndColumn()
                          : GetBestBoardCellToExplodeWithHorizontalRocket();
    case PropellerAnimationType::WithBomb: return GetBestBoardCellToExplodeWithBomb();
    default: Log::Error("UnHandled case in BestBoardCell Map : {}", Engine::EnumName(type)); return RandomTarget();
  }
}

// Only the first two types look at the converted flag and at isOnStart; for the combinations the
// shape is the same at take-off and at landing.
ProjectileEffectType PropellerUtils::GetProjectileEffectType(PropellerAnimationType type,
                                                             bool isProjectileConvertedFromColorBlaster,
                                                             bool isOnStart) {
  using Configuration = PropellerConfiguration;
  const auto shapeOf = [](bool hitsNearby) {
    return hitsNearby ? ProjectileEffectType::Neighbour : ProjectileEffectType::Single;
  };
  const bool landsAsCross = Configuration::ComboWithRocketConfiguration.ProjectileHitsCrossForRocket;
  const auto& converted = Configuration::ComboWithColorBlasterConfigurationMeta;
  switch (type) {
    case PropellerAnimationType::FromPropellerSpawner:
    case PropellerAnimationType::SinglePropeller:
      // Converted projectiles have their own pair of flags, so they can hit a different shape from
      // an ordinary propeller.
      if (isProjectileConvertedFromColorBlaster)
        return shapeOf(isOnStart ? converted.ConvertedProjectileDamageNearbyOnStart
                                 : converted.ConvertedProjectileHitsNearby);
      return shapeOf(isOnStart ? Configuration::PropellerTakeOffdamageNearbyOnStart
                               : Configuration::SinglePropeller.ProjectileHitsNearby);
    case PropellerAnimationType::WithVerticalRocket:
      return landsAsCross ? ProjectileEffectType::HorizontalAndVertical : ProjectileEffectType::Vertical;
    case PropellerAnimationType::WithHorizontalRocket:
      return landsAsCross ? ProjectileEffectType::HorizontalAndVertical : ProjectileEffectType::Horizontal;
    case PropellerAnimationType::WithBomb: return ProjectileEffectType::BombSquare;
    case PropellerAnimationType::PropellerWithPropeller:
      return shapeOf(Configuration::ComboWithPropellerConfigurationMeta.GeneratedProjectileHitsNearby);
    default:
      Log::Error("Unhandled Case in GetProjectileEffectType : {}", Engine::EnumName(type));
      return ProjectileEffectType::Single;
  }
}

BoardCells PropellerUtils::GetPropellerInDirectlyEffectedBoardCells(const BoardCell& center,
                                                                    ProjectileEffectType effect) {
  BoardCells cells;
  switch (effect) {
    case ProjectileEffectType::Single: break;
    case ProjectileEffectType::Neighbour: return BoardUtils::GetNeighbors4D(center);
    case ProjectileEffectType::Horizontal: AddRestOfRow(center, cells); break;
    case ProjectileEffectType::Vertical: AddRestOfColumn(center, cells); break;
    // Both helpers leave out the centre, and a row and a column meet only there, so no cell is
    // listed twice.
    case ProjectileEffectType::HorizontalAndVertical:
      AddRestOfRow(center, cells);
      AddRestOfColumn(center, cells);
      break;
    case ProjectileEffectType::BombSquare:
      for (const auto& hit : BoardUtils::GetBombBoardCellExplosionMetas(
               center.Location(), PropellerConfiguration::ComboWithBombConfigurationMeta.GetBombRadius()))
        cells.push_back(hit.BoardCell);
      break;
  }
  return cells;
}

// One total spans the whole row, so a big item that covers several of its cells counts once.
// Columns that end below the row are skipped.
int PropellerUtils::GetRowTotalPropellerPriorityValue(int row) {
  PriorityTotal total;
  for (const auto& column : Board().columnManagers)
    if (row < column->BoardCellCount()) total.Add(column->GetBoardCell(row));
  return total.Value;
}

// The column index is not checked and must be valid. The walk goes from the highest cell down, so
// a big item is counted through the first of its cells met that way.
int PropellerUtils::GetColumnTotalPropellerPriorityValue(int column) {
  PriorityTotal total;
  const ColumnManager& cells = *Board().columnManagers[static_cast<std::size_t>(column)];
  for (int y = cells.BoardCellCount() - 1; y >= 0; --y) total.Add(cells.GetBoardCell(y));
  return total.Value;
}

bool PropellerUtils::IsThereAnyMissionObjectOnBoard() {
  // A mission counts only while its count is at least 1 and an item with one of its target ids
  // lies on the board.
  for (const auto& mission : LevelManager::Instance()->CurrentLevel()->missions)
    for (const int id : mission->GetTargetIds())
      if (mission->Count() >= 1 && BoardUtils::GetItemCountByItemId(id) > 0) return true;
  return false;
}

bool PropellerUtils::IsGivenBoardCellPropellerSpawner(const BoardCell& boardCell) {
  // The obstacle test comes first, so the cell's item is read only for an obstacle.
  return boardCell.IsObstacle() && boardCell.Cell->ItemId() == static_cast<int>(ObstacleType::PropellerSpawner);
}
