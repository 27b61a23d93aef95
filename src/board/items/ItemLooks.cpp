/*
 * Changes how an item looks and sounds: its sprite or skeleton, its hit and destroy effects, its
 * drawing order and its growth while linked. ReplaceSpriteWithSkeleton hides the sprite and
 * borrows a skeleton from PoolManager, which SpineController points to until ReturnSpineController
 * hands it back. The animations and sounds listed in ItemMeta for a hit are chosen by the health
 * before that hit.
 */
#include "board/effects/AssetManager.h"
#include "board/effects/cells/AnimationFactory.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardLooks.h"
#include "board/items/Item.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/utils/Lists.h"
#include "guidance/audio/AudioManager.h"

using Game::Common::Constants::InitialVisualContainerScale;

namespace {

// The list {1, 2} fits a hit taken at health 2 but not one taken at 3.
bool IsMeantFor(const std::vector<int>& healths, int health) {
  return healths.empty() || Game::Common::Contains(healths, health);
}

}  // namespace

void Item::PlayDamageAnimation(Item& target, const Action<>& onComplete) {
  const int health = GetPreviousHealthBeforeOnHit();
  for (const auto& meta : ItemMeta->DamageAnimationMetas)
    if (IsMeantFor(meta->health, health)) AnimationFactory::GetCellAnimationBase(*meta).DoAnimate(target, *meta);
  onComplete();
}

void Item::PlayDestroyAnimation(Item& target, const Action<>& onComplete) {
  bool hides = ShouldHideVisualOnDestroy();
  for (const auto& meta : ItemMeta->GetDestroyAnimationMetas()) {
    AnimationBase& animation = AnimationFactory::GetCellAnimationBase(*meta);
    // One scale animation in the list is enough to keep the visual, because scaling needs
    // something visible to work on.
    if (animation.MetaAnimationType() == MetaAnimationTypes::Scale) hides = false;
    animation.DoAnimate(target, *meta);
  }
  if (hides) HideVisual();
  // The wait comes from the meta, not from the animations themselves, so the time there has to
  // cover them; zero or less completes at once.
  if (ItemMeta->animationOnCompleteTime > 0)
    Game::Common::Utils::DelayedCall(ItemMeta->animationOnCompleteTime, onComplete, LevelManager::LevelUniqueId);
  else
    onComplete();
}

void Item::TryPlayDestroyAnimation() {
  if (HasDestroyAnimation()) PlayDestroyAnimation(*this, {});
}

void Item::AfterDestroyAnimation(const Action<>& onComplete) {
  if (HasDestroyAnimation())
    PlayDestroyAnimation(*this, onComplete);
  else
    onComplete();
}

void Item::PlayDamageSound() {
  const int health = GetPreviousHealthBeforeOnHit();
  for (const AudioMeta& audio : ItemMeta->DamageAudioMetas)
    if (IsMeantFor(audio.playOnHealth, health)) AudioManager::Play(audio.audioData);
}

void Item::PlayDestroySound() {
  for (const AudioMeta& audio : ItemMeta->DestroyAudioMetas) AudioManager::Play(audio.audioData);
}

void Item::TryPlayDestroySound() {
  if (HasDestroySfx()) PlayDestroySound();
}

// Plays the hit on a second controller that is not stored in the SpineController member, so a
// skeleton that the item already shows is left alone.
void Item::PlayTakeDamageSpineAnimation(float timeScale, SpinePlayAnimationType spinePlayAnimationType,
                                        int sortingOrder, SortingLayerType sortingLayerType) {
  const SpineAnimationType type = BoardUtils::GetSpineAnimationForCellType(ItemId());
  if (type == SpineAnimationType::None) return;
  ::SpineController& played = PoolManager::GetSpineController(type);
  // Hanging it on the item first gives it the item's place, scale and skin before it moves to the
  // shared parent.
  HangSpineController(played);
  played.GetObject().SetParent(PoolManager::GetSpineParentTTransform());  // the effect stays where the item was hit
  played.PlayAnimation(this, spinePlayAnimationType, 0, SpinePlayAnimationType::None, 0,
                       Action<>(&played, [&played] { PoolManager::ReturnSpineControllerToPool(played); }));
  if (sortingLayerType == SortingLayerType::Default)
    played.SetSortingOrder(sortingOrder);
  else
    played.SetSortingOrderWithGivenLayer(sortingOrder, sortingLayerType);
  played.SetTimeScale(timeScale);
  played.SetIsPlayingTakeDamageAnimation(true);
}

void Item::UpdateVisual() {
  // Below 1 the last sprite stays, as the subtraction would go negative and the cast would turn it
  // into a meaningless index.
  if (CurrentHealth < 1 || !ItemMeta || ItemMeta->sprites.empty()) return;
  // With 3 sprites, health 3 takes index 2, the last; health 5 wraps round to (5 - 1) % 3 = 1, the
  // second.
  visualSpriteRenderer->sprite =
      ItemMeta->sprites[static_cast<std::size_t>(CurrentHealth - 1) % ItemMeta->sprites.size()];
}

void Item::ShowVisual() { visualSpriteRenderer->GetObject().SetActive(true); }

