/*
 * Sets off a double-rocket combo at the spawner's own location after its health has run out and
 * been refilled. Fire reserves the cell and schedules FirePendingCross, and the id of that delayed
 * call doubles as the mark that a cross is waiting. The timer, the next hit or a missing skeleton
 * can each release the cross, and whichever comes first clears the id. A counter of crosses caps
 * the firing and lowers the propeller priority until a finished link or a completed mission resets
 * it.
 */
#include "board/obstacles/spawners/RocketSpawnerObstacle.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardLooks.h"
#include "board/items/ItemMeta.h"
#include "board/specials/SpecialPieceManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(RocketSpawnerObstacle);

void RocketSpawnerObstacle::OnEnabled() {
  SpawnerObstacle::OnEnabled();
  Signals::Get<LinkFinished>().AddListener(this, &RocketSpawnerObstacle::ResetDamageCounter);
  Signals::Get<MissionCompleted>().AddListener(this, &RocketSpawnerObstacle::ResetDamageCounter);
}

void RocketSpawnerObstacle::OnDisabled() {
  Signals::Get<LinkFinished>().RemoveListener(this, &RocketSpawnerObstacle::ResetDamageCounter);
  Signals::Get<MissionCompleted>().RemoveListener(this, &RocketSpawnerObstacle::ResetDamageCounter);
  SpawnerObstacle::OnDisabled();
}

void RocketSpawnerObstacle::ResetItem() {
  SpawnerObstacle::ResetItem();
  // Drops a waiting cross without firing it, so the timer can't reach a spawner that has been
  // reset.
  MicroDelayedCall::Kill(std::exchange(_rocketSpawnDelayId, -1));
  ResetDamageCounter();
}

Ref<MultipleParticleSystemParent> RocketSpawnerObstacle::GetIdleParticle(int health) const {
  return health == 1 ? ParticleManager::GetRocketSpawner1HpParticle() : ParticleManager::GetRocketSpawner2HpParticle();
}

void RocketSpawnerObstacle::UpdateVisual() {
  SpawnerObstacle::UpdateVisual();
  _2HpIdleSprite->SetActive(CurrentHealth == 1 || CurrentHealth == 2);
}

void RocketSpawnerObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // A cross still waiting from the last shot goes off first, because a second Fire would overwrite
  // its turn id and delay id.
  FirePendingCross();
  // At health 3 this plays the clip for 3 and then idles as 2. The last hit plays nothing here,
  // since Fire plays the Destroy clip.
  if (CurrentHealth > 1) {
    PlayOnSkeleton(BoardUtils::GetCorrespondingSpineTakeDamageType(CurrentHealth), CurrentHealth - 1);
    AudioManager::Play(Game::Audio::AudioEnum::SingleBlip);
  }
  LoseHealth(itemDamageParams);
}

void RocketSpawnerObstacle::PlayOnSkeleton(SpinePlayAnimationType clip, int healthAfterwards) {
  if (SpineController)
    SpineController->PlayAnimation(this, clip, 0, BoardUtils::GetCorrespondingSpineIdleType(healthAfterwards));
}

void RocketSpawnerObstacle::Fire(const ItemDamageParams& itemDamageParams) {
  // Refilled first, so that the idle clip after Destroy is the one for full health.
  Refill();
  PlayOnSkeleton(SpinePlayAnimationType::Destroy, CurrentHealth);
  // At the cap the spawner still refills, animates and completes the hit, but no cross follows.
  if (_spawnedRocketCount < MaxCrossesPerLink) {
    ++_spawnedRocketCount;
    // The combo frees its firing cell once more than it reserves it, for the piece that usually lies there.
    _pendingCrossTurnId = itemDamageParams.TurnId;
    CurrentBoardCell->OccupyBoardCell(_pendingCrossTurnId);
    _rocketSpawnDelayId = CallLater(ConstantsManager::ParticleConstants().rocketSpawnerFireDelay,
                                    {this, &RocketSpawnerObstacle::FirePendingCross});
    // Without a skeleton there is no animation to wait for. This also kills the call scheduled
    // just above.
    if (!SpineController) FirePendingCross();
  }
  itemDamageParams.OnComplete(true);
}

void RocketSpawnerObstacle::FirePendingCross() {
  if (_rocketSpawnDelayId == -1) return;
  // The id is cleared before the combo starts, so a hit on this spawner during the call can't fire
  // the same cross again.
  MicroDelayedCall::Kill(std::exchange(_rocketSpawnDelayId, -1));
  SpecialPieceManager::Activate(Location, Game::SpecialPiece::SpecialComboPieceType::RocketWithRocket,
                                _pendingCrossTurnId, -1);
}

int RocketSpawnerObstacle::GetPropellerPriorityPoint(int locationX, int locationY) const {
  const int points = SpawnerObstacle::GetPropellerPriorityPoint(locationX, locationY);
  const int excess = std::max(_spawnedRocketCount - RemoteConfigs::RocketSpawnerPriorityNerfThreshold, 0);
  // Each cross beyond the threshold takes off half the points: 10 points become 5 with an excess
  // of 1, 0 with 2 and -5 with 3.
  return points - points * excess / 2;
}

int RocketSpawnerObstacle::CalculatePropellerPriorityPoint() const {
  int sum = 0;
  for (const auto& cell : BoardUtils::AllBoardCells) {
    // True when exactly one coordinate matches, which leaves out the spawner's own cell, where
    // both do.
    const bool isInCross = (cell->Location().x == Location.x) != (cell->Location().y == Location.y);
    if (isInCross && cell->Cell) sum += cell->Cell->ItemMeta->propellerPriorityPoint;
  }
  return sum;
}
