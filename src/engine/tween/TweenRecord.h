#pragma once
#include <limits>
#include <vector>

#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"

namespace Engine {

// Times closer than this are the same moment: frames add up to a second with a small error.
inline constexpr double SameMoment = 1e-5;
inline constexpr double Never = std::numeric_limits<double>::infinity();

struct TweenCallback {
  TweenMoment When;
  Action<> Do;
  TweenCallback* Next = nullptr;
};

struct TweenItem {
  double At = 0;
  TweenRecord* Record = nullptr;
};

// How far a tween is and how it was set; all of it starts afresh with each use of a record. What every step reads comes
// first and together.
struct TweenState {
  std::uint8_t Owes = 0;     // the moments that are reached and not yet served, as bits
  std::uint8_t Listens = 0;  // those that have a callback
  LoopType Looping = LoopType::Restart;
  bool IsPlaying = true, IsBackward = false, IsDead = false, IsKept = false, IsUnscaled = false, IsSequence = false;
  bool HasBegun = false;    // the start value is taken
  bool HasStarted = false;  // in this run, after the delay
  bool GoesOn = false;      // the next run begins from the value that it finds
  bool RoundDone = false;
  bool EndsNow = false;  // an endless one that is being completed
  int Loops = 1, Round = 0;
  float TimeScale = 1;
  std::uint32_t FirstStep = 0;  // the first step that moves it
  double Position = 0, Duration = 0;
  double Left = 0;  // of the frame that is being stepped
  double Waited = 0;

  TweenKey Target, Bound;
  double Delay = 0;
  TweenRecord* Parent = nullptr;

  Ease Shape;
  TweenKey Id;
  TweenCallback* Callbacks = nullptr;
  double Inner = 0;   // of a sequence: where its items stand
  double JoinAt = 0;  // and when the one appended last begins
  bool LostItem = false;
};

constexpr std::uint8_t BitOf(TweenMoment moment) { return static_cast<std::uint8_t>(1 << static_cast<int>(moment)); }

// All that is known of one tween. Records are reused but never freed, so that a handle can always look.
class alignas(64) TweenRecord : public TweenState {
 public:
  // A pass over a tween and its items. It is over when a callback kills, moves or pauses the tween meanwhile.
  struct Pass {
    enum Kind : std::uint8_t { Playing, Completing, Jumping };
    Pass(TweenRecord& root, Kind kind) : Root(root), Changes(root.Changes), What(kind) {}
    bool IsOver() const { return Root.Changes != Changes || (What == Playing && !Root.IsPlaying); }
    bool IsQuiet() const { return What == Jumping; }
    TweenRecord& Root;
    std::uint32_t Changes;
    Kind What;
  };

  // Moves through its own time, delay included, and runs what lies on the way.
  void Advance(double seconds, const Pass& pass);
  void Retreat(double seconds, const Pass& pass);
  // Back before its beginning, without callbacks.
  void Rewind(bool writes = true);
  // Ends a part of a sequence for this run only.
  void Skip();
  // Seconds to the next moment at which something begins or ends.
  double UntilNext() const;
  // Lets time pass in which nothing is to be done; false when there is something.
  bool Sleep(double seconds);

  double Elapsed() const { return Waited + Round * Duration + Position; }
  double Length() const { return Loops < 0 ? Never : Delay + Duration * Loops; }
  bool IsLastRound() const { return EndsNow || (Loops >= 0 && Round + 1 >= Loops); }
  bool HasEnded() const { return RoundDone && IsLastRound(); }
  bool IsAtStart() const { return Round == 0 && Position <= 0 && !RoundDone; }
  // What it belongs to is no more. A running sequence goes on without its items, as others may wait for its end.
  bool IsGone() const {
    return Target.IsGone() || Bound.IsGone() || (IsSequence && !IsPlaying && !Parent && HasOnlyLostItems());
  }
  TweenRecord& Outermost() { return Parent ? Parent->Outermost() : *this; }

  void Add(double at, TweenRecord& item);
  void Tell(TweenMoment moment);
  void KeepCallbacks();  // those of a kept tween outlast the pooling of their owner

  std::uint64_t Generation = 1;  // differs for each use of the record
  std::uint32_t Changes = 0;
  MotionBox Does;
  std::vector<TweenItem> Items;  // by their times

 private:
  bool HasOnlyLostItems() const;
  void FindTargets(bool& anyLives, bool& anyGone) const;
  bool Settle(const Pass& pass);
  bool Begin();
  bool Place(const Pass& pass);
  bool PlaceItemsForward(double to, const Pass& pass);
  bool PlaceItemsBack(double to, const Pass& pass);
  void EnterNextRound();
  float Part() const;
  double UntilNextItem() const;
};

}  // namespace Engine
