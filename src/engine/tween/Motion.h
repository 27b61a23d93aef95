#pragma once
#include <cstddef>
#include <memory>
#include <utility>

#include "engine/tween/Tween.h"

namespace Engine {

// The change that a tween applies to its target.
class Motion {
 public:
  virtual ~Motion() = default;
  // Called when the tween first runs, to capture the start value.
  virtual void Begin() = 0;
  // `loops` is the number of completed loops whose change is added on; it is 0 unless the tween is incremental.
  virtual void Apply(float part, const Ease& ease, int loops) = 0;
  // Writes the start value.
  virtual void Reset() = 0;
  // Restarts from the current value with the same change.
  virtual void RestartFromCurrent() {}
  virtual void From(const TweenValue&) {}
  virtual void SetRelative() {}
};

// Interpolates from a start value to an end value.
class ValueMotion : public Motion {
 public:
  explicit ValueMotion(const TweenValue& end) : _end(end) {}
  void Begin() override;
  void Apply(float part, const Ease& ease, int loops) override;
  void Reset() override { Write(_start); }
  void RestartFromCurrent() override;
  void From(const TweenValue& start) override;
  void SetRelative() override { _isRelative = true; }

 protected:
  virtual TweenValue Read() = 0;
  virtual void Write(const TweenValue& value) = 0;
  // Lets a subclass adjust the end value, for example to rotate the shorter way round.
  virtual void AdjustEnd(const TweenValue& /*start*/, TweenValue& /*end*/) {}

 private:
  TweenValue _start, _end;
  bool _isRelative = false, _hasStart = false;
};

// Tweens a value through a getter and a setter, each a lambda or a member of the owner.
template <class Owner, class Get, class Set>
class AccessMotion final : public ValueMotion {
 public:
  AccessMotion(Owner* owner, Get get, Set set, const TweenValue& end)
      : ValueMotion(end), _owner(owner), _get(std::move(get)), _set(std::move(set)) {}

 private:
  decltype(auto) Value() {
    if constexpr (std::is_invocable_v<Get&>)
      return _get();
    else
      return std::invoke(_get, *_owner);
  }
  TweenValue Read() override { return Value(); }
  void Write(const TweenValue& value) override {
    using T = std::decay_t<decltype(Value())>;
    if constexpr (std::is_invocable_v<Set&, T>)
      _set(value.As<T>());
    else
      std::invoke(_set, *_owner, value.As<T>());
  }

  Owner* _owner;
  [[no_unique_address]] Get _get;
  [[no_unique_address]] Set _set;
};

// Owns a motion. A small one is stored inline, to avoid an allocation.
class MotionBox {
 public:
  MotionBox() = default;
  MotionBox(const MotionBox&) = delete;
  MotionBox& operator=(const MotionBox&) = delete;
  ~MotionBox() { Clear(); }

  template <class M>
  void Put(M motion) {
    Clear();
    if constexpr (sizeof(M) <= InlineSize && alignof(M) <= alignof(std::max_align_t))
      _motion = new (_storage) M(std::move(motion));
    else
      _motion = new M(std::move(motion));
  }
  void Clear() {
    if (!_motion) return;
    if (static_cast<void*>(_motion) == _storage)
      _motion->~Motion();
    else
      delete _motion;
    _motion = nullptr;
  }
  Motion* operator->() const { return _motion; }
  explicit operator bool() const { return _motion != nullptr; }

 private:
  static constexpr std::size_t InlineSize = 128;
  Motion* _motion = nullptr;
  alignas(std::max_align_t) std::byte _storage[InlineSize];
};

namespace Tweens {

// Creates a tween without a motion. It is killed when its target is destroyed.
TweenRecord& New(const Tracked& target, float seconds);
MotionBox& MotionOf(TweenRecord& tween);

// Starts a tween with a custom motion.
template <class M>
Tween Make(const Tracked& target, M motion, float seconds) {
  TweenRecord& tween = New(target, seconds);
  MotionOf(tween).Put(std::move(motion));
  return Tween(tween);
}

}  // namespace Tweens
}  // namespace Engine
