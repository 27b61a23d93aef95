/*
 * Implements the handles through which callers configure and control tweens and sequences. A
 * handle holds a record and the generation it was made for, and its methods look the record up
 * through Find, so a call on an outdated handle changes nothing. Settings are stored directly in
 * the record, while playback goes through the current TweenRunner. Most methods return the handle,
 * so calls can be chained. Sequences place their items with two values in the record: Duration,
 * and JoinAt for the next Join.
 */
#include "engine/tween/Tween.h"

#include <algorithm>

#include "engine/objects/Object.h"
#include "engine/tween/TweenRunner.h"
#include "engine/tween/Tweens.h"

namespace Engine {

const TweenKey TweenKey::All = [] {
  TweenKey all;
  all._kind = Kind::All;
  return all;
}();

// A null object leaves the key in its default state. Otherwise the generation is copied now, along
// with the life it belongs to.
TweenKey::TweenKey(const Tracked* object) {
  if (!object) return;
  _kind = Kind::Object;
  _life = object->GetLife();
  _value = _life->Generation;
}

TweenKey::TweenKey(const Transform& transform) : TweenKey(transform.GetObject()) {}

TweenTarget::TweenTarget(Object* object) : TweenTarget(Ref<Object>(object)) {}
TweenTarget::TweenTarget(const Transform& transform) : _object(&transform.GetObject()) {}

Tween::Tween(TweenRecord& record) : _record(&record), _generation(record.Generation) {}

// If the handle was made at generation 4 and the record has moved on to 5, the result is null.
// Look the record up again after anything that may end the tween, rather than keeping the pointer.
TweenRecord* Tween::Find() const { return _record && _record->Generation == _generation ? _record : nullptr; }

Tween Tween::SetEase(Ease ease) const {
  if (TweenRecord* tween = Find()) tween->Shape = std::move(ease);
  return *this;
}

Tween Tween::SetDelay(float seconds) const {
  if (TweenRecord* tween = Find()) tween->Delay = std::max(seconds, 0.0f);
  return *this;
}

Tween Tween::SetLoops(int loops, LoopType type) const {
  if (TweenRecord* tween = Find()) {
    // Any negative count is stored as -1, and 0 becomes 1.
    tween->Loops = loops < 0 ? -1 : std::max(loops, 1);
    tween->Looping = type;
  }
  return *this;
}

Tween Tween::SetId(TweenKey id) const {
  if (TweenRecord* tween = Find()) tween->Id = id;
  return *this;
}

Tween Tween::SetUnscaled(bool unscaled) const {
  if (TweenRecord* tween = Find()) tween->IsUnscaled = unscaled;
  return *this;
}

Tween Tween::SetTimeScale(float scale) const {
  // A tween inside a sequence ignores this call; only one without a parent takes a time scale, and
  // never a negative one.
  if (TweenRecord* tween = Find(); tween && !tween->Parent) tween->TimeScale = std::max(scale, 0.0f);
  return *this;
}

Tween Tween::SetRelative() const {
  // ValueMotion reads this flag in Begin, so setting it after the tween has first run does not
  // change the end value.
  if (TweenRecord* tween = Find(); tween && tween->Animation) tween->Animation->SetRelative();
  return *this;
}

Tween Tween::From(TweenValue start) const {
  // For a ValueMotion this writes the start value to the target at once, not when the tween begins
  // to run.
  if (TweenRecord* tween = Find(); tween && tween->Animation && !tween->IsGone()) tween->Animation->From(start);
  return *this;
}

Tween Tween::Keep() const {
  if (TweenRecord* tween = Find()) {
    tween->IsKept = true;
    tween->KeepCallbacks();
  }
  return *this;
}

Tween Tween::BindTo(Ref<Tracked> life) const {
  // Binding to nothing counts as binding to something already destroyed, so the tween is killed.
  if (!life)
    Kill();
  else if (TweenRecord* tween = Find())
    tween->Bound = life;
  return *this;
}

Tween Tween::Set(TweenMoment moment, Action<> action) const {
  if (TweenRecord* tween = Find()) TweenRunner::Current().Set(*tween, moment, std::move(action));
  return *this;
}

Tween Tween::Play() const {
  // Keeps the present direction, unlike PlayForward and PlayBackward, which set it.
  if (TweenRecord* tween = Find()) TweenRunner::Current().Play(*tween, tween->IsBackward);
  return *this;
}

Tween Tween::PlayForward() const {
  if (TweenRecord* tween = Find()) TweenRunner::Current().Play(*tween, false);
  return *this;
}

Tween Tween::PlayBackward() const {
  if (TweenRecord* tween = Find()) TweenRunner::Current().Play(*tween, true);
  return *this;
}

Tween Tween::Pause() const {
  if (TweenRecord* tween = Find()) TweenRunner::Current().Pause(*tween);
  return *this;
}

Tween Tween::Restart() const {
  if (TweenRecord* tween = Find()) TweenRunner::Current().Restart(*tween);
  return *this;
}

Tween Tween::Rewind() const {
  if (TweenRecord* tween = Find()) TweenRunner::Current().Rewind(*tween);
  return *this;
}

Tween Tween::GoTo(float seconds) const {
  if (TweenRecord* tween = Find()) TweenRunner::Current().GoTo(*tween, seconds);
  return *this;
}

void Tween::Complete() const {
  if (TweenRecord* tween = Find()) TweenRunner::Current().Complete(*tween);
}

void Tween::Kill(bool complete) const {
  if (complete) Complete();
  // Looked up only after Complete, since completing may already have ended this generation.
  TweenRecord* tween = Find();
  if (!tween) return;
  if (tween->Parent && tween->Outermost().IsKept)
    tween->Skip();  // the sequence will need it again
  else
    TweenRunner::Current().Kill(*tween);
}

bool Tween::IsActive() const {
  const TweenRecord* tween = Find();
  return tween && !tween->IsGone();
}

bool Tween::IsPlaying() const {
  TweenRecord* tween = Find();
  // A nested tween has no play state of its own here: it follows the outermost sequence, but stops
  // counting once it has ended itself.
  return tween && !tween->IsGone() && tween->Outermost().IsPlaying && !(tween->Parent && tween->HasEnded());
}

Sequence Sequence::Insert(float at, Tween item) const {
  TweenRecord* sequence = Find();
  TweenRecord* tween = Sequence(item).Find();
  if (sequence && tween) TweenRunner::Current().Add(*sequence, std::max(at, 0.0f), *tween);
  return *this;
}

Sequence Sequence::Append(Tween item) const {
  TweenRecord* sequence = Find();
  // Checked before JoinAt moves, so an item that is not valid leaves the place for the next Join
  // unchanged.
  if (!sequence || !item) return *this;
  sequence->JoinAt = sequence->Duration;
  return Join(item);
}

Sequence Sequence::Join(Tween item) const {
  TweenRecord* sequence = Find();
  TweenRecord* tween = Sequence(item).Find();
  if (sequence && tween) TweenRunner::Current().Add(*sequence, sequence->JoinAt, *tween);
  return *this;
}

Sequence Sequence::AppendInterval(float seconds) const {
  if (TweenRecord* sequence = Find()) {
    // The gap itself can be joined: with a duration of 3 and an interval of 0.5, a following Join
    // starts at 3 and a following Append at 3.5.
    sequence->JoinAt = sequence->Duration;
    sequence->Duration += std::max(seconds, 0.0f);
  }
  return *this;
}

// A call is wrapped in a tween, so it is placed by the same rules as other items.
Sequence Sequence::AppendCall(Action<> action) const { return Append(Tweens::Call(0, std::move(action))); }
Sequence Sequence::JoinCall(Action<> action) const { return Join(Tweens::Call(0, std::move(action))); }
Sequence Sequence::InsertCall(float at, Action<> action) const {
  return Insert(at, Tweens::Call(0, std::move(action)));
}

}  // namespace Engine
