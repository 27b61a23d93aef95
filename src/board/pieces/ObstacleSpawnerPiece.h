#pragma once
#include "board/pieces/GenericPiece.h"

// Leaves an obstacle where it breaks. It does not yet: it breaks like any piece.
class ObstacleSpawnerPiece : public GenericPiece {
  BOOST_DESCRIBE_CLASS(ObstacleSpawnerPiece, (GenericPiece), (), (), ())
};
