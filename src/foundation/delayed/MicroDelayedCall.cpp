/*
 * Keeps timers in two parallel vectors and fires their callbacks once they are due. DelayedCall
 * puts a new timer into the vectors, or into WaitQueue while Run is in progress. Run ages the
 * clocks, takes out the finished calls, sorts them and only then calls back, so no callback sees
 * the vectors half compacted. Kill and Finish end calls early by emptying their slots, which the
 * next Advance fills or cuts off. A change in _resets tells a loop on the stack that a callback
 * has wiped the state.
 */
#include "foundation/delayed/MicroDelayedCall.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "foundation/managers/StaticReset.h"

namespace {
constexpr float DurationTolerance = 0.0001f;
constexpr int MaxRounds = 100;
// With a duration of 100, a clock that reaches 64 goes back to 0 and its duration to 36, so the
// time left is the same. DelayCallData keeps the full 100 for sorting.
constexpr float ClockStep = 64;  // seconds
}  // namespace

int MicroDelayedCall::DelayedCall(float duration, Action<> callBack, bool ignoreTimeScale, int groupId,
                                  bool fireCallBackWhenGroupIdKill) {
  const int id = ++_uniqueDelayedCallId;
  Waiting call{{id, 0, duration, ignoreTimeScale},
               {id, groupId, Time::Frame(), duration, fireCallBackWhenGroupIdKill, std::move(callBack)}};
  // A call with zero delay that a due callback schedules still waits for the next Run, because
  // this run's Advance is over.
  if (_running)
    WaitQueue.push_back(std::move(call));
  else
    Add(std::move(call));
  return id;
}

void MicroDelayedCall::Add(Waiting call) {
  // The capacity is zero before the first call and again after ResetStaticVariables, which
  // replaces the vectors.
  if (_clocks.capacity() == 0) Initialize();
  if (_clocks.size() == _clocks.capacity()) {
    const std::size_t size = 2 * _clocks.size();
    _clocks.reserve(size);
    _delayCallDatas.reserve(size);
    Log::Info("MicroDelayCall Capacity is increased to : {0}", size);
  }
  _clocks.push_back(call.Progress);
  _delayCallDatas.push_back(std::move(call.Data));
}

void MicroDelayedCall::Run() {
  _running = true;
  Advance();
  SortFinished();

  // The calls move to a local vector, so that a reset inside a callback cannot destroy the
  // callback that is running. Handing the vector back below keeps its capacity for the next frame.
  std::vector<DelayCallData> due = std::move(FinishedDelayCall);
  const int resets = _resets;
  for (const DelayCallData& call : due) {
    Engine::Guarded([&] { call.CallBack(); });
    if (resets != _resets) return;  // a callback reset everything; drop the remaining calls
  }
  due.clear();
  FinishedDelayCall = std::move(due);

  _running = false;
  for (Waiting& call : WaitQueue) Add(std::move(call));
  WaitQueue.clear();
}

// Advances every call once, and fills the slots that become empty with calls from the end.
void MicroDelayedCall::Advance() {
  const float scaled = Time::Delta();
  const float unscaled = Time::UnscaledDelta();
  // Ages the clock as a side effect, so it must run just once per slot and frame.
  const auto isPending = [&](std::size_t slot) {
    Clock& clock = _clocks[slot];
    if (clock.UniqueId == 0) return false;
    clock.PassedTime += clock.IgnoreTimeScale ? unscaled : scaled;
    // A float of some days would not grow by the length of a frame.
    if (clock.PassedTime >= ClockStep) clock.PassedTime -= ClockStep, clock.Duration -= ClockStep;
    if (clock.PassedTime < clock.Duration) return true;
    FinishedDelayCall.push_back(Take(slot));
    return false;
  };

  std::size_t end = _clocks.size();
  // With A pending, B due, C pending and D due, B leaves slot 1, D is taken from the end, C moves
  // into slot 1 and two slots remain.
  for (std::size_t slot = 0; slot < end; ++slot) {
    if (isPending(slot)) continue;
    while (--end > slot && !isPending(end)) {
    }
    if (end == slot) break;
    _clocks[slot] = _clocks[end];
    _delayCallDatas[slot] = std::move(_delayCallDatas[end]);
  }
  _clocks.resize(end);
  _delayCallDatas.resize(end);
}

