/*
 * Brings requests, socket messages and commands from other threads to the one thread that may
 * touch the backend. They arrive in a queue ordered by due time and move from there into turns by
 * client, which are taken one at a time. Finished answers gather in a list until the backend has
 * synced its storage, and only then go out. Work that is too slow for this thread goes to the slow
 * workers, after which its request queues for another turn. With a stepped clock the same steps
 * run inside a frame, without threads.
 */
#include "server/core/Host.h"

#include <algorithm>
#include <limits>

#include "engine/base/Log.h"
#include "engine/frame/FrameMeter.h"
#include "engine/frame/Time.h"
#include "server/core/Backend.h"

namespace Server {

namespace {

constexpr double SecondsBetweenTicks = 1;
constexpr double Always = std::numeric_limits<double>::infinity();
constexpr double UsualSeconds = 0.0002;  // for a request
// After such a time, in seconds, answers are sent although more requests wait. It grows with that of the disk, which
// would otherwise take most of it.
constexpr double ShortBatch = 0.005, LongBatch = 0.015, BatchPerSync = 4;
constexpr double SecondsToSignIn = 10;  // for a WebSocket connection
// How much of one WebSocket connection may wait: a large message or some dozen small ones.
constexpr std::size_t MostWaitingBytes = 16 << 10, BytesBesideText = 300;

double SecondsSince(std::chrono::steady_clock::time_point begin) {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

}  // namespace

// The server's end of a WebSocket connection. It hands everything to the thread of the backend.
class Host::Peer : public Engine::SocketPeer {
 public:
  Peer(std::shared_ptr<Queue> queue, const std::string& address, std::shared_ptr<Engine::SocketPeer> client)
      : _queue(std::move(queue)), _client(std::move(client)) {
    static std::atomic<std::int64_t> count = 0;
    // The running number gives each connection turns of its own, even among several from one
    // address.
    _turn = {address, Engine::Format("connection {}", ++count)};
    Add([id = _id, client = _client](Backend& backend) { *id = backend.Live.Open(client); });
    // The work holds the shared number and not the peer, so it can run after the peer is gone.
    _queue->Add([id = _id](Host& host) { host._backend->Live.CloseUnlessSignedIn(*id); }, SecondsToSignIn);
  }
  void Send(std::string text) override {
    const std::size_t size = text.size() + BytesBesideText;
    // Counts what is queued but not yet handled, with 300 bytes added for each message. A text of
    // 16084 bytes just fits into the 16384, and so do 54 empty messages.
    if ((*_waiting += size) > MostWaitingBytes) return Refuse();
    Add([id = _id, waiting = _waiting, size, text = std::move(text)](Backend& backend) {
      *waiting -= size;
      backend.Live.Receive(*id, text);
    });
  }
  void Close(int, const std::string&) override {
    Add([id = _id](Backend& backend) { backend.Live.Remove(*id); });
  }

 private:
  void Add(std::function<void(Backend&)> work) {
    _queue->Add(InTurn(_turn, [work = std::move(work)](Host& host) { work(*host._backend); }));
  }
  void Refuse() {
    // Only the first refusal closes the connection; later ones just drop their message.
    if (std::exchange(_isRefused, true)) return;
    _client->Close(1008, "Too many messages");
    Close(0, "");
  }

