#pragma once
#include <functional>
#include <vector>

#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"

namespace Engine {

enum class Turn : std::uint8_t {
  Shorter,  // the shorter way round
  Full,     // as many degrees as it says, full turns among them
};

enum class PathShape : std::uint8_t {
  Straight,
  Smooth,  // a curve through all points
  Cubic,   // triples: a point and the two controls of the curve that leads to it
};

enum class PathFacing : std::uint8_t {
  Fixed,
  Along,  // the x axis is turned along the way
};

}  // namespace Engine

// Makes tweens. They play at once, with Ease::Default. The modules that own sprites, canvases, sounds ... add the
// tweens of their own things to this namespace.
namespace Engine::Tweens {

// Places. World unless a name says local; By counts from where the object is.
Tween Move(TweenTarget object, Vec3 to, float seconds);
Tween MoveX(TweenTarget object, float to, float seconds);
Tween MoveY(TweenTarget object, float to, float seconds);
Tween MoveZ(TweenTarget object, float to, float seconds);
Tween MoveBy(TweenTarget object, Vec3 offset, float seconds);
Tween MoveLocal(TweenTarget object, Vec3 to, float seconds);
Tween MoveLocalX(TweenTarget object, float to, float seconds);
Tween MoveLocalY(TweenTarget object, float to, float seconds);
Tween MoveLocalZ(TweenTarget object, float to, float seconds);
Tween MoveLocalBy(TweenTarget object, Vec3 offset, float seconds);

Tween Scale(TweenTarget object, Vec3 to, float seconds);
Tween Scale(TweenTarget object, float to, float seconds);
Tween ScaleX(TweenTarget object, float to, float seconds);
Tween ScaleY(TweenTarget object, float to, float seconds);
Tween ScaleZ(TweenTarget object, float to, float seconds);

// Degrees about x, y and z.
Tween Rotate(TweenTarget object, Vec3 to, float seconds, Turn turn = Turn::Shorter);
Tween RotateLocal(TweenTarget object, Vec3 to, float seconds, Turn turn = Turn::Shorter);
Tween RotateBy(TweenTarget object, Vec3 degrees, float seconds);

// Swings out and back; all end exactly where they began. Vibrato counts swings a second, at least two in all.
// Elasticity 0 to 1 is how far a punch swings to the other side. Local places and rotations. The ease shapes each
// swing.
Tween PunchPosition(TweenTarget object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchRotation(TweenTarget object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchScale(TweenTarget object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);

// Randomness in degrees: 0 stays on one line. A number shakes in the plane: a place in x and y, a rotation about z.
Tween ShakePosition(TweenTarget object, Vec3 strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakePosition(TweenTarget object, float strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakeRotation(TweenTarget object, Vec3 strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakeRotation(TweenTarget object, float strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);

// Along points at an even speed, from where the object is. More samples for each stretch follow a curve more closely.
Tween Path(TweenTarget object, std::vector<Vec3> points, float seconds, PathShape shape = PathShape::Straight,
           int samples = 10, PathFacing facing = PathFacing::Fixed);
Tween PathLocal(TweenTarget object, std::vector<Vec3> points, float seconds, PathShape shape = PathShape::Straight,
                int samples = 10, PathFacing facing = PathFacing::Fixed);
// Round a centre given from where the object is, in its parent. Incremental loops go on round the circle.
Tween Arc(TweenTarget object, Vec2 center, float degrees, float seconds);

// Any number, vector or colour. The getter and the setter are lambdas or methods of the owner; the tween ends with the
// owner. Whole numbers are rounded.
//   Tweens::To(this, [this] { return _gold; }, [this](int gold) { Show(gold); }, 500, 1.5f);
//   Tweens::To(&sprite, &Sprite::Alpha, &Sprite::SetAlpha, 0, 0.2f);
template <class Owner, class Get, class Set>
Tween To(Owner* owner, Get get, Set set, TweenValue end, float seconds) {
  return Make(*owner, AccessMotion<Owner, Get, Set>(owner, std::move(get), std::move(set), end), seconds);
}
// A member by itself: Tweens::To(this, &Curtain::_amount, 1, 0.5f).OnUpdate(this, &Curtain::Draw);
template <class Owner, class Class, class T>
requires std::is_base_of_v<Class, Owner> Tween To(Owner* owner, T Class::*member, TweenValue end, float seconds) {
  const auto set = [owner, member](T value) { owner->*member = value; };
  return To(owner, member, set, end, seconds);
}

// Calls after a time. It is a tween: it has an id, an update callback, loops (a call each) and can be completed.
// After 0 s it comes with the next step.
Tween Call(float seconds, Action<> action);
template <class Owner, class F>
Tween Call(float seconds, Owner* owner, F f) {
  return Call(seconds, Action<>(owner, std::move(f)));
}

Sequence NewSequence();

// Over many: those with this id, this target or (TweenKey::All) all, as they stand when the call begins. Items of
// sequences are reached as well.
void Play(TweenKey which);
void Pause(TweenKey which);
void PlayForward(TweenKey which);
void PlayBackward(TweenKey which);
void Restart(TweenKey which);
void Rewind(TweenKey which);
void GoTo(TweenKey which, float seconds);
void Complete(TweenKey which);
void Kill(TweenKey which, bool complete = false);
inline void CompleteAll() { Complete(TweenKey::All); }
inline void KillAll(bool complete = false) { Kill(TweenKey::All, complete); }
bool IsActive(TweenKey which);
bool IsPlaying(TweenKey which);

}  // namespace Engine::Tweens
