#include "engine/objects/WorkQueue.h"

#include <mutex>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"

namespace Engine {

struct WorkQueue::State {
  std::mutex Working;  // keeps the order; locked before WaitingMutex
  std::mutex WaitingMutex;
  std::vector<std::function<void()>> Waiting;

  void DoWaiting() {
    const std::lock_guard working(Working);
    std::vector<std::function<void()>> taken;
    {
      const std::lock_guard lock(WaitingMutex);
      taken.swap(Waiting);
    }
    for (const auto& work : taken) Guarded(work);
  }
};

WorkQueue::WorkQueue() : _state(std::make_shared<State>()) {}

void WorkQueue::Add(std::function<void()> work) {
  if (Time::IsStepped()) return work();
  bool isFirst = false;
  {
    const std::lock_guard lock(_state->WaitingMutex);
    isFirst = _state->Waiting.empty();
    _state->Waiting.push_back(std::move(work));
  }
  if (isFirst) PostToPool([state = _state] { state->DoWaiting(); });
}

void WorkQueue::Finish() { _state->DoWaiting(); }

}  // namespace Engine
