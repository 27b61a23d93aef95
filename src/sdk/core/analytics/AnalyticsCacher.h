#pragma once
#include <functional>
#include <memory>

#include "sdk/core/analytics/AnalyticsPlatformBase.h"

// Keeps the calls to a service until it is ready for them.
class AnalyticsCacher : public Engine::Tracked {
 public:
  using Call = std::function<void(AnalyticsPlatformBase&)>;

  explicit AnalyticsCacher(std::shared_ptr<AnalyticsPlatformBase> platform) : Platform(std::move(platform)) {
    Platform->OnInitializeFinished.Add(this, [this] {
      for (const Call& call : std::exchange(_waiting, {})) Send(call);
    });
  }

  void Send(const Call& call) {
    if (Platform->IsInitialized())
      Engine::Guarded([&] { call(*Platform); });
    else if (_waiting.size() < MostWaiting)
      _waiting.push_back(call);
  }

  const std::shared_ptr<AnalyticsPlatformBase> Platform;

 private:
  static constexpr std::size_t MostWaiting = 1000;  // a service without its keys never gets ready

  std::vector<Call> _waiting;
};
