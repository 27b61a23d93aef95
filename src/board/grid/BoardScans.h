#pragma once
#include <string>
#include <vector>

#include "board/grid/BoardCell.h"

struct BoardCellExplosionMeta;

// What lies on the board as a whole. Lists keep the order of AllBoardCells and belong to the caller.
namespace Game::Common::BoardUtils {

BoardCells GetAllBasicPieceBoardCellsWithoutAnyHidingShield();
std::vector<Ref<Piece>> GetAllSpecialPiecesInBoard();
BoardCells GetAllSpecialPiecesBoardCellsInBoard();
int GetAllSpecialPieceCountInBoard();
int GetAllColorBlastersCountInBoard();
bool CheckIfThereExistsAGivenPieceTypeInBoard(PieceType pieceType);
BoardCells DoesBoardContainNearbyDamagableObstacles();  // empty: it does not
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
// 1 below something that has to come down, 2 below a large one, else 0.
int HasColumnMovementTargetAndCellIsBelowOfIt(Vec2Int location);
BoardCells GetNeighbourBoardCellsForBubbleSpawner(Vec2Int location);
std::vector<BoardCellExplosionMeta> GetBombBoardCellExplosionMetas(Vec2Int location, int radius);
std::vector<std::vector<int>> GetBigPiecesOnBoard();  // the columns that each spans, once
std::string GetIntListStringCode(const std::vector<int>& list);

// The gold that is still on the board.
int GetGoldGainPerHitForSpecialPieceType(PieceType pieceType);
int GetRemainingSpecialsGoldAmount();
int GetRemainingMovesGoldAmount(int moveCount, const std::vector<PieceType>& levelEndRandomSpecialPieceList);
int SimulateExtraGoldForBonusLevelSkip();

}  // namespace Game::Common::BoardUtils

namespace BoardUtils = Game::Common::BoardUtils;
