#pragma once
#include "board/pieces/GenericPiece.h"

// Paints other pieces in its colour when it breaks. It does not yet: it breaks like any piece.
class PaintBucketPiece : public GenericPiece {
  BOOST_DESCRIBE_CLASS(PaintBucketPiece, (GenericPiece), (), (), ())
};
