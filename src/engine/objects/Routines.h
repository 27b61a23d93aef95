#pragma once
#include <memory>
#include <vector>

#include "engine/frame/Loop.h"
#include "engine/objects/Routine.h"

namespace Engine {

// The scheduler's state for one started coroutine.
class RoutineRecord : public Tracked {
 public:
  ~RoutineRecord() override { EndLife(); }

 private:
  friend class Routines;
  friend void BeginWait(RoutineRecord&, std::coroutine_handle<>, Wait);

  Ref<Component> Owner;
  std::shared_ptr<void> Kept;
  std::optional<Task<>> Root;
  std::coroutine_handle<> Next;
  Wait WaitsFor;
  bool IsOwned = false, IsStopped = false, IsResuming = false;
};

// The coroutine scheduler. It resumes ownerless tasks at the start of a frame, routines of components after the tweens,
// and coroutines that await FrameEnd at the end of the frame.
class Routines : public Service {
 public:
  explicit Routines(Loop& loop);
  ~Routines() override;
  static Routines& Current() { return Loop::Of<Routines>(); }

  Routine Start(Component* owner, Task<> task, std::shared_ptr<void> kept = nullptr);
  void Stop(RoutineRecord& record);
  void StopAllOf(const Component& owner);
  std::size_t Count() const { return _records.size(); }

 private:
  void Resume(RoutineRecord& record);
  void ResumeDue(bool owned, bool frameEnd);
  void RemoveStopped();

  std::vector<std::unique_ptr<RoutineRecord>> _records;
  bool _hasEnded = false;
};

// Waits until the thread pool is idle, for at most a second. After a timeout it does not wait until the pool has caught
// up.
void FinishPoolWork();

}  // namespace Engine
