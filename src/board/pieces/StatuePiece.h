#pragma once
#include "board/pieces/Piece.h"

// A plain blocker with several points of health. The statue of the default theme is served by GenericPiece.
class StatuePiece : public Piece {
 public:
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;

  BOOST_DESCRIBE_CLASS(StatuePiece, (Piece), (), (), ())
};
