#pragma once
#include "board/grid/BoardCell.h"
#include "board/pieces/Piece.h"

class SpineController;

// Blows bubbles over itself and its neighbours when it breaks.
class BubbleSpawnerPiece : public Piece {
 public:
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;

  // The bubbles fly on when the piece has long been pooled.
  void ActivateDestroyAnimation(std::vector<int> damageIds, Vec2Int location);
  bool IsCenterBoardCellIncludedForAnimation() const;
  static void PlayBubbleSpawnAnimation(::SpineController& bubble, Vec3 start, Vec3 target, const Action<>& onComplete);

  BOOST_DESCRIBE_CLASS(BubbleSpawnerPiece, (Piece), (), (), ())
};
