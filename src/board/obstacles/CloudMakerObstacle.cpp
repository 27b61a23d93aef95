/*
 * Sends out clouds on each hit that it takes while it has health, and speeds up its animation for
 * a moment. A hit first picks and locks the cells, then takes the health, and a delayed request
 * names those cells to whoever makes the clouds. The request carries all it needs, since the cloud
 * maker may be back in the pool by then. Until it has run, it keeps the board from settling.
 */
#include "board/obstacles/CloudMakerObstacle.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardLooks.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/ObstacleSignals.h"

ENGINE_COMPONENT(CloudMakerObstacle);

namespace {

constexpr float CloudDelay = 0.55f;
constexpr float SpeedUpDelay = 0.4f, SpeedChangeDuration = 0.6f;
constexpr float IdleTimeScale = 1.2f, WorkingTimeScale = 3.6f;

}  // namespace

void CloudMakerObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                    int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  // A new list for each use, so requests still pending from an earlier use keep their own ids.
  _cloudDamageIds = std::make_shared<std::vector<int>>();
  if (ReplaceSpriteWithSkeleton()) PlayIdleLoop();
  PlayIdleParticles();
}

void CloudMakerObstacle::ResetItem() {
  Obstacle::ResetItem();
  StopIdleParticles();
  // The tween writes to a field of this object, so it must not run on after the object returns to
  // the pool.
  _speedUp.Kill();
}

// ResetItem stops the particles, so the call in Initialize starts them again on a reused cloud
// maker.
void CloudMakerObstacle::PlayIdleParticles() {
  if (_cloudMakerIdleParticle.IsPlaying())
    StopIdleParticles();
  else
    _cloudMakerIdleParticle.Play(ParticleManager::GetCloudMakerIdleParticle(), GetTransform());
}

void CloudMakerObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (CurrentHealth <= 0) return itemDamageParams.OnComplete(false);
  *_cloudDamageIds = DamageIDs;
  // At health 2 a hit leaves the cloud maker standing; the next one, at health 1, is lethal and
  // takes in its own cells too.
  const bool isLethal = CurrentHealth == 1;
  const Shared<::ItemMeta> meta = ItemMeta;  // the lethal hit may pool the cloud maker
  if (isLethal) StopIdleParticles();
  // Must come before LoseHealth, as it reads the current cell and size, which a lethal hit may
  // take away.
  MakeCloud(isLethal);
  LoseHealth(itemDamageParams);
  if (isLethal) {
    Signals::Get<LevelMissionUpdateCountRequest>().Dispatch(static_cast<const ::CellMeta&>(*meta), 0);
  } else {
    PlayIdleLoop();
    PlayOnDamageShakeAnimation();
  }
}

void CloudMakerObstacle::MakeCloud(bool isBigCellsIncluded) {
  BoardCell& pivot = *CurrentBoardCell;
  const BoardCells neighbours = BoardUtils::GetNeighborsForBigCell(pivot, ItemSize(), isBigCellsIncluded);
  BoardCells own = BoardUtils::GetOtherBoarCellsForGivenSize(pivot, ItemSize());
  own.emplace_back(pivot);
  // Locked at once, so that no link can use these cells during the delay before the clouds are
  // requested.
  for (const auto& cell : neighbours) cell->SetBoardCellLinkable(false);

  // The clouds may cover the last possible link, and those of the last cloud maker keep the level open.
  BoardManager::Instance()->Settling.BeginEffect();
  // Matched by the decrease in the request, under the same condition. BeginEffect and EndEffect
  // form a pair in the same way.
  if (isBigCellsIncluded) LevelManager::Instance()->IncreaseMissionCompleteBlockRequestCount();
  // Holds copies of the cells and a share of the damage ids, but not the cloud maker itself.
  const auto request = [damageIds = _cloudDamageIds, neighbours, own, isBigCellsIncluded] {
    Signals::Get<CloudMakerActionRequested>().Dispatch(*damageIds, neighbours, own);
    if (isBigCellsIncluded) LevelManager::Instance()->DecreaseMissionCompleteBlockRequestCount();
    BoardManager::Instance()->Settling.EndEffect();
  };
  // Bound to the cell, not to the cloud maker, which may be pooled before the delay has passed.
  Game::Common::Utils::DelayedCall(CloudDelay, Action<>(&pivot, request), LevelManager::LevelUniqueId, false);
  CallLater(SpeedUpDelay, {this, &CloudMakerObstacle::PlaySpeedUp});
}

// Switches to the loop of the current health without a jump in the motion.
void CloudMakerObstacle::PlayIdleLoop() {
  if (!SpineController) return;
  const float time = SpineController->GetAnimationsCurrentFrame();
  SpineController->SetTimeScale(1);
  SpineController->BasicPlayAnimation(BoardUtils::GetCorrespondingSpineIdleType(CurrentHealth), true);
  SpineController->SetAnimationsCurrentFrame(time);
  _timeScale = IdleTimeScale;
  ApplyTimeScale();
}

// Starts 0.4 seconds after the hit, rises from 1.2 to 3.6 in 0.6 seconds and falls back in another
// 0.6. The cloud request at 0.55 therefore comes early in the rise.
void CloudMakerObstacle::PlaySpeedUp() {
  if (!SpineController) return;
  PlayIdleLoop();
  const auto changeTo = [this](float timeScale, Engine::Ease ease) {
    return Engine::Tweens::To(this, &CloudMakerObstacle::_timeScale, timeScale, SpeedChangeDuration).SetEase(ease);
  };
  // Two sequences at once would both write _timeScale, so a hit during a speed-up starts it
  // afresh.
  _speedUp.Kill();
  _speedUp = Engine::Tweens::NewSequence()
                 .Append(changeTo(WorkingTimeScale, Engine::Ease::InSine))
                 .Append(changeTo(IdleTimeScale, Engine::Ease::OutSine))
                 .OnUpdate(this, &CloudMakerObstacle::ApplyTimeScale)
                 .SetId(LevelManager::LevelUniqueId);
}

// The tween changes only the field; this passes the value on to the skeleton at each update.
void CloudMakerObstacle::ApplyTimeScale() {
  if (SpineController) SpineController->SetTimeScale(_timeScale);
}
