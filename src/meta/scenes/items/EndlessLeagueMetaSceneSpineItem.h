/*
 * Adds to a spine scene item a role that selects which animation events it answers and which of
 * its effects it uses.
 */
#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/particles/ParticleSystem.h"
#include "meta/scenes/items/SpineMetaSceneItem.h"

BOOST_DEFINE_ENUM_CLASS(EndlessLeagueMetaSceneSpineItemType, Bg, EnterTransition, Trophy)

// One of the three parts of the endless league's arena. Named animation events light its fires and start its effects.
class EndlessLeagueMetaSceneSpineItem : public SpineMetaSceneItem {
 public:
  // The order matters for the arena fires, which light in consecutive pairs.
  std::vector<Ref<Engine::Image>> corridorFireImages, arenaFireImages;
  Ref<Engine::SkeletonGraphic> skeletonAnimation;
  // Unset entries are skipped; the others restart at each particle_idle event of the Bg part.
  std::vector<Ref<Engine::ParticleSystem>> idleArenaParticles;
  Ref<Engine::ParticleGraphic> corridorDebrisParticles, onCupShineParticles;  // both optional
  float fireEnableDuration = 0.15f;
  bool ignoreEvents = false;
  Color zeroAlphaColor{1, 1, 1, 0};

  // The role is read at each event, so it may also be set after OnCreated; until then the item
  // acts as Bg.
  void Initialize(EndlessLeagueMetaSceneSpineItemType type) { _endlessLeagueMetaSceneSpineItemType = type; }
  using SpineMetaSceneItem::PlayFirstFrameOnly;
  // An overload with this name would hide the inherited one, which the using-declaration keeps
  // callable.
  void PlayFirstFrameOnly(int stepIndex) { ShowFirstFrameOfStep(stepIndex); }
  Engine::RectTransform& UIRect() const { return GetObject().GetRect(); }

  void OnCreated() override;

 private:
  void OnNamedEvent(const Engine::AnimationEvent& event);
  void LightFires(const std::vector<Ref<Engine::Image>>& images, float duration, bool withDelays);
  void StartAmbientEffects();

  EndlessLeagueMetaSceneSpineItemType _endlessLeagueMetaSceneSpineItemType = EndlessLeagueMetaSceneSpineItemType::Bg;

  BOOST_DESCRIBE_CLASS(EndlessLeagueMetaSceneSpineItem, (SpineMetaSceneItem),
                       (corridorFireImages, arenaFireImages, skeletonAnimation, idleArenaParticles,
                        corridorDebrisParticles, onCupShineParticles, fireEnableDuration, ignoreEvents, zeroAlphaColor),
                       (), ())
};
