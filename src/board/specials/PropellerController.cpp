/*
 * Removes an activated propeller: frees its cell, then shifts the board.
 */
#include "board/specials/PropellerController.h"

#include "board/play/BoardManager.h"

void PropellerController::OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas&, int) {
  explodingBoardCell.FreeBoardCell();
  BoardManager::Instance()->Shift();
}
