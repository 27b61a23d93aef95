#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "board/level/SpawnRules.h"
#include "foundation/enums/GameTypes.h"

// Searches for cells to aim at, to place an item in, or to link. An empty pointer or list means none was found.
namespace Game::Common::BoardUtils {

BoardCell* GetRandomActiveBoardCell();
BoardCell* GetRandomBasicOrCoinPieceBoardCell(bool returnNullIfNoBasicPieceFound);
BoardCell* GetRandomBasicPieceBoardCellWithinPoints(int startI, int endI, int startJ, int endJ,
                                                    const std::vector<Vec2Int>& ignoredLocations);
// Finds a cell for a new propeller such that the longest link still makes its special piece.
BoardCell* GetBoardCellForPropellerGeneration(BoardCells& longestLink, std::vector<Vec2Int>& ignoredLocations);

bool IsSpecialPieceAtRelativeDirectionGivenPieceType(Vec2Int location, Direction direction, PieceType pieceType);
// Reorders the types and the cells so that types with a fixed place in the level get that place.
void UpdatePossibleBoardCellsForForcedWinStreakAndBoosters(std::vector<PieceType>& types,
                                                           BoardCells& possibleBoardCells,
                                                           const std::vector<PieceTypeLocationMeta>& forced);

Piece* GetSpecialPieceAtRelativeDirection(const Piece& centerPiece, Direction direction);
void FindAllNeighbourSpecialPiecesAndAddToResult(const Piece& centerPiece, bool goRecursively, bool includeCorners,
                                                 std::vector<Ref<Piece>>& result);

BoardCell* GetBoardCellWithPieceTypeAtGivenDirection(const BoardCell& boardCell, Direction direction);
// All connected pieces of one kind, without the first. Also fills the neighbour list of each visited cell.
void FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(const BoardCell& startingBoardCell,
                                                             BoardCell& controlBoardCell, const BoardCells& ignoreList,
                                                             BoardCells& result,
                                                             const BoardCells* controlGroup = nullptr);
void GetSameBasicPieceTypeMergeableNeighbors(const BoardCell& controlBoardCell, BoardCells& resultList);
BoardCells TryGetFirstAvailableLinkWithStartingBoardCell(BoardCell& selectedBoardCell, int targetLinkLength);

}  // namespace Game::Common::BoardUtils

namespace BoardUtils = Game::Common::BoardUtils;
