#pragma once
#include "board/pieces/GenericPiece.h"

// Paints other pieces in its colour when it breaks.
class PaintBucketPiece : public GenericPiece {
 public:
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  int GetPropellerPriorityPoint(int locationX, int locationY) const override;

  BOOST_DESCRIBE_CLASS(PaintBucketPiece, (GenericPiece), (), (), ())
};