// By the frame that scheduled them, then by duration, then by id; durations that are nearly equal count as equal.
void MicroDelayedCall::SortFinished() {
  const auto byId = [](const DelayCallData& a, const DelayCallData& b) { return a.UniqueId < b.UniqueId; };
  std::sort(FinishedDelayCall.begin(), FinishedDelayCall.end(), [&](const DelayCallData& a, const DelayCallData& b) {
    if (a.CalledFrameNumber != b.CalledFrameNumber) return a.CalledFrameNumber < b.CalledFrameNumber;
    return a.Duration != b.Duration ? a.Duration < b.Duration : byId(a, b);
  });
  // Being nearly equal is not transitive, so it cannot be part of the comparison for std::sort.
  // Instead, runs are cut from the exact order and sorted again: duration 1.0 with id 7 and
  // 1.00005 with id 5 come as 7, 5 and leave as 5, 7.
  for (auto first = FinishedDelayCall.begin(); first != FinishedDelayCall.end();) {
    const auto last = std::find_if(first, FinishedDelayCall.end(), [&](const DelayCallData& call) {
      return call.CalledFrameNumber != first->CalledFrameNumber || call.Duration - first->Duration > DurationTolerance;
    });
    std::sort(first, last, byId);
    first = last;
  }
}

// Leaves the slot empty instead of erasing it, so that a callback may kill or add calls during an iteration.
MicroDelayedCall::DelayCallData MicroDelayedCall::Take(std::size_t slot) {
  _clocks[slot].UniqueId = 0;
  return std::exchange(_delayCallDatas[slot], {});
}

void MicroDelayedCall::Kill(int delayedCallDataId, bool withCallBacks) {
  // An id of 0 would match an empty slot.
  if (delayedCallDataId < 1) return;
  const auto clock = std::find_if(_clocks.begin(), _clocks.end(),
                                  [&](const Clock& clock) { return clock.UniqueId == delayedCallDataId; });
  if (clock == _clocks.end()) return;
  const DelayCallData call = Take(static_cast<std::size_t>(clock - _clocks.begin()));
  if (withCallBacks) Engine::Guarded([&] { call.CallBack(); });
}

template <class Belongs, class Fires>
void MicroDelayedCall::Finish(Belongs belongs, Fires fires) {
  const int last = _uniqueDelayedCallId;
  const int resets = _resets;
  // Kept across rounds: callbacks append at the end, so a new round starts where the last one
  // stopped.
  std::size_t slot = 0;
  for (int round = 0;; ++round) {
    // Each round ends the calls that the previous round's callbacks added, including those in the wait queue.
    for (std::size_t i = 0; i < WaitQueue.size();) {
      if (WaitQueue[i].Data.UniqueId > last && belongs(WaitQueue[i].Data)) {
        Add(std::move(WaitQueue[i]));
        WaitQueue.erase(WaitQueue.begin() + static_cast<std::ptrdiff_t>(i));
      } else {
        ++i;
      }
    }
    if (slot == _clocks.size()) return;
    // Rounds 0 to 99 may fire callbacks. Round 100 fires none, so nothing new arrives and the loop
    // can end.
    if (round == MaxRounds) Log::Warning("Delayed calls that renew themselves were ended without their callbacks");
    for (const std::size_t end = _clocks.size(); slot < end; ++slot) {
      if (_clocks[slot].UniqueId == 0 || !belongs(_delayCallDatas[slot])) continue;
      const DelayCallData call = Take(slot);
      if (round == MaxRounds || !fires(call)) continue;
      Engine::Guarded([&] { call.CallBack(); });
      if (resets != _resets) return;
    }
  }
}

void MicroDelayedCall::KillAll(bool withCallBacks) {
  Finish([](const DelayCallData&) { return true; }, [&](const DelayCallData&) { return withCallBacks; });
}

// Calls in the group that lack FireCallBackWhenGroupIdKill are dropped silently. Passing NoGroup
// would end the calls that have no group.
void MicroDelayedCall::FinishGroupInstantly(int groupId) {
  Finish([&](const DelayCallData& call) { return call.GroupId == groupId; },
         [](const DelayCallData& call) { return call.FireCallBackWhenGroupIdKill; });
}

void MicroDelayedCall::Initialize() {
  _clocks.reserve(InitialSize);
  _delayCallDatas.reserve(InitialSize);
}

void MicroDelayedCall::ResetStaticVariables() {
  _clocks = std::vector<Clock>();
  _delayCallDatas = std::vector<DelayCallData>();
  WaitQueue.clear();
  FinishedDelayCall.clear();
  _uniqueDelayedCallId = 1;
  _running = false;
  ++_resets;
}

static const StaticReset delayedCallReset(&MicroDelayedCall::ResetStaticVariables);
