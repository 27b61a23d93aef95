/*
 * Destroys the spawner and sends a bubble to each target cell, while mission completion is held
 * back until the last one lands. A hit that uses up the health starts the destroy animation, and
 * its end takes the hold, launches the bubbles and completes the hit. Each bubble has its own
 * random delay and flight, and all share one BubbleRelease that their callbacks keep alive. The
 * last landing returns the bubbles to the pool, announces the end and releases the hold.
 */
#include "board/pieces/BubbleSpawnerPiece.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/BoardSignals.h"

ENGINE_COMPONENT(BubbleSpawnerPiece);

namespace {

constexpr float FlyingBubbleTimeScale = 3;

// The bubbles of one spawner. It has its own copies, because the spawner is pooled before they land.
struct BubbleRelease {
  Vec2Int Location;
  std::vector<int> DamageIds;
  // Its size is the number of landings to wait for, so it must be complete before the first bubble
  // starts.
  BoardCells Targets;
  // Grows as each delay runs out, so it is shorter than Targets until the last bubble has started.
  std::vector<Ref<SpineController>> Bubbles;
  std::size_t LandedCount = 0;

  void Land(BoardCell& cell) {
    // Each cell loses its mark at its own landing and doesn't wait for the others.
    cell.SetIsBoardCellHavingBubbleSpawned(false);
    // With 5 targets the first four landings stop here and the fifth does the rest.
    if (++LandedCount < Targets.size()) return;
    for (const auto& bubble : Bubbles) PoolManager::ReturnSpineControllerToPool(*bubble);
    // Listeners run while mission completion is still held back, since the hold is released after
    // them.
    Signals::Get<BubbleSpawnerPieceExplodeFinished>().Dispatch(Location, DamageIds, Targets);
    LevelManager::Instance()->DecreaseMissionCompleteBlockRequestCount();
  }
};

}  // namespace

void BubbleSpawnerPiece::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                    int customHealth) {
  Piece::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  if (!ReplaceSpriteWithSkeleton()) return;
  // The random delay keeps the spawners of a board from pulsing together.
  SpineController->PlayAnimation(this, SpinePlayAnimationType::Idle, Engine::VisualRandom().Range(0.0f, 2.0f),
                                 SpinePlayAnimationType::Idle);
}

void BubbleSpawnerPiece::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (!LoseHealth(itemDamageParams)) return;
  UpdatePieceState(::PieceState::Exploding);
  TakeActionForDestroyAnimation(itemDamageParams);
}

void BubbleSpawnerPiece::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  TryPlayDestroySound();
  // The parameters are captured by value, because this runs when the animation ends and may
  // outlive the caller's reference.
  const auto finish = [this, itemDamageParams] {
    LeaveTarget();
    // The hold must be taken before the bubbles are launched, as ActivateDestroyAnimation releases
    // it at once when there are no targets.
    LevelManager::Instance()->IncreaseMissionCompleteBlockRequestCount();
    ActivateDestroyAnimation(DamageIDs, Location);
    Signals::Get<ItemExploded>().Dispatch(ItemId(), itemDamageParams.DamageId, itemDamageParams.DamageType,
                                          GetTransform().Position());
    // The hit completes when the bubbles have been scheduled, not when they have landed.
    itemDamageParams.OnComplete(true);
  };
  AfterDestroyAnimation({this, finish});
}

bool BubbleSpawnerPiece::IsCenterBoardCellIncludedForAnimation() const {
  return CurrentBoardCell->IsActive() && !CurrentBoardCell->IsShielded();
}

void BubbleSpawnerPiece::ActivateDestroyAnimation(const std::vector<int>& damageIds, Vec2Int location) const {
  const auto release = std::make_shared<BubbleRelease>();
  release->Location = location;
  release->DamageIds = damageIds;
  release->Targets = BoardUtils::GetNeighbourBoardCellsForBubbleSpawner(location);
  if (IsCenterBoardCellIncludedForAnimation()) release->Targets.push_back(CurrentBoardCell);
  // With no target, Land would not run, so the hold is released here.
  if (release->Targets.empty()) return LevelManager::Instance()->DecreaseMissionCompleteBlockRequestCount();

  const float delayCap = ConstantsManager::ParticleConstants().bubbleSpawnerAnimRandomStartDelayCap;
  for (const auto& target : release->Targets) {
    // The cells are marked right away, before the random delays, so a target counts as taken even
    // while its bubble hasn't started.
    target->SetIsBoardCellHavingBubbleSpawned(true);
    // The start position is read now and no pointer to the piece is captured, since the piece may
    // be back in its pool when this runs.
    const auto blow = [release, cell = target.Get(), start = GetTransform().Position()] {
      ::SpineController& bubble = PoolManager::GetSpineController(SpineAnimationType::Bubble);
      bubble.PlayAnimation(nullptr, SpinePlayAnimationType::BubbleSpawning);
      bubble.SetTimeScale(FlyingBubbleTimeScale);
      release->Bubbles.emplace_back(bubble);
      PlayBubbleSpawnAnimation(bubble.GetTransform(), start, BoardUtils::GetWorldPositionFromLocation(cell->Location()),
                               {cell, [release, cell] { release->Land(*cell); }});
    };
    // Also fires when the level ends: the bubbles that already fly return to their pool only with the last one.
    Game::Common::Utils::DelayedCall(Engine::Random().Range(0.0f, delayCap), {target.Get(), blow},
                                     LevelManager::LevelUniqueId);
  }
}

void BubbleSpawnerPiece::PlayBubbleSpawnAnimation(Transform& bubble, Vec3 start, Vec3 target,
                                                  const Action<>& onComplete) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  // Position and scale are set afresh because the bubble comes from a pool and may carry the
  // values of its last flight.
  bubble.SetPosition(start);
  bubble.SetLocalScale(1);
  Engine::Tweens::NewSequence()
      .Append(Engine::Tweens::Move(bubble, target, constants.bubbleSpawnerAnimMoveDuration)
                  .SetEase(constants.bubbleSpawnerAnimMoveEase))
      .AppendInterval(constants.bubbleSpawnerAnimCompleteDelay)
      .SetId(LevelManager::LevelUniqueId)
      .OnComplete(onComplete);
}
