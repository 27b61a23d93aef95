#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "board/level/SpawnRules.h"
#include "foundation/enums/GameTypes.h"

// Looks for cells to aim at, to place something in, or to link. An empty pointer or list: there is none.
namespace Game::Common::BoardUtils {

BoardCell* GetRandomActiveBoardCell();
BoardCell* GetRandomBasicOrCoinPieceBoardCell(bool returnNullIfNoBasicPieceFound);
BoardCell* GetRandomBasicPieceBoardCellWithinPoints(int startI, int endI, int startJ, int endJ,
                                                    const std::vector<Vec2Int>& ignoredLocations);
// A place for a new propeller that leaves the longest link its special piece.
BoardCell* GetBoardCellForPropellerGeneration(BoardCells& longestLink, std::vector<Vec2Int>& ignoredLocations);

bool IsSpecialPieceAtRelativeDirectionGivenPieceType(Vec2Int location, Direction direction, PieceType pieceType);
// Brings the types and the cells in line with the places that the level gives to some of them.
void UpdatePossibleBoardCellsForForcedWinStreakAndBoosters(std::vector<PieceType>& types,
                                                           BoardCells& possibleBoardCells,
                                                           const std::vector<PieceTypeLocationMeta>& forced);

Piece* GetSpecialPieceAtRelativeDirection(const Piece& centerPiece, Direction direction);
void FindAllNeighbourSpecialPiecesAndAddToResult(const Piece& centerPiece, bool goRecursively, bool includeCorners,
                                                 std::vector<Ref<Piece>>& result);

BoardCell* GetBoardCellWithPieceTypeAtGivenDirection(const BoardCell& boardCell, Direction direction);
// All pieces of one kind that hang together, without the first. Each cell on the way learns its neighbours.
void FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(const BoardCell& startingBoardCell,
                                                             BoardCell& controlBoardCell, const BoardCells& ignoreList,
                                                             BoardCells& result,
                                                             const BoardCells* controlGroup = nullptr);
void GetSameBasicPieceTypeMergeableNeighbors(const BoardCell& controlBoardCell, BoardCells& resultList);
BoardCells TryGetFirstAvailableLinkWithStartingBoardCell(BoardCell& selectedBoardCell, int targetLinkLength);

}  // namespace Game::Common::BoardUtils

namespace BoardUtils = Game::Common::BoardUtils;