void Item::HideVisual() {
  // ShowVisual does not bring the skeleton back; it has to be assigned again.
  ReturnSpineController();
  visualSpriteRenderer->GetObject().SetActive(false);
}

void Item::ShowSpineVisual() {
  if (SpineController) SpineController->ShowSpineVisual();
}

void Item::HideSpineVisual() {
  if (SpineController) SpineController->HideSpineVisual();
}

// Returns false, with the sprite untouched, for items without a skeleton, so the caller knows that
// the sprite is still the visual.
bool Item::ReplaceSpriteWithSkeleton() {
  const SpineAnimationType type = BoardUtils::GetSpineAnimationForCellType(ItemId());
  if (type == SpineAnimationType::None) return false;
  visualSpriteRenderer->GetObject().SetActive(false);
  AssignSpineController(type);
  return true;
}

void Item::AssignSpineController(SpineAnimationType spineAnimationType) {
  // An earlier skeleton goes back first, or the item would lose its only pointer to it when the
  // member is overwritten.
  ReturnSpineController();
  SpineController = PoolManager::GetSpineController(spineAnimationType);
  HangSpineController(*SpineController);
  SpineController->SetMaskInteraction(visualSpriteRenderer->maskMode);
}

void Item::ReturnSpineController() {
  if (!SpineController) return;
  ::SpineController& returned = *SpineController;
  // Emptied before the hand-over, so that the item no longer points to a controller that belongs
  // to the pool.
  SpineController = nullptr;
  PoolManager::ReturnSpineControllerToPool(returned);
}

// The skeleton has a world scale of one, although its container is smaller.
void Item::HangSpineController(::SpineController& spineController) {
  spineController.GetObject().SetParent(visualContainer.Get(), false);
  Transform& place = spineController.GetTransform();
  // A container scale of 0.5 gives 2, and 0.5 * 2 = 1. The initial scale is used, not the current
  // one, so the skeleton still grows with the container in a link.
  place.SetLocalScale(1 / InitialVisualContainerScale.x);
  place.SetLocalPosition({});
  if (ItemMeta->hasSpineSkin) spineController.UpdateSkin(ItemMeta->spineSkinName);
}

void Item::ForceSetCurrentSpineAnimation(float spineAnimCurrentFrame, SpinePlayAnimationType spinePlayAnimationType) {
  if (!SpineController) return;
  // A controller set to continue with idle does so after this animation as well; otherwise nothing
  // follows it.
  const SpinePlayAnimationType next =
      SpineController->ContinueWithIdleOnComplete ? SpineController->idleType : SpinePlayAnimationType::None;
  SpineController->PlayAnimation(this, spinePlayAnimationType, 0, next, spineAnimCurrentFrame);
  SpineController->FinishScaleTween();
}

void Item::SetMaterialForVisualSpriteRenderer(std::shared_ptr<Engine::Material> material) {
  visualSpriteRenderer->material = std::move(material);
}

void Item::EnableColorBlasterSpriteMaterial() {
  SetMaterialForVisualSpriteRenderer(AssetManager::MaterialReferences.colorBlasterSpriteMat);
}

void Item::DisableColorBlasterSpriteMaterial() {
  SetMaterialForVisualSpriteRenderer(AssetManager::MaterialReferences.defaultSpriteMat);
}

void Item::ResetSortingOrder() { visualSpriteRenderer->order = ItemMeta->spriteSortingOrder; }

void Item::SetSortingOrder(int sortingOrder) {
  visualSpriteRenderer->order = sortingOrder;
  if (SpineController) SpineController->SetSortingOrder(sortingOrder);
}

int Item::GetCellSortingOrder() const { return visualSpriteRenderer->order; }

Transform& Item::GetVisualSpriteTransform() const { return visualSpriteRenderer->GetTransform(); }

void Item::StartAddedToLinkAnim(float interval) {
  Transform& container = visualContainer->GetTransform();
  // The first tween is kept and always returns to the scale that it began at. An item from a cage may still be larger.
  if (!LastPieceLinkTween || container.LocalScale().x < InitialVisualContainerScale.x)
    container.SetLocalScale(InitialVisualContainerScale);
  // The first start plays from the beginning and ignores the interval; later ones resume the kept
  // tween at that point.
  if (LastPieceLinkTween)
    LastPieceLinkTween.GoTo(interval).PlayForward();
  else
    LastPieceLinkTween = Engine::Tweens::Scale(visualContainer, InitialVisualContainerScale * AddedToLinkAnimScale(),
                                               AddedToLinkAnimDuration)
                             .SetEase(Engine::Ease::Linear)
                             .Keep();
}

void Item::StopAddedToLinkAnim(bool isLinkFinished, PieceState, float interval) {
  // A finished link leaves the scale alone; only a piece dropped from a link still being made
  // shrinks back.
  if (isLinkFinished) return;
  Transform& container = visualContainer->GetTransform();
  if (container.LocalScale().x < InitialVisualContainerScale.x) container.SetLocalScale(InitialVisualContainerScale);
  LastPieceLinkTween.GoTo(interval).PlayBackward();
}
