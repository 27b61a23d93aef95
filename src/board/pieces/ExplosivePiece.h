#pragma once
#include "board/pieces/GenericPiece.h"

// Takes its neighbours with it when it breaks.
class ExplosivePiece : public GenericPiece {
 public:
  bool CanPlayOnDamageShakeAnimation() const override { return false; }
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;

  BOOST_DESCRIBE_CLASS(ExplosivePiece, (GenericPiece), (), (), ())
};
