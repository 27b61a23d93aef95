/*
 * Declares the panel with its looks as described public fields, which the code reads on opening
 * and does not change. The two particle lists are started separately but stopped together.
 */
#pragma once
#include <vector>

#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "ui/framework/APanelController.h"

// Cheers when the last mission is done.
class MissionCompletedPanel : public APanelController<> {
 public:
  Ref<Engine::SkeletonGraphic> skeleton;
  std::string logoAnimation;
  std::vector<Ref<Engine::ParticleGraphic>> logoParticles, fireworkParticles;
  // The largest offset either way: 2 gives a random value from -2 to 2.
  float fireworksFireRange = 2;
  std::vector<Vec3> fireworkPositions;  // in the world

 protected:
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  void ExplodeFireworks();

  BOOST_DESCRIBE_CLASS(MissionCompletedPanel, (APanelController<>),
                       (skeleton, logoAnimation, logoParticles, fireworkParticles, fireworksFireRange,
                        fireworkPositions),
                       (), ())
};
