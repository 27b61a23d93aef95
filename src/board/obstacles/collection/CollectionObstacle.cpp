/*
 * Retires an obstacle once no active mission needs its item, and offers two effects for collected
 * items. The mission signal reaches OnLevelMissionUpdated, which takes the health away at once and
 * finishes the retirement after a delay. Both effects borrow an object from a pool and return it
 * when their animation ends.
 */
#include "board/obstacles/collection/CollectionObstacle.h"

#include "board/effects/flights/MissionElementInGameAnimController.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"

void CollectionObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                    int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  canPlayNotLinkableAnimation = true;
  isDisabled = false;
}

bool CollectionObstacle::ShouldRetire() const {
  // The health test lets an obstacle retire only once, since retiring sets the health to 0.
  return !IsInPool && CurrentHealth >= 1 && !LevelManager::Instance()->IsAnyActiveMissionWithItem(ItemId());
}

void CollectionObstacle::OnLevelMissionUpdated(const Ref<LevelMission>&, bool) {
  if (!ShouldRetire()) return;
  // Set before the delay, so that LoseHealth refuses hits in the meantime and a further mission
  // update does not retire it again.
  CurrentHealth = 0;
  const auto retire = [this] {
    if (!CellMeta()->isBreakable) DisableItem();
    CurrentBoardCell->PriorityCalculationNeeded();
  };
  CallLater(ConstantsManager::UIAnimationConstants().ticketBoxDestroyDelay, {this, retire});
}

void CollectionObstacle::PlayCollectedItem(SpineAnimationType skeletonType, float startTime) const {
  ::SpineController& skeleton = PoolManager::GetSpineController(skeletonType);
  skeleton.GetTransform().SetPosition(GetTransform().Position());
  // A pooled skeleton may still carry the scale of its last use.
  skeleton.GetTransform().SetLocalScale(1);
  PoolManager::AddToParticleSpines(skeleton);
  const auto giveBack = [&skeleton] {
    PoolManager::SetParticleSpineReturned(skeleton);
    PoolManager::ReturnSpineControllerToPool(skeleton);
  };
  // The callback is bound to the skeleton and not to this obstacle, which may be pooled before the
  // animation ends.
  skeleton.PlayAnimation(nullptr, SpinePlayAnimationType::CollectionItem, 0, SpinePlayAnimationType::None, startTime,
                         {&skeleton, giveBack});
}

void CollectionObstacle::FlyToMission(int itemId, int column, Vec2 offset, Vec2 startScale) const {
  auto& flight = PoolManager::Get<MissionElementInGameAnimController>();
  flight.PlayAnimation(GetVisualSpriteTransform(), itemId, column, offset, true, startScale, false, 0,
                       {&flight, [&flight] { PoolManager::ReturnToPool(flight); }});
}
