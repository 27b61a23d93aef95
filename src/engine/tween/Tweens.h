#pragma once
#include <functional>
#include <vector>

#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"

namespace Engine {

enum class Turn : std::uint8_t {
  Shorter,  // the shorter way round
  Full,     // the full angle, even beyond 360 degrees
};

enum class PathShape : std::uint8_t {
  Straight,
  Smooth,  // a curve through all points
  Cubic,   // triples: a point and the two controls of the curve that leads to it
};

enum class PathFacing : std::uint8_t {
  Fixed,
  Along,  // the x axis points along the path
};

}  // namespace Engine

// Functions that create tweens. A new tween plays at once, with Ease::Default. Other modules (sprites, canvas, sound)
// add their own tweens to this namespace.
namespace Engine::Tweens {

// Positions are in world space unless the name says Local. "By" is relative to the current position.
Tween Move(TweenTarget object, Vec3 to, float seconds);
Tween MoveX(TweenTarget object, float to, float seconds);
Tween MoveY(TweenTarget object, float to, float seconds);
Tween MoveBy(TweenTarget object, Vec3 offset, float seconds);
Tween MoveLocal(TweenTarget object, Vec3 to, float seconds);
Tween MoveLocalX(TweenTarget object, float to, float seconds);
Tween MoveLocalY(TweenTarget object, float to, float seconds);
Tween MoveLocalBy(TweenTarget object, Vec3 offset, float seconds);

Tween Scale(TweenTarget object, Vec3 to, float seconds);
Tween Scale(TweenTarget object, float to, float seconds);
Tween ScaleX(TweenTarget object, float to, float seconds);
Tween ScaleY(TweenTarget object, float to, float seconds);

// Degrees about x, y and z.
Tween Rotate(TweenTarget object, Vec3 to, float seconds, Turn turn = Turn::Shorter);
Tween RotateLocal(TweenTarget object, Vec3 to, float seconds, Turn turn = Turn::Shorter);
Tween RotateBy(TweenTarget object, Vec3 degrees, float seconds);

// Punches oscillate and end exactly where they began; positions and rotations are local. `vibrato` is swings per
// second, with at least two in total. `elasticity`, from 0 to 1, is how far a punch swings to the opposite side. The
// ease applies to each swing.
Tween PunchPosition(TweenTarget object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchRotation(TweenTarget object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchScale(TweenTarget object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);

// `randomness` is in degrees; 0 shakes along one line. A float strength shakes x and y, or the rotation about z.
Tween ShakePosition(TweenTarget object, Vec3 strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakePosition(TweenTarget object, float strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakeRotation(TweenTarget object, Vec3 strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakeRotation(TweenTarget object, float strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);

// Moves from the current position through the points at constant speed. More samples per segment are more accurate.
Tween Path(TweenTarget object, std::vector<Vec3> points, float seconds, PathShape shape = PathShape::Straight,
           int samples = 10, PathFacing facing = PathFacing::Fixed);
Tween PathLocal(TweenTarget object, std::vector<Vec3> points, float seconds, PathShape shape = PathShape::Straight,
                int samples = 10, PathFacing facing = PathFacing::Fixed);
// Moves around a centre relative to the object, in its parent's space. Incremental loops continue round the circle.
Tween Arc(TweenTarget object, Vec2 center, float degrees, float seconds);

// Tweens any number, vector or colour. The getter and the setter are lambdas or methods of the owner, and the tween is
// killed with the owner. Integers are rounded.
//   Tweens::To(this, [this] { return _gold; }, [this](int gold) { Show(gold); }, 500, 1.5f);
//   Tweens::To(&sprite, &Sprite::Alpha, &Sprite::SetAlpha, 0, 0.2f);
template <class Owner, class Get, class Set>
Tween To(Owner* owner, Get get, Set set, TweenValue end, float seconds) {
  return Make(*owner, AccessMotion<Owner, Get, Set>(owner, std::move(get), std::move(set), end), seconds);
}
// Tweens a data member: Tweens::To(this, &Curtain::_amount, 1, 0.5f).OnUpdate(this, &Curtain::Draw);
template <class Owner, class Class, class T>
requires std::is_base_of_v<Class, Owner> Tween To(Owner* owner, T Class::*member, TweenValue end, float seconds) {
  const auto set = [owner, member](T value) { owner->*member = value; };
  return To(owner, member, set, end, seconds);
}

// Calls `action` after a delay. The result is a tween, so it can have an id, an update callback and loops (one call
// each), and can be completed. With a delay of 0 the call comes in the next step.
Tween Call(float seconds, Action<> action);
template <class Owner, class F>
Tween Call(float seconds, Owner* owner, F f) {
  return Call(seconds, Action<>(owner, std::move(f)));
}

Sequence NewSequence();

// These act on all tweens with this id or target, or on all for TweenKey::All, including items of sequences. Tweens
// that are created during the call are not affected.
void Play(TweenKey which);
void Pause(TweenKey which);
void PlayForward(TweenKey which);
void PlayBackward(TweenKey which);
void Restart(TweenKey which);
void Rewind(TweenKey which);
void GoTo(TweenKey which, float seconds);
void Complete(TweenKey which);
void Kill(TweenKey which, bool complete = false);
inline void KillAll(bool complete = false) { Kill(TweenKey::All, complete); }
bool IsActive(TweenKey which);
bool IsPlaying(TweenKey which);

}  // namespace Engine::Tweens
