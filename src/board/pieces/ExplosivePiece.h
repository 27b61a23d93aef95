#pragma once
#include "board/pieces/GenericPiece.h"

// Takes its neighbours with it when it breaks. It does not yet: it breaks like any piece.
class ExplosivePiece : public GenericPiece {
  BOOST_DESCRIBE_CLASS(ExplosivePiece, (GenericPiece), (), (), ())
};
