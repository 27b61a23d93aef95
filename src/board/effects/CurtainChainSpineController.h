#pragma once
#include "board/effects/SpineController.h"
#include "foundation/enums/ItemTypes.h"

// The chain of a curtain, with the number of pieces that it still waits for.
class CurtainChainSpineController : public SpineController {
 public:
  void PrepareForStart(int /*height*/) {}
  void UpdateCountText(int /*value*/) {}
  Vec3 GetCountTransformPosition() const { return GetTransform().Position(); }
  Engine::Renderer* GetCountText() const { return nullptr; }
  void PlayHitAnimation(bool /*shouldFireParticle*/) {}
  void PlayDestroyAnimation(PieceType /*missionPieceType*/) {}
  void ChangeBoneFollowerState(bool /*isEnabled*/) {}

  BOOST_DESCRIBE_CLASS(CurtainChainSpineController, (SpineController), (), (), ())
};
