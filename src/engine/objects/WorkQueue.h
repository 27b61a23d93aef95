#pragma once
#include <functional>
#include <memory>

namespace Engine {

// Does small work that no frame should wait for, such as writing to a log file, on the thread pool and in order. With a
// stepped clock it stays in the frame, so that a run can be repeated.
class WorkQueue {
 public:
  WorkQueue();
  void Add(std::function<void()> work);
  void Finish();  // returns when everything added so far is done

 private:
  struct State;
  std::shared_ptr<State> _state;  // outlives the queue while the pool still works on it
};

}  // namespace Engine
