#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Math.h"
#include "engine/frame/Loop.h"

namespace Engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  int Finger = 0;
  Vec2 Position;  // in units of the screen, from its lower left
  TouchPhase Phase = TouchPhase::Began;
  bool IsOverInterface = false;  // set by the canvases while the touch is held

  bool IsHeld() const { return Phase <= TouchPhase::Stationary; }
};

enum class Key { Back, F7, F9, G, H };

// A turn of the mouse wheel, with the position of the pointer.
struct WheelTurn {
  Vec2 Position, Notches;
};

// An input event from a window or a script. The left mouse button counts as a finger.
struct RawInput {
  enum class Kind { Down, Move, Up, Cancel, Key } What = Kind::Down;
  int Finger = 0;
  Vec2 Position;
  Engine::Key Pressed = Key::Back;
};

// Holds the touches and the key presses of the current frame.
class Touches : public Service {
 public:
  explicit Touches(Loop& loop);
  static Touches& Current() { return Loop::Of<Touches>(); }

  // Takes effect in the next frame. A tap shorter than a frame begins in one frame and ends in the next.
  void Push(const RawInput& input) { _waiting.push_back(input); }
  void Press(Vec2 position, int finger = 0) { Push({RawInput::Kind::Down, finger, position}); }
  void Move(Vec2 position, int finger = 0) { Push({RawInput::Kind::Move, finger, position}); }
  void Release(Vec2 position, int finger = 0) { Push({RawInput::Kind::Up, finger, position}); }
  void Press(Key key) { Push({.What = RawInput::Kind::Key, .Pressed = key}); }
  void Turn(Vec2 position, Vec2 notches) { _waitingTurns.push_back({position, notches}); }
  void CancelAll();  // called when the application loses the focus

  const std::vector<Touch>& All() const { return _touches; }  // oldest first, also those that end in this frame
  Touch* Find(int finger);

  // The first touch, read like a mouse button.
  bool IsButtonDown() const { return !_touches.empty() && _touches[0].Phase == TouchPhase::Began; }
  bool IsButtonHeld() const { return !_touches.empty() && _touches[0].IsHeld(); }
  bool IsButtonUp() const { return !_touches.empty() && !_touches[0].IsHeld(); }

  const std::vector<WheelTurn>& Turns() const { return _turns; }
  bool WasPressed(Key key) const { return _keys & 1u << static_cast<int>(key); }
  void Spend(Key key) { _keys &= ~(1u << static_cast<int>(key)); }  // consumes the key press

 private:
  void Step();
  bool Apply(const RawInput& input);

  std::vector<Touch> _touches;
  std::vector<RawInput> _waiting, _arrived;
  std::vector<WheelTurn> _turns, _waitingTurns;
  std::uint32_t _keys = 0;
};

}  // namespace Engine
