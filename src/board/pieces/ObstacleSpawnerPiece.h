#pragma once
#include "board/pieces/GenericPiece.h"

// Leaves an obstacle where it breaks.
class ObstacleSpawnerPiece : public GenericPiece {
 public:
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;

  BOOST_DESCRIBE_CLASS(ObstacleSpawnerPiece, (GenericPiece), (), (), ())
};
