/*
 * Runs coroutines on the main loop and hands work to the main thread or to worker threads. Start
 * makes a record and resumes it at once; when the coroutine awaits a wait, BeginWait stores the
 * handle and the wait in the record, and a later ResumeDue pass resumes it once IsDue agrees. Stop
 * destroys the coroutine but leaves its record in the list until RemoveStopped, so loops over the
 * list can go on while routines start and stop. The scheduler takes no lock and belongs to the
 * main thread, while both work queues are guarded by mutexes.
 */
#include "engine/objects/Routines.h"

#include <openssl/crypto.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/frame/Time.h"
#include "engine/objects/Component.h"

namespace Engine {

namespace {
constexpr double ClockTolerance = 1e-6;  // summed frame durations have rounding errors

// A record without a wait is never due. A condition is not called in the frame in which its wait
// began: a wait made in frame 10 calls it first in frame 11.
bool IsDue(const Wait& wait) {
  switch (wait.What) {
    case Wait::Kind::None: return false;
    case Wait::Kind::Frames:
    case Wait::Kind::FrameEnd: return Time::Frame() >= wait.Frame;
    case Wait::Kind::Scaled: return Time::Now() >= wait.Due - ClockTolerance;
    case Wait::Kind::Unscaled: return Time::UnscaledNow() >= wait.Due - ClockTolerance;
    case Wait::Kind::Real: return Time::Real() >= wait.Due - ClockTolerance;
    case Wait::Kind::Condition: return Time::Frame() > wait.Frame && wait.Condition();
  }
  return false;
}
}  // namespace

// The handle may belong to a task nested in the root task. Resuming it continues at the innermost
// co_await, and the outer tasks follow through their continuations.
void BeginWait(RoutineRecord& record, std::coroutine_handle<> handle, Wait wait) {
  record.Next = handle;
  record.WaitsFor = std::move(wait);
}

WaitAwaiter NextFrame() { return Frames(1); }
WaitAwaiter Frames(int count) { return WaitAwaiter({.What = Wait::Kind::Frames, .Frame = Time::Frame() + count}); }
// Due already in the current frame; ResumeDue holds it back until a frame-end pass.
WaitAwaiter FrameEnd() { return WaitAwaiter({.What = Wait::Kind::FrameEnd, .Frame = Time::Frame()}); }
// The time counts from this call, not from the co_await.
WaitAwaiter Seconds(double s) {
  return WaitAwaiter({.What = Wait::Kind::Scaled, .Frame = Time::Frame(), .Due = Time::Now() + s});
}
WaitAwaiter UnscaledSeconds(double s) {
  return WaitAwaiter({.What = Wait::Kind::Unscaled, .Frame = Time::Frame(), .Due = Time::UnscaledNow() + s});
}
WaitAwaiter RealSeconds(double s) {
  return WaitAwaiter({.What = Wait::Kind::Real, .Frame = Time::Frame(), .Due = Time::Real() + s});
}
WaitAwaiter UntilTrue(std::function<bool()> condition) {
  return WaitAwaiter({.What = Wait::Kind::Condition, .Frame = Time::Frame(), .Condition = std::move(condition)});
}
WaitAwaiter Until(Routine other) {
  return Until([other] { return !other.IsRunning(); });
}

Routine::Routine(RoutineRecord& record) : _record(record) {}

bool Routine::IsRunning() const { return static_cast<bool>(_record); }

void Routine::Stop() {
  if (_record) Routines::Current().Stop(*_record);
}

Routine RunTask(Task<> task) { return Routines::Current().Start(nullptr, std::move(task)); }
// A coroutine made from a lambda reaches the captures through the lambda object, so that object
// has to live as long as the coroutine.
Routine RunTaskKeeping(Task<> task, std::shared_ptr<void> kept) {
  return Routines::Current().Start(nullptr, std::move(task), std::move(kept));
}

// Needs at least one task, as an empty list never yields an index. All tasks are started, even if
// the first ends at once. If tasks 1 and 2 end before the same check, the result is 1. A task that
// throws counts as ended, and its exception is not passed on to the awaiting coroutine.
Task<int> FirstOf(std::vector<Task<>> tasks) {
  // Stops the tasks also when the awaiting coroutine is itself stopped.
  struct Group {
    std::vector<Routine> Members;
    ~Group() {
      for (Routine& member : Members) member.Stop();
    }
  } group;
  for (Task<>& task : tasks) group.Members.push_back(RunTask(std::move(task)));
  const auto firstEnded = [&group] {
    for (std::size_t i = 0; i < group.Members.size(); ++i)
      if (!group.Members[i].IsRunning()) return static_cast<int>(i);
    return -1;
  };
  if (firstEnded() < 0) co_await Until([&firstEnded] { return firstEnded() >= 0; });
  // The index is computed before `group` is destroyed; afterwards every member would count as
  // ended.
  co_return firstEnded();
}

Routines::Routines(Loop& loop) : Service(loop) {
  loop.In(Phase::Queue).Add(this, [this] { ResumeDue(false, false); });
  loop.In(Phase::Routines).Add(this, [this] { ResumeDue(true, false); });
  loop.In(Phase::FrameEnd).Add(this, [this] {
    ResumeDue(true, true);
    ResumeDue(false, true);
    RemoveStopped();
  });
}

// Ends the life of every record before destroying a coroutine. Destructors of locals, such as the
// group in FirstOf, may stop other routines, and their handles must be empty by then.
Routines::~Routines() {
  for (auto& record : _records) record->EndLife();
  for (auto& record : _records) record->Root.reset();
}

Routine Routines::Start(Component* owner, Task<> task, std::shared_ptr<void> kept) {
  auto& record = *_records.emplace_back(std::make_unique<RoutineRecord>());
  record.Owner = owner;
  record.IsOwned = owner != nullptr;
  record.Kept = std::move(kept);
  record.Root.emplace(std::move(task));
  record.Root->_handle.promise().Record = &record;
  record.Next = record.Root->_handle;
  // Taken before the first resume, so that the handle already reports the end of a task that
  // finishes without waiting.
  Routine routine(record);
  Resume(record);
  return routine;
}

void Routines::Resume(RoutineRecord& record) {
  record.IsResuming = true;
  record.WaitsFor = {};
  std::exchange(record.Next, nullptr).resume();
  record.IsResuming = false;
  // A Stop during the resume has only set the flag, because a running coroutine cannot be
  // destroyed. It is carried out now that the coroutine is suspended.
  if (record.IsStopped) {
    Stop(record);
  } else if (record.Root->_handle.done()) {
    // Copied first, since Stop destroys the promise that holds it.
    const std::exception_ptr error = record.Root->_handle.promise().Error;
    Stop(record);
    if (error) Guarded([&] { std::rethrow_exception(error); });
  }
}

void Routines::Stop(RoutineRecord& record) {
  record.IsStopped = true;
  _hasEnded = true;
  if (record.IsResuming) return;  // Resume stops it at its next wait
  record.EndLife();
  record.WaitsFor = {};
  record.Next = nullptr;
  const auto kept = std::move(record.Kept);  // destroyed last: the coroutine's locals may still use the captures
  const auto root = std::exchange(record.Root, std::nullopt);
}

void Routines::StopAllOf(const Component& owner) {
  // The size is read again in each step, because destructors run by Stop may start routines and
  // make the list grow.
  for (std::size_t i = 0; i < _records.size(); ++i)
    if (!_records[i]->IsStopped && _records[i]->IsOwned && _records[i]->Owner == &owner) Stop(*_records[i]);
}

void Routines::ResumeDue(bool owned, bool frameEnd) {
  const std::size_t count = _records.size();  // routines started during the loop have already run to their first wait
  for (std::size_t i = 0; i < count; ++i) {
    // Refers to the record itself, which stays in place when the list of pointers grows.
    RoutineRecord& record = *_records[i];
    if (record.IsStopped || record.IsResuming || record.IsOwned != owned) continue;
    if ((record.WaitsFor.What == Wait::Kind::FrameEnd) != frameEnd) continue;
    std::optional<bool> due;
    Guarded([&] { due = IsDue(record.WaitsFor); });
    if (!due) Stop(record);  // the condition threw, and would throw again in every frame
    // An empty `due` is not read here, since Stop has set IsStopped. The flag also covers a
    // condition that stops its own routine.
    if (!record.IsStopped && *due) Resume(record);
  }
}

void Routines::RemoveStopped() {
  if (!_hasEnded) return;
  _hasEnded = false;
  // A record whose Resume is still on the call stack is kept, as Resume uses it after the
  // coroutine returns.
  std::erase_if(_records, [](const auto& record) { return record->IsStopped && !record->IsResuming; });
}

namespace {
class MainQueue : public Service {
 public:
  explicit MainQueue(Loop& loop) : Service(loop) { loop.In(Phase::Queue).Add(this, &MainQueue::Run); }

