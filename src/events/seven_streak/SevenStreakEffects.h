/*
 * Declares the effect types and the component that plays them from a pool. Callers pick a type,
 * using StepBreakOf() for a breaking step, and hand it to Play() with the object to show it at.
 */
#pragma once
#include <map>
#include <vector>

#include "engine/particles/ParticleGraphic.h"
#include "foundation/Names.h"

// The StepBreak values must stay consecutive and in step order, since they are converted to and
// from list positions by adding to or subtracting StepBreak1.
enum class SevenStreakEventParticleType {
  Smoke,
  Debris,
  Death,
  StepBreak1,
  StepBreak2,
  StepBreak3,
  StepBreak4,
  StepBreak5,
  StepBreak6,
  StepBreak7
};

// Pools and plays the particle effects of the seven streak popup.
class SevenStreakEffects : public Component {
 public:
  Ref<Engine::ParticleGraphic> SmokeParticleTemplate, FallingStonesParticleTemplate, DeathParticleTemplate;
  std::vector<Ref<Engine::ParticleGraphic>> StepBreakingParticles;  // for steps 1 to 7

  static SevenStreakEventParticleType StepBreakOf(int step);
  static void PlayLightHaptic();

  void Play(SevenStreakEventParticleType type, Object& target);  // behind the target and its siblings

  void OnCreated() override;

 private:
  void AddToPool(SevenStreakEventParticleType type);
  Ref<Engine::ParticleGraphic> TemplateOf(SevenStreakEventParticleType type) const;

  // Holds idle copies only; one that is playing is absent until its time is up.
  std::map<SevenStreakEventParticleType, std::vector<Ref<Engine::ParticleGraphic>>> _particleDictionary;

  BOOST_DESCRIBE_CLASS(SevenStreakEffects, (Component),
                       (SmokeParticleTemplate, FallingStonesParticleTemplate, DeathParticleTemplate,
                        StepBreakingParticles),
                       (), ())
};
