/*
 * Once per frame the single instance reads the first touch and writes the shared drag, swipe and
 * joystick state, which the static getters then return. A press sets the starting point, holding
 * moves the drag and the joystick, and the release ends the joystick and is judged as a swipe.
 * Distances are kept in pixels and converted by the screen density where the settings are in
 * inches.
 */
#include "foundation/managers/InputHandler.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/device/DeviceFacts.h"
#include "engine/input/Touches.h"

namespace Brivanta::Utility::GenericUtilities {

ENGINE_COMPONENT(InputHandler);

bool InputHandler::GetMouseButtonDown() { return Engine::Touches::Current().IsButtonDown(); }
bool InputHandler::GetMouseButton() { return Engine::Touches::Current().IsButtonHeld(); }
bool InputHandler::GetMouseButtonUp() { return Engine::Touches::Current().IsButtonUp(); }

Vec3 InputHandler::GetMousePosition() {
  const auto& touches = Engine::Touches::Current().All();
  return touches.empty() ? Vec3() : Vec3(touches[0].Position);
}

bool InputHandler::IsPointerOverSceneObject() {
  // The held test comes first, because the list may be empty without a finger.
  return GetMouseButton() && !Engine::Touches::Current().All()[0].IsOverInterface;
}

float InputHandler::ScreenDPI() {
  const float reported = Engine::DeviceFacts::ScreenDensity();
  return reported > 0 ? reported : customDPI;
}

Vec2 InputHandler::DragVelocityPixels() {
  const float time = DragMovementTime();
  // In the frame of the press no time has passed, and dividing by it must be avoided.
  return time > 0 ? DragVector() / time : Vec2();
}

void InputHandler::OnCreated() {
  if (_instance) return Destroy();
  _instance = this;
  DisableJoystick();
}

void InputHandler::OnFrame() {
  const Vec2 pointer = GetMousePosition();
  if (GetMouseButtonDown()) {
    // Both points start at the finger, so the way from the previous touch does not count as a
    // drag.
    _firstMousePosition = _lastMousePosition = pointer;
    _deltaMousePosition = {};
    _mouseDownTime = _dragTime = Time::Now();
    UpdateJoystick();
  } else if (GetMouseButton() || GetMouseButtonUp()) {
    _deltaMousePosition = pointer - _lastMousePosition;
    _lastMousePosition = pointer;
    _dragTime = Time::Now();
    if (GetMouseButtonUp())
      DisableJoystick();
    else
      UpdateJoystick();
  } else {
    _deltaMousePosition = {};
    DisableJoystick();
  }
  // Comes after the drag is updated, since FindSwipe uses its final length and time. The next
  // frame clears it.
  _swipeDirection = GetMouseButtonUp() ? FindSwipe() : SwipeDirection::None;
}

SwipeDirection InputHandler::FindSwipe() const {
  const bool inPixels = distanceType == DistanceType::Pixels;
  const Vec2 velocity = inPixels ? DragVelocityPixels() : DragVelocityInches();
  // This is the average speed since the press: 2 inches in 0.5 seconds are 4 per second and pass a
  // threshold of 3, in 1 second they do not.
  if (Length(velocity) <= (inPixels ? swipeThresholdPixels : swipeThresholdInches)) return SwipeDirection::None;
  if (std::abs(velocity.x) > std::abs(velocity.y)) return velocity.x > 0 ? SwipeDirection::Right : SwipeDirection::Left;
  return velocity.y > 0 ? SwipeDirection::Up : SwipeDirection::Down;
}

void InputHandler::UpdateJoystick() {
  const Vec2 pointer = GetMousePosition();
  // The first call of a touch fixes the centre and the radius.
  if (!_isActiveJoystick) {
    _isActiveJoystick = true;
    _joystickCenter = pointer;
    _currentMaxDistance =
        distanceType == DistanceType::Pixels ? joystickMaxDistancePixels : joystickMaxDistanceInches * ScreenDPI();
  }
  const Vec2 way = pointer - _joystickCenter;
  const Vec2 farthest = Normalized(way) * _currentMaxDistance;
  const bool isOutside = Length(way) > _currentMaxDistance;
  // With a radius of 250 and a finger 300 to the right, a floating centre moves 50 to the right
  // and the stick stays under the finger. A fixed centre holds the stick at 250.
  if (isOutside && isFloatingJoystickCenterPoint) _joystickCenter = pointer - farthest;
  _joystickPosition = _joystickCenter + (isOutside ? farthest : way);
}

Vec2 InputHandler::GetJoystickInput() {
  if (!_isActiveJoystick || !_instance) return {};
  const InputHandler& handler = *_instance;
  const Vec2 way = _joystickPosition - _joystickCenter;
  const float threshold = handler.distanceType == DistanceType::Pixels
                              ? handler.joystickDragThresholdPixels
                              : handler.joystickDragThresholdInches * ScreenDPI();
  if (Length(way) <= threshold) return {};
  // Measured from the centre, not from the threshold: with a radius of 250, a way of 125 gives
  // 0.5, and input just above a threshold of 10 starts near 0.04.
  const Vec2 input = way / handler._currentMaxDistance;
  // Rounding can bring the length slightly above 1.
  return Length(input) > 1 ? Normalized(input) : input;
}

}  // namespace Brivanta::Utility::GenericUtilities
