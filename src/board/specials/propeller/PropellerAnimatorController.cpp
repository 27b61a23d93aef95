/*
 * Plays the lift-off to the left or right and runs a callback when the animation completes.
 * Animation events swap the sharp and blurred sprites, each in a normal or triple version
 * depending on the level.
 */
#include "board/specials/propeller/PropellerAnimatorController.h"

#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(PropellerAnimatorController);

void PropellerAnimatorController::Play(bool goesLeft, const Action<>& callback) {
  _completeCallBack = callback;
  animator->SetFloat("PropSpeed", 2);
  animator->SetTrigger(goesLeft ? "PropLeft" : "PropRight");
  OnAnimationBegin();  // the first frame may be drawn before the event comes
}

void PropellerAnimatorController::OnAnimationBegin() {
  spriteRenderer->sprite = SpecialsUtils::IsTriplePlaneLevel() ? triplePropeller : normalPropeller;
}

void PropellerAnimatorController::OnBlurSpriteRequested() {
  spriteRenderer->sprite = SpecialsUtils::IsTriplePlaneLevel() ? triplePropellerBlur : normalPropellerBlur;
}

// Empties the member before the call, so a callback that starts Play again does not have its new
// callback wiped.
void PropellerAnimatorController::OnAnimationCompleted() { std::exchange(_completeCallBack, {})(); }
