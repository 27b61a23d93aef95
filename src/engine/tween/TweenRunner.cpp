/*
 * Manages the life of tweens: hands out pooled records, carries out commands on them and takes
 * them back. Kill only marks a record and queues it; Sweep later unlinks the queued records and
 * returns them to their pool, because a pass or callback may still be using them. Seeking or
 * killing a tween raises its Changes, which ends a pass in progress. Play, Pause, Restart, Rewind
 * and GoTo ignore an item of a sequence, whose time its parent drives.
 */
#include "engine/tween/TweenRunner.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace Engine {

namespace {
using Pass = TweenRecord::Pass;

// A pool whose blocks are never freed, because a stale handle may read its record at any time.
template <class T>
class Pool {
 public:
  T& Take() {
    if (_free.empty()) {
      constexpr std::size_t block = 64;
      T* made = _blocks.emplace_back(std::make_unique<T[]>(block)).get();
      // Leaves room for every item made so far, so that Return never has to allocate.
      _free.reserve(_blocks.size() * block);
      for (std::size_t i = block; i-- > 0;) _free.push_back(made + i);
    }
    T* taken = _free.back();
    _free.pop_back();
    return *taken;
  }
  void Return(T& item) { _free.push_back(&item); }

 private:
  std::vector<std::unique_ptr<T[]>> _blocks;
  std::vector<T*> _free;
};

// Sequences have a separate pool, so that their item vectors keep their capacity.
Pool<TweenRecord>& Records(bool isSequence) {
  // Never deleted, so that handles in static objects can still read records at exit.
  static auto* pools = new Pool<TweenRecord>[2];
  return pools[isSequence];
}
Pool<TweenCallback>& Callbacks() {
  static auto* pool = new Pool<TweenCallback>;
  return *pool;
}
}  // namespace

TweenRunner::TweenRunner(Loop& loop) : Service(loop) { loop.In(Phase::Tweens).Add(this, &TweenRunner::Step); }

TweenRunner::~TweenRunner() {
  const auto end = [this](const auto& self, TweenRecord& tween) -> void {
    for (const TweenItem& item : tween.Items) self(self, *item.Record);
    // Fires no Kill callbacks. An item can be in _tweens as well as under its sequence until the
    // next Sweep, and the exchange keeps it from being queued and freed twice.
    if (!std::exchange(tween.IsDead, true)) ++tween.Generation, _dead.push_back(&tween);
  };
  for (TweenRecord* tween : _tweens) end(end, *tween);
  _hasGaps = true;
  Sweep();
}

TweenRecord& TweenRunner::New(double seconds, bool isSequence) {
  TweenRecord& tween = Records(isSequence).Take();
  tween.IsSequence = isSequence;
  // Lengths up to 0.0001 count as zero, because TimeEpsilon would blur them: 0.00005 becomes 0.
  tween.Duration = seconds > 10 * TimeEpsilon ? seconds : 0;
  tween.FirstStep = _isStepping ? _step + 1 : 0;
  _tweens.push_back(&tween);
  return tween;
}

void TweenRunner::Set(TweenRecord& tween, TweenMoment moment, Action<> action) {
  if (tween.Outermost().IsKept) action.MakePersistent();
  // The replaced callback may be running, so it is freed later.
  for (TweenCallback** at = &tween.Callbacks; *at; at = &(*at)->Next) {
    if ((*at)->When != moment) continue;
    _replaced.push_back(*at);
    *at = (*at)->Next;
    break;
  }
  const int bit = BitOf(moment);
  tween.CallbackMask = static_cast<std::uint8_t>(action ? tween.CallbackMask | bit : tween.CallbackMask & ~bit);
  if (!action) return;
  TweenCallback& callback = Callbacks().Take();
  callback.When = moment;
  callback.Do = std::move(action);
  callback.Next = tween.Callbacks;
  tween.Callbacks = &callback;
}

void TweenRunner::Add(TweenRecord& sequence, double at, TweenRecord& item) {
  // Also refuses a sequence as a part of itself, at whatever depth, which would make the recursion
  // endless.
  if (!sequence.IsSequence || item.Parent || &sequence.Outermost() == &item) {
    Log::Error("A tween cannot become a part of this sequence");
    return;
  }
  if (item.Loops < 0) {
    Log::Warning("An endless tween runs once as a part of a sequence");
    item.Loops = 1;
  }
  item.Rewind();
  sequence.Add(at, item);
  // Makes Sweep drop the item from _tweens, since its sequence advances it from now on.
  _hasGaps = true;
}

void TweenRunner::SetPlaying(TweenRecord& tween, bool playing) {
  if (tween.IsPlaying == playing) return;
  tween.IsPlaying = playing;
  if (playing)
    tween.FirstStep = _isStepping ? _step + 1 : 0;
  else if (tween.HasBegun)  // pausing a tween that never ran fires no callback
    tween.Notify(TweenMoment::Pause);
}

void TweenRunner::Play(TweenRecord& tween, bool backward) {
  if (tween.Parent) return;
  if (tween.IsBackward != backward) ++tween.Changes;
  tween.IsBackward = backward;
  // A tween already at the end it would run to stays as it is, unless moments are still pending,
  // such as the Complete that GoTo leaves.
  const bool isThere = backward ? tween.IsAtStart() : tween.HasEnded() && !tween.PendingMoments;
  if (!isThere) SetPlaying(tween, true);
}

void TweenRunner::Pause(TweenRecord& tween) {
  if (!tween.Parent) SetPlaying(tween, false);
}

