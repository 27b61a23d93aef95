/*
 * Shares queued work out among pool threads, at most half of them. Add starts another DoWork only
 * below that number, and DoWork ends once nothing waits.
 */
#include "server/core/SlowWorkers.h"

#include "engine/frame/FrameMeter.h"
#include "engine/objects/Routine.h"

namespace Server {

SlowWorkers::~SlowWorkers() {
  const std::lock_guard lock(_queue->Mutex);
  while (const auto turn = _queue->Waiting.Take()) Engine::Guarded([&] { turn->Task(false); });
}

void SlowWorkers::Add(const Client& client, std::function<void(bool)> work) {
  const std::lock_guard lock(_queue->Mutex);
  _queue->Waiting.Add(client, std::move(work));
  if (_queue->Threads >= Engine::PoolThreadCount() / 2) return;
  ++_queue->Threads;
  Engine::PostToPool([queue = _queue] { DoWork(*queue); });
}

void SlowWorkers::DoWork(Queue& queue) {
  std::unique_lock lock(queue.Mutex);
  // Finding the line empty and lowering Threads happen under one lock, so Add cannot count on a
  // thread that is about to end.
  while (const auto turn = queue.Waiting.Take()) {
    lock.unlock();
    const double begin = Engine::ThreadMilliseconds();
    Engine::Guarded([&] { turn->Task(true); });
    const double milliseconds = Engine::ThreadMilliseconds() - begin;
    lock.lock();
    queue.Waiting.Charge(*turn, milliseconds / 1000);
  }
  --queue.Threads;
}

}  // namespace Server
