#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "sdk/core/PlatformBase.h"

// Queues the calls to a platform until the platform is initialised, and then makes them in order.
template <class PlatformBase>
class PlatformCalls : public Engine::Tracked {
 public:
  using Call = std::function<void(PlatformBase&)>;

  explicit PlatformCalls(std::shared_ptr<PlatformBase> platform) : Platform(std::move(platform)) {
    Platform->OnInitializeFinished.Add(this, [this] {
      for (const Call& call : std::exchange(_queuedCalls, {})) Send(call);
    });
  }

  void Send(const Call& call) {
    if (Platform->IsInitialized())
      Engine::Guarded([&] { call(*Platform); });
    else if (_queuedCalls.size() < MaxQueuedCalls)
      _queuedCalls.push_back(call);
  }

  const std::shared_ptr<PlatformBase> Platform;

 private:
  static constexpr std::size_t MaxQueuedCalls = 1000;  // a platform without API keys never initialises

  std::vector<Call> _queuedCalls;
};
