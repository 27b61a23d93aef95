#pragma once
#include "engine/canvas/Pointer.h"
#include "engine/frame/Loop.h"

namespace Engine {

struct Touch;
struct WheelTurn;

// Brings touches to the interface, one finger at a time.
class PointerRouter : public Service {
 public:
  explicit PointerRouter(Loop& loop);
  static PointerRouter& Current() { return Loop::Of<PointerRouter>(); }

  // How far a finger may stray before it drags, in units of the screen.
  static constexpr float DragThreshold = 20;

  // What lies below loses the finger: neither a click nor more of a drag follow.
  void Cancel();

 private:
  void Step();
  void Turn(const WheelTurn& turn);
  void Press(const Touch& touch);
  void Move(const Touch& touch);
  void Release(const Touch& touch);
  void BeginDrag();
  void EndPress();

  bool _isDown = false;
  PointerEvent _event;
  Ref<Object> _pressed, _clicked, _dragged;
};

}  // namespace Engine
