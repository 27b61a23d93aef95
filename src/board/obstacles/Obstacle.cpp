#include "board/obstacles/Obstacle.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardLooks.h"
#include "board/items/ObstacleMeta.h"
#include "board/play/BoardManager.h"
#include "engine/data/RegisterComponent.h"
#include "engine/draw/SpriteRenderer.h"
#include "foundation/signals/BoardSignals.h"

ENGINE_COMPONENT(Obstacle);

const ::ObstacleMeta* Obstacle::ObstacleMeta() const { return static_cast<const ::ObstacleMeta*>(ItemMeta.get()); }

int Obstacle::ItemId() const { return ItemMeta ? ItemMeta->ItemId() : 0; }

void Obstacle::UpdateObstacleState(::ObstacleState obstacleState) {
  ObstacleState = obstacleState;
  if (CurrentBoardCell) CurrentBoardCell->PriorityCalculationNeeded();
}

void Obstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) {
  Cell::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  UpdateObstacleState(::ObstacleState::Stationary);
  const SpineAnimationType figure = BoardUtils::GetSpineAnimationForCellType(ItemId());
  if (figure == SpineAnimationType::None || !ItemMeta->ShouldStartWithIdleSpine()) return;
  visualSpriteRenderer->GetObject().SetActive(false);
  AssignSpineController(figure);
  const SpinePlayAnimationType idle = BoardUtils::GetCorrespondingSpineIdleType(CurrentHealth);
  SpineController->PlayAnimation(this, idle, 0, idle);
  SpineController->ForceAnimationToLastFrame();
}

void Obstacle::ResetItem() {
  Cell::ResetItem();
  UpdateObstacleState(::ObstacleState::InPool);
  GetVisualSpriteTransform().SetLocalRotation({});
}

void Obstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (!ObstacleMeta()->isBreakable || CurrentHealth <= 0) return itemDamageParams.OnComplete(false);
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
  const auto finish = [this, itemDamageParams] {
    if (int count = 0; !GetCustomTargetCount(count))
      Signals::Get<ItemExploded>().Dispatch(ItemId(), itemDamageParams.DamageId, itemDamageParams.DamageType,
                                            GetTransform().Position());
    const bool isBig = IsBigItem();
    itemDamageParams.OnComplete(true);
    // Whoever hit it may have let the board come to rest already.
    BoardManager& board = *BoardManager::Instance();
    if (isBig && board.BoardState != BoardState::Shuffle) board.Shift();
  };
  if (HasDestroyAnimation())
    PlayDestroyAnimation(*this, Action<>(this, finish));
  else
    finish();
}

void Obstacle::OnEnabled() {
  Cell::OnEnabled();
  Signals::Get<Game::Level::LevelMissionUpdate>().AddListener(this, &Obstacle::OnLevelMissionUpdated);
}

void Obstacle::OnDisabled() {
  Signals::Get<Game::Level::LevelMissionUpdate>().RemoveListener(this, &Obstacle::OnLevelMissionUpdated);
  Cell::OnDisabled();
}
