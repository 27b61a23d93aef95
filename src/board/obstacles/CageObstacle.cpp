/*
 * Shows an item inside a cage and puts it on the board when the cage is destroyed. At level start
 * the item is read from the cell's extra data and drawn as a skeleton if possible, otherwise as a
 * sprite. CarriedCellId remembers it until the destroy animation ends, when the cell receives a
 * piece or an obstacle with the item's health and animation state. Resetting returns the borrowed
 * skeleton to its pool.
 */
#include "board/obstacles/CageObstacle.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardLooks.h"
#include "board/items/MetaManager.h"
#include "board/items/ThemeManager.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/SortingOrders.h"

ENGINE_COMPONENT(CageObstacle);

void CageObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                              int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  cellSpriteRendererBg->sprite = ThemeManager::Instance()->GetCurrentThemeGameplayCellBackgroundSprite();
  cellSpriteRendererBg->GetObject().SetActive(true);
  visualSpriteRenderer->maskMode = Engine::MaskMode::VisibleOutside;
  // Only cages built with the level read the extra. The cast gives null for extra data of another
  // kind, and the cage then holds nothing.
  if (isOnLevelStart) _cageExtra = std::dynamic_pointer_cast<CageObstacleExtra>(boardCell.BoardCellMeta->extra);
  if (_cageExtra) TakeCagedItem();
}

void CageObstacle::TakeCagedItem() {
  Level& level = *LevelManager::Instance()->CurrentLevel();
  // A reference, so a piece drawn for Random is written back into the extra that the cell's meta
  // shares.
  int& id = _cageExtra->itemType;
  if (id == static_cast<int>(PieceType::Random)) id = level.GetRandomPieceIdWithWeights(Location.x);
  const Shared<::CellMeta> meta = MetaManager::TryGetCellMeta(id);
  // An unknown id is not stored in CarriedCellId, so it does not become the item to release.
  if (!meta) return;
  CarriedCellId = id;
  if (!ShowCagedSkeleton(*meta)) ShowCagedSprite(*meta);
  if (MetaManager::TryGetPieceMeta(id)) level.RandomPieceGenerated(id);
}

// Returns false when the item has to be drawn as a sprite. Only items of one cell that start with
// an idle skeleton qualify.
bool CageObstacle::ShowCagedSkeleton(const ::CellMeta& meta) {
  const SpineAnimationType type = BoardUtils::GetSpineAnimationForCellType(meta.ItemId());
  if (type == SpineAnimationType::None || !meta.ShouldStartWithIdleSpine() || meta.size != Vec2Int(1, 1)) return false;
  _cellSpineController = PoolManager::GetSpineController(type);
  ::SpineController& skeleton = *_cellSpineController;
  const SpinePlayAnimationType idle = BoardUtils::GetCorrespondingSpineIdleType(_cageExtra->CellExtraHealth);
  if (!skeleton.HasAnimation(idle)) {  // light bulbs have no idle clip
    ReturnCagedSkeleton();
    return false;
  }
  skeleton.GetObject().SetParent(visualContainer.Get(), false);
  skeleton.GetTransform().SetLocalPosition({});
  // The skeleton hangs under visualContainer, so that container's initial scale is divided out.
  skeleton.GetTransform().SetLocalScale(ConstantsManager::ParticleConstants().cageScaleDownVector /
                                        Game::Common::Constants::InitialVisualContainerScale.x);
  if (meta.hasSpineSkin) skeleton.UpdateSkin(meta.spineSkinName);
  skeleton.PlayAnimation(nullptr, idle, 0, idle);
  skeleton.ForceAnimationToLastFrame();
  skeleton.FinishScaleTween();
  skeleton.SetSortingOrder(ConstantsManager::SortingOrders().piece);
  return true;
}

