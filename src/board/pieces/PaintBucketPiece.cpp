/*
 * Breaks a paint bucket on its last hit: it reserves its own cell for a moment, has
 * PaintBucketUtils repaint other pieces, then destroys and hides itself. The cell is released by a
 * timer that does not wait for the painting, and that release also shifts the board.
 */
#include "board/pieces/PaintBucketPiece.h"

#include "board/hints/HintFx.h"
#include "board/items/PieceMeta.h"
#include "board/level/LevelManager.h"
#include "board/pieces/PaintBucketUtils.h"
#include "board/play/BoardManager.h"
#include "board/specials/combos/ColorBlasterWithColorBlasterController.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/delayed/DelayedCall.h"

ENGINE_COMPONENT(PaintBucketPiece);

void PaintBucketPiece::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (!LoseHealth(itemDamageParams)) return;
  constexpr float reservedDuration = 0.25f;
  BoardCell& cell = *CurrentBoardCell;
  const PaintBucketTargetAnimParams params{Location, itemDamageParams.TurnId};
  cell.OccupyBoardCell(params.currentTurnId);
  // Holds the cell and the turn instead of the piece, which may be pooled before the 0.25 seconds
  // are over.
  const auto freeCell = [&cell, turnId = params.currentTurnId] {
    cell.FreeBoardCellForTurn(turnId);
    BoardManager::Instance()->Shift();
  };
  Game::Common::Utils::DelayedCall(reservedDuration, {&cell, freeCell}, LevelManager::LevelUniqueId, false);
  UpdatePieceState(::PieceState::Exploding);
  // While this combo is active the bucket still breaks, but it paints nothing.
  if (!ColorBlasterWithColorBlasterController::IsColorBlasterWithColorBlasterActive)
    PaintBucketUtils::TargetPiecesAndPlayAnimation(params,
                                                   std::static_pointer_cast<const PaintBucketPieceMeta>(ItemMeta));
  DestroyAndHide(itemDamageParams);
}

int PaintBucketPiece::GetPropellerPriorityPoint(int locationX, int locationY) const {
  const bool isWanted = LevelManager::Instance()->CurrentLevel()->IsInMissionTargets(ItemId());
  // A bucket that is not among the mission targets scores a flat 1.
  return isWanted ? GenericPiece::GetPropellerPriorityPoint(locationX, locationY) : 1;
}
