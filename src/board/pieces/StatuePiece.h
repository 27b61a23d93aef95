#pragma once
#include "board/pieces/Piece.h"

class StatuePiece : public Piece {
 public:
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;

  BOOST_DESCRIBE_CLASS(StatuePiece, (Piece), (), (), ())
};
