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

// A tween whose getter or setter fails ends, or it would fail again in every frame.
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

void TweenRecord::Tell(TweenMoment moment) {
  if (!(Listens & BitOf(moment))) return;
  for (TweenCallback* callback = Callbacks; callback; callback = callback->Next) {
    if (callback->When != moment) continue;
    Guarded([callback] { callback->Do(); });
    return;
  }
}

void TweenRecord::KeepCallbacks() {
  for (TweenCallback* callback = Callbacks; callback; callback = callback->Next) callback->Do.MakeLasting();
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
  const bool isFirst = !std::exchange(HasBegun, true), goesOn = std::exchange(GoesOn, false);
  if (goesOn)
    for (const TweenItem& item : Items) item.Record->GoesOn = true;
  if (!Does || (!isFirst && !goesOn)) return true;
  return Try(*this, [&] { isFirst ? Does->Begin() : Does->GoOn(); });
}

void TweenRecord::Advance(double seconds, const Pass& pass) {
  if (IsDead || !Settle(pass)) return;
  if (!HasStarted && Waited < Delay) {
    const double step = std::min(seconds, Delay - Waited);
    Waited += step;
    seconds -= step;
    if (Delay - Waited > SameMoment) return;
    Waited = Delay;
  }
  if (!HasStarted) {
    if (!Begin()) return;
    HasStarted = true;
    Owes |= IsSequence ? Start | Write : Start;  // what stands at the beginning of a sequence begins with it
    if (!Settle(pass)) return;
  }
  for (bool isFirst = true;; isFirst = false) {
    if (RoundDone) {
      if (IsLastRound() || (Duration > 0 && seconds <= SameMoment)) return;
      if (Duration <= 0 && Loops < 0 && !isFirst) return;  // endless loops of no length: one in each step
      EnterNextRound();
    }
    const double step = std::min(seconds, Duration - Position);
    if (step <= 0 && Duration > 0) return;
    Position += step;
    seconds -= step;
    if (Duration - Position <= SameMoment) {
      Position = Duration;
      RoundDone = true;
    }
    int reached = Write | Update;
    if (RoundDone) reached |= HasEnded() ? Call | Step | Complete : Call | Step;
    Owes |= reached & (Listens | Write);
    if (!Settle(pass)) return;
  }
}

// What is owed is noted before it is done: a callback that completes the tween finds the rest, and runs it in order.
bool TweenRecord::Settle(const Pass& pass) {
  while (Owes) {
    const int next = Owes & -Owes;  // the earliest
    if (next == Write) {
      if (!Place(pass)) return false;
      Owes &= ~Write;
      continue;
    }
    Owes &= ~next;
    if (pass.IsQuiet()) continue;
    Tell(static_cast<TweenMoment>(std::countr_zero(static_cast<unsigned>(next))));
    if (IsDead || pass.IsOver()) return false;
  }
  return true;
}

void TweenRecord::Retreat(double seconds, const Pass& pass) {
  if (IsDead) return;
  Owes = 0;
  if (Duration <= 0) Round = 0;
  while (!IsAtStart() && (seconds > SameMoment || Duration <= 0)) {
    if (Position <= 0 && Round > 0) {
      --Round;
      Position = Duration;
      if (IsSequence && Looping != LoopType::Yoyo) PlaceItemsForward(Duration, Pass(Outermost(), Pass::Jumping));
    }
    RoundDone = false;
    const double step = std::min(seconds, Position);
    Position -= step;
    seconds -= step;
    if (Position <= SameMoment) Position = 0;
    Owes = Write | Update;
    if (!Settle(pass)) return;
  }
  if (seconds <= SameMoment || Waited <= 0) return;
  Waited = std::max(0.0, Waited - seconds);
  HasStarted = false;
}

void TweenRecord::Rewind(bool writes) {
  for (std::size_t i = Items.size(); i-- > 0;) Items[i].Record->Rewind(writes);
  if (writes && HasStarted && HasBegun && Does && !IsDead && !IsGone()) Try(*this, [this] { Does->Reset(); });
  HasStarted = RoundDone = EndsNow = false;
  Owes = 0;
  Round = 0;
  Position = Waited = Inner = 0;
}

void TweenRecord::Skip() {
  Waited = Delay;
  Round = Loops - 1;
  Position = Duration;
  HasStarted = RoundDone = true;
  Owes = 0;
}

