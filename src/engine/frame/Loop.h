#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Event.h"

namespace Engine {

// The steps of one frame, in their order. Modules hang their work on them.
enum class Phase {
  Queue,        // what other threads handed over, finished loads, answers
  Application,  // focus, pause, quit
  Touches,
  Keys,
  Interface,  // down, up, click, drag
  Hooks,      // started hooks that are owed, then the frame hooks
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

// A part of the engine that exists once per loop and is made when it is first asked for.
class Service : public Tracked {
 public:
  explicit Service(Loop& loop) : Owner(loop) {}
  Loop& Owner;
};

// One running game: its clocks, its frame order and the services that live in it. Tests make their own and step it.
class Loop {
 public:
  Loop();
  ~Loop();
  Loop(const Loop&) = delete;
  Loop& operator=(const Loop&) = delete;

  static Loop& Current();
  static bool IsRunning();

  // One frame of exactly this length.
  void Step(float seconds);
  // Frames of `frame` seconds until the unscaled clock has moved on by `seconds`.
  void Run(double seconds, float frame = 1.0f / 60);
  // The same until the condition holds; false when `atMost` seconds went by first.
  bool RunUntil(const std::function<bool()>& condition, double atMost, float frame = 1.0f / 60);

  // Counts the steps of a phase, so that work can tell whether it was started before or after this frame's.
  std::uint64_t StepsOf(Phase phase) const { return _steps[static_cast<int>(phase)]; }
  Event<>& In(Phase phase) { return _phases[static_cast<int>(phase)]; }
  Event<> Closing;  // the game ends; every service still works

  template <class T>
  T& Get() {
    static const int index = NextServiceIndex();
    if (index < static_cast<int>(_services.size()) && _services[index]) return static_cast<T&>(*_services[index]);
    return static_cast<T&>(Keep(index, std::unique_ptr<Service>(new T(*this))));
  }
  template <class T>
  static T& Of() {
    return Current().Get<T>();
  }

 private:
  static int NextServiceIndex();
  Service& Keep(int index, std::unique_ptr<Service> service);

  std::vector<std::unique_ptr<Service>> _services;
  std::vector<int> _order;
  Event<> _phases[static_cast<int>(Phase::Count)];
  std::uint64_t _steps[static_cast<int>(Phase::Count)] = {};
  Loop* _outer;
};

}  // namespace Engine