void TweenRunner::Restart(TweenRecord& tween) {
  if (tween.Parent) return;
  ++tween.Changes;
  tween.Rewind();
  // IsPlaying is cleared first, so that SetPlaying does not return early and sets FirstStep anew.
  tween.IsBackward = tween.IsPlaying = false;
  SetPlaying(tween, true);
}

void TweenRunner::Rewind(TweenRecord& tween) {
  if (tween.Parent) return;
  ++tween.Changes;
  tween.Rewind();
  tween.IsBackward = false;
  SetPlaying(tween, false);
}

void TweenRunner::GoTo(TweenRecord& tween, double seconds) {
  if (tween.Parent) return;
  ++tween.Changes;
  tween.PendingMoments = 0;
  // Made after Changes was raised, or the pass would be over at once.
  const Pass pass(tween, Pass::Jumping);
  // With a Delay of 1 and a single loop of 2, GoTo(5) gives 6, which is clamped to 3.
  const double to = std::clamp(tween.Delay + seconds, tween.Delay, tween.Length());
  if (to >= tween.Elapsed())
    tween.Advance(to - tween.Elapsed(), pass);
  else
    tween.Retreat(tween.Elapsed() - to, pass);
  if (!tween.IsDead && tween.HasEnded())
    tween.PendingMoments = BitOf(TweenMoment::Complete);  // fires when it plays again
}

void TweenRunner::Complete(TweenRecord& tween) {
  if (tween.IsDead || (tween.HasEnded() && !tween.PendingMoments)) return;
  TweenRecord& root = tween.Outermost();
  if (!tween.Parent) {
    ++tween.Changes;  // aborts any pass in progress
    tween.IsBackward = false;
  }
  if (tween.Loops < 0) {
    tween.EndsNow = true;
    // The loop it rests in has become the last one without reaching Complete, and Advance would
    // return without adding that moment.
    if (tween.LoopDone) tween.PendingMoments |= BitOf(TweenMoment::Complete);
  }
  const Pass pass(root, Pass::Completing);
  tween.Advance(Never, pass);
  if (!tween.Parent) Finish(tween, pass);
}

void TweenRunner::Kill(TweenRecord& tween) {
  if (tween.IsDead) return;
  // Marked before any callback runs, so that a Kill from inside one returns at once. The items go
  // first, so their Kill callbacks fire before the sequence's own.
  tween.IsDead = true;
  tween.IsPlaying = false;
  ++tween.Generation;
  ++tween.Changes;
  for (std::size_t i = 0; i < tween.Items.size(); ++i) Kill(*tween.Items[i].Record);
  tween.Notify(TweenMoment::Kill);
  _dead.push_back(&tween);
  _hasGaps = true;
}

void TweenRunner::Sweep() {
  if (!std::exchange(_hasGaps, false) && _replaced.empty()) return;
  // Must come before Free, which resets the IsDead and Parent that are read here.
  std::erase_if(_tweens, [](const TweenRecord* tween) { return tween->IsDead || tween->Parent; });
  for (TweenRecord* tween : _dead) {
    if (!tween->Parent || tween->Parent->IsDead) continue;
    tween->Parent->LostItem = true;
    std::erase_if(tween->Parent->Items, [tween](const TweenItem& item) { return item.Record == tween; });
  }
  // By index, because destroying an action can run code that appends to the list.
  for (std::size_t i = 0; i < _dead.size(); ++i) Free(*_dead[i]);
  _dead.clear();
  for (std::size_t i = 0; i < _replaced.size(); ++i) {
    _replaced[i]->Do = {};
    Callbacks().Return(*_replaced[i]);
  }
  _replaced.clear();
}

void TweenRunner::Free(TweenRecord& tween) {
  while (tween.Callbacks) {
    TweenCallback& callback = *tween.Callbacks;
    tween.Callbacks = callback.Next;
    callback.Do = {};
    Callbacks().Return(callback);
  }
  tween.Animation.Clear();
  tween.Items.clear();
  const bool wasSequence = tween.IsSequence;
  // Generation and Changes lie outside TweenState and survive, so old handles still see a
  // different Generation.
  static_cast<TweenState&>(tween) = {};
  Records(wasSequence).Return(tween);
}

// The items of a matching sequence are not visited separately. Each piece that leaves the board searches all tweens for
// its own, so the many items without any of their own are passed without a call.
template <class F>
void TweenRunner::Visit(TweenRecord& tween, const TweenKey& which, F& found) {
  const auto matches = [&which](const TweenRecord& one) { return one.Target == which || one.Id == which; };
  if (tween.IsDead) return;
  if (which.IsAll() || matches(tween)) return found(tween);
  for (const TweenItem& item : tween.Items)
    if (matches(*item.Record) || !item.Record->Items.empty()) Visit(*item.Record, which, found);
}

std::vector<Tween> TweenRunner::Find(const TweenKey& which) const {
  std::vector<Tween> found;
  if (!which) return found;
  const auto add = [&](TweenRecord& tween) { found.emplace_back(tween); };
  // An item not yet swept from the list is found through its sequence instead.
  for (TweenRecord* tween : _tweens)
    if (!tween->Parent) Visit(*tween, which, add);
  return found;
}

bool TweenRunner::HasAny(const TweenKey& which, bool playing) const {
  if (!which) return false;
  bool has = false;
  const auto look = [&](TweenRecord& tween) { has = has || !playing || Tween(tween).IsPlaying(); };
  for (std::size_t i = 0; i < _tweens.size() && !has; ++i)
    if (!_tweens[i]->Parent) Visit(*_tweens[i], which, look);
  return has;
}

}  // namespace Engine
