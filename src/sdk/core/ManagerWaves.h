#pragma once
#include <vector>

#include "sdk/core/ManagerBase.h"

namespace Brivanta::MarketingSDK::Core {

struct ManagerWavesSave {
  static inline Engine::DateTime FirstSessionTime{};  // UTC; none before the first session
  BOOST_DESCRIBE_CLASS(ManagerWavesSave, (), (FirstSessionTime), (), ())
};

// Makes the managers and lets each begin in its time.
class ManagerWaves : public Engine::Service {
 public:
  using Service::Service;

  template <class... Managers>
  void Make() {
    (_managers.push_back(&Owner.Get<Managers>()), ...);
  }
  void Begin();

 private:
  void BeginWave(ManagerInitializeTime wave);
  void OnReachabilityChanged();

  std::vector<ManagerBase*> _managers;  // they live as long as the loop
  bool _hasBegun[3] = {};
  bool _isFirstSession = false;
};

}  // namespace Brivanta::MarketingSDK::Core
