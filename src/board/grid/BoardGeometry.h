#pragma once
#include <array>
#include <vector>

#include "board/grid/BoardCell.h"
#include "foundation/enums/GameTypes.h"

class ColumnManager;

BOOST_DEFINE_ENUM_CLASS(LinkCheckCoverageMode, Normal, ForLinking, ForUnLinking, ForUnLinkingFirstPiece)

// Positions and neighbours on the board. BoardUtils continues in LinkRules.h, BoardScans.h, BoardSearches.h and
// BoardLooks.h. Columns count from the left, rows from the bottom; "extra" cells are those above the board. A cell that
// does not exist is an empty pointer.
namespace Game::Common::BoardUtils {

inline constexpr std::array Directions8D{Direction::Left,     Direction::Right,    Direction::Top,
                                         Direction::Down,     Direction::LeftTop,  Direction::LeftDown,
                                         Direction::RightTop, Direction::RightDown};
inline constexpr std::array Directions4D{Direction::Left, Direction::Right, Direction::Top, Direction::Down};
Vec2Int StepOf(Direction direction);  // offset to the neighbour in that direction

// All visible active cells, the top row first, from the left. Scans use this order and take the first match.
inline BoardCells AllBoardCells;
inline int MaxActiveBoardCellIndexX = 0, MinActiveBoardCellIndexX = 0;
inline int MaxActiveBoardCellIndexY = 0, MinActiveBoardCellIndexY = 0;

void Initialize();    // called once the remote values have arrived
void OnLevelStart();  // called once all cells exist
void UpdateAllBoardCellsAsList();
void SetMinAndMaxActiveBoardCellIndexes();
void ResetStaticVariables();

const std::vector<std::unique_ptr<ColumnManager>>& GetColumns();  // empty before there is a board
int GetRowCount();
int GetColumnCount();
inline int GetActiveBoardCellCount() { return static_cast<int>(AllBoardCells.size()); }
inline const BoardCells& GetAllBoardCellsAsList() { return AllBoardCells; }

BoardCell* TryGetBoardCellFromLocation(Vec2Int location, bool includeExtraBoardCells = false);
BoardCell* TryGetBoardCellFromDirection(Vec2Int location, Direction direction, bool includeExtraBoardCells = false);
BoardCell* TryGetBoardCellFromWorldPosition(Vec2 position, bool includeExtraBoardCells = false,
                                            LinkCheckCoverageMode mode = LinkCheckCoverageMode::Normal);
Vec2Int FindLocationFromCenterAndDirection(Vec2Int location, Direction direction);
Vec3 GetWorldPositionFromLocation(Vec2Int location);
// (-1, -1) when the point is too far from the middle of its cell.
Vec2Int WorldPositionToBoardCellLocation(Vec2 position, LinkCheckCoverageMode mode = LinkCheckCoverageMode::Normal);

bool IsBoardCellExtra(const BoardCell& boardCell);
bool IsColumnHasOutPointNavigation(int columnIndex);
int GetTopCellYLocationOnColumn(int columnIndex);
float GetTopCellYPositionOnColumn(int columnIndex);
bool IsBelowLocation(Vec3 position, Vec2Int location);
bool IsLocationOuterBoardCellLocation(Vec2Int location);
bool IsMousePositionOnBoardWithOffset(Vec2 position, bool isLowerOffset);

// Neighbours, in the order of the directions.
template <class Directions>
BoardCells GetNeighboursWithGivenDirections(Vec2Int location, const Directions& directions) {
  BoardCells found;
  for (const Direction direction : directions)
    if (BoardCell* cell = TryGetBoardCellFromDirection(location, direction)) found.emplace_back(cell);
  return found;
}
BoardCells GetNeighbours(const BoardCell& boardCell);
BoardCells GetNeighbors4D(const BoardCell& boardCell);
BoardCells GetNeighborsFromBelow(const BoardCell& boardCell);

// The other cells that an item covers: to the right and upwards from its anchor.
BoardCells GetOtherBoarCellsForGivenSize(const BoardCell& boardCell, Vec2Int size);
BoardCells GetBigCellOtherBoardCells(const BoardCell& boardCell, const Item* item);
BoardCells GetNeighborsForBigCell(const BoardCell& boardCell, Vec2Int size, bool isBigCellsIncluded);

bool AreBoardCellsNeighbour(const Piece& piece, const Piece& other);
bool AreBoardCellsNeighbour8D(const BoardCell& boardCell, const BoardCell& other);
Vec2Int GetRelativeDirection(Vec2Int from, Vec2Int to);
float GetXRotation(const Piece& lastPiece, const Piece& previousPiece);

}  // namespace Game::Common::BoardUtils

namespace BoardUtils = Game::Common::BoardUtils;
