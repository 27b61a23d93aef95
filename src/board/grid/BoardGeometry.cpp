/*
 * Translates between grid locations, world positions and cells, and answers questions about
 * neighbours, large items and the edges of the board. The columns come from the BoardManager and
 * the height from the current level. UpdateAllBoardCellsAsList has to run before
 * SetMinAndMaxActiveBoardCellIndexes, which derives the bounds of the active cells from that list;
 * the tests for outer cells and for touches near the board then read those bounds. Most lookups
 * end in TryGetBoardCellFromLocation, which gives null for a location off the board.
 */
#include "board/grid/BoardGeometry.h"

#include "board/grid/LinkRules.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/Constants.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/utils/Lists.h"

namespace Game::Common::BoardUtils {

namespace {

using Game::Common::Constants::BoardCellSize;
using Game::Common::Constants::BoardStartPosition;

// Throws for an index off the board, a negative one included, so callers must pass a column that
// exists.
const ColumnManager& Column(int index) { return *GetColumns().at(static_cast<std::size_t>(index)); }

// The largest distance from the centre of a cell at which a touch counts.
float CoverageRadius(LinkCheckCoverageMode mode) {
  switch (mode) {
    case LinkCheckCoverageMode::ForLinking:
      return Constants::LinkingPieceCoverageRadius + Constants::LinkCoverageAmplifier;
    case LinkCheckCoverageMode::ForUnLinking: return RemoteConfigs::UnLinkPieceCoverageRadius;
    // Normal does not get this far, since WorldPositionToBoardCellLocation returns before it asks
    // for a radius.
    default: return RemoteConfigs::UnLinkPieceCoverageRadiusForFirstPiece;
  }
}

constexpr int Sign(int value) { return (value > 0) - (value < 0); }

// Diagonals count, and so does a location compared with itself.
bool AreNeighbours(Vec2Int a, Vec2Int b) { return std::abs(a.x - b.x) <= 1 && std::abs(a.y - b.y) <= 1; }

}  // namespace

// Rows grow upwards, so Top adds 1 to y. A value that names no direction gives a step of zero.
Vec2Int StepOf(Direction direction) {
  switch (direction) {
    case Direction::Right: return {1, 0};
    case Direction::Left: return {-1, 0};
    case Direction::Top: return {0, 1};
    case Direction::Down: return {0, -1};
    case Direction::RightTop: return {1, 1};
    case Direction::RightDown: return {1, -1};
    case Direction::LeftTop: return {-1, 1};
    case Direction::LeftDown: return {-1, -1};
    default: return {};
  }
}

void Initialize() { ResetRocketGenerations(); }

void OnLevelStart() { UpdateAllBoardCellsAsList(); }

// Lists the active cells from the top row down and from left to right within a row. Places where a
// column has no cell are skipped.
void UpdateAllBoardCellsAsList() {
  AllBoardCells.clear();
  for (int y = GetRowCount() - 1; y >= 0; --y)
    for (int x = 0; x < GetColumnCount(); ++x)
      if (BoardCell* cell = TryGetBoardCellFromLocation({x, y}); cell && cell->IsActive())
        AllBoardCells.emplace_back(cell);
}

void SetMinAndMaxActiveBoardCellIndexes() {
  MaxActiveBoardCellIndexX = MaxActiveBoardCellIndexY = 0;
  // The minimums start above the highest possible index, so the first cell lowers them. If the
  // list is empty they stay there, above the maximums of 0.
  MinActiveBoardCellIndexX = GetColumnCount();
  MinActiveBoardCellIndexY = GetRowCount();
  for (const auto& cell : AllBoardCells) {
    const Vec2Int at = cell->Location();
    MaxActiveBoardCellIndexX = std::max(MaxActiveBoardCellIndexX, at.x);
    MinActiveBoardCellIndexX = std::min(MinActiveBoardCellIndexX, at.x);
    MaxActiveBoardCellIndexY = std::max(MaxActiveBoardCellIndexY, at.y);
    MinActiveBoardCellIndexY = std::min(MinActiveBoardCellIndexY, at.y);
  }
}

void ResetStaticVariables() {
  AllBoardCells.clear();
  MaxActiveBoardCellIndexX = MinActiveBoardCellIndexX = MaxActiveBoardCellIndexY = MinActiveBoardCellIndexY = 0;
}

// Without a board the result is a lasting empty list, so the column count is 0 and lookups give
// null instead of failing. It is static because a reference to it is returned.
const std::vector<std::unique_ptr<ColumnManager>>& GetColumns() {
  static const std::vector<std::unique_ptr<ColumnManager>> none;
  const BoardManager* board = BoardManager::Instance().Get();
  return board ? board->columnManagers : none;
}

// Needs a current level, unlike GetColumnCount, which is 0 until there is a board.
int GetRowCount() { return LevelManager::Instance()->CurrentLevel()->boardSize.y; }

int GetColumnCount() { return static_cast<int>(GetColumns().size()); }

BoardCell* TryGetBoardCellFromLocation(Vec2Int location, bool includeExtraBoardCells) {
  const auto& columns = GetColumns();
  if (location.x < 0 || location.y < 0 || location.x >= static_cast<int>(columns.size())) return nullptr;
  const ColumnManager& column = *columns[static_cast<std::size_t>(location.x)];
  // Extra cells follow the ordinary ones in the same column. With 9 ordinary and 3 extra cells, y
  // = 10 is found only if extra cells are included, and y = 12 never.
  const int count = column.BoardCellCount() + (includeExtraBoardCells ? column.ExtraCellCount() : 0);
  return location.y < count ? &column.GetBoardCell(location.y) : nullptr;
}

BoardCell* TryGetBoardCellFromDirection(Vec2Int location, Direction direction, bool includeExtraBoardCells) {
  return TryGetBoardCellFromLocation(location + StepOf(direction), includeExtraBoardCells);
}

// A touch outside the radius of its mode becomes (-1,-1), which the lookup turns into null.
BoardCell* TryGetBoardCellFromWorldPosition(Vec2 position, bool includeExtraBoardCells, LinkCheckCoverageMode mode) {
  return TryGetBoardCellFromLocation(WorldPositionToBoardCellLocation(position, mode), includeExtraBoardCells);
}

// Without a direction the result is (0,0) and not the location that was passed in, whereas
// TryGetBoardCellFromDirection then returns the cell at that location.
Vec2Int FindLocationFromCenterAndDirection(Vec2Int location, Direction direction) {
  const Vec2Int step = StepOf(direction);
  return step == Vec2Int() ? Vec2Int() : location + step;
}

// Gives the centre of the cell. In the depth one row weighs as much as 20 columns (0.02 against
// 0.001), so the column only settles the order within a row on boards narrower than that.
Vec3 GetWorldPositionFromLocation(Vec2Int location) {
  const Vec2 at = location;
  // Lower rows are drawn in front.
  return {BoardStartPosition.x + BoardCellSize.x * at.x, BoardStartPosition.y + BoardCellSize.y * at.y,
          0.001f * at.x - 0.02f * at.y};
}

// Measures from the lower left corner of cell (0,0), half a cell away from its centre. The floor
// matters left of and below the board: -0.3 cells becomes -1, where a plain cast would give 0 and
// hit the first cell.
Vec2Int WorldPositionToBoardCellLocation(Vec2 position, LinkCheckCoverageMode mode) {
  const Vec2 corner = Vec2(BoardStartPosition) - BoardCellSize * 0.5f;
  const Vec2Int location(static_cast<int>(std::floor((position.x - corner.x) / BoardCellSize.x)),
                         static_cast<int>(std::floor((position.y - corner.y) / BoardCellSize.y)));
  // The other modes also want the touch to be close to the centre, so the corners between cells
  // can belong to none.
  if (mode == LinkCheckCoverageMode::Normal) return location;
  const bool isNear = Engine::Distance(position, Vec2(GetWorldPositionFromLocation(location))) <= CoverageRadius(mode);
  return isNear ? location : Vec2Int(-1, -1);
}

bool IsBoardCellExtra(const BoardCell& boardCell) {
  return boardCell.Location().y >= Column(boardCell.Location().x).BoardCellCount();
}

bool IsColumnHasOutPointNavigation(int columnIndex) {
  return columnIndex < GetColumnCount() && Column(columnIndex).HasOutPointNavigation();
}

int GetTopCellYLocationOnColumn(int columnIndex) {
  return BoardManager::Instance()->TopBoardCellIndexes.at(static_cast<std::size_t>(columnIndex));
}

float GetTopCellYPositionOnColumn(int columnIndex) {
  return GetWorldPositionFromLocation({columnIndex, GetTopCellYLocationOnColumn(columnIndex)}).y;
}

// A position exactly at the height of the cell's centre counts as below.
bool IsBelowLocation(Vec3 position, Vec2Int location) { return position.y <= GetWorldPositionFromLocation(location).y; }

// Compares with the outermost rows and columns only, so an active cell beside a hole inside the
// board is not an outer one.
bool IsLocationOuterBoardCellLocation(Vec2Int location) {
  return location.x == MaxActiveBoardCellIndexX || location.x == MinActiveBoardCellIndexX ||
         location.y == MaxActiveBoardCellIndexY || location.y == MinActiveBoardCellIndexY;
}

bool IsMousePositionOnBoardWithOffset(Vec2 position, bool isLowerOffset) {
  const float margin = isLowerOffset ? 1 : RemoteConfigs::LinkCancelRadiusForOuterBorders;
  // Converts to cell units in which centres are whole numbers, so the margin is a number of cells
  // as well: with a highest column of 8 and a margin of 1, touches up to 9 count.
  const Vec2 cells = (position - Vec2(BoardStartPosition)) * Vec2(1 / BoardCellSize.x, 1 / BoardCellSize.y);
  return cells.x >= static_cast<float>(MinActiveBoardCellIndexX) - margin &&
         cells.x <= static_cast<float>(MaxActiveBoardCellIndexX) + margin &&
         cells.y >= static_cast<float>(MinActiveBoardCellIndexY) - margin &&
         cells.y <= static_cast<float>(MaxActiveBoardCellIndexY) + margin;
}

BoardCells GetNeighbours(const BoardCell& boardCell) {
  return GetNeighboursWithGivenDirections(boardCell.Location(), Directions8D);
}

BoardCells GetNeighbors4D(const BoardCell& boardCell) {
  return GetNeighboursWithGivenDirections(boardCell.Location(), Directions4D);
}

// Collects the active cells of the whole column beneath, from row 0 up, so the nearest one comes
// last.
BoardCells GetNeighborsFromBelow(const BoardCell& boardCell) {
  const ColumnManager& column = Column(boardCell.Location().x);
  BoardCells below;
  for (int y = 0; y < boardCell.Location().y; ++y)
    if (column.GetBoardCell(y).IsActive()) below.emplace_back(column.GetBoardCell(y));
  return below;
}

// The cell passed in is the lower left one of the area and is left out. A 2x2 area at (3,4) gives
// (3,5), (4,4) and (4,5). Locations off the board are skipped, so the list can be shorter than the
// area.
BoardCells GetOtherBoarCellsForGivenSize(const BoardCell& boardCell, Vec2Int size) {
  BoardCells others;
  for (int i = 0; i < size.x; ++i)
    for (int j = 0; j < size.y; ++j) {
      if (i == 0 && j == 0) continue;
      if (BoardCell* cell = TryGetBoardCellFromLocation(boardCell.Location() + Vec2Int(i, j), true))
        others.emplace_back(cell);
    }
  return others;
}

BoardCells GetBigCellOtherBoardCells(const BoardCell& boardCell, const Item* item) {
  // An item in the pool covers no cells, so its size must not be used.
  if (!item || !item->ItemMeta || item->IsInPool) return {};
  return GetOtherBoarCellsForGivenSize(boardCell, item->ItemMeta->size);
}

BoardCells GetNeighborsForBigCell(const BoardCell& boardCell, Vec2Int size, bool isBigCellsIncluded) {
  BoardCells own = GetOtherBoarCellsForGivenSize(boardCell, size);
  // Looked up again because the parameter is const while the list holds cells that can be changed.
  own.emplace_back(TryGetBoardCellFromLocation(boardCell.Location(), true));
  BoardCells around;
  for (const auto& cell : own) {
    // Cells of the area border on each other and share neighbours, so both are filtered out. A 2x2
    // item in the open has at most 12 cells around it, or 16 with its own.
    for (const auto& neighbour : GetNeighbours(*cell))
      if (!Contains(own, neighbour)) AddIfNotExists(around, neighbour);
    if (isBigCellsIncluded) around.push_back(cell);
  }
  return around;
}

bool AreBoardCellsNeighbour(const Piece& piece, const Piece& other) {
  return AreNeighbours(piece.Location, other.Location);
}

bool AreBoardCellsNeighbour8D(const BoardCell& boardCell, const BoardCell& other) {
  return AreNeighbours(boardCell.Location(), other.Location());
}

// Shortens the way to one step per axis: from (2,5) to (6,1) gives (1,-1). Equal locations give an
// upward step, so the result is never zero.
Vec2Int GetRelativeDirection(Vec2Int from, Vec2Int to) {
  if (from == to) return {0, 1};
  return {Sign(to.x - from.x), Sign(to.y - from.y)};
}

// Turns the step from the previous piece to the last one into degrees: right is 0, up -90, down 90
// and left -180. From (2,2) to (3,3) the step is (1,1) and the result -45. Steps of more than one
// column give 0.
float GetXRotation(const Piece& lastPiece, const Piece& previousPiece) {
  const Vec2Int d = lastPiece.Location - previousPiece.Location;
  switch (d.x) {
    case 0: return d.y == -1 ? 90 : -90;
    case -1: return d.y == 0 ? -180 : d.y == 1 ? -135 : 135;
    case 1: return d.y == 0 ? 0 : d.y == 1 ? -45 : 45;
    default: return 0;
  }
}

}  // namespace Game::Common::BoardUtils

// Hands the reset over from a static object, so it is registered without a call from the board
// code.
static const StaticReset boardGeometryReset(&BoardUtils::ResetStaticVariables);
