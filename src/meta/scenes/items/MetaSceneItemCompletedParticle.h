#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "engine/particles/ParticleShape.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "foundation/Names.h"

// The effect that celebrates a finished step.
class MetaSceneItemCompletedParticle : public Component {
 public:
  Ref<Engine::ParticleGraphic> particle;

  virtual void Play() { particle->Play(); }
  // For a step of a skeleton; this kind keeps its own emission shape.
  virtual void PlayOn(Engine::SkeletonGraphic& /*skeleton*/, Engine::MeshPart /*meshShapeType*/) { Play(); }

  BOOST_DESCRIBE_CLASS(MetaSceneItemCompletedParticle, (Component), (particle), (), ())
};

// A completion effect that is emitted all over the skeleton's mesh.
class SpineMetaSceneItemCompletedParticle : public MetaSceneItemCompletedParticle {
 public:
  void PlayOn(Engine::SkeletonGraphic& skeleton, Engine::MeshPart meshShapeType) override;

  BOOST_DESCRIBE_CLASS(SpineMetaSceneItemCompletedParticle, (MetaSceneItemCompletedParticle), (), (), ())
};
