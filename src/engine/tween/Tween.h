#pragma once
#include "engine/base/Action.h"
#include "engine/tween/Ease.h"
#include "engine/tween/TweenValue.h"

namespace Engine {

class TweenRecord;

enum class TweenMoment : std::uint8_t { Start, Write, Update, Call, Step, Complete, Pause, Kill };

enum class LoopType : std::uint8_t {
  Restart,
  Yoyo,         // every second loop runs back
  Incremental,  // each loop continues from where the last one ended
};

// A handle to a tween. It may outlive the tween; it then converts to false and does nothing.
class Tween {
 public:
  Tween() = default;
  explicit Tween(TweenRecord& record);

  // Call these before the tween first runs. Only the time scale may be changed later.
  Tween SetEase(Ease ease) const;
  Tween SetDelay(float seconds) const;
  Tween SetLoops(int loops, LoopType type = LoopType::Restart) const;  // -1 = endless
  Tween SetId(TweenKey id) const;
  Tween SetUnscaled(bool unscaled = true) const;
  Tween SetTimeScale(float scale) const;
  Tween SetRelative() const;              // the end value is relative to the start value
  Tween From(TweenValue start) const;     // applies the start value immediately
  Tween Keep() const;                     // is not killed at its end, so it can be replayed
  Tween BindTo(Ref<Tracked> life) const;  // is also killed when this object is destroyed

  // Callbacks take an owner with a method or lambda, or an Action. Setting one again replaces it. A kept tween's
  // callbacks survive their owner's return to a pool. They fire in this order: Start after the delay, in each run;
  // Update after the value is written; StepComplete at the end of each loop; Complete; Pause, which also fires when a
  // kept tween ends; Kill last, also after completion.
  Tween OnStart(auto... a) const { return Set(TweenMoment::Start, Action<>(std::move(a)...)); }
  Tween OnUpdate(auto... a) const { return Set(TweenMoment::Update, Action<>(std::move(a)...)); }
  Tween OnStepComplete(auto... a) const { return Set(TweenMoment::Step, Action<>(std::move(a)...)); }
  Tween OnComplete(auto... a) const { return Set(TweenMoment::Complete, Action<>(std::move(a)...)); }
  Tween OnPause(auto... a) const { return Set(TweenMoment::Pause, Action<>(std::move(a)...)); }
  Tween OnKill(auto... a) const { return Set(TweenMoment::Kill, Action<>(std::move(a)...)); }

  // Playback control. Seeking does not fire the callbacks that it skips.
  Tween Play() const;
  Tween Pause() const;
  Tween PlayForward() const;
  Tween PlayBackward() const;
  Tween Restart() const;            // from its beginning, delay included
  Tween Rewind() const;             // writes the start value and pauses
  Tween GoTo(float seconds) const;  // the time excludes the delay
  void Complete() const;            // jumps to the end and fires all remaining callbacks before it returns
  void Kill(bool complete = false) const;

  bool IsActive() const;  // not yet killed; a kept tween stays active
  bool IsPlaying() const;
  explicit operator bool() const { return IsActive(); }
  friend bool operator==(const Tween&, const Tween&) = default;

 protected:
  Tween Set(TweenMoment moment, Action<> action) const;
  TweenRecord* Find() const;

  TweenRecord* _record = nullptr;
  std::uint64_t _generation = 0;
};

// A tween made of other tweens, callbacks and intervals. It owns its items, and they are killed with it.
class Sequence : public Tween {
 public:
  Sequence() = default;
  Sequence(Tween tween) : Tween(tween) {}

  Sequence Append(Tween item) const;  // after everything so far
  Sequence Join(Tween item) const;    // starts with the last appended item, plus its own delay
  Sequence Insert(float at, Tween item) const;
  Sequence AppendInterval(float seconds) const;
  Sequence AppendCall(Action<> action) const;
  Sequence JoinCall(Action<> action) const;
  Sequence InsertCall(float at, Action<> action) const;
  template <class Owner, class F>
  Sequence AppendCall(Owner* owner, F f) const {
    return AppendCall(Action<>(owner, std::move(f)));
  }
  template <class Owner, class F>
  Sequence JoinCall(Owner* owner, F f) const {
    return JoinCall(Action<>(owner, std::move(f)));
  }
  template <class Owner, class F>
  Sequence InsertCall(float at, Owner* owner, F f) const {
    return InsertCall(at, Action<>(owner, std::move(f)));
  }
};

}  // namespace Engine
