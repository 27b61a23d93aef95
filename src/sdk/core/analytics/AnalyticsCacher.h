#pragma once
#include <functional>
#include <memory>

#include "sdk/core/analytics/AnalyticsPlatformBase.h"

// Queues the calls to an analytics platform until the platform is initialised.
class AnalyticsCacher : public Engine::Tracked {
 public:
  using Call = std::function<void(AnalyticsPlatformBase&)>;

  explicit AnalyticsCacher(std::shared_ptr<AnalyticsPlatformBase> platform) : Platform(std::move(platform)) {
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

  const std::shared_ptr<AnalyticsPlatformBase> Platform;

 private:
  static constexpr std::size_t MaxQueuedCalls = 1000;  // a platform without API keys never initialises

  std::vector<Call> _queuedCalls;
};
