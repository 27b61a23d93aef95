#pragma once
#include "board/pieces/GenericPiece.h"

// Repaints basic pieces in its own colour when it is destroyed.
class PaintBucketPiece : public GenericPiece {
 public:
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  int GetPropellerPriorityPoint(int locationX, int locationY) const override;

  BOOST_DESCRIBE_CLASS(PaintBucketPiece, (GenericPiece), (), (), ())
};
