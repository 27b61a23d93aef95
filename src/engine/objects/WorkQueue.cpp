#include "engine/objects/WorkQueue.h"

#include <mutex>
#include <utility>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"

namespace Engine {

struct WorkQueue::State {
  std::mutex Working;  // keeps the order; locked before WaitingMutex
  std::mutex WaitingMutex;
  std::vector<std::function<void()>> Waiting;
  bool IsPosted = false;  // waking a thread for each piece of work would cost the frame more than some of them

  void DoWaiting() {
    const std::lock_guard working(Working);
    while (true) {
      std::vector<std::function<void()>> taken;
      {
        const std::lock_guard lock(WaitingMutex);
        taken.swap(Waiting);
        if (taken.empty()) IsPosted = false;
      }
      if (taken.empty()) return;
      for (const auto& work : taken) Guarded(work);
    }
  }
};

WorkQueue::WorkQueue() : _state(std::make_shared<State>()) {}

void WorkQueue::Add(std::function<void()> work) {
  if (Time::IsStepped()) return work();
  bool wasPosted = false;
  {
    const std::lock_guard lock(_state->WaitingMutex);
    _state->Waiting.push_back(std::move(work));
    wasPosted = std::exchange(_state->IsPosted, true);
  }
  if (!wasPosted) PostToPool([state = _state] { state->DoWaiting(); });
}

void WorkQueue::Finish() { _state->DoWaiting(); }

}  // namespace Engine
