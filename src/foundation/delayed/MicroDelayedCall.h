#pragma once
#include <vector>

#include "foundation/Names.h"

// The game's timers. Each fires a callback after a delay, in an order that does not depend on the frame rate.
class MicroDelayedCall {
 public:
  static constexpr int NoGroup = -1;

  // Returns the call's id. With `fireCallBackWhenGroupIdKill` it also fires when its group is finished early.
  static int DelayedCall(float duration, Action<> callBack, bool ignoreTimeScale = false, int groupId = NoGroup,
                         bool fireCallBackWhenGroupIdKill = false);

  // Advances all calls by this frame's time and fires those that are due.
  static void Run();

  static void Kill(int delayedCallDataId, bool withCallBacks = false);
  static void KillAll(bool withCallBacks);
  // Ends all calls of a group immediately, including those that their callbacks add.
  static void FinishGroupInstantly(int groupId);

  static void Initialize();
  static void ResetStaticVariables();

 private:
  struct DelayCallData {
    int UniqueId = 0;
    int GroupId = NoGroup;
    std::int64_t CalledFrameNumber = 0;
    float Duration = 0;
    bool FireCallBackWhenGroupIdKill = false;
    Action<> CallBack;
  };
  // The part of a call that is read every frame. It is stored separately, so that thousands of calls stay cheap.
  struct Clock {
    int UniqueId = 0;  // 0 marks an empty slot
    float PassedTime = 0;
    float Duration = 0;
    bool IgnoreTimeScale = false;
  };
  struct Waiting {
    Clock Progress;
    DelayCallData Data;
  };

  static void Add(Waiting call);
  static void Advance();
  static void SortFinished();
  static DelayCallData Take(std::size_t slot);
  template <class Belongs, class Fires>
  static void Finish(Belongs belongs, Fires fires);

  static constexpr std::size_t InitialSize = 256;
  static inline std::vector<Clock> _clocks;
  static inline std::vector<DelayCallData> _delayCallDatas;  // parallel to _clocks
  static inline std::vector<Waiting> WaitQueue;              // scheduled while a run is in progress
  static inline std::vector<DelayCallData> FinishedDelayCall;
  static inline int _uniqueDelayedCallId = 1;
  static inline int _resets = 0;
  static inline bool _running = false;
};
