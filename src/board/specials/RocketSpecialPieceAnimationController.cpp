/*
 * Shows a fired rocket as two halves that slide from the centre in opposite directions, each with
 * a trail. FireParts places the pooled object, restores the halves to the positions stored by
 * OnCreated and starts one tween per half. The trail ids and tweens gathered on the way are
 * stopped and dropped in OnSentBackToPool, so that the object can be fired again.
 */
#include "board/specials/RocketSpecialPieceAnimationController.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/level/LevelManager.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"

ENGINE_COMPONENT(RocketSpecialPieceAnimationController);

void RocketSpecialPieceAnimationController::OnCreated() {
  const auto parts = Parts();
  // The index follows the order of Parts(), which ResetPositions relies on to give each half its
  // own position back.
  for (std::size_t i = 0; i < parts.size(); ++i)
    if (parts[i]) _originalLocalPositions[i] = parts[i]->GetTransform().LocalPosition();
}

void RocketSpecialPieceAnimationController::ResetPositions() {
  const auto parts = Parts();
  for (std::size_t i = 0; i < parts.size(); ++i)
    if (parts[i]) parts[i]->GetTransform().SetLocalPosition(_originalLocalPositions[i]);
}

void RocketSpecialPieceAnimationController::FireParts(Vec3 position, PieceType pieceType, const Action<>& onComplete) {
  GetTransform().SetPosition(position);
  // A reused object still has its halves where the last flight left them, and the tween targets
  // are relative to the current position.
  ResetPositions();
  // The halves move in local space, so the container scale is divided out: a distance of 10 at a
  // scale of 0.5 becomes 20 local units.
  const float distance =
      ConstantsManager::ParticleConstants().rocketFireDistance / Game::Common::Constants::InitialVisualContainerScale.x;
  const bool isHorizontal = pieceType == PieceType::RocketHorizontal;
  const Vec3 way = isHorizontal ? Vec3(distance, 0, 0) : Vec3(0, distance, 0);
  // Only the first half carries the callback, so one shot reports completion once and not twice.
  FirePart(isHorizontal ? horizontalPart1Go : verticalPart1Go, way, onComplete);
  FirePart(isHorizontal ? horizontalPart2Go : verticalPart2Go, -way, {});
}

void RocketSpecialPieceAnimationController::FirePart(const Ref<Object>& part, Vec3 way, const Action<>& onArrived) {
  part->SetActive(true);
  if (const auto trail = ParticleManager::GetRocketTrailParticle())
    _particleEmitterIds.push_back(trail->Play(&part->GetTransform(), {}));
  const auto arrive = [part, onArrived] {
    part->SetActive(false);
    onArrived();
  };
  _partMoveTweens.push_back(Engine::Tweens::MoveLocal(part, part->GetTransform().LocalPosition() + way,
                                                      ConstantsManager::ParticleConstants().rocketFireDuration)
                                .SetEase(Engine::Ease::Linear)
                                .SetId(LevelManager::LevelUniqueId)
                                .OnComplete(this, arrive));
}

void RocketSpecialPieceAnimationController::OnSentBackToPool() {
  if (const auto trail = ParticleManager::GetRocketTrailParticle())
    for (const int id : _particleEmitterIds) trail->Stop(id, true);
  _particleEmitterIds.clear();
  // The list is emptied before the first kill, so code that runs during a kill finds no old tweens
  // in it.
  for (const Engine::Tween& tween : std::exchange(_partMoveTweens, {})) tween.Kill();
  for (const auto& part : Parts())
    if (part) part->SetActive(false);
  SpecialsUtils::CheckStabilizationNextFrame();
}
