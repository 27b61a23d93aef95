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
#include "server/core/Request.h"
#include "server/core/SlowWorkers.h"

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
  using Answered = std::function<void(Engine::HttpAnswer)>;
  using Work = std::function<void(Host&)>;
  // What has arrived for the backend's thread, by the time at which it is due. Clients may outlive the host.
  struct Queue {
    bool Add(Work work, double delay = 0);  // returns false if the host is closing
    Work Take(double until);                // returns null if nothing is due until then

    std::mutex Mutex;
    std::condition_variable Wake;
    std::multimap<double, Work> Waiting;
    bool IsClosed = false;
  };
  class Peer;

  static Work InTurn(Client client, Work work);
  void Await(const std::shared_ptr<Request>& request, const Answered& answer);
  void AnswerNow(const std::shared_ptr<Request>& request, const Answered& answer);
  void LetOthersWork(const SlowWork& work, const std::shared_ptr<Request>& request, const Answered& answer);
  void DoWork(double until);
  bool TakeTurn();
  void SendAnswers();
  void DoWorkOfFrame();
  void RunThread();

  const std::shared_ptr<Queue> _queue = std::make_shared<Queue>();
  const std::unique_ptr<Backend> _backend;
  Turns<Work> _turns;
  std::vector<std::pair<Answered, Engine::HttpAnswer>> _answers;  // ready to be sent
  double _batch = 0;                                              // seconds of work before answers are sent
  double _nextTick = 0;
  std::optional<SlowWorkers> _slowWorkers;  // none with a stepped clock
  std::thread _thread;
};

}  // namespace Server
