#pragma once
#include "board/pieces/GenericPiece.h"

// Blows bubbles over itself and its neighbours when it breaks. It does not yet: it breaks like any piece.
class BubbleSpawnerPiece : public GenericPiece {
  BOOST_DESCRIBE_CLASS(BubbleSpawnerPiece, (GenericPiece), (), (), ())
};
