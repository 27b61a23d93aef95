/*
 * Times an HTTP round trip against a listener in the same process, counting the sending and one
 * frame but not the waiting between them. The answer's callback sets a flag, and the loop is
 * stepped until that flag is seen. Manual time leaves the sleeps and the building of the request
 * out of the result.
 */
#include <benchmark/benchmark.h>

#include <thread>

#include "engine/frame/FrameMeter.h"
#include "engine/frame/Loop.h"
#include "engine/net/NetListener.h"

using namespace Engine;

namespace {
struct Host : NetHost {
  void Answer(HttpRequest, std::function<void(HttpAnswer)> answer) override {
    answer({.Status = 200, .Body = std::string(10000, 'a')});
  }
  std::shared_ptr<SocketPeer> Connect(const HttpRequest&, std::shared_ptr<SocketPeer>) override { return nullptr; }
};

template <class F>
double SecondsOf(F work) {
  // The clock is in milliseconds, while SetIterationTime wants seconds: 0.25 ms becomes 0.00025.
  const double begin = ThreadMilliseconds();
  work();
  return (ThreadMilliseconds() - begin) / 1000;
}
}  // namespace

// The main thread's cost of one request over a real connection: sending it, and the frame that brings the answer.
static void HttpRequestOnTheMainThread(benchmark::State& state) {
  Loop loop;
  const NetListener listener(std::make_shared<Host>());
  Http& http = Http::Current();
  http.AllowPlain(listener.Address());
  for (auto _ : state) {
    bool isAnswered = false;
    const HttpRequest request{.Method = "POST", .Address = listener.Address(), .Body = std::string(500, 'a')};
    double cost = SecondsOf([&] { http.Send(request, {&http, [&](const HttpAnswer&) { isAnswered = true; }}); });
    double frame = 0;
    while (!isAnswered) {
      std::this_thread::sleep_for(std::chrono::microseconds(100));
      // Assigned, not added: frames that end without the answer are overwritten, so the last one
      // alone counts.
      frame = SecondsOf([&] { loop.Step(1.0f / 60); });
    }
    state.SetIterationTime(cost + frame);
  }
}
BENCHMARK(HttpRequestOnTheMainThread)->UseManualTime()->Unit(benchmark::kMicrosecond);
