#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

namespace Brivanta::Utility::GenericUtilities {

enum class SwipeDirection { None, Left, Right, Up, Down };

// Treats the first touch as a mouse. The pointer queries work without an instance; drags, swipes and the joystick need
// one in the scene.
class InputHandler : public Component {
 public:
  enum class DistanceType { Inches, Pixels };
  BOOST_DESCRIBE_NESTED_ENUM(DistanceType, Inches, Pixels)

  DistanceType distanceType = DistanceType::Inches;
  float swipeThresholdInches = 3;  // per second
  float swipeThresholdPixels = 800;
  bool isFloatingJoystickCenterPoint = true;  // the centre follows a finger that leaves the circle
  float joystickDragThresholdInches = 0.05f;
  float joystickMaxDistanceInches = 0.5f;
  float joystickDragThresholdPixels = 10;
  float joystickMaxDistancePixels = 250;
  static constexpr float customDPI = 326;  // used when the screen reports no density

  static bool GetMouseButtonDown();
  static bool GetMouseButton();
  static bool GetMouseButtonUp();
  static Vec3 GetMousePosition();  // on the screen; zero without a finger
  static bool IsPointerOverSceneObject();

  static float ScreenDPI();
  static Vec2 DeltaMousePosition() { return _deltaMousePosition; }  // since the last frame
  static Vec2 DeltaMouseInchesPosition() { return _deltaMousePosition / ScreenDPI(); }
  static Vec2 DragVector() { return _lastMousePosition - _firstMousePosition; }
  static float DragMovementTime() { return static_cast<float>(_dragTime - _mouseDownTime); }
  static Vec2 DragVelocityPixels();
  static Vec2 DragVelocityInches() { return DragVelocityPixels() / ScreenDPI(); }
  static SwipeDirection Swipe() { return _swipeDirection; }  // in the frame of the release

  static bool IsActiveJoystick() { return _isActiveJoystick; }
  static Vec2 JoystickCenter() { return _joystickCenter; }
  static Vec2 JoystickPosition() { return _joystickPosition; }
  static Vec2 GetJoystickInput();  // its length is at most 1
  void UpdateJoystick();
  static void DisableJoystick() { _isActiveJoystick = false; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  SwipeDirection FindSwipe() const;

  static inline Ref<InputHandler> _instance;
  static inline Vec2 _deltaMousePosition, _firstMousePosition, _lastMousePosition;
  static inline Vec2 _joystickCenter, _joystickPosition;
  static inline double _mouseDownTime = 0, _dragTime = 0;
  static inline SwipeDirection _swipeDirection = SwipeDirection::None;
  static inline bool _isActiveJoystick = false;
  float _currentMaxDistance = 0;

  BOOST_DESCRIBE_CLASS(InputHandler, (Engine::Component),
                       (distanceType, swipeThresholdInches, swipeThresholdPixels, isFloatingJoystickCenterPoint,
                        joystickDragThresholdInches, joystickMaxDistanceInches, joystickDragThresholdPixels,
                        joystickMaxDistancePixels),
                       (), ())
};

}  // namespace Brivanta::Utility::GenericUtilities
