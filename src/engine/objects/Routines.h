#pragma once
#include <memory>
#include <vector>

#include "engine/frame/Loop.h"
#include "engine/objects/Routine.h"

namespace Engine {

// One started coroutine with what it waits for.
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

// Resumes what is due: tasks at the start of a frame, routines after the tweens, and those that wait for it at its end.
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
  void Forget();

  std::vector<std::unique_ptr<RoutineRecord>> _records;
  bool _hasEnded = false;
};

// Waits until the pool has nothing left to do, but not for work that takes much longer than a frame may.
void FinishPoolWork();

}  // namespace Engine
