/*
 * Moves one tween, or a sequence with its items, through time and fires what it passes. Advance
 * and Retreat split a stretch of time at the ends of the delay and of each loop, note what was
 * reached in PendingMoments, and let RunPending handle it. Writing a sequence means advancing or
 * retreating its items to a matching time, so the same methods recurse down the tree. A callback
 * can change the tween in mid-step, so a false result or a Pass that is over means stop at once.
 */
#include "engine/tween/TweenRecord.h"

#include <algorithm>
#include <bit>

#include "engine/base/Guard.h"
#include "engine/tween/TweenRunner.h"

namespace Engine {

namespace {
constexpr int Start = BitOf(TweenMoment::Start), Write = BitOf(TweenMoment::Write);
constexpr int Update = BitOf(TweenMoment::Update), Call = BitOf(TweenMoment::Call);
constexpr int Step = BitOf(TweenMoment::Step), Complete = BitOf(TweenMoment::Complete);

// A tween whose getter or setter throws is killed, or it would throw again in every frame.
template <class F>
bool Try(TweenRecord& tween, F f) {
  try {
    f();
    return true;
  } catch (const std::exception& error) {
    LogCaught(error.what());
  } catch (...) {
    LogCaught("an unknown error");
  }
  TweenRunner::Current().Kill(tween);
  return false;
}
}  // namespace

void TweenRecord::Notify(TweenMoment moment) {
  if (!(CallbackMask & BitOf(moment))) return;
  for (TweenCallback* callback = Callbacks; callback; callback = callback->Next) {
    if (callback->When != moment) continue;
    Guarded([callback] { callback->Do(); });
    return;
  }
}

void TweenRecord::KeepCallbacks() {
  for (TweenCallback* callback = Callbacks; callback; callback = callback->Next) callback->Do.MakePersistent();
  for (const TweenItem& item : Items) item.Record->KeepCallbacks();
}

void TweenRecord::FindTargets(bool& anyLives, bool& anyGone) const {
  anyGone = anyGone || LostItem;
  for (const TweenItem& item : Items) {
    if (item.Record->Target) (item.Record->Target.IsGone() ? anyGone : anyLives) = true;
    item.Record->FindTargets(anyLives, anyGone);
  }
}

bool TweenRecord::HasOnlyLostItems() const {
  bool anyLives = false, anyGone = false;
  FindTargets(anyLives, anyGone);
  return anyGone && !anyLives;
}

bool TweenRecord::Begin() {
  if (IsGone()) {
    TweenRunner::Current().Kill(*this);
    return false;
  }
  const bool isFirst = !std::exchange(HasBegun, true), startsFromCurrent = std::exchange(StartsFromCurrent, false);
  if (startsFromCurrent)
    for (const TweenItem& item : Items) item.Record->StartsFromCurrent = true;
  if (!Animation || (!isFirst && !startsFromCurrent)) return true;
  return Try(*this, [&] { isFirst ? Animation->Begin() : Animation->RestartFromCurrent(); });
}

// With a Delay of 0.5, a Duration of 1 and 2 Loops, 2 seconds use 0.5 for the delay, 1 for the
// first loop and 0.5 for the second, leaving Position at 0.5. Moments left over from an aborted
// pass are handled first.
void TweenRecord::Advance(double seconds, const Pass& pass) {
  if (IsDead || !RunPending(pass)) return;
  if (!HasStarted && Waited < Delay) {
    const double step = std::min(seconds, Delay - Waited);
    Waited += step;
    seconds -= step;
    if (Delay - Waited > TimeEpsilon) return;
    Waited = Delay;
  }
  if (!HasStarted) {
    if (!Begin()) return;
    HasStarted = true;
    PendingMoments |= IsSequence ? Start | Write : Start;  // items at time 0 start together with their sequence
    if (!RunPending(pass)) return;
  }
  for (bool isFirst = true;; isFirst = false) {
    if (LoopDone) {
      // Without time left it rests at the end of the loop, so the end value stays until time moves
      // on.
      if (IsLastLoop() || (Duration > 0 && seconds <= TimeEpsilon)) return;
      if (Duration <= 0 && Loops < 0 && !isFirst) return;  // an endless tween of zero length loops once per step
      EnterNextLoop();
    }
    const double step = std::min(seconds, Duration - Position);
    if (step <= 0 && Duration > 0) return;
    Position += step;
    seconds -= step;
    if (Duration - Position <= TimeEpsilon) {
      Position = Duration;
      LoopDone = true;
    }
    int reached = Write | Update;
    if (LoopDone) reached |= HasEnded() ? Call | Step | Complete : Call | Step;
    PendingMoments |= reached & (CallbackMask | Write);
    if (!RunPending(pass)) return;
  }
}

// Handles the pending moments. They are recorded first, so that a callback that completes the tween runs the remaining
// ones in order.
bool TweenRecord::RunPending(const Pass& pass) {
  while (PendingMoments) {
    // Bits follow the order of TweenMoment, so the lowest set bit comes first: 30 (Write, Update,
    // Call, Step) gives 2, which is Write.
    const int next = PendingMoments & -PendingMoments;  // the earliest
    if (next == Write) {
      if (!Place(pass)) return false;
      // Cleared only after success, so that a write cut short by an item's callback is resumed
      // later. A callback's bit is cleared before its call instead, so that it does not run twice.
      PendingMoments &= ~Write;
      continue;
    }
    PendingMoments &= ~next;
    if (pass.IsQuiet()) continue;
    Notify(static_cast<TweenMoment>(std::countr_zero(static_cast<unsigned>(next))));
    if (IsDead || pass.IsOver()) return false;
  }
  return true;
}

// At LoopIndex 1, Position 0.25 and Duration 1, going back 0.5 passes the loop's start and ends at
// LoopIndex 0, Position 0.75. Only the Write and Update moments are reached on the way back.
void TweenRecord::Retreat(double seconds, const Pass& pass) {
  if (IsDead) return;
  PendingMoments = 0;
  if (Duration <= 0) LoopIndex = 0;
  while (!IsAtStart() && (seconds > TimeEpsilon || Duration <= 0)) {
    if (Position <= 0 && LoopIndex > 0) {
      --LoopIndex;
      Position = Duration;
      // EnterNextLoop had rewound the items, so they are first moved quietly to the end of the
      // earlier loop, from where they can run back.
      if (IsSequence && Looping != LoopType::Yoyo) PlaceItemsForward(Duration, Pass(Outermost(), Pass::Jumping));
    }
    LoopDone = false;
    const double step = std::min(seconds, Position);
    Position -= step;
    seconds -= step;
    if (Position <= TimeEpsilon) Position = 0;
    PendingMoments = Write | Update;
    if (!RunPending(pass)) return;
  }
  if (seconds <= TimeEpsilon || Waited <= 0) return;
  Waited = std::max(0.0, Waited - seconds);
  HasStarted = false;
}

void TweenRecord::Rewind(bool writes) {
  // Backwards, so that where several items write the same property, the start value of the first
  // one stays.
  for (std::size_t i = Items.size(); i-- > 0;) Items[i].Record->Rewind(writes);
  if (writes && HasStarted && HasBegun && Animation && !IsDead && !IsGone()) Try(*this, [this] { Animation->Reset(); });
  HasStarted = LoopDone = EndsNow = false;
  PendingMoments = 0;
  LoopIndex = 0;
  Position = Waited = ItemsTime = 0;
}

void TweenRecord::Skip() {
  Waited = Delay;
  LoopIndex = Loops - 1;
  Position = Duration;
  HasStarted = LoopDone = true;
  PendingMoments = 0;
}

void TweenRecord::EnterNextLoop() {
  ++LoopIndex;
  Position = 0;
  LoopDone = false;
  // A yoyo loop that runs back begins with its items at their end, so they are not reset.
  if (!IsSequence || (Looping == LoopType::Yoyo && LoopIndex % 2 == 1)) return;
  for (std::size_t i = Items.size(); i-- > 0;) {
    // Only Restart writes the start values; Incremental instead makes the items start from the
    // values they reached.
    Items[i].Record->Rewind(Looping == LoopType::Restart);
    Items[i].Record->StartsFromCurrent = Looping == LoopType::Incremental;
  }
  ItemsTime = 0;
}

float TweenRecord::Part() const {
  const double part = Duration > 0 ? Position / Duration : LoopDone ? 1 : 0;
  return static_cast<float>(Looping == LoopType::Yoyo && LoopIndex % 2 == 1 ? 1 - part : part);
}

bool TweenRecord::Place(const Pass& pass) {
  if (IsGone()) {
    TweenRunner::Current().Kill(*this);
    return false;
  }
  if (IsSequence) {
    const bool runsBack = Looping == LoopType::Yoyo && LoopIndex % 2 == 1;
    // A linear sequence uses its time directly, in double precision. With another ease the result
    // is clamped, so that overshoot cannot place items outside the sequence.
    const double to = Shape.GetName() != Ease::Linear ? Duration * Clamp01(Shape.At(Part()))
                      : runsBack                      ? Duration - Position
                                                      : Position;
    return to >= ItemsTime ? PlaceItemsForward(to, pass) : PlaceItemsBack(to, pass);
  }
  if (!Animation) return true;
  return Try(*this, [this] { Animation->Apply(Part(), Shape, Looping == LoopType::Incremental ? LoopIndex : 0); });
}

void TweenRecord::Add(double at, TweenRecord& item) {
  // An item goes behind those with the same start time, so they advance in the order of adding.
  const auto place =
      std::upper_bound(Items.begin(), Items.end(), at, [](double at, const TweenItem& other) { return at < other.At; });
  Items.insert(place, {at, &item});
  item.Parent = this;
  if (item.TimeScale <= 0) item.TimeScale = 1;
  Duration = std::max(Duration, at + item.Length() / item.TimeScale);
  if (Outermost().IsKept) item.KeepCallbacks();
}

// A long step stops wherever an item begins or ends, so that the order is the same as with many short steps.
bool TweenRecord::PlaceItemsForward(double to, const Pass& pass) {
  for (bool isThere = false; !isThere;) {
    double next = ItemsTime + UntilNextItem();
    isThere = to - next <= TimeEpsilon;
    if (isThere) next = to;
    for (std::size_t i = 0; i < Items.size() && Items[i].At <= next + TimeEpsilon; ++i) {
      TweenRecord& item = *Items[i].Record;
      if (item.IsDead || (item.HasEnded() && !item.PendingMoments)) continue;
      // Converts to the item's own time: at 3, an item that starts at 1 with TimeScale 2 should be
      // at 4, so with 3 elapsed it advances by 1.
      item.Advance(std::max(0.0, (next - Items[i].At) * item.TimeScale - item.Elapsed()), pass);
      if (pass.IsOver()) return false;
    }
    ItemsTime = next;
  }
  return true;
}

bool TweenRecord::PlaceItemsBack(double to, const Pass& pass) {
  for (std::size_t i = Items.size(); i-- > 0;) {
    TweenRecord& item = *Items[i].Record;
    const double at = (to - Items[i].At) * item.TimeScale, back = item.Elapsed() - std::max(0.0, at);
    if (item.IsDead || (!item.HasStarted && item.Waited <= 0)) continue;
    // An item of zero length has nothing to go back by, so passing its start is enough.
    if (back > 0 || (at < 0 && item.Duration <= 0)) item.Retreat(back, pass);
    // Retreat has already written the start value; this only resets the state, so that the item
    // can start again.
    if (at < 0 && !item.IsDead) item.Rewind(false);
    if (pass.IsOver()) return false;
  }
  ItemsTime = to;
  return true;
}

double TweenRecord::UntilNextItem() const {
  double next = Never;
  for (const TweenItem& entry : Items) {
    if (entry.At - ItemsTime >= next) break;
    const TweenRecord& item = *entry.Record;
    if (item.IsDead || (item.HasEnded() && !item.PendingMoments)) continue;
    const double moment = entry.At + (item.Elapsed() + item.UntilNext()) / item.TimeScale;
    next = std::min(next, std::max(0.0, moment - ItemsTime));
  }
  return next;
}

// Checks no limits itself, so seconds must stay below UntilNext.
bool TweenRecord::TrySkipIdleTime(double seconds) {
  if (HasStarted && (LoopDone || Animation || IsSequence || CallbackMask & Update)) return false;
  (HasStarted ? Position : Waited) += seconds;
  return true;
}

double TweenRecord::UntilNext() const {
  if (PendingMoments) return 0;
  if (!HasStarted) return std::max(0.0, Delay - Waited);
  if (LoopDone && IsLastLoop()) return Never;
  const bool showsItems = IsSequence && Shape.GetName() == Ease::Linear;
  if (LoopDone) return showsItems ? 2 * TimeEpsilon : Duration;  // step just into the next loop to reach its items
  const double end = Duration - Position;
  const bool runsBack = Looping == LoopType::Yoyo && LoopIndex % 2 == 1;
  // With an ease or on the way back, item times do not match the sequence's own time, so only the
  // loop's end is given.
  return showsItems && !runsBack ? std::min(end, UntilNextItem()) : end;
}

}  // namespace Engine
