/*
 * Translates between the handle's height in world space and a value from 0 to 1. A press records
 * the pointer and its distance from the handle, and until the release OnFrame() moves the handle
 * and raises the value. SetValue() goes the other way. The range from SetMinMaxY() underlies both
 * directions, so it has to be set first.
 */
#include "ui/widgets/scroll/CustomHandle.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(CustomHandle);

float CustomHandle::WorldY(const Engine::PointerEvent& event) {
  return UIFrameHelper::GetUICameraToWorldPosition(event.position).y;
}

void CustomHandle::MoveTo(float worldY) {
  const Vec3 place = GetTransform().Position();
  GetTransform().SetPosition({place.x, worldY, place.z});
}

void CustomHandle::OnPointerDown(Engine::PointerEvent& event) {
  _isDragging = true;
  _pointerY = WorldY(event);
  // Keeps the grabbed point under the pointer, so that the handle does not jump to it.
  _touchOffset = GetTransform().Position().y - _pointerY;
  OnPointerDownAction.Raise();
}

void CustomHandle::OnPointerUp(Engine::PointerEvent&) {
  // The end of a drag arrives here as well as the release; the exchange lets only the first of
  // them raise the action.
  if (!std::exchange(_isDragging, false)) return;
  _touchOffset = 0;
  OnPointerUpAction.Raise();
}

void CustomHandle::OnFrame() {
  if (!_isDragging) return;
  const float y = std::clamp(_pointerY + _touchOffset, _minY, _maxY);
  MoveTo(y);
  // In a range from 2 to 6, a height of 3 gives 0.25. An empty range counts as the top and avoids
  // a division by zero.
  OnValueChanged.Raise(_maxY > _minY ? (y - _minY) / (_maxY - _minY) : 1);
}

void CustomHandle::SetMinMaxY(float minY, float maxY) {
  // An inverted range collapses to its upper limit, because std::clamp needs a low bound that is
  // not above the high one.
  _minY = std::min(minY, maxY);
  _maxY = maxY;
  MoveTo(maxY);
}

void CustomHandle::SetSize(float size) {
  _originalRectHeight = size;
  visualRect->GetRect().SetHeight(size);
}

void CustomHandle::SetValue(float val) {
  if (_isDragging) return;
  OnValueSet.Raise();
  const float y = _minY + Engine::Clamp01(val) * (_maxY - _minY);
  Engine::RectTransform& seen = visualRect->GetRect();
  if (val >= 0 && val <= 1) {
    if (!std::exchange(_isOriginalRectHeightSet, true)) seen.SetHeight(_originalRectHeight);
    return MoveTo(y);
  }
  // Keeps the shrunken handle aligned with the end that it was dragged past.
  const float beyond = val > 1 ? val - 1 : -val, direction = val > 1 ? 0.5f : -0.5f;
  // For a size of 100, a multiplier of 2 and a value of 1.1, the height becomes 80. The handle
  // then moves up by 10, which keeps its top edge in place if its pivot is centred.
  const float height = std::max(_originalRectHeight * (1 - beyond * _shrinkMultiplier), 0.0f);
  seen.SetHeight(height);
  _isOriginalRectHeightSet = false;
  MoveTo(y);
  const Vec3 place = GetTransform().LocalPosition();
  GetTransform().SetLocalPosition({place.x, place.y + (_originalRectHeight - height) * direction, place.z});
}
