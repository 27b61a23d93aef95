#pragma once
#include "board/grid/BoardCell.h"
#include "board/pieces/Piece.h"

// Blows a bubble onto its own cell and each free neighbour when it is destroyed.
class BubbleSpawnerPiece : public Piece {
 public:
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;

 private:
  // Releases the caller's hold on mission completion when the last bubble has landed.
  void ActivateDestroyAnimation(const std::vector<int>& damageIds, Vec2Int location) const;
  bool IsCenterBoardCellIncludedForAnimation() const;
  static void PlayBubbleSpawnAnimation(Transform& bubble, Vec3 start, Vec3 target, const Action<>& onComplete);

  BOOST_DESCRIBE_CLASS(BubbleSpawnerPiece, (Piece), (), (), ())
};
