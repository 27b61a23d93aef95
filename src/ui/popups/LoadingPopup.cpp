/*
 * Turns a loading wheel and ends the wait when it takes too long. StartTurning resets angle and
 * time, and Turn adds the time of each frame and reports when the limit is reached.
 */
#include "ui/popups/LoadingPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/ScreenSignals.h"

ENGINE_COMPONENT(LoadingPopup);
ENGINE_COMPONENT(NestedLoadingPopup);

void LoadingWheel::StartTurning() {
  loadingCircleTransform->GetTransform().SetLocalAngle(0);
  _visibleTime = 0;
  _isActive = true;
}

bool LoadingWheel::Turn(float safetyMaxVisibleTime) {
  if (!_isActive) return false;
  const float seconds = Time::Delta();
  _visibleTime += seconds;
  Transform& wheel = loadingCircleTransform->GetTransform();
  // At 220 degrees a second, a frame of 0.02 seconds takes 4.4 degrees off the angle.
  wheel.SetLocalAngle(wheel.LocalEuler().z - seconds * rotateSpeed);
  return _visibleTime >= safetyMaxVisibleTime;
}

void LoadingPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  StartTurning();
}

void LoadingPopup::OnFrame() {
  if (!Turn(safetyMaxVisibleTime)) return;
  // Once stopped, Turn returns false, so the timeout is reported once.
  StopTurning();
  if (LoadingRequesters.empty()) Log::Warning("LoadingPopup should have been closed but it wasn't.");
  Signals::Get<LoadingPopupTimedOut>().Dispatch();
  UI_Close();
}

void LoadingPopup::OnDestroyed() {
  AWindowController::OnDestroyed();
  LoadingRequesters.clear();
}

void NestedLoadingPopup::OnFrame() {
  if (Turn(safetyMaxVisibleTime)) GetObject().SetActive(false);
}