void CageObstacle::ShowCagedSprite(const ::CellMeta& meta) {
  if (meta.sprites.empty()) return;
  // Picks the sprite by health. With three sprites, health 2 takes index 1, while 0 and 5 are
  // clamped to indices 0 and 2. The check for an empty list must come first, since the clamp needs
  // an upper bound of at least 1.
  const Engine::Sprite& sprite =
      meta.sprites[std::clamp(_cageExtra->CellExtraHealth, 1, static_cast<int>(meta.sprites.size())) - 1];
  cellSpriteRenderer->sprite = sprite;
  cellSpriteRenderer->GetObject().SetActive(true);

  // A large item is shrunk to one cell and centred, since its pivot lies in its lower left cell.
  const Vec3 scale = ConstantsManager::ParticleConstants().cageScaleDownVector /
                     static_cast<float>(std::max(meta.size.x, meta.size.y));
  Transform& place = cellSpriteRenderer->GetTransform();
  place.SetLocalScale(scale);
  // Moves the sprite by the distance between its pivot and its middle. A pivot at 0.25 on a sprite
  // 2 units wide, scaled by 0.4, gives an offset of -0.2, which brings the middle to 0.
  place.SetLocalPosition((sprite.Pivot() - Vec2(0.5f, 0.5f)) * sprite.WorldSize() * scale.x);
}

void CageObstacle::ReturnCagedSkeleton() {
  // The member is cleared as the skeleton is taken out, so a second call returns nothing to the
  // pool twice.
  if (!_cellSpineController) return;
  ::SpineController& skeleton = *std::exchange(_cellSpineController, nullptr);
  // Undoes HideVisual, so that the next user of the pooled skeleton does not get a hidden one.
  skeleton.ShowSpineVisual();
  PoolManager::ReturnSpineControllerToPool(skeleton);
}

void CageObstacle::ResetItem() {
  Obstacle::ResetItem();
  ReturnCagedSkeleton();
  CarriedCellId = 0;
  _cageExtra = nullptr;
  cellSpriteRenderer->sprite = nullptr;
  // ShowCagedSprite may have shrunk the renderer, and a pooled cage must not keep that scale.
  cellSpriteRenderer->GetTransform().SetLocalScale(1);
}

void CageObstacle::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  TryPlayDestroySound();
  // Captures the damage parameters by value, because it runs after the animation, when the
  // caller's reference may no longer be valid. Completion is reported last, once the item has
  // taken the cage's place.
  const auto open = [this, itemDamageParams] {
    DispatchItemExploded(itemDamageParams);
    ReleaseCagedItem(itemDamageParams);
    itemDamageParams.OnComplete(true);
  };
  AfterDestroyAnimation({this, open});
}

// The cell pools the cage when it places the released item.
void CageObstacle::ReleaseCagedItem(const ItemDamageParams& itemDamageParams) {
  const int id = CarriedCellId;
  if (id == 0) return;
  // A stored health of 0 is raised to 1, so the released item starts with some health.
  BoardCell::Successor successor{.Health = std::max(_cageExtra->CellExtraHealth, 1), .IsCalledFromCellSpawner = true};
  if (_cellSpineController) {
    // The animation state has to be read before the cell makes the new item, because resetting the
    // cage gives the skeleton away.
    successor.IsOldCellSpineControllerNull = false;
    successor.SpineAnimCurrentFrame = _cellSpineController->GetAnimationsCurrentFrame();
    successor.SpinePlayAnimation = _cellSpineController->GetCurrentPlayAnimationType();
  }
  BoardCell& cell = *CurrentBoardCell;
  // An id with piece meta becomes a piece; any other is made as an obstacle.
  if (MetaManager::TryGetPieceMeta(id))
    cell.MakePiece(static_cast<PieceType>(id), itemDamageParams, successor);
  else
    cell.MakeObstacle(static_cast<ObstacleType>(id), itemDamageParams, successor);
}

void CageObstacle::HideVisual() {
  Obstacle::HideVisual();
  cellSpriteRenderer->GetObject().SetActive(false);
  cellSpriteRendererBg->GetObject().SetActive(false);
  // Only hidden, not returned, so that ReleaseCagedItem can still read its frame.
  if (_cellSpineController) _cellSpineController->HideSpineVisual();
}

std::vector<Engine::Renderer*> CageObstacle::GetRenderersForTutorial() const {
  if (_cellSpineController) return {visualSpriteRenderer.Get(), _cellSpineController->GetSkeletonMeshRenderer()};
  return {visualSpriteRenderer.Get(), cellSpriteRenderer.Get()};
}
