/*
 * Shows one stick of dynamite, either intact or with its damaged sprite and burning fuse. The box
 * sets it up, marks it as hit and starts its effects; the colour set in Initialize picks the
 * sprite in both states. Tweens and particles outlive a single call, so the return to the pool has
 * to stop them.
 */
#include "board/obstacles/racks/TntBoxDynamite.h"

#include "board/effects/particles/ParticleManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(TntBoxDynamite);

void TntBoxDynamite::Initialize(DynamiteColor color, int spot, Object& parent, Vec3 position) {
  GetObject().SetParent(&parent, false);
  GetTransform().SetLocalScale(1);
  GetTransform().SetLocalRotation({});
  GetTransform().SetPosition(position);
  pieceType = static_cast<PieceType>(color);
  Spot = spot;
  IsHit = false;
  // Needs the colour set above, which selects the sprite.
  SetSprite(dynamiteSprites);
}

void TntBoxDynamite::SetHit() {
  IsHit = true;
  SetSprite(damagedDynamiteSprites);
}

void TntBoxDynamite::SetSprite(const std::vector<Engine::Sprite>& sprites) {
  // Must match the order of both sprite lists: red, for instance, takes sprite 3. A colour that is
  // not listed takes sprite 0.
  constexpr PieceType order[] = {PieceType::Blue, PieceType::Green, PieceType::Purple, PieceType::Red,
                                 PieceType::Yellow};
  const auto found = std::ranges::find(order, pieceType);
  spriteRenderer->sprite = sprites.at(found == std::end(order) ? 0 : found - order);
}

void TntBoxDynamite::PlayHitTween() {
  // Killing the old punch runs its reset, so the new one starts from an upright stick and not from
  // a half-finished swing.
  _hitTween.Kill();
  _hitTween = Engine::Tweens::PunchRotation(GetObject(), _onHitPunchVector, 0.75f, 10, 0.35f)
                  .SetDelay(Engine::VisualRandom().Range(0.0f, 0.15f))
                  .OnKill(this, [this] { GetTransform().SetLocalRotation({}); });
}

void TntBoxDynamite::PlayIdleParticles() {
  // Only a hit stick burns; for an intact one the call stops the effect.
  if (IsHit)
    _tntDynamiteIdleParticle.Play(ParticleManager::GetTntDynamiteIdleParticle(), GetTransform());
  else
    StopIdleParticles();
}

void TntBoxDynamite::PlaySingleDamageParticles() {
  _singleDamageParticle.Play(ParticleManager::GetTntObstacleSingleDamageParticle(), GetTransform());
}

void TntBoxDynamite::OnSentBackToPool() {
  IsHit = false;
  _hitTween.Kill();
  StopIdleParticles();
  StopSingleDamageParticles();
}
