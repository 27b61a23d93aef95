/*
 * Plays the animations of one pooled bottle. Initialize gives it a colour, clears its hit flag and
 * leaves its shake animation at the end, ready for the holder to use. Later shakes start after a
 * short random delay through one shared tween handle, so a new request replaces a pending one. An
 * explosion and a return to the pool both kill that handle, so no late shake reaches a bottle that
 * has gone.
 */
#include "board/obstacles/racks/BottleHolderBottle.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/effects/particles/ParticlePlayback.h"
#include "board/effects/skeletons/SpineController.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(BottleHolderBottle);

void BottleHolderBottle::Initialize(BottleColor color) {
  spineController->Init(SpineAnimationType::BottleHolder);
  pieceType = static_cast<PieceType>(color);
  IsHit = false;
  SetColor();
  // The shake becomes the current animation here and is then forced to its last frame, so a bottle
  // appears at rest instead of rattling.
  Shake();
  spineController->ForceAnimationToLastFrame();
}

void BottleHolderBottle::SetColor() {
  switch (pieceType) {
    case PieceType::Green: return spineController->UpdateSkin("green");
    case PieceType::Yellow: return spineController->UpdateSkin("yellow");
    case PieceType::Blue: return spineController->UpdateSkin("blue");
    case PieceType::Red: return spineController->UpdateSkin("red");
    case PieceType::Purple: return spineController->UpdateSkin("pink");
    // A value outside the five colours makes no skin change.
    default: return;
  }
}

void BottleHolderBottle::Shake() {
  spineController->BasicPlayAnimation(SpinePlayAnimationType::BottleHolderBottleShake, false);
}

// Delayed at random, so that the bottles of a holder do not rattle in step.
void BottleHolderBottle::PlayNotLinkableAnimation() {
  _delayedShakeTween.Kill();
  _delayedShakeTween = Engine::Tweens::Call(Engine::VisualRandom().Range(0.0f, 0.1f), this, &BottleHolderBottle::Shake);
}

void BottleHolderBottle::PlayExplosionAnimation() {
  _delayedShakeTween.Kill();
  PlayParticleAt(ParticleManager::GetBottleHolderBottleExplosionParticle(pieceType), GetTransform().Position());
}

Engine::Renderer* BottleHolderBottle::GetRenderer() const { return spineController->GetSkeletonMeshRenderer(); }

void BottleHolderBottle::OnSentBackToPool() {
  spineController->ForceAnimationToLastFrame();
  _delayedShakeTween.Kill();
}
