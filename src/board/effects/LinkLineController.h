#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/draw/Camera.h"
#include "foundation/Names.h"

class Piece;

BOOST_DEFINE_ENUM_CLASS(BoardDrawLinkType, None, OnlyLink, LinkAndPointer, LinkWithParticle, LinkWithParticleAndPointer)

// Draws the line from piece to piece of the link; not yet.
class LinkLineController : public Tracked {
 public:
  void Init(BoardDrawLinkType /*boardDrawLinkType*/, const Ref<Engine::Camera>& /*boardCamera*/) {}
  void LinkStackChanged(const std::vector<Ref<Piece>>& /*linkStack*/, bool /*isSuperpowerSelection*/) {}
  void UpdatePointer() {}  // each frame
  void UpdateLinkLineAnimations(float /*childSizeYMultiplier*/, float /*parentSizeMultiplier*/,
                                float /*parentSpeedMultiplier*/) {}
};
