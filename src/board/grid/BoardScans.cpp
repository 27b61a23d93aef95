/*
 * Answers questions about the current board by walking its cells anew on each call; no result is
 * cached. Most queries pass a small test to CellsThat or CountCells, which run over AllBoardCells,
 * so that list has to be up to date first. Queries that must also see the extra cells above the
 * board go through the columns instead. The gold functions at the end build on these scans to put
 * a value on what is left when a level ends.
 */
#include "board/grid/BoardScans.h"

#include <numeric>

#include "board/grid/BoardGeometry.h"
#include "board/grid/ColumnManager.h"
#include "board/grid/LinkRules.h"
#include "board/items/ItemUtils.h"
#include "board/items/ObstacleMeta.h"
#include "board/items/PieceMeta.h"
#include "board/items/Shield.h"
#include "board/items/ShieldMeta.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/specials/SpecialPieceControllerFactory.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "engine/base/OrderedMap.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/utils/Lists.h"

namespace Game::Common::BoardUtils {

namespace {

template <class Test>
BoardCells CellsThat(Test test) {
  BoardCells found;
  for (const auto& cell : AllBoardCells)
    if (test(*cell)) found.push_back(cell);
  return found;
}

// The test has to return a bool, since its result is added to the count as 0 or 1.
template <class Test>
int CountCells(Test test) {
  int count = 0;
  for (const auto& cell : AllBoardCells) count += test(*cell);
  return count;
}

// A basic piece under a hiding shield does not count as in sight.
bool HasBasicPieceInSight(const BoardCell& cell) {
  const Piece* piece = cell.Piece();
  return piece && piece->IsBasic && !cell.HasAnyHidingShield();
}

bool HasSpecialPiece(const BoardCell& cell) {
  const Piece* piece = cell.Piece();
  return piece && piece->IsSpecial;
}

PieceType PieceTypeIn(const BoardCell& cell) {
  const Piece* piece = cell.Piece();
  return piece ? piece->GetPieceType() : PieceType::None;
}

// Accepts null, so callers can pass a cell's obstacle or piece without checking that there is one.
bool TakesNearbyDamage(const Cell* item) { return item && item->CanTakeDamage(DamageType::Nearby, -1, true); }

Shield* ShieldWithId(const BoardCell& cell, int itemId) {
  for (const auto& shield : cell.Shields)
    if (shield->ItemId() == itemId) return shield.Get();
  return nullptr;
}

// Gives 0 both for an empty cell and for an item without meta, so callers cannot tell these two
// apart.
int MetaIdIn(const BoardCell& cell) { return cell.Cell && cell.Cell->ItemMeta ? cell.Cell->ItemMeta->ItemId() : 0; }

}  // namespace

BoardCells GetAllBasicPieceBoardCellsWithoutAnyHidingShield() { return CellsThat(HasBasicPieceInSight); }

std::vector<Ref<Piece>> GetAllSpecialPiecesInBoard() {
  std::vector<Ref<Piece>> pieces;
  for (const auto& cell : AllBoardCells)
    if (HasSpecialPiece(*cell)) pieces.emplace_back(cell->Piece());
  return pieces;
}

BoardCells GetAllSpecialPiecesBoardCellsInBoard() { return CellsThat(HasSpecialPiece); }

int GetAllSpecialPieceCountInBoard() { return CountCells(HasSpecialPiece); }

// Counts RainbowBlaster alone. The blasters bound to one colour, such as ColorBlasterGreen, are
// left out.
int GetAllColorBlastersCountInBoard() {
  return CountCells([](const BoardCell& cell) { return PieceTypeIn(cell) == PieceType::RainbowBlaster; });
}

// PieceTypeIn gives None for a cell without a piece. The IsPiece test keeps such cells from
// matching a search for None.
bool CheckIfThereExistsAGivenPieceTypeInBoard(PieceType pieceType) {
  return std::any_of(AllBoardCells.begin(), AllBoardCells.end(), [pieceType](const Ref<BoardCell>& cell) {
    return cell->IsPiece() && PieceTypeIn(*cell) == pieceType;
  });
}

BoardCells DoesBoardContainNearbyDamagableObstacles() {
  return CellsThat([](const BoardCell& cell) { return TakesNearbyDamage(cell.Obstacle()); });
}

BoardCells DoesBoardContainNearbyDamagablePieces() {
  return CellsThat([](const BoardCell& cell) { return TakesNearbyDamage(cell.Piece()); });
}

BoardCells DoesBoardContainShield() {
  return CellsThat([](const BoardCell& cell) { return cell.IsShielded(); });
}

BoardCells DoesBoardContainMovementTarget() {
  return CellsThat([](const BoardCell& cell) { return cell.HasMovementPieceTarget(); });
}

// Counts cells, not shields: a cell with two matching shields adds 1. The id is compared with the
// shield type from the meta, not with ItemId as in ShieldWithId.
int GetShieldCountOnBoard(int shieldId) {
  return CountCells([shieldId](const BoardCell& cell) {
    return std::any_of(cell.Shields.begin(), cell.Shields.end(), [shieldId](const Ref<Shield>& shield) {
      return shield->ShieldMeta() && static_cast<int>(shield->ShieldMeta()->shieldType) == shieldId;
    });
  });
}

// Adds the item and each matching shield separately, so one cell can add more than 1. There is no
// pivot test: an item that several cells refer to is counted once for each of them.
int GetItemCountByItemId(int itemId) {
  int count = 0;
  for (const auto& cell : AllBoardCells) {
    if (cell->Cell && cell->Cell->ItemId() == itemId) ++count;
    for (const auto& shield : cell->Shields) count += shield->ItemId() == itemId;
  }
  return count;
}

// Sums the custom target counts of the listed items: two items with counts 3 and 2 give 5. The
// pivot test makes an item that covers several cells count once. A sum of 0 is reported as false,
// even if a listed item is on the board.
bool TryGetTargetCount(const std::vector<int>& itemIds, int& count) {
  count = 0;
  for (const auto& cell : AllBoardCells)
    if (int own = 0;
        cell->IsPivotCell() && Contains(itemIds, cell->Cell->ItemId()) && cell->Cell->GetCustomTargetCount(own))
      count += own;
  return count > 0;
}

// Returns None when no basic piece is in sight or all their types are excepted. On a tie,
// max_element keeps the first type in the order of the map.
PieceType GetMostOccurringPieceType(const std::vector<PieceType>& except) {
  Engine::OrderedMap<PieceType, int> counts;
  for (const auto& cell : AllBoardCells)
    if (HasBasicPieceInSight(*cell) && !Contains(except, PieceTypeIn(*cell))) ++counts[PieceTypeIn(*cell)];
  const auto most =
      std::max_element(counts.begin(), counts.end(), [](const auto& a, const auto& b) { return a.second < b.second; });
  return most == counts.end() ? PieceType::None : most->first;
}

// Results are grouped by id in the order given, and within an id they follow the board. A cell
// that matches two ids, say by its item and by a shield, appears twice.
BoardCells GetSameItemIdBoardCellsForNewLevelElementTutorial(const std::vector<int>& itemIds) {
  BoardCells cells;
  for (const int id : itemIds)
    for (const auto& cell : AllBoardCells)
      if (Utils::IsItemIdShield(id) ? ShieldWithId(*cell, id) != nullptr : cell->Cell && MetaIdIn(*cell) == id)
        cells.push_back(cell);
  return cells;
}

// Returns the items themselves, each once, where the function above returns cells.
std::vector<Ref<Item>> GetSameItemIdItemsForNewLevelElementTutorial(const std::vector<int>& itemIds) {
  std::vector<Ref<Item>> items;
  for (const int id : itemIds)
    for (const auto& cell : AllBoardCells) {
      if (!Utils::IsItemIdShield(id)) {
        // Only the pivot cell speaks for an item that is not a shield.
        if (cell->IsPivotCell() && MetaIdIn(*cell) == id) AddIfNotExists(items, cell->Cell);
      } else if (Shield* shield = ShieldWithId(*cell, id)) {
        // A shield brings along the item that it covers, listed before the shield itself.
        if (cell->Cell) AddIfNotExists(items, cell->Cell);
        AddIfNotExists(items, shield);
      }
    }
  return items;
}

// Goes through the columns because AllBoardCells leaves out the extra cells. The item is read
// without a null check, so a pivot cell has to hold one.
bool IsThereAnyCellOnBoardAndExtraWithId(int cellId) {
  for (const auto& column : GetColumns())
    for (const auto& cell : column->BoardCells())
      if (cell->IsPivotCell() && cell->Cell->ItemId() == cellId) return true;
  return false;
}

// Walks up the column from the cell above the location and ends at the first missing cell. Extra
// cells are not asked for, so a target that is still above the board does not count.
int HasColumnMovementTargetAndCellIsBelowOfIt(Vec2Int location) {
  for (int y = location.y + 1; const BoardCell* cell = TryGetBoardCellFromLocation({location.x, y}); ++y) {
    if (!cell->HasMovementPieceTarget()) continue;
    const Piece& target = *cell->Piece();  // a large piece may be anchored in another column
    // Skips a target that also covers the location itself. With location row 2, a piece anchored
    // at row 3 counts as above. A piece of height 2 anchored at row 2 is met at row 3, but neither
    // comparison holds, so the walk goes on.
    if (target.Location.y > location.y || target.Location.y + target.ItemMeta->size.y < location.y)
      return target.GetPieceType() == PieceType::LargeBird ? 2 : 1;
  }
  return 0;
}

// Drops neighbours that are inactive, shielded or already marked for a bubble, and those with a
// big item or an unbreakable obstacle. Empty active cells stay in the list. The bubble mark is
// only read here, not set.
BoardCells GetNeighbourBoardCellsForBubbleSpawner(Vec2Int location) {
  BoardCells cells = GetNeighboursWithGivenDirections(location, Directions8D);
  std::erase_if(cells, [](const Ref<BoardCell>& cell) {
    if (!cell->IsActive() || cell->IsShielded() || cell->IsBoardCellHavingBubbleSpawned) return true;
    const Obstacle* obstacle = cell->Obstacle();
    return (cell->Cell && cell->Cell->IsBigCell()) || (obstacle && !obstacle->ObstacleMeta()->isBreakable);
  });
  return cells;
}

// Lists the square around the location without its centre. The second value is the ring counted
// from 0: with radius 2, the 8 nearest cells get 0 and the 16 outer ones get 1. Radius 0 gives an
// empty list.
std::vector<BoardCellExplosionMeta> GetBombBoardCellExplosionMetas(Vec2Int location, int radius) {
  std::vector<BoardCellExplosionMeta> metas;
  for (int x = location.x - radius; x <= location.x + radius; ++x)
    for (int y = location.y - radius; y <= location.y + radius; ++y) {
      BoardCell* cell = TryGetBoardCellFromLocation({x, y});
      const int distance = std::max(std::abs(x - location.x), std::abs(y - location.y));
      if (cell && cell->IsActive() && distance > 0) metas.push_back({cell, distance - 1});
    }
  return metas;
}

// An item of width 2 anchored in column 3 gives {3, 4}. Since equal spans are added once, two such
// items above each other still give one entry. The rows run from the top down, and the extra cells
// are included.
std::vector<std::vector<int>> GetBigPiecesOnBoard() {
  std::vector<std::vector<int>> spans;
  for (const auto& column : GetColumns())
    for (std::size_t row = column->BoardCells().size(); row-- > 0;) {
      const Cell* item = column->BoardCells()[row]->Cell.Get();
      if (!item || !item->IsBigItem()) continue;
      std::vector<int> span(static_cast<std::size_t>(item->ItemSize().x));
      std::iota(span.begin(), span.end(), item->Location.x);
      AddIfNotExists(spans, span);
    }
  return spans;
}

// A propeller is worth its gain per hit times its number of projectiles: a gain of 10 with 3
// projectiles would give 30. Types outside these four groups are worth 0.
int GetGoldGainPerHitForSpecialPieceType(PieceType pieceType) {
  if (IsAnyRocketPieceType(pieceType)) return RemoteConfigs::RocketGoldGainPerHit;
  if (pieceType == PieceType::Bomb) return RemoteConfigs::BombGoldGainPerHit;
  if (IsAnyColorBlasterPieceType(pieceType)) return RemoteConfigs::ColorBlasterGoldGainPerHit;
  if (pieceType == PieceType::Propeller)
    return RemoteConfigs::PropellerGoldGainPerHit * PropellerConfiguration::SinglePropeller.ProjectileCount;
  return 0;
}

int GetRemainingSpecialsGoldAmount() {
  int gold = 0;
  for (const auto& cell : AllBoardCells)
    if (HasSpecialPiece(*cell)) gold += GetGoldGainPerHitForSpecialPieceType(PieceTypeIn(*cell));
  return gold;
}

// Takes types from the front of the list, one per move. With 3 moves and 5 types the first three
// count; with more moves than types the surplus adds nothing. Zero or negative moves give 0.
int GetRemainingMovesGoldAmount(int moveCount, const std::vector<PieceType>& levelEndRandomSpecialPieceList) {
  int gold = 0;
  for (const PieceType type : levelEndRandomSpecialPieceList) {
    if (moveCount-- <= 0) break;
    gold += GetGoldGainPerHitForSpecialPieceType(type);
  }
  return gold;
}

// With a coin blaster on the board, each coin piece counts, the unlinkable ones too. Without one,
// only linkable coins within reach of a special piece count.
int SimulateExtraGoldForBonusLevelSkip() {
  if (CheckIfThereExistsAGivenPieceTypeInBoard(PieceType::ColorBlasterCoin))
    return CountCells([](const BoardCell& cell) {
      return PieceTypeIn(cell) == PieceType::CoinPiece || PieceTypeIn(cell) == PieceType::CoinPieceUnlinkable;
    });

  // Explosion areas may overlap, so the hit cells are gathered without duplicates. Two specials
  // that reach 4 and 3 coins and share one give 6.
  BoardCells coins;
  for (const auto& special : GetAllSpecialPiecesInBoard()) {
    auto& controller = SpecialPieceControllerFactory::GetController(special->GetPieceType());
    for (const BoardCellExplosionMeta& hit : controller.GetBoardCellExplosionMetas(special->Location))
      if (PieceTypeIn(*hit.BoardCell) == PieceType::CoinPiece) AddIfNotExists(coins, hit.BoardCell);
  }
  return static_cast<int>(coins.size());
}

}  // namespace Game::Common::BoardUtils
