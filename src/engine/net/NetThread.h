#pragma once
#include <boost/asio/io_context.hpp>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

namespace Engine {

// Hands work to a network thread. Any thread may keep it: after the network thread has ended, it drops the work.
class NetQueue {
 public:
  explicit NetQueue(boost::asio::io_context& context) : _context(&context) {}
  void Post(std::function<void()> work);
  void Close();

 private:
  std::mutex _mutex;
  boost::asio::io_context* _context;
};

// A thread for network operations, none of which may block. They belong to the context, which destroys the unfinished
// ones together with the sockets that they use.
class NetThread {
 public:
  NetThread();
  ~NetThread();

  boost::asio::io_context& Context() { return _context; }
  const std::shared_ptr<NetQueue>& Queue() const { return _queue; }
  void Start();
  // Waits for the operation that is running. Whatever else the thread uses may be destroyed afterwards.
  void Stop();

 private:
  boost::asio::io_context _context{1};
  boost::asio::executor_work_guard<boost::asio::io_context::executor_type> _keepsRunning{_context.get_executor()};
  const std::shared_ptr<NetQueue> _queue = std::make_shared<NetQueue>(_context);
  std::thread _thread;
};

}  // namespace Engine