  void Add(std::function<void()> work) {
    const std::lock_guard lock(_mutex);
    _waiting.push_back(std::move(work));
  }

 private:
  void Run() {
    {
      const std::lock_guard lock(_mutex);
      // The work then runs without the lock, so it may post again; what it posts waits for the
      // next Run.
      _running.swap(_waiting);
    }
    for (auto& work : _running) Guarded(work);
    _running.clear();
  }

  std::mutex _mutex;
  std::vector<std::function<void()>> _waiting, _running;
};

class WorkerPool {
 public:
  WorkerPool() {
    // OpenSSL leaks memory when it starts in a thread that ends before it.
    OPENSSL_init_crypto(OPENSSL_INIT_LOAD_CONFIG, nullptr);
    for (unsigned i = 0; i < PoolThreadCount(); ++i) _threads.emplace_back([this] { Work(); });
  }
  ~WorkerPool() {
    {
      const std::lock_guard lock(_mutex);
      _isStopping = true;
    }
    _wake.notify_all();
    for (std::thread& thread : _threads) thread.join();
  }
  void Add(std::function<void()> work) {
    {
      const std::lock_guard lock(_mutex);
      _waiting.push_back(std::move(work));
    }
    _wake.notify_one();
  }
  void Finish() {
    std::unique_lock lock(_mutex);
    const auto isIdle = [this] { return _waiting.empty() && _busy == 0; };
    const auto timeout = std::chrono::milliseconds(_hasTimedOut ? 0 : 1000);
    _hasTimedOut = !_idle.wait_for(lock, timeout, isIdle);
  }

