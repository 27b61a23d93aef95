/*
 * Runs an oven obstacle from its set-up through its hits to its exit from the board. A hit starts
 * the damage clip, the particle and a delayed flight of the item to the mission panel. When the
 * mission update says the obstacle should retire, its health drops to zero, and after a delay it
 * plays its exit and frees its cell. The clip flag and the id of the delayed flight carry state
 * from the hit to the exit, which uses them to carry on an unfinished bake. A static counter
 * shared by the ovens tells which one leaves last.
 */
#include "board/obstacles/collection/DestroyableCollectionTarget.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/collection/DestroyableCollectionTargetsController.h"
#include "board/play/LevelStartHook.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(DestroyableCollectionTarget);

using Game::Audio::AudioEnum;

namespace {

constexpr int BakingOrder = 100;
constexpr float MaskDepth = -0.1f;

// The shared count must be zero before the first oven raises it in Initialize, or ovens left from
// an earlier level would keep it from reaching zero.
const LevelStartHook ResetOvenCount("ovens", LevelStartHook::BeforeBoard,
                                    &DestroyableCollectionTargetsController::Initialize);

}  // namespace

void DestroyableCollectionTarget::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                             int customHealth) {
  CollectionObstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  // Without a cell there is no location to work from, and the oven must not be counted.
  if (!CurrentBoardCell) return;
  if (ReplaceSpriteWithSkeleton())
    SpineController->SetDefaultSpineAnimationInstantly(SpinePlayAnimationType::TakeDamage);
  _isPlayingTakeDamageAnimation = false;
  _missionElementDelayId = -1;

  Transform& mask = spriteMask->GetTransform();
  mask.SetPosition({mask.Position().x, mask.Position().y, MaskDepth});
  // The row's parity picks the effect: row 4 gives index 0 and mask orders 100 and 101, row 5
  // gives index 1 and orders 101 and 102.
  _damageParticleIndex = Location.y % 2;
  spriteMask->backOrder = BakingOrder + _damageParticleIndex;
  spriteMask->frontOrder = spriteMask->backOrder + 1;
  DestroyableCollectionTargetsController::IncreaseRemainingTargetCount();
}

void DestroyableCollectionTarget::ResetItem() {
  CollectionObstacle::ResetItem();
  _damageParticle.Stop();
}

void DestroyableCollectionTarget::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // Retirement sets the health to zero while the oven still stands, so later hits end here and
  // report that they did nothing. The hit itself takes no health in this method.
  if (CurrentHealth <= 0) return itemDamageParams.OnComplete(false);
  DispatchItemExploded(itemDamageParams);
  if (HasDamageSfx()) PlayDamageSound();
  if (HasDamageAnimation()) PlayDamageAnimation(*this, {});
  _damageParticle.Stop();
  _damageParticle.Play(ParticleManager::GetDestroyableCollectionTargetDamageParticle(_damageParticleIndex),
                       spriteMask->GetTransform());
  Bake();

  const float duration = ConstantsManager::UIAnimationConstants().pieOvenPart1Duration;
  ScheduleFlight(duration);
  // The sound comes at 30 percent of the bake: with a duration of 2 seconds it plays after 0.6.
  Game::Common::Utils::DelayedCall(
      0.3f * duration, [] { AudioManager::Play(AudioEnum::PieOvenCake); }, LevelManager::LevelUniqueId, false);
  itemDamageParams.OnComplete(true);
}

void DestroyableCollectionTarget::Bake() {
  canPlayNotLinkableAnimation = false;
  if (!SpineController) return;
  _isPlayingTakeDamageAnimation = true;
  // Lower rows get the higher order. If the top active row is 8, an oven in row 2 gets 106 and one
  // in row 8 gets 100.
  SpineController->SetSortingOrder(BoardUtils::MaxActiveBoardCellIndexY - Location.y + BakingOrder);
  SpineController->PlayAnimation(this, SpinePlayAnimationType::TakeDamage, 0, SpinePlayAnimationType::None, 0,
                                 {this, [this] { _isPlayingTakeDamageAnimation = false; }});
}

