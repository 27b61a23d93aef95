#pragma once
#include "board/pieces/GenericPiece.h"

// Becomes whole again in a turn without a hit. It does not yet: it breaks like any piece.
class LightBulbPiece : public GenericPiece {
  BOOST_DESCRIBE_CLASS(LightBulbPiece, (GenericPiece), (), (), ())
};

class ColoredLightBulbPiece : public LightBulbPiece {
  BOOST_DESCRIBE_CLASS(ColoredLightBulbPiece, (LightBulbPiece), (), (), ())
};
