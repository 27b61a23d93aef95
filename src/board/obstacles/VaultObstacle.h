/*
 * Declares a safe made of separate sprites: door, background and contents. The contents are
 * switched as a group by ShowContents, while the door depends on health alone. Two particle
 * effects and two tweens are kept as members, because they outlive the calls that start them.
 */
#pragma once
#include "board/effects/particles/ParticlePlayback.h"
#include "board/obstacles/Obstacle.h"

// A safe whose door opens a little with every hit; at health 1 the reward inside shows.
class VaultObstacle : public Obstacle {
 public:
  // Set by the template. The main sprite is the door.
  Ref<Engine::SpriteRenderer> visualBgSpriteRenderer, visualPillowSpriteRenderer;
  Ref<Engine::SpriteRenderer> visualRewardSpriteRenderer, visualRewardShadowSpriterenderer;

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;
  void UpdateVisual() override;
  void ShowVisual() override;
  void HideVisual() override;
  std::vector<Engine::Renderer*> GetRenderersForTutorial() const override;
  // GetRenderersForTutorial lists only the door and the background, so the contents are hidden
  // during the move.
  void PreMoveToUILayerForTutorial() override { ShowContents(false); }
  void AfterMoveToUILayerForTutorial() override { ShowContents(true); }

  void PlayRewardAnimation();
  void PlayIdleParticles();
  void StopIdleParticles();

 private:
  // Added to the reward's local position, whereas the shadow vector below is a scale.
  static constexpr Vec3 _rewardIdleVector{0, 0.05f, 0};
  static constexpr Vec3 _rewardShadowVector{0.18f, 0.06f, 1};

  void ShowContents(bool isShown);
  void UpdateDoor();
  void StopRewardAnimation();

  ParticlePlayback _vault3HpIdleParticle, _vaultRewardParticle;
  // Endless, so they run until StopRewardAnimation rewinds and kills them.
  Engine::Tween _rewardIdleTween, _rewardShadowTween;

  BOOST_DESCRIBE_CLASS(VaultObstacle, (Obstacle),
                       (visualBgSpriteRenderer, visualPillowSpriteRenderer, visualRewardSpriteRenderer,
                        visualRewardShadowSpriterenderer),
                       (), ())
};
