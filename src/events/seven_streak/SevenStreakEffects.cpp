/*
 * Lends out particle copies and takes them back after a fixed time. OnCreated() fills the idle
 * lists from the templates, Play() removes a copy from its list, and a delayed call hides it and
 * returns it. A list that runs dry grows by one copy, so effects of one type can overlap.
 */
#include "events/seven_streak/SevenStreakEffects.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakEventConstants.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(SevenStreakEffects);

SevenStreakEventParticleType SevenStreakEffects::StepBreakOf(int step) {
  // Step 3 gives offset 2 and so StepBreak3; a step outside the range falls back to StepBreak1.
  const int offset = step >= 1 && step <= SevenStreakEventConstants::TotalStageCount ? step - 1 : 0;
  return static_cast<SevenStreakEventParticleType>(static_cast<int>(SevenStreakEventParticleType::StepBreak1) + offset);
}

void SevenStreakEffects::PlayLightHaptic() { HapticManager::PlayEmphasisHaptic(0.16f, 0.85f); }

void SevenStreakEffects::OnCreated() {
  using enum SevenStreakEventParticleType;
  // Five copies of each shared effect are made ahead, but one of each step break.
  for (int i = 0; i < 5; ++i)
    for (const SevenStreakEventParticleType type : {Smoke, Debris, Death}) AddToPool(type);
  for (int step = 1; step <= SevenStreakEventConstants::TotalStageCount; ++step) AddToPool(StepBreakOf(step));
}

Ref<Engine::ParticleGraphic> SevenStreakEffects::TemplateOf(SevenStreakEventParticleType type) const {
  using enum SevenStreakEventParticleType;
  if (type == Smoke) return SmokeParticleTemplate;
  if (type == Debris) return FallingStonesParticleTemplate;
  if (type == Death) return DeathParticleTemplate;
  const auto index = static_cast<std::size_t>(type) - static_cast<std::size_t>(StepBreak1);
  // A list with too few step templates gives null, which AddToPool() skips.
  return index < StepBreakingParticles.size() ? StepBreakingParticles[index] : nullptr;
}

void SevenStreakEffects::AddToPool(SevenStreakEventParticleType type) {
  const Ref<Engine::ParticleGraphic> source = TemplateOf(type);
  if (!source) return;
  const Object& copy = source->GetObject().CopyWith(&GetObject(), [this](Object& made) {
    made.SetActive(false);
    made.SetLayer(GetObject().Layer(), true);
  });
  _particleDictionary[type].push_back(copy.Get<Engine::ParticleGraphic>());
}

void SevenStreakEffects::Play(SevenStreakEventParticleType type, Object& target) {
  auto& idle = _particleDictionary[type];
  if (idle.empty()) AddToPool(type);
  // Still empty means that the type has no template, and the effect is left out.
  if (idle.empty()) return;
  const Ref<Engine::ParticleGraphic> particle = idle.front();
  // A copy in use must not stay in the idle list, or a second Play() would move it away
  // mid-effect.
  idle.erase(idle.begin());

  Object& object = particle->GetObject();
  object.SetParent(target.Parent(), false);
  object.SetFirstSibling();
  // The position is set after the new parent, because the move to that parent does not keep the
  // world position.
  object.GetTransform().SetPosition(target.GetTransform().Position());
  object.SetActive(true);
  particle->Play();
  Engine::Tweens::Call(2, this, [this, type, particle] {
    particle->GetObject().SetActive(false);
    _particleDictionary[type].push_back(particle);
  });
}
