#pragma once
#include <vector>

#include "board/grid/BoardCell.h"

struct BoardCellExplosionMeta;

// Queries over the whole board. Lists keep the order of AllBoardCells and belong to the caller.
namespace Game::Common::BoardUtils {

BoardCells GetAllBasicPieceBoardCellsWithoutAnyHidingShield();
std::vector<Ref<Piece>> GetAllSpecialPiecesInBoard();
BoardCells GetAllSpecialPiecesBoardCellsInBoard();
int GetAllSpecialPieceCountInBoard();
int GetAllColorBlastersCountInBoard();
bool CheckIfThereExistsAGivenPieceTypeInBoard(PieceType pieceType);
BoardCells DoesBoardContainNearbyDamagableObstacles();  // empty when there is none
BoardCells DoesBoardContainNearbyDamagablePieces();
BoardCells DoesBoardContainShield();
BoardCells DoesBoardContainMovementTarget();
int GetShieldCountOnBoard(int shieldId);
int GetItemCountByItemId(int itemId);
bool TryGetTargetCount(const std::vector<int>& itemIds, int& count);
PieceType GetMostOccurringPieceType(const std::vector<PieceType>& except);
BoardCells GetSameItemIdBoardCellsForNewLevelElementTutorial(const std::vector<int>& itemIds);
std::vector<Ref<Item>> GetSameItemIdItemsForNewLevelElementTutorial(const std::vector<int>& itemIds);

// Columns and surroundings.
bool IsThereAnyCellOnBoardAndExtraWithId(int cellId);
// 1 below an item that has to reach the bottom, 2 below a large one, otherwise 0.
int HasColumnMovementTargetAndCellIsBelowOfIt(Vec2Int location);
BoardCells GetNeighbourBoardCellsForBubbleSpawner(Vec2Int location);
std::vector<BoardCellExplosionMeta> GetBombBoardCellExplosionMetas(Vec2Int location, int radius);
std::vector<std::vector<int>> GetBigPiecesOnBoard();  // each column that such a piece spans, once

// The gold value of the items that are still on the board.
int GetGoldGainPerHitForSpecialPieceType(PieceType pieceType);
int GetRemainingSpecialsGoldAmount();
int GetRemainingMovesGoldAmount(int moveCount, const std::vector<PieceType>& levelEndRandomSpecialPieceList);
int SimulateExtraGoldForBonusLevelSkip();

}  // namespace Game::Common::BoardUtils

namespace BoardUtils = Game::Common::BoardUtils;
