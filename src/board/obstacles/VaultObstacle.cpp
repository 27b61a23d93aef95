/*
 * Draws a safe whose door and particles follow its health, while Obstacle keeps the damage rules.
 * UpdateVisual reads CurrentHealth and sets both anew. The reward swings in endless tweens from
 * Initialize until ResetItem, which must stop them together with the particles before the next
 * use.
 */
#include "board/obstacles/VaultObstacle.h"

#include "board/effects/particles/ParticleManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"

ENGINE_COMPONENT(VaultObstacle);

void VaultObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                               int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  PlayRewardAnimation();
}

void VaultObstacle::ResetItem() {
  Obstacle::ResetItem();
  StopRewardAnimation();
  StopIdleParticles();
}

void VaultObstacle::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  // Stopped here and not only in ResetItem, so that the particles do not play on over the destroy
  // animation.
  StopIdleParticles();
  Obstacle::TakeActionForDestroyAnimation(itemDamageParams);
}

void VaultObstacle::PlayRewardAnimation() {
  // A second start would otherwise leave the old endless tweens running and swing from a displaced
  // pose.
  StopRewardAnimation();
  const auto swing = [](Engine::Tween tween) {
    return tween.SetEase(Engine::Ease::InOutSine).SetLoops(-1, Engine::LoopType::Yoyo);
  };
  _rewardIdleTween = swing(Engine::Tweens::MoveLocalBy(visualRewardSpriteRenderer->GetObject(), _rewardIdleVector, 1));
  _rewardShadowTween =
      swing(Engine::Tweens::Scale(visualRewardShadowSpriterenderer->GetObject(), _rewardShadowVector, 1));
}

// Rewinds first, so that the next use starts from the pose of the template.
void VaultObstacle::StopRewardAnimation() {
  _rewardIdleTween.Rewind().Kill();
  _rewardShadowTween.Rewind().Kill();
}

void VaultObstacle::UpdateVisual() {
  Obstacle::UpdateVisual();
  UpdateDoor();
  PlayIdleParticles();
}

// The door is gone from health 1 downwards, which lays the reward open.
void VaultObstacle::UpdateDoor() { visualSpriteRenderer->GetObject().SetActive(CurrentHealth > 1); }

void VaultObstacle::PlayIdleParticles() {
  constexpr int glitterHealth = 3;
  // Moves from the pivot cell to the middle of the item: a size of 2 by 2 gives half a cell each
  // way, and 1 by 1 gives none.
  const Vec3 centre = Vec2(ItemSize() - Vec2Int(1, 1)) * 0.5f * Game::Common::Constants::BoardCellSize;
  // Above 3 neither effect is started, at 3 both play, and below 3 only the reward effect goes on.
  if (CurrentHealth == glitterHealth)
    _vault3HpIdleParticle.Play(ParticleManager::GetVault3HpParticle(), GetTransform(), centre);
  else
    _vault3HpIdleParticle.Stop();
  if (CurrentHealth <= glitterHealth)
    _vaultRewardParticle.Play(ParticleManager::GetVaultRewardParticle(), GetTransform(), centre);
}

void VaultObstacle::StopIdleParticles() {
  _vaultRewardParticle.Stop(true);
  _vault3HpIdleParticle.Stop();
}

void VaultObstacle::ShowVisual() {
  // The door follows the health instead of simply being shown, or an opened safe would get its
  // door back.
  UpdateDoor();
  visualBgSpriteRenderer->GetObject().SetActive(true);
  ShowContents(true);
}

void VaultObstacle::HideVisual() {
  Obstacle::HideVisual();
  visualBgSpriteRenderer->GetObject().SetActive(false);
  ShowContents(false);
}

void VaultObstacle::ShowContents(bool isShown) {
  for (const auto& part : {visualPillowSpriteRenderer, visualRewardSpriteRenderer, visualRewardShadowSpriterenderer})
    part->GetObject().SetActive(isShown);
}

std::vector<Engine::Renderer*> VaultObstacle::GetRenderersForTutorial() const {
  return {visualSpriteRenderer.Get(), visualBgSpriteRenderer.Get()};
}
