#pragma once
#include "board/pool/APoolable.h"
#include "foundation/enums/ItemTypes.h"

// The two halves of a rocket, which fly apart. They do not fly yet: they are away at once.
class RocketSpecialPieceAnimationController : public APoolable {
 public:
  void FireParts(Vec3 position, PieceType /*pieceType*/, const Action<>& onComplete) {
    GetTransform().SetPosition(position);
    onComplete();
  }

  BOOST_DESCRIBE_CLASS(RocketSpecialPieceAnimationController, (APoolable), (), (), ())
};
