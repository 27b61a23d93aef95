#pragma once
#include <limits>
#include <vector>

#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"

namespace Engine {

// Times closer than this count as equal, because summed frame times have rounding errors.
inline constexpr double TimeEpsilon = 1e-5;
inline constexpr double Never = std::numeric_limits<double>::infinity();

// A node in a tween's linked list of callbacks.
struct TweenCallback {
  TweenMoment When;
  Action<> Do;
  TweenCallback* Next = nullptr;
};

// A tween inside a sequence, with its start time.
struct TweenItem {
  double At = 0;
  TweenRecord* Record = nullptr;
};

// A tween's settings and progress, which are reset when its record is reused. The fields that every step reads come
// first, for cache locality.
struct TweenState {
  std::uint8_t PendingMoments = 0;  // bit mask of the moments that were reached but not yet handled
  std::uint8_t CallbackMask = 0;    // bit mask of the moments that have a callback
  LoopType Looping = LoopType::Restart;
  bool IsPlaying = true, IsBackward = false, IsDead = false, IsKept = false, IsUnscaled = false, IsSequence = false;
  bool HasBegun = false;           // the start value has been captured
  bool HasStarted = false;         // in this run, after the delay
  bool StartsFromCurrent = false;  // the next run starts from the current value
  bool LoopDone = false;
  bool EndsNow = false;  // an endless tween is being completed
  int Loops = 1, LoopIndex = 0;
  float TimeScale = 1;
  std::uint32_t FirstStep = 0;  // the first step in which it advances
  double Position = 0, Duration = 0;
  double Left = 0;  // the time left in the current frame
  double Waited = 0;

  TweenKey Target, Bound;
  double Delay = 0;
  TweenRecord* Parent = nullptr;

  Ease Shape;
  TweenKey Id;
  TweenCallback* Callbacks = nullptr;
  double ItemsTime = 0;  // sequences: the time to which the items have been advanced
  double JoinAt = 0;     // sequences: the start time of the last appended item
  bool LostItem = false;
};

constexpr std::uint8_t BitOf(TweenMoment moment) { return static_cast<std::uint8_t>(1 << static_cast<int>(moment)); }

// The data behind a Tween handle. Records are reused but never freed, so a stale handle can safely check its record.
class alignas(64) TweenRecord : public TweenState {
 public:
  // One update of a tween and its items. It is aborted when a callback kills, seeks or pauses the tween.
  struct Pass {
    enum Kind : std::uint8_t { Playing, Completing, Jumping };
    Pass(TweenRecord& root, Kind kind) : Root(root), Changes(root.Changes), What(kind) {}
    bool IsOver() const { return Root.Changes != Changes || (What == Playing && !Root.IsPlaying); }
    bool IsQuiet() const { return What == Jumping; }
    TweenRecord& Root;
    std::uint32_t Changes;
    Kind What;
  };

  // These move the tween's time forward or back, delay included, and fire the callbacks that are passed.
  void Advance(double seconds, const Pass& pass);
  void Retreat(double seconds, const Pass& pass);
  // Resets to before the start, without callbacks.
  void Rewind(bool writes = true);
  // Ends an item of a sequence for this run only.
  void Skip();
  // Seconds to the next moment at which something begins or ends.
  double UntilNext() const;
  // Advances the time if nothing has to be written or called meanwhile. Returns false otherwise.
  bool TrySkipIdleTime(double seconds);

  double Elapsed() const { return Waited + LoopIndex * Duration + Position; }
  double Length() const { return Loops < 0 ? Never : Delay + Duration * Loops; }
  bool IsLastLoop() const { return EndsNow || (Loops >= 0 && LoopIndex + 1 >= Loops); }
  bool HasEnded() const { return LoopDone && IsLastLoop(); }
  bool IsAtStart() const { return LoopIndex == 0 && Position <= 0 && !LoopDone; }
  // Whether its target or bound object was destroyed. A playing sequence continues without its items, because other
  // code may be waiting for its end.
  bool IsGone() const {
    return Target.IsGone() || Bound.IsGone() || (IsSequence && !IsPlaying && !Parent && HasOnlyLostItems());
  }
  TweenRecord& Outermost() { return Parent ? Parent->Outermost() : *this; }

  void Add(double at, TweenRecord& item);
  void Notify(TweenMoment moment);
  void KeepCallbacks();  // makes the callbacks survive their owner's return to a pool

  std::uint64_t Generation = 1;  // differs for each use of the record
  std::uint32_t Changes = 0;
  MotionBox Animation;
  std::vector<TweenItem> Items;  // sorted by start time

 private:
  bool HasOnlyLostItems() const;
  void FindTargets(bool& anyLives, bool& anyGone) const;
  bool RunPending(const Pass& pass);
  bool Begin();
  bool Place(const Pass& pass);
  bool PlaceItemsForward(double to, const Pass& pass);
  bool PlaceItemsBack(double to, const Pass& pass);
  void EnterNextLoop();
  float Part() const;
  double UntilNextItem() const;
};

}  // namespace Engine
