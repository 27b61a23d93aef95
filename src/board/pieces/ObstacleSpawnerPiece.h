#pragma once
#include "board/pieces/GenericPiece.h"

// Turns into an obstacle when it is destroyed.
class ObstacleSpawnerPiece : public GenericPiece {
 public:
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;

  BOOST_DESCRIBE_CLASS(ObstacleSpawnerPiece, (GenericPiece), (), (), ())
};
