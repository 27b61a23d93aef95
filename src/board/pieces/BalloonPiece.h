#pragma once
#include "board/pieces/GenericPiece.h"

class BalloonPiece : public GenericPiece {
  BOOST_DESCRIBE_CLASS(BalloonPiece, (GenericPiece), (), (), ())
};

// A balloon that only one colour can burst.
class ColoredPiece : public BalloonPiece {
  BOOST_DESCRIBE_CLASS(ColoredPiece, (BalloonPiece), (), (), ())
};
