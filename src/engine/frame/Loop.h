#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Event.h"

namespace Engine {

// The phases of one frame, in order. Modules add listeners to them with Loop::In.
enum class Phase {
  Queue,        // work posted by other threads, finished loads, responses
  Application,  // focus, pause, quit
  Touches,
  Keys,
  Interface,  // UI pointer events: down, up, click, drag
  Hooks,      // pending OnStarted calls, then OnFrame
  Animation,  // state machines and skeletons
  Tweens,
  Routines,
  DelayedCalls,
  Late,
  Followers,  // bone followers, trails, particles
  Layout,
  Draw,
  Sound,
  FrameEnd,  // routines that wait for the end of the frame
  Destroy,
  Count
};

class Loop;

// An engine subsystem that exists once per loop and is created on first use.
class Service : public Tracked {
 public:
  explicit Service(Loop& loop) : Owner(loop) {}
  Loop& Owner;
};

// The game loop: it advances the clocks, runs the frame phases and owns the services. Tests create and step their own.
class Loop {
 public:
  Loop();
  ~Loop();
  Loop(const Loop&) = delete;
  Loop& operator=(const Loop&) = delete;

  static Loop& Current();
  static bool IsRunning();

  // Runs one frame of exactly this length.
  void Step(float seconds);
  // Runs frames of `frame` seconds until the unscaled clock has advanced by `seconds`.
  void Run(double seconds, float frame = 1.0f / 60);
  // Runs frames until the condition is true. Returns false if `atMost` seconds pass first.
  bool RunUntil(const std::function<bool()>& condition, double atMost, float frame = 1.0f / 60);

  // How often a phase has started. Work uses it to tell whether it began before or after that phase of this frame.
  std::uint64_t StepsOf(Phase phase) const { return _steps[static_cast<int>(phase)]; }
  Event<>& In(Phase phase) { return _phases[static_cast<int>(phase)]; }
  Event<> Closing;  // raised on shutdown, while all services still exist

  template <class T>
  T& Get() {
    static const int index = NextServiceIndex();
    if (index < static_cast<int>(_services.size()) && _services[index]) return static_cast<T&>(*_services[index]);
    return static_cast<T&>(AddService(index, std::unique_ptr<Service>(new T(*this))));
  }
  template <class T>
  static T& Of() {
    return Current().Get<T>();
  }

 private:
  static int NextServiceIndex();
  Service& AddService(int index, std::unique_ptr<Service> service);

  std::vector<std::unique_ptr<Service>> _services;
  std::vector<int> _order;
  Event<> _phases[static_cast<int>(Phase::Count)];
  std::uint64_t _steps[static_cast<int>(Phase::Count)] = {};
  Loop* _outer;
};

}  // namespace Engine
