/*
 * Runs an io_context on one thread and lets other threads post work to it until it is stopped.
 */
#include "engine/net/NetThread.h"

#include <boost/asio/post.hpp>

#include "engine/base/Guard.h"

namespace Engine {

void NetQueue::Post(std::function<void()> work) {
  // Held during the post, so that once Close has returned, no call still uses the context.
  const std::lock_guard lock(_mutex);
  if (_context) boost::asio::post(*_context, std::move(work));
}

void NetQueue::Close() {
  const std::lock_guard lock(_mutex);
  _context = nullptr;
}

NetThread::NetThread() = default;
NetThread::~NetThread() { Stop(); }

void NetThread::Start() {
  _thread = std::thread([this] {
    while (!_context.stopped()) Guarded([this] { _context.run(); });
  });
}

void NetThread::Stop() {
  _queue->Close();
  _context.stop();
  if (_thread.joinable()) _thread.join();
}

}  // namespace Engine