 private:
  void Work() {
    std::unique_lock lock(_mutex);
    while (true) {
      _wake.wait(lock, [this] { return _isStopping || !_waiting.empty(); });
      // Tests the queue and not `_isStopping`, so work that is already queued still runs before
      // the thread ends.
      if (_waiting.empty()) return;
      auto work = std::move(_waiting.front());
      _waiting.pop_front();
      // Counted under the same lock that removed the work, so Finish cannot take the pool for idle
      // in between.
      ++_busy;
      lock.unlock();
      Guarded(work);
      work = nullptr;  // a destructor of what it has captured may post too
      lock.lock();
      if (--_busy == 0 && _waiting.empty()) _idle.notify_all();
    }
  }

  std::mutex _mutex;
  std::condition_variable _wake, _idle;
  std::deque<std::function<void()>> _waiting;
  std::vector<std::thread> _threads;
  int _busy = 0;
  bool _isStopping = false, _hasTimedOut = false;
};

WorkerPool& GetWorkerPool() {
  static WorkerPool pool;
  return pool;
}

// Guards the pointer and is held while work is added, so once CloseMainQueue returns, no other
// thread is still using the queue.
std::mutex mainMutex;
MainQueue* mainQueue = nullptr;
}  // namespace

void OpenMainQueue(Loop& loop) {
  const std::lock_guard lock(mainMutex);
  mainQueue = &loop.Get<MainQueue>();
}

void CloseMainQueue() {
  const std::lock_guard lock(mainMutex);
  mainQueue = nullptr;
}

void PostToMain(std::function<void()> work) {
  const std::lock_guard lock(mainMutex);
  if (mainQueue) mainQueue->Add(std::move(work));  // work posted after the loop has ended is dropped
}

// hardware_concurrency may return 0 when the number is unknown, which gives 2 threads; 16 gives 8.
unsigned PoolThreadCount() { return std::clamp(std::thread::hardware_concurrency(), 2u, 8u); }

void PostToPool(std::function<void()> work) { GetWorkerPool().Add(std::move(work)); }
void FinishPoolWork() { GetWorkerPool().Finish(); }

}  // namespace Engine
