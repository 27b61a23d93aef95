#pragma once
#include "board/pieces/GenericPiece.h"

// A keg that damages the eight cells around it when it is destroyed.
class ExplosivePiece : public GenericPiece {
 public:
  bool CanPlayOnDamageShakeAnimation() const override { return false; }
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;

 private:
  void ApplyDamagedSortingOrder();

  BOOST_DESCRIBE_CLASS(ExplosivePiece, (GenericPiece), (), (), ())
};
