/*
 * Handles a hit on the statue: while LoseHealth returns false nothing more happens, otherwise the
 * piece turns Exploding before its destroy action starts.
 */
#include "board/pieces/StatuePiece.h"

#include "board/grid/BoardCell.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(StatuePiece);

void StatuePiece::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (!LoseHealth(itemDamageParams)) return;
  UpdatePieceState(::PieceState::Exploding);
  TakeActionForDestroyAnimation(itemDamageParams);
}
