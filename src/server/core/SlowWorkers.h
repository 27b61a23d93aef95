#pragma once
#include <functional>
#include <memory>
#include <mutex>

#include "server/core/Turns.h"

namespace Server {

// Does work that would make all players wait, such as hashing passwords, on a part of the thread pool.
class SlowWorkers {
 public:
  ~SlowWorkers();  // calls what has not begun with false

  // `work` is called exactly once, and gets whether there is still time for it.
  void Add(const Client& client, std::function<void(bool)> work);

 private:
  struct Queue {
    std::mutex Mutex;
    Turns<std::function<void(bool)>> Waiting{0.04};
    unsigned Threads = 0;
  };
  static void DoWork(Queue& queue);

  const std::shared_ptr<Queue> _queue = std::make_shared<Queue>();
};

}  // namespace Server
