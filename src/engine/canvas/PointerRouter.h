#pragma once
#include "engine/canvas/Pointer.h"
#include "engine/frame/Loop.h"

namespace Engine {

struct Touch;
struct WheelTurn;

// Turns touches into pointer events for the UI, following one finger at a time.
class PointerRouter : public Service {
 public:
  explicit PointerRouter(Loop& loop);
  static PointerRouter& Current() { return Loop::Of<PointerRouter>(); }

  // How far a finger must move before a drag begins, in screen units.
  static constexpr float DragThreshold = 20;

  // Ends the current press or drag without a click.
  void Cancel();
  // Begins the press once more, for a handler of it that has gone out of its way.
  void PressAgain();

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