void TweenRecord::EnterNextRound() {
  ++Round;
  Position = 0;
  RoundDone = false;
  if (!IsSequence || (Looping == LoopType::Yoyo && Round % 2 == 1)) return;
  for (std::size_t i = Items.size(); i-- > 0;) {
    Items[i].Record->Rewind(Looping == LoopType::Restart);
    Items[i].Record->GoesOn = Looping == LoopType::Incremental;
  }
  Inner = 0;
}

float TweenRecord::Part() const {
  const double part = Duration > 0 ? Position / Duration : RoundDone ? 1 : 0;
  return static_cast<float>(Looping == LoopType::Yoyo && Round % 2 == 1 ? 1 - part : part);
}

bool TweenRecord::Place(const Pass& pass) {
  if (IsGone()) {
    TweenRunner::Current().Kill(*this);
    return false;
  }
  if (IsSequence) {
    const bool runsBack = Looping == LoopType::Yoyo && Round % 2 == 1;
    const double to = Shape.GetName() != Ease::Linear ? Duration * Clamp01(Shape.At(Part()))
                      : runsBack                      ? Duration - Position
                                                      : Position;
    return to >= Inner ? PlaceItemsForward(to, pass) : PlaceItemsBack(to, pass);
  }
  if (!Does) return true;
  return Try(*this, [this] { Does->Apply(Part(), Shape, Looping == LoopType::Incremental ? Round : 0); });
}

void TweenRecord::Add(double at, TweenRecord& item) {
  const auto place =
      std::upper_bound(Items.begin(), Items.end(), at, [](double at, const TweenItem& other) { return at < other.At; });
  Items.insert(place, {at, &item});
  item.Parent = this;
  if (item.TimeScale <= 0) item.TimeScale = 1;
  Duration = std::max(Duration, at + item.Length() / item.TimeScale);
  if (Outermost().IsKept) item.KeepCallbacks();
}

// A long step halts wherever an item begins or ends, so that all runs in the same order as in many short ones.
bool TweenRecord::PlaceItemsForward(double to, const Pass& pass) {
  for (bool isThere = false; !isThere;) {
    double next = Inner + UntilNextItem();
    isThere = to - next <= SameMoment;
    if (isThere) next = to;
    for (std::size_t i = 0; i < Items.size() && Items[i].At <= next + SameMoment; ++i) {
      TweenRecord& item = *Items[i].Record;
      if (item.IsDead || (item.HasEnded() && !item.Owes)) continue;
      item.Advance(std::max(0.0, (next - Items[i].At) * item.TimeScale - item.Elapsed()), pass);
      if (pass.IsOver()) return false;
    }
    Inner = next;
  }
  return true;
}

bool TweenRecord::PlaceItemsBack(double to, const Pass& pass) {
  for (std::size_t i = Items.size(); i-- > 0;) {
    TweenRecord& item = *Items[i].Record;
    const double at = (to - Items[i].At) * item.TimeScale, back = item.Elapsed() - std::max(0.0, at);
    if (item.IsDead || (!item.HasStarted && item.Waited <= 0)) continue;
    if (back > 0 || (at < 0 && item.Duration <= 0)) item.Retreat(back, pass);
    if (at < 0 && !item.IsDead) item.Rewind(false);
    if (pass.IsOver()) return false;
  }
  Inner = to;
  return true;
}

double TweenRecord::UntilNextItem() const {
  double next = Never;
  for (const TweenItem& entry : Items) {
    if (entry.At - Inner >= next) break;
    const TweenRecord& item = *entry.Record;
    if (item.IsDead || (item.HasEnded() && !item.Owes)) continue;
    const double moment = entry.At + (item.Elapsed() + item.UntilNext()) / item.TimeScale;
    next = std::min(next, std::max(0.0, moment - Inner));
  }
  return next;
}

bool TweenRecord::Sleep(double seconds) {
  if (HasStarted && (RoundDone || Does || IsSequence || Listens & Update)) return false;
  (HasStarted ? Position : Waited) += seconds;
  return true;
}

double TweenRecord::UntilNext() const {
  if (Owes) return 0;
  if (!HasStarted) return std::max(0.0, Delay - Waited);
  if (RoundDone && IsLastRound()) return Never;
  const bool showsItems = IsSequence && Shape.GetName() == Ease::Linear;
  if (RoundDone) return showsItems ? 2 * SameMoment : Duration;  // just into the next round, where its items are seen
  const double end = Duration - Position;
  const bool runsBack = Looping == LoopType::Yoyo && Round % 2 == 1;
  return showsItems && !runsBack ? std::min(end, UntilNextItem()) : end;
}

}  // namespace Engine
