/*
 * Animates an invader taking over a neighbouring cell, using one tween sequence and two materials
 * owned by the pooled object. The sequence changes three plain numbers, and ApplyAmounts passes
 * them on to the materials, the covered piece and the parent's scale. InitializeForPool must have
 * created the materials before a start or a reset. Each start resets first, so nothing of an
 * earlier run remains.
 */
#include "board/obstacles/invader/InvaderAnimController.h"

#include "board/effects/AssetManager.h"
#include "board/items/Item.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/invader/InvaderDissolve.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"

ENGINE_COMPONENT(InvaderAnimController);

using Engine::Ease;

namespace {

constexpr float SwollenScale = 1.16f;

// A private copy lets several take-overs run at once without changing each other's shader values.
// A null material becomes a copy of the plain one.
std::shared_ptr<Engine::Material> CopyMaterial(const std::shared_ptr<Engine::Material>& material) {
  return (material ? material : Engine::Material::Plain())->Copy();
}

}  // namespace

// Must match the length of the sequence in StartInvaderAnim, because InvaderController ends the
// take-over after this time. Stages of 0.3, 0.1 and 0.5 seconds give 0.9.
float InvaderAnimController::GetDuration() {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  return constants.invaderAnimInitialDuration + constants.invaderAnimDelayBetween + constants.invaderAnimInvadeDuration;
}

void InvaderAnimController::InitializeForPool() {
  // The materials are kept for the life of the object, so a repeated call makes no new copies.
  if (_dissolveMaterial) return;
  _dissolveMaterial = CopyMaterial(AssetManager::MaterialReferences.invaderDissolveMat);
  _shineMaterial = CopyMaterial(AssetManager::MaterialReferences.invaderShineMat);
  targetInvaderSpriteRenderer->material = _dissolveMaterial;
}

void InvaderAnimController::StartInvaderAnim(Item& parent, Direction invadeDirection, PieceType pieceType) {
  Reset();
  _parent = parent;
  // This material also marks the parent as belonging to this run; IsParentShining compares against
  // it.
  parent.SetMaterialForVisualSpriteRenderer(_shineMaterial);
  targetInvaderSpriteRenderer->sprite = parent.visualSpriteRenderer->sprite;
  InvaderDissolve::SetKeywords(*_dissolveMaterial, invadeDirection);
  if (pieceType != PieceType::None) {
    targetPieceSpriteRenderer->sprite = MetaManager::ItemIdsToSpritesDict().at(static_cast<int>(pieceType));
    targetPieceSpriteRenderer->GetObject().SetActive(true);
  }

  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const float first = constants.invaderAnimInitialDuration, second = constants.invaderAnimInvadeDuration;
  const auto change = [this](float InvaderAnimController::*value, float to, float duration, Ease ease) {
    return Engine::Tweens::To(this, value, to, duration).SetEase(ease);
  };
  // Joined tweens run alongside the one appended before them. The parent swells to 1.16 and lights
  // up, holds for the pause, then shrinks and fades while the new invader dissolves in.
  _sequence = Engine::Tweens::NewSequence()
                  .Append(change(&InvaderAnimController::_parentScale, SwollenScale, first, Ease::InSine))
                  .Join(change(&InvaderAnimController::_shineAmount, 1, first, Ease::InCubic))
                  .AppendInterval(constants.invaderAnimDelayBetween)
                  .Append(change(&InvaderAnimController::_parentScale, 1, second, Ease::Linear))
                  .Join(change(&InvaderAnimController::_dissolveAmount, 0.999f, second, Ease::Linear))
                  .Join(change(&InvaderAnimController::_shineAmount, 0, second, Ease::OutCubic))
                  .OnUpdate(this, &InvaderAnimController::ApplyAmounts)
                  .SetId(LevelManager::LevelUniqueId);
}

// False once the spreading invader has been pooled or has begun another take-over.
bool InvaderAnimController::IsParentShining() const {
  return _parent && _parent->visualSpriteRenderer->material == _shineMaterial;
}

void InvaderAnimController::ApplyAmounts() {
  _dissolveMaterial->SetFloat(InvaderDissolve::InvadeAmount, _dissolveAmount);
  _shineMaterial->SetFloat(ShineAmount, _shineAmount);
  // The square keeps the piece visible for longer: at a dissolve of 0.5 its alpha is still 0.75,
  // and at the final 0.999 it is about 0.002.
  targetPieceSpriteRenderer->color.a = 1 - _dissolveAmount * _dissolveAmount;  // the invader does not cover its corners
  if (IsParentShining()) _parent->GetVisualSpriteTransform().SetLocalScale(_parentScale);
}

void InvaderAnimController::Reset() {
  _sequence.Kill();
  targetPieceSpriteRenderer->GetObject().SetActive(false);
  InvaderDissolve::SetKeywords(*_dissolveMaterial, std::nullopt);
  _dissolveAmount = _shineAmount = 0;
  _parentScale = 1;
  // Must run before the parent's material is put back. Afterwards IsParentShining would be false,
  // and the parent would keep its swollen scale.
  ApplyAmounts();
  if (IsParentShining())
    _parent->SetMaterialForVisualSpriteRenderer(AssetManager::MaterialReferences.m_Sprite_ReceiveShadows_Default);
  _parent = nullptr;
}