// The last pies leave after the oven has been pooled, so the call keeps what it needs.
void DestroyableCollectionTarget::ScheduleFlight(float delay) {
  const auto fly = [this, itemId = ItemId(), location = Location] {
    _missionElementDelayId = -1;
    BeginMissionElementInGameAnimation(itemId, location);
  };
  _missionElementDelayId = Game::Common::Utils::DelayedCall(delay, {this, fly}, LevelManager::LevelUniqueId, false);
}

void DestroyableCollectionTarget::BeginMissionElementInGameAnimation(int itemId, Vec2Int location) {
  // Undoes the raised order from Bake, and the tap animation is allowed again from here on.
  RestoreSortingOrder();
  const auto& constants = ConstantsManager::UIAnimationConstants();
  FlyToMission(itemId, location.x, constants.pieOvenInitialOffSet, constants.pieOvenInitialScale);
  canPlayNotLinkableAnimation = true;
}

void DestroyableCollectionTarget::RestoreSortingOrder() {
  if (SpineController) SpineController->SetSortingOrder(ItemMeta->spriteSortingOrder);
}

void DestroyableCollectionTarget::PlayNotLinkableAnimation(bool) {
  if (!canPlayNotLinkableAnimation || !SpineController) return;
  StopShakeTweens();
  // Brings a clip that is still running to its end pose before the tap clip replaces it.
  SpineController->ForceAnimationToLastFrame();
  SpineController->SetSortingOrder(ConstantsManager::SortingOrders().cellPlayNotLinkable);
  SpineController->PlayAnimation(this, SpinePlayAnimationType::OnClick, 0, SpinePlayAnimationType::None, 0,
                                 {this, &DestroyableCollectionTarget::RestoreSortingOrder});
  HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f);
}

void DestroyableCollectionTarget::OnLevelMissionUpdated(const Ref<LevelMission>&, bool) {
  if (!ShouldRetire()) return;
  // Health goes first, so that the oven refuses hits during the delay before DisableItem.
  CurrentHealth = 0;
  UpdateObstacleState(::ObstacleState::Exploding);
  CallLater(ConstantsManager::UIAnimationConstants().pieOvenDestroyDelay,
            {this, &DestroyableCollectionTarget::DisableItem});
}

void DestroyableCollectionTarget::DisableItem() {
  isDisabled = true;
  const auto& constants = ConstantsManager::UIAnimationConstants();
  const bool isBaking = _isPlayingTakeDamageAnimation && SpineController;
  float bakedTime = 0;
  // The time in the clip at which the separate skeleton takes over. With the clip at 0.5, a
  // visibility delay of 0.2 and a completion time of 0.1, it is max(0.5, 0.2) + 0.1 = 0.6.
  if (isBaking)
    bakedTime = std::max(SpineController->GetAnimationsCurrentFrame(), constants.pieOvenPieVisibilityDelayOnDestroy) +
                ItemMeta->animationOnCompleteTime;
  if (_missionElementDelayId != -1) {
    MicroDelayedCall::Kill(_missionElementDelayId);
    // Replaces the pending flight by one for the rest of the bake: a duration of 1.0 and a baked
    // time of 0.6 leave 0.4. The clamp gives zero when the bake is already past its end.
    ScheduleFlight(std::clamp(constants.pieOvenPart1Duration - bakedTime, 0.0f, constants.pieOvenPart1Duration));
  }

  DestroyableCollectionTargetsController::DecreaseRemainingTargetCount();
  if (DestroyableCollectionTargetsController::RemainingCollectionTargetCount == 0)
    AudioManager::Play(AudioEnum::PieOvenDestroyAll);
  TryPlayDestroySound();
  // Both values are copied now, since the clip flag may change before the destroy animation ends.
  // The cell is freed before the board shifts, so that the shift finds it empty.
  const auto leave = [this, isBaking, bakedTime] {
    if (isBaking) PlayCollectedItem(SpineAnimationType::PieOven, bakedTime);
    HideVisual();
    CurrentBoardCell->FreeBoardCell();
    ShiftBoard();
  };
  AfterDestroyAnimation({this, leave});
}
