/*
 * Plays the clips of a ticket box and moves the box between sorting layers around them.
 * PlayAnimation notes the request and starts it at once or after a delay. Start then raises the
 * box for the ticket clip, and the completion handler puts it back among the obstacles.
 */
#include "board/effects/TicketBoxSpineController.h"

#include "board/effects/SortingOrders.h"
#include "board/items/Item.h"
#include "engine/data/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"

ENGINE_COMPONENT(TicketBoxSpineController);

namespace {
constexpr int BoardLayer = 0, EffectsLayer = 1;
}

void TicketBoxSpineController::PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType,
                                             float startDelay, ::SpinePlayAnimationType continueIdlePlayAnimationType,
                                             float startFrame, const Action<>& animationCompleteCallBack) {
  _currentItem = item;
  // Asking again for the clip that is already set does not restart it: the new callback and start
  // frame go to GoOnPlaying.
  if (_spinePlayAnimationType == spinePlayAnimationType) return GoOnPlaying(startFrame, animationCompleteCallBack);
  Remember(spinePlayAnimationType, continueIdlePlayAnimationType, animationCompleteCallBack);
  // A delayed start may still be pending from an earlier request. Without this it would fire later
  // and replace the newer clip.
  AnimationStartTween.Kill();
  // Captures the type and frame by value, because a delayed start runs after this method has
  // returned.
  const auto start = [this, spinePlayAnimationType, startFrame] { Start(spinePlayAnimationType, startFrame); };
  if (startDelay > 0)
    AnimationStartTween = Engine::Tweens::Call(startDelay, this, start);
  else
    start();
}

void TicketBoxSpineController::Start(::SpinePlayAnimationType type, float startFrame) {
  StopIdleAndClearEventListeners();
  // Leaves before the sorting is touched, so a figure without the clip is not left raised.
  if (!HasAnimation(type)) return EndWithoutClip(type);
  if (type == ::SpinePlayAnimationType::CollectionItem) {
    SetSortingLayerWithGivenInt(EffectsLayer);
    SetSortingOrderWithGivenLayer(ConstantsManager::SortingOrders().ticketBoxTicket, SortingLayerType::Animations);
  } else if (type == ::SpinePlayAnimationType::Close) {
    SetSortingOrderWithGivenLayer(InitialSortingOrder, static_cast<SortingLayerType>(InitialSortingLayer));
  }
  PlayLatest(type, false, startFrame);
}

// Runs the same way for whichever clip completes, so the box returns to the board's layer before
// the base class handles the completion.
void TicketBoxSpineController::OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) {
  SetSortingLayerWithGivenInt(BoardLayer);
  SetSortingOrderWithGivenLayer(ConstantsManager::SortingOrders().obstacle, SortingLayerType::Default);
  SpineController::OnTrackEntryOnComplete(entry);
}