  const std::shared_ptr<Queue> _queue;
  const std::shared_ptr<Engine::SocketPeer> _client;
  Client _turn;
  const std::shared_ptr<int> _id = std::make_shared<int>(0);  // only the backend's thread uses the number
  // Atomic because Send adds on the caller's thread while the backend's thread subtracts.
  const std::shared_ptr<std::atomic<std::size_t>> _waiting = std::make_shared<std::atomic<std::size_t>>(0);
  bool _isRefused = false;
};

bool Host::Queue::Add(Work work, double delay) {
  {
    const std::lock_guard lock(Mutex);
    if (IsClosed) return false;
    // Works with the same due time keep the order in which they were added, as a multimap inserts
    // behind equal keys.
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

Host::Host(const std::filesystem::path& folder)
    : _backend(std::make_unique<Backend>(folder)), _turns(Engine::Time::IsStepped() ? 0 : UsualSeconds) {
  if (Engine::Time::IsStepped()) {
    Engine::Loop::Current().In(Engine::Phase::Queue).Add(this, [this] {
      const Engine::FrameMeter::Part part(Engine::FrameMeter::Work::Server);
      DoWorkOfFrame();
    });
  } else {
    // Must exist before the thread starts, since the thread reads it to choose between its own
    // mode and the stepped one.
    _slowWorkers.emplace();
    _thread = std::thread([this] { RunThread(); });
  }
}

// The order matters. The queue closes under its lock, so the thread cannot miss it between its
// check and its wait. Once the thread has been joined and the workers are gone, this thread may
// use the backend, and it takes even delayed work at once. Without workers, requests are answered
// by AnswerAtOnce and no batch limit stops the loop before the turns are empty.
Host::~Host() {
  {
    const std::lock_guard lock(_queue->Mutex);
    _queue->IsClosed = true;
  }
  _queue->Wake.notify_one();
  if (_thread.joinable()) _thread.join();
  _slowWorkers.reset();
  DoWork(Always);
}

// Work passes through the queue first because only the queue has a lock; the turns belong to the
// backend's thread.
Host::Work Host::InTurn(Client client, Work work) {
  return [client = std::move(client), work = std::move(work)](Host& host) { host._turns.Add(client, work); };
}

void Host::Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) {
  const std::shared_ptr<Request> received(new Request{.Http = std::move(request), .PlayerId = {}, .Results = {}});
  _queue->Add([received, answer = std::move(answer)](Host& host) {
    received->PlayerId = host._backend->PlayerOf(received->Http);
    host.Await(received, answer);
  });
}

void Host::Await(const std::shared_ptr<Request>& request, const Answered& answer) {
  _turns.Add({request->Http.ClientAddress, request->PlayerId.value_or("")},
             [request, answer](Host& host) { host.AnswerNow(request, answer); });
}

void Host::AnswerNow(const std::shared_ptr<Request>& request, const Answered& answer) {
  try {
    Reply reply = _slowWorkers ? _backend->Answer(*request) : _backend->AnswerAtOnce(*request);
    const auto send = [answer, response = std::move(reply.Answer)](Host& host) {
      host._answers.push_back({answer, response});
    };
    // A closed queue refuses the delayed answer, which then joins the others without its delay.
    if (reply.Delay <= 0 || !_queue->Add(send, reply.Delay)) send(*this);
  } catch (const SlowWork& work) {
    LetOthersWork(work, request, answer);
  }
}

void Host::LetOthersWork(const SlowWork& work, const std::shared_ptr<Request>& request, const Answered& answer) {
  // Without a function to run, the request merely waits for another turn.
  if (!work.Run) return Await(request, answer);
  // Runs on a worker, so it captures the queue and not the host. The result is stored before the
  // request is queued again, and the queue's lock hands both over to the backend's thread.
  const auto run = [queue = _queue, run = work.Run, request, answer](bool hasTime) {
    try {
      if (hasTime) request->Results.push_back(run());
      if (hasTime && queue->Add([request, answer](Host& host) { host.Await(request, answer); })) return;
      answer({.Status = 503});  // the server ends
    } catch (const std::exception& error) {
      Engine::Log::Error("Server: slow work has failed: {}", error.what());
      answer({.Status = 500});
    }
  };
  _slowWorkers->Add({request->Http.ClientAddress, work.PlayerId}, run);
}

std::shared_ptr<Engine::SocketPeer> Host::Connect(const Engine::HttpRequest& request,
                                                  std::shared_ptr<Engine::SocketPeer> client) {
  return std::make_shared<Peer>(_queue, request.ClientAddress, std::move(client));
}

void Host::RunCommand(const std::string& line) {
  _queue->Add(InTurn({}, [line](Host& host) { host._backend->RunCommand(line); }));
}

// With a thread of its own, the server sends the first answers before it has done all that waits.
void Host::DoWork(double until) {
  const auto begin = std::chrono::steady_clock::now();
  // All due arrivals enter the turns before the next turn is chosen, so a newcomer can compete
  // with those already waiting. The batch time is checked after a turn, so at least one is taken
  // if there is any.
  do
    while (const Work work = _queue->Take(until)) Engine::Guarded([&] { work(*this); });
  while (TakeTurn() && (!_slowWorkers || SecondsSince(begin) < _batch));
  SendAnswers();
}

bool Host::TakeTurn() {
  const auto turn = _turns.Take();
  if (!turn) return false;
  const double begin = Engine::ThreadMilliseconds();  // a pause of the thread is nobody's fault
  Engine::Guarded([&] { turn->Task(*this); });
  if (_slowWorkers) _turns.Charge(*turn, (Engine::ThreadMilliseconds() - begin) / 1000);
  return true;
}

// The disk is slow, so all requests that have waited for it share the next write.
void Host::SendAnswers() {
  if (_answers.empty()) return;
  const auto begin = std::chrono::steady_clock::now();
  // No answer may report success before its changes are stored; if the sync fails, the whole batch
  // gets status 500.
  const bool isStored = _backend->Sync();
  // A sync of 2 ms allows 8 ms of work; 1 ms is raised from 4 to 5 ms, and 10 ms is cut from 40 to
  // 15 ms.
  _batch = std::clamp(BatchPerSync * SecondsSince(begin), ShortBatch, LongBatch);
  for (auto& [answer, response] : std::exchange(_answers, {}))
    Engine::Guarded([&] { answer(isStored ? std::move(response) : Engine::HttpAnswer{.Status = 500}); });
}

void Host::DoWorkOfFrame() {
  const double now = Engine::Time::Real();
  DoWork(now);
  if (now < _nextTick) return;
  // Counted from now and not from the planned time, so a long delay is not followed by a burst of
  // ticks.
  _nextTick = now + SecondsBetweenTicks;
  for (const auto& [channel, subscription] : _backend->Live.WatchedChannels())
    _turns.Add({"", "simulated players"},
               [subscription](Host& host) { host._backend->Live.Tick(subscription.first, subscription.second); });
  // In a stepped run the ticks just added still finish in this frame. The thread finds them in its
  // next round, because it does not pause while turns wait.
  if (!_slowWorkers) DoWork(now);
}

void Host::RunThread() {
  while (true) {
    DoWorkOfFrame();
    const bool hasTicks = _backend->Live.HasSubscriptions();
    // Held from the checks until the wait releases it, so no arrival can slip in between and leave
    // the thread asleep.
    std::unique_lock lock(_queue->Mutex);
    if (_queue->IsClosed) return;
    if (!_turns.IsEmpty()) continue;
    double next = hasTicks ? _nextTick : Always;
    if (!_queue->Waiting.empty()) next = std::min(next, _queue->Waiting.begin()->first);
    const double pause = next - Engine::Time::Real();
    // An infinite duration cannot be converted for wait_for, hence the separate wait. Either may
    // wake early, which only costs another round.
    if (pause == Always)
      _queue->Wake.wait(lock);
    else if (pause > 0)
      _queue->Wake.wait_for(lock, std::chrono::duration<double>(pause));
  }
}

}  // namespace Server
