#pragma once
#include <condition_variable>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/net/NetHost.h"

namespace Server {

class Backend;

// Runs the backend for the network, one request after the other, on a thread of its own. With a stepped clock it works
// in the frames of the current loop instead, so that a run can be repeated.
class Host : public Engine::NetHost, public Engine::Tracked {
 public:
  explicit Host(const std::filesystem::path& folder);
  ~Host() override;  // answers all requests that wait

  void Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) override;
  std::shared_ptr<Engine::SocketPeer> Connect(const Engine::HttpRequest& request,
                                              std::shared_ptr<Engine::SocketPeer> client) override;
  // Queues a debug command; see DebugCommand.
  void RunCommand(const std::string& line);

 private:
  using Work = std::function<void(Backend&)>;
  // The work that waits for the backend, by the time at which it is due. Clients may outlive the host.
  struct Queue {
    bool Add(Work work, double delay = 0);  // returns false if the host is closing
    Work Take(double until);                // returns null if nothing is due until then

    std::mutex Mutex;
    std::condition_variable Wake;
    std::multimap<double, Work> Waiting;
    bool IsClosed = false;
  };
  class Peer;

  void DoWork(double until);
  void SendAnswers();
  void DoWorkOfFrame();
  void RunThread();

  const std::shared_ptr<Queue> _queue = std::make_shared<Queue>();
  const std::unique_ptr<Backend> _backend;
  std::vector<std::pair<std::function<void(Engine::HttpAnswer)>, Engine::HttpAnswer>> _answers;  // ready to be sent
  double _nextTick = 0;
  std::thread _thread;
};

}  // namespace Server
