#pragma once
#include <vector>

#include "engine/frame/Loop.h"
#include "engine/tween/TweenRecord.h"

namespace Engine {

// Owns the tweens of a game loop and steps them every frame.
class TweenRunner : public Service {
 public:
  explicit TweenRunner(Loop& loop);
  ~TweenRunner() override;
  static TweenRunner& Current() { return Loop::Of<TweenRunner>(); }

  TweenRecord& New(double seconds, bool isSequence = false);
  void Set(TweenRecord& tween, TweenMoment moment, Action<> action);
  void Add(TweenRecord& sequence, double at, TweenRecord& item);

  void Play(TweenRecord& tween, bool backward);
  void Pause(TweenRecord& tween);
  void Restart(TweenRecord& tween);
  void Rewind(TweenRecord& tween);
  void GoTo(TweenRecord& tween, double seconds);
  void Complete(TweenRecord& tween);
  void Kill(TweenRecord& tween);

  // Returns the matching tweens in creation order.
  std::vector<Tween> Find(const TweenKey& which) const;
  bool HasAny(const TweenKey& which, bool playing) const;

 private:
  struct Due {
    std::int64_t Moment;  // time in the frame, rounded; ties go by creation order
    std::size_t Index;
    double After;
    bool operator<(const Due& b) const { return Moment != b.Moment ? Moment > b.Moment : Index > b.Index; }
  };

  template <class F>
  static void Visit(TweenRecord& tween, const TweenKey& which, F& found);
  void Step();
  void AddDue(std::size_t index, double after);
  void RunDue();
  void RunNext(std::size_t index, double after);
  void Run(TweenRecord& tween, double seconds);
  bool IsStepped(const TweenRecord& tween) const {
    return tween.IsPlaying && tween.FirstStep <= _step && tween.TimeScale > 0 && !tween.Parent;
  }
  void Finish(TweenRecord& tween, const TweenRecord::Pass& pass);
  void SetPlaying(TweenRecord& tween, bool playing);
  void Sweep();
  void Free(TweenRecord& tween);

  std::vector<TweenRecord*> _tweens;  // in creation order, without the items of sequences
  std::vector<TweenRecord*> _dead;
  std::vector<TweenCallback*> _replaced;
  std::vector<std::size_t> _now;  // tweens that are due at the start of the frame
  std::vector<Due> _due;          // tweens that are due later in the frame
  std::uint32_t _step = 0;
  bool _isStepping = false, _hasGaps = false;
};

}  // namespace Engine
