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
  bool IsOverInterface = false;  // the canvases say so, in the frame in which it begins

  bool IsHeld() const { return Phase <= TouchPhase::Stationary; }
};

enum class Key { Back, F7, F9 };

// The wheel of a mouse was turned here.
struct WheelTurn {
  Vec2 Position, Notches;
};

// What a window or a script reports. The left button of a mouse is a finger like any other.
struct RawInput {
  enum class Kind { Down, Move, Up, Cancel, Key } What = Kind::Down;
  int Finger = 0;
  Vec2 Position;
  Engine::Key Pressed = Key::Back;
};

// The fingers on the screen and the keys of this frame.
class Touches : public Service {
 public:
  explicit Touches(Loop& loop);
  static Touches& Current() { return Loop::Of<Touches>(); }

  // Counts from the next frame. What is shorter than a frame begins in one and ends in the next.
  void Push(const RawInput& input) { _waiting.push_back(input); }
  void Press(Vec2 position, int finger = 0) { Push({RawInput::Kind::Down, finger, position}); }
  void Move(Vec2 position, int finger = 0) { Push({RawInput::Kind::Move, finger, position}); }
  void Release(Vec2 position, int finger = 0) { Push({RawInput::Kind::Up, finger, position}); }
  void Press(Key key) { Push({.What = RawInput::Kind::Key, .Pressed = key}); }
  void Turn(Vec2 position, Vec2 notches) { _waitingTurns.push_back({position, notches}); }
  void CancelAll();  // the application has lost the screen

  const std::vector<Touch>& All() const { return _touches; }  // oldest first, also those that end in this frame
  Touch* Find(int finger);

  // The first touch as the button of a mouse.
  bool IsButtonDown() const { return !_touches.empty() && _touches[0].Phase == TouchPhase::Began; }
  bool IsButtonHeld() const { return !_touches.empty() && _touches[0].IsHeld(); }
  bool IsButtonUp() const { return !_touches.empty() && !_touches[0].IsHeld(); }

  const std::vector<WheelTurn>& Turns() const { return _turns; }
  bool WasPressed(Key key) const { return _keys & 1u << static_cast<int>(key); }
  void Spend(Key key) { _keys &= ~(1u << static_cast<int>(key)); }  // whoever asks later in this frame finds nothing

 private:
  void Step();
  bool Apply(const RawInput& input);

  std::vector<Touch> _touches;
  std::vector<RawInput> _waiting, _arrived;
  std::vector<WheelTurn> _turns, _waitingTurns;
  std::uint32_t _keys = 0;
};

}  // namespace Engine
