/*
 * Turns the named events of a skeleton's animation into fires and particle effects. OnCreated
 * subscribes to the skeleton, and OnNamedEvent reacts only to the events that belong to the item's
 * role, so the same event name can start different effects in different parts.
 */
#include "meta/scenes/items/EndlessLeagueMetaSceneSpineItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(EndlessLeagueMetaSceneSpineItem);

// It listens to the whole skeleton, so that a step that is shown in its final state lights the fires too.
void EndlessLeagueMetaSceneSpineItem::OnCreated() {
  SpineMetaSceneItem::OnCreated();
  // skeletonAnimation takes precedence when it is set; otherwise the inherited skeletonGraphic
  // supplies the events.
  Engine::SkeletonGraphic& skeleton = skeletonAnimation ? *skeletonAnimation : *skeletonGraphic;
  skeleton.Happened.Add(
      this, [this](const Engine::SkeletonEntry&, const Engine::AnimationEvent& event) { OnNamedEvent(event); });
  skeleton.Ended.Add(this, [this] {
    if (corridorDebrisParticles) corridorDebrisParticles->Stop();
  });
}

void EndlessLeagueMetaSceneSpineItem::OnNamedEvent(const Engine::AnimationEvent& event) {
  // Mutes the named events only; the end of an animation still stops the debris.
  if (ignoreEvents) return;
  using enum EndlessLeagueMetaSceneSpineItemType;
  const auto role = _endlessLeagueMetaSceneSpineItemType;
  if (role == Bg && event.Name == "fire_arena") {
    // Arena fires take 2.5 times as long as corridor fires, 0.375 seconds at the default of 0.15,
    // and light up pair by pair.
    LightFires(arenaFireImages, fireEnableDuration * 2.5f, true);
  } else if (role == EnterTransition && event.Name == "fire_corridor") {
    LightFires(corridorFireImages, fireEnableDuration, false);
    if (corridorDebrisParticles) corridorDebrisParticles->Play();
  } else if (role == Bg && event.Name == "particle_idle") {
    StartAmbientEffects();
  } else if (role == Trophy && event.Name == "particle_idle" && onCupShineParticles) {
    onCupShineParticles->GetObject().SetActive(true);
    onCupShineParticles->Play();
  }
}

// The fire material takes the red channel as the phase of its flicker.
void EndlessLeagueMetaSceneSpineItem::LightFires(const std::vector<Ref<Engine::Image>>& images, float duration,
                                                 bool withDelays) {
  constexpr float SecondsBetweenPairs = 0.2f;
  for (std::size_t i = 0; i < images.size(); ++i) {
    Engine::Image& fire = *images[i];
    // Neighbours in the list light together: with delays, images 0 and 1 start at once, 2 and 3
    // after 0.2 seconds, 4 and 5 after 0.4.
    const int pair = static_cast<int>(i / 2);
    fire.color = zeroAlphaColor;
    fire.GetObject().SetActive(true);
    Engine::Tweens::Tint(fire, {Engine::VisualRandom().Range(0.05f, 1.0f), 0, 0, 1}, duration)
        .SetDelay(withDelays ? pair * SecondsBetweenPairs : 0);
  }
}

void EndlessLeagueMetaSceneSpineItem::StartAmbientEffects() {
  if (onCupShineParticles) onCupShineParticles->Stop();
  for (const Ref<Engine::ParticleSystem>& system : idleArenaParticles) {
    if (!system) continue;
    system->Stop();
    system->playsWhenEnabled = true;  // the home page is hidden at start-up and during every level
    system->Play();
  }
}
