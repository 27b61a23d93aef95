/*
 * Swaps the box's sprite for a skeleton whenever it has to move, on a hit and on closing. A hit
 * plays the jump, shows the collected item on a second skeleton and sends it to the mission panel
 * after a delay. After a jump the sprite returns, while closing keeps the skeleton in place.
 */
#include "board/obstacles/collection/TicketBoxObstacle.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(TicketBoxObstacle);

void TicketBoxObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (CurrentHealth <= 0) return itemDamageParams.OnComplete(false);
  DispatchItemExploded(itemDamageParams);
  // Gives the skeleton back before the sprite is shown, so that the box is not drawn twice.
  const auto land = [this] {
    ReturnSpineController();
    canPlayNotLinkableAnimation = true;
    ShowVisual();
  };
  PlayOnSkeleton(SpinePlayAnimationType::TicketBoxJump, {this, land});
  PlayCollectedItem(SpineAnimationType::TicketBox, 0);

  const auto& constants = ConstantsManager::UIAnimationConstants();
  const auto fly = [this, &constants] {
    FlyToMission(ItemId(), Location.x, constants.ticketBoxOffSet, constants.ticketBoxStartScale);
  };
  CallLater(constants.ticketBoxAnimationFireDelay, {this, fly});
  AudioManager::Play(Game::Audio::AudioEnum::TicketBoxHit);
  itemDamageParams.OnComplete(true);
}

void TicketBoxObstacle::DisableItem() {
  isDisabled = true;
  PlayOnSkeleton(SpinePlayAnimationType::Close, {this, [this] { canPlayNotLinkableAnimation = true; }});
  // Under a hiding shield the closing is not played out; the box goes straight to its closed pose.
  if (CurrentBoardCell->HasAnyHidingShield()) SpineController->ForceAnimationToLastFrame();
}

void TicketBoxObstacle::PlayOnSkeleton(SpinePlayAnimationType clip, const Action<>& onComplete) {
  StopShakeTweens();
  HideVisual();
  AssignSpineController(SpineAnimationType::TicketBox);
  // Blocks the tap animation until the callback of the clip allows it again.
  canPlayNotLinkableAnimation = false;
  SpineController->PlayAnimation(this, clip, 0, SpinePlayAnimationType::None, 0, onComplete);
}
