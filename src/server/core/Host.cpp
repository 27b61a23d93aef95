#include "server/core/Host.h"

#include <algorithm>
#include <limits>

#include "engine/frame/FrameMeter.h"
#include "engine/frame/Time.h"
#include "server/core/Backend.h"

namespace Server {

namespace {
constexpr double SecondsBetweenTicks = 1;
constexpr double Always = std::numeric_limits<double>::infinity();
}  // namespace

// The server's end of a WebSocket connection. It hands everything to the thread of the backend.
class Host::Peer : public Engine::SocketPeer {
 public:
  Peer(std::shared_ptr<Queue> queue, std::shared_ptr<Engine::SocketPeer> client) : _queue(std::move(queue)) {
    _queue->Add([id = _id, client = std::move(client)](Backend& backend) { *id = backend.Live.Open(client); });
  }
  void Send(std::string text) override {
    _queue->Add([id = _id, text = std::move(text)](Backend& backend) { backend.Live.Receive(*id, text); });
  }
  void Close(int, const std::string&) override {
    _queue->Add([id = _id](Backend& backend) { backend.Live.Remove(*id); });
  }

 private:
  const std::shared_ptr<Queue> _queue;
  const std::shared_ptr<int> _id = std::make_shared<int>(0);  // only the backend's thread uses the number
};

bool Host::Queue::Add(Work work, double delay) {
  {
    const std::lock_guard lock(Mutex);
    if (IsClosed) return false;
    Waiting.emplace(Engine::Time::Real() + delay, std::move(work));
  }
  Wake.notify_one();
  return true;
}

Host::Work Host::Queue::Take(double until) {
  const std::lock_guard lock(Mutex);
  if (Waiting.empty() || Waiting.begin()->first > until) return nullptr;
  return std::move(Waiting.extract(Waiting.begin()).mapped());
}

Host::Host(const std::filesystem::path& folder) : _backend(std::make_unique<Backend>(folder)) {
  if (Engine::Time::IsStepped())
    Engine::Loop::Current().In(Engine::Phase::Queue).Add(this, [this] {
      const Engine::FrameMeter::Part part(Engine::FrameMeter::Work::Server);
      DoWorkOfFrame();
    });
  else
    _thread = std::thread([this] { RunThread(); });
}

Host::~Host() {
  {
    const std::lock_guard lock(_queue->Mutex);
    _queue->IsClosed = true;
  }
  _queue->Wake.notify_one();
  if (_thread.joinable()) _thread.join();
  DoWork(Always);
}

void Host::Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) {
  _queue->Add([this, request = std::move(request), answer = std::move(answer)](Backend& backend) {
    Reply reply = backend.Answer(request);
    const auto send = [this, answer, response = std::move(reply.Answer)](Backend&) {
      _answers.push_back({answer, response});
    };
    if (reply.Delay <= 0 || !_queue->Add(send, reply.Delay)) send(backend);
  });
}

std::shared_ptr<Engine::SocketPeer> Host::Connect(const Engine::HttpRequest&,
                                                  std::shared_ptr<Engine::SocketPeer> client) {
  return std::make_shared<Peer>(_queue, std::move(client));
}

void Host::RunCommand(const std::string& line) {
  _queue->Add([line](Backend& backend) { backend.RunCommand(line); });
}

void Host::DoWork(double until) {
  while (const Work work = _queue->Take(until)) Engine::Guarded([&] { work(*_backend); });
  SendAnswers();
}

// The disk is slow, so all requests that have waited for it share the next write.
void Host::SendAnswers() {
  if (_answers.empty()) return;
  const bool isStored = _backend->Sync();
  for (auto& [answer, response] : std::exchange(_answers, {}))
    Engine::Guarded([&] { answer(isStored ? std::move(response) : Engine::HttpAnswer{.Status = 500}); });
}

void Host::DoWorkOfFrame() {
  const double now = Engine::Time::Real();
  DoWork(now);
  if (now < _nextTick) return;
  _nextTick = now + SecondsBetweenTicks;
  _backend->Live.Tick();
}

void Host::RunThread() {
  while (true) {
    DoWorkOfFrame();
    const bool hasTicks = _backend->Live.HasSubscriptions();
    std::unique_lock lock(_queue->Mutex);
    if (_queue->IsClosed) return;
    double next = hasTicks ? _nextTick : Always;
    if (!_queue->Waiting.empty()) next = std::min(next, _queue->Waiting.begin()->first);
    const double pause = next - Engine::Time::Real();
    if (pause == Always)
      _queue->Wake.wait(lock);
    else if (pause > 0)
      _queue->Wake.wait_for(lock, std::chrono::duration<double>(pause));
  }
}

}  // namespace Server
