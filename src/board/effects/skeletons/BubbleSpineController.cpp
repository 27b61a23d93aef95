/*
 * Plays the clips of a bubble. A request for the clip already being played continues it with the
 * new start frame and callback, while another clip replaces it, or ends at once when the skeleton
 * lacks it.
 */
#include "board/effects/skeletons/BubbleSpineController.h"

#include "board/items/Item.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(BubbleSpineController);

void BubbleSpineController::PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float,
                                          ::SpinePlayAnimationType continueIdlePlayAnimationType, float startFrame,
                                          const Action<>& animationCompleteCallBack) {
  // Set before the early return, so a continued clip also gets the new item.
  _currentItem = item;
  if (_spinePlayAnimationType == spinePlayAnimationType)
    return ContinueCurrentClip(startFrame, animationCompleteCallBack);
  Remember(spinePlayAnimationType, continueIdlePlayAnimationType, animationCompleteCallBack);
  StopIdleAndClearEventListeners();
  if (HasAnimation(spinePlayAnimationType))
    PlayLatest(spinePlayAnimationType, ContinueWithIdleOnComplete, startFrame);
  else
    EndWithoutClip(spinePlayAnimationType);
}
