/*
 * Turns queued input events into the touches, key presses and wheel turns of one frame. Push and
 * its relatives only fill queues; Step empties them once per run of its phase, and Apply changes
 * the touch of the finger concerned. An event that comes too early for its finger returns to the
 * queue, so readers get to see each phase of a short tap.
 */
#include "engine/input/Touches.h"

#include <algorithm>

namespace Engine {

Touches::Touches(Loop& loop) : Service(loop) { loop.In(Phase::Touches).Add(this, &Touches::Step); }

Touch* Touches::Find(int finger) {
  const auto found = std::find_if(_touches.begin(), _touches.end(), [&](const Touch& t) { return t.Finger == finger; });
  return found != _touches.end() ? &*found : nullptr;
}

void Touches::CancelAll() {
  // Push appends to the list being read, so the count is fixed beforehand and each event is copied
  // before the list can reallocate.
  for (std::size_t i = 0, count = _waiting.size(); i < count; ++i)
    if (const RawInput input = _waiting[i]; input.What == RawInput::Kind::Down)
      Push({RawInput::Kind::Cancel, input.Finger, input.Position});
  for (const Touch& touch : _touches) Push({RawInput::Kind::Cancel, touch.Finger, touch.Position});
}

void Touches::Step() {
  _keys = 0;
  _turns.clear();
  _turns.swap(_waitingTurns);
  // Ended touches stayed readable for one frame. They must go before new events arrive, or a new
  // press of the same finger would find the old touch.
  std::erase_if(_touches, [](const Touch& touch) { return !touch.IsHeld(); });
  for (Touch& touch : _touches) touch.Phase = TouchPhase::Stationary;

  // After the swap `_waiting` is free to collect the events deferred below, in their order.
  _arrived.swap(_waiting);
  for (const RawInput& input : _arrived) {
    // When an event of a finger is deferred to the next frame, its later events are deferred too.
    const bool waits = std::any_of(_waiting.begin(), _waiting.end(), [&](const RawInput& earlier) {
      return input.What != RawInput::Kind::Key && earlier.Finger == input.Finger;
    });
    if (waits || !Apply(input)) _waiting.push_back(input);
  }
  _arrived.clear();
}

// Returns false when the finger has already been pressed or released in this frame.
bool Touches::Apply(const RawInput& input) {
  if (input.What == RawInput::Kind::Key) {
    _keys |= 1u << static_cast<int>(input.Pressed);
    return true;
  }
  Touch* touch = Find(input.Finger);
  if (!touch) {
    if (input.What == RawInput::Kind::Down) _touches.push_back({input.Finger, input.Position});
    return true;
  }
  // For Down and Up in one frame, the Up finds Began and waits; the next Step has made it
  // Stationary, and the Up is accepted.
  if (touch->Phase == TouchPhase::Began || !touch->IsHeld()) return false;
  if (touch->Position != input.Position) touch->Phase = TouchPhase::Moved;
  touch->Position = input.Position;
  if (input.What == RawInput::Kind::Up) touch->Phase = TouchPhase::Ended;
  if (input.What == RawInput::Kind::Cancel) touch->Phase = TouchPhase::Canceled;
  return true;
}

}  // namespace Engine
