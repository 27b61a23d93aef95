#pragma once
#include <atomic>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/base/Ref.h"

namespace Engine {

class Component;
class RoutineRecord;

// A handle to a running coroutine. Once the coroutine has ended, IsRunning is false and Stop does nothing.
class Routine {
 public:
  Routine() = default;
  explicit Routine(RoutineRecord& record);
  bool IsRunning() const;
  void Stop();

 private:
  Ref<RoutineRecord> _record;
};

// Describes what a routine waits for. The scheduler checks it once per frame.
struct Wait {
  enum class Kind : std::uint8_t { None, Frames, FrameEnd, Scaled, Unscaled, Real, Condition } What = Kind::None;
  std::int64_t Frame = 0;
  double Due = 0;
  std::function<bool()> Condition;
};

// The part of a Task's promise that does not depend on its result type.
struct TaskPromiseBase {
  RoutineRecord* Record = nullptr;
  std::coroutine_handle<> Continuation;
  std::exception_ptr Error;

  std::suspend_always initial_suspend() noexcept { return {}; }
  struct Final {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> handle) noexcept {
      const std::coroutine_handle<> next = handle.promise().Continuation;
      return next ? next : std::noop_coroutine();
    }
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
  void unhandled_exception() { Error = std::current_exception(); }
};

// A coroutine that runs on the main loop. It starts only when it is passed to StartRoutine or RunTask, or is awaited.
template <class T = void>
class [[nodiscard]] Task {
 public:
  struct promise_type : TaskPromiseBase {
    std::optional<T> Value;
    Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
    template <class U>
    void return_value(U&& value) {
      Value.emplace(std::forward<U>(value));
    }
  };
  using Handle = std::coroutine_handle<promise_type>;

  explicit Task(Handle handle) : _handle(handle) {}
  Task(Task&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(_handle, other._handle);
    return *this;
  }
  ~Task() {
    if (_handle) _handle.destroy();
  }

  bool await_ready() const noexcept { return false; }
  template <class Outer>
  std::coroutine_handle<> await_suspend(std::coroutine_handle<Outer> outer) noexcept {
    _handle.promise().Record = outer.promise().Record;
    _handle.promise().Continuation = outer;
    return _handle;
  }
  T await_resume() {
    if (_handle.promise().Error) std::rethrow_exception(_handle.promise().Error);
    return std::move(*_handle.promise().Value);
  }

 private:
  friend class Routines;
  Handle _handle;
};

template <>
struct Task<void>::promise_type : TaskPromiseBase {
  Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
  void return_void() {}
};
template <>
inline void Task<void>::await_resume() {
  if (_handle.promise().Error) std::rethrow_exception(_handle.promise().Error);
}

void BeginWait(RoutineRecord& record, std::coroutine_handle<> handle, Wait wait);

// The awaitable that suspends a routine until its Wait is due.
struct WaitAwaiter {
  explicit WaitAwaiter(Wait what) : What(std::move(what)) {}
  Wait What;
  bool await_ready() const noexcept { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    BeginWait(*handle.promise().Record, handle, std::move(What));
  }
  void await_resume() const noexcept {}
};

// Awaitables for routines, for example `co_await NextFrame();`.
WaitAwaiter NextFrame();
WaitAwaiter Frames(int count);
WaitAwaiter FrameEnd();               // after everything was drawn
WaitAwaiter Seconds(double seconds);  // scaled
WaitAwaiter UnscaledSeconds(double seconds);
WaitAwaiter RealSeconds(double seconds);  // keeps counting during a pause
WaitAwaiter UntilTrue(std::function<bool()> condition);
// Waits for a condition, checked once per frame starting with the next. The lambda may capture only trivially copyable
// data (references, pointers, Ref), because GCC 12 destroys temporaries in a co_await expression twice.
template <class F>
requires std::is_invocable_r_v<bool, F&> WaitAwaiter Until(F condition) {
  static_assert(std::is_trivially_copyable_v<F>, "capture references, pointers or Ref");
  return UntilTrue(condition);
}
WaitAwaiter Until(Routine other);  // waits until the other routine has ended

// Starts a task on the main loop that no object owns.
Routine RunTask(Task<> task);
template <class F>
requires std::is_invocable_r_v<Task<>, F&> Routine RunTask(F f);
Routine RunTaskKeeping(Task<> task, std::shared_ptr<void> kept);
template <class F>
requires std::is_invocable_r_v<Task<>, F&> Routine RunTask(F f) {
  auto kept = std::make_shared<F>(std::move(f));
  return RunTaskKeeping((*kept)(), kept);
}

// Runs the tasks concurrently, returns the index of the first one that ends and stops the others.
Task<int> FirstOf(std::vector<Task<>> tasks);

// A thread-safe cancellation flag that its copies share.
class Cancellation {
 public:
  void Cancel() { *_cancelled = true; }
  bool IsCancelled() const { return *_cancelled; }

 private:
  std::shared_ptr<std::atomic<bool>> _cancelled = std::make_shared<std::atomic<bool>>(false);
};

// Queues work for the main thread, which runs it at the start of the next frame. Any thread may call this.
void PostToMain(std::function<void()> work);
// Queues work for the thread pool.
void PostToPool(std::function<void()> work);
unsigned PoolThreadCount();

// Runs a job on the thread pool. The awaiting coroutine resumes on the main thread with the result.
template <class F>
Task<std::invoke_result_t<F&>> OnPool(F job) {
  using Result = std::invoke_result_t<F&>;
  struct State {
    explicit State(F job) : Job(std::move(job)) {}
    F Job;
    std::atomic<bool> Done = false;
    std::exception_ptr Error;
    std::conditional_t<std::is_void_v<Result>, char, std::optional<Result>> Value{};
  };
  auto state = std::make_shared<State>(std::move(job));
  PostToPool([state] {
    try {
      if constexpr (std::is_void_v<Result>)
        state->Job();
      else
        state->Value.emplace(state->Job());
    } catch (...) {
      state->Error = std::current_exception();
    }
    state->Done = true;
  });
  co_await Until([&state] { return state->Done.load(); });
  if (state->Error) std::rethrow_exception(state->Error);
  if constexpr (!std::is_void_v<Result>) co_return std::move(*state->Value);
}

}  // namespace Engine
