/*
 * Runs the default life of an obstacle: Stationary once it is set up in a cell, Exploding when its
 * health reaches 0, InPool after a reset. A hit enters through OnTakeDamage and LoseHealth, which
 * pick the damage or the destroy animation, and its outcome goes back through the OnComplete of
 * the hit. State changes pass through UpdateObstacleState, so that the cell can recalculate its
 * priority.
 */
#include "board/obstacles/Obstacle.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardLooks.h"
#include "board/items/ObstacleMeta.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(Obstacle);

// The cast is unchecked, so the item meta of an obstacle must really be an ObstacleMeta.
const ::ObstacleMeta* Obstacle::ObstacleMeta() const { return static_cast<const ::ObstacleMeta*>(ItemMeta.get()); }

int Obstacle::ItemId() const { return ItemMeta ? ItemMeta->ItemId() : 0; }

void Obstacle::UpdateObstacleState(::ObstacleState obstacleState) {
  ObstacleState = obstacleState;
  if (CurrentBoardCell) CurrentBoardCell->PriorityCalculationNeeded();
}

// Health 0 is left alone, because the destroy animation then owns the Exploding state.
void Obstacle::RecoverFromMissedHit() {
  if (ObstacleState == ::ObstacleState::Exploding && CurrentHealth > 0 && !IsReactingToHit())
    UpdateObstacleState(::ObstacleState::Stationary);
}

void Obstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) {
  Cell::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  UpdateObstacleState(::ObstacleState::Stationary);
  // The order of the tests matters: ReplaceSpriteWithSkeleton changes the visual and must only run
  // for items that start with a skeleton.
  if (!ItemMeta->ShouldStartWithIdleSpine() || !ReplaceSpriteWithSkeleton()) return;
  const SpinePlayAnimationType idle = BoardUtils::GetCorrespondingSpineIdleType(CurrentHealth);
  SpineController->PlayAnimation(this, idle, 0, idle);
  // Jumps to the end, so that the obstacle appears at rest instead of playing into its pose.
  SpineController->ForceAnimationToLastFrame();
}

void Obstacle::ResetItem() {
  Cell::ResetItem();
  UpdateObstacleState(::ObstacleState::InPool);
  GetVisualSpriteTransform().SetLocalRotation({});
}

void Obstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (!ObstacleMeta()->isBreakable) return itemDamageParams.OnComplete(false);
  LoseHealth(itemDamageParams);
}

// With health 2, the first hit leaves 1 and plays the damage animation, the second leaves 0 and
// plays the destroy animation, and a third is refused with false.
void Obstacle::LoseHealth(const ItemDamageParams& itemDamageParams) {
  if (CurrentHealth <= 0) return itemDamageParams.OnComplete(false);
  if (--CurrentHealth == 0) {
    UpdateObstacleState(::ObstacleState::Exploding);
    TakeActionForDestroyAnimation(itemDamageParams);
  } else {
    UpdateObstacleState(::ObstacleState::Stationary);
    TakeActionForDamageAnimation(itemDamageParams.OnComplete);
  }
}

void Obstacle::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  TryPlayDestroySound();
  // Copies the hit, because this runs after the animation, when the caller's reference may be
  // gone.
  const auto finish = [this, itemDamageParams] {
    if (int count = 0; !GetCustomTargetCount(count)) DispatchItemExploded(itemDamageParams);
    // Read before OnComplete, because the completion can free the cell and reset this obstacle.
    const bool isBig = IsBigItem();
    itemDamageParams.OnComplete(true);
    if (isBig) ShiftBoard();
  };
  AfterDestroyAnimation({this, finish});
}

void Obstacle::DispatchItemExploded(const ItemDamageParams& itemDamageParams) const {
  Signals::Get<ItemExploded>().Dispatch(ItemId(), itemDamageParams.DamageId, itemDamageParams.DamageType,
                                        GetTransform().Position());
}

// The pool check runs when the delay is over, not when the call is made.
int Obstacle::CallLater(float delay, const Action<>& callback) {
  const auto call = [this, callback] {
    if (!IsInPool) callback();
  };
  return Game::Common::Utils::DelayedCall(delay, Action<>(this, call), LevelManager::LevelUniqueId, false);
}

void Obstacle::ShakeVisualContainer(Vec3 strength, float duration, int vibrato) {
  StopShakeTweens();
  // The shake works in the container's local space, so the strength is divided by its scale: at a
  // scale of 0.5, 0.1 becomes 0.2. OnKill recentres the container, or a shake cut short would
  // leave it displaced.
  const Vec3 localStrength = strength / Game::Common::Constants::InitialVisualContainerScale.x;
  PlayNotLinkableAnim =
      Engine::Tweens::ShakePosition(visualContainer, localStrength, duration, vibrato, 0).OnKill(this, [this] {
        visualContainer->GetTransform().SetLocalPosition({});
      });
  HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f);
}

void Obstacle::ShiftBoard() {
  BoardManager& board = *BoardManager::Instance();
  if (board.BoardState == BoardState::Shuffle)
    board.Gravity.IsShiftPostponed = true;
  else
    board.Shift();
}

void Obstacle::OnEnabled() {
  Cell::OnEnabled();
  // The listener is a virtual method, so a subclass only has to override it and need not subscribe
  // itself.
  Signals::Get<LevelMissionUpdate>().AddListener(this, &Obstacle::OnLevelMissionUpdated);
}

void Obstacle::OnDisabled() {
  Signals::Get<LevelMissionUpdate>().RemoveListener(this, &Obstacle::OnLevelMissionUpdated);
  Cell::OnDisabled();
}
