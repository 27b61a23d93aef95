#pragma once
#include <vector>

#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "ui/framework/APanelController.h"

// The celebration that plays when the last mission is completed.
class MissionCompletedPanel : public APanelController<> {
 public:
  Ref<Engine::SkeletonGraphic> skeleton;
  std::string logoAnimation;
  Ref<Object> logoText;  // drawn over the logo, whose art has no text
  float logoTextDelay = 1.36f;
  std::vector<Ref<Engine::ParticleGraphic>> logoParticles, fireworkParticles;
  float fireworksFireRange = 2;
  std::vector<Vec3> fireworkPositions;  // in the world

 protected:
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  void CallWhileOpen(float delay, const Action<>& action);
  void ExplodeFireworks();

  BOOST_DESCRIBE_CLASS(MissionCompletedPanel, (APanelController<>),
                       (skeleton, logoAnimation, logoText, logoTextDelay, logoParticles, fireworkParticles,
                        fireworksFireRange, fireworkPositions),
                       (), ())
};
