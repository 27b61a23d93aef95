#include "board/pieces/ObstacleSpawnerPiece.h"

#include "board/grid/BoardCell.h"
#include "board/hints/HintFx.h"
#include "board/items/PieceMeta.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(ObstacleSpawnerPiece);

void ObstacleSpawnerPiece::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (!LoseHealth(itemDamageParams)) return;
  UpdatePieceState(::PieceState::Merging);  // keeps other hits away
  const ObstacleType type = static_cast<const ObstacleSpawnerPieceMeta&>(*ItemMeta).obstacleType;
  const auto spawn = [this, type, itemDamageParams](bool isDestroyed) {
    // A piece that was falling through a hole leaves nothing there; as Exploding it is freed like any other.
    BoardCell& cell = *CurrentBoardCell;
    if (!cell.IsActive() || !cell.MakeObstacle(type, itemDamageParams, {.Health = 1, .IsCalledFromCellSpawner = true}))
      UpdatePieceState(::PieceState::Exploding);
    itemDamageParams.OnComplete(isDestroyed);
  };
  ItemDamageParams spawning = itemDamageParams;
  spawning.OnComplete = {this, spawn};
  TakeActionForDestroyAnimation(spawning);
}
