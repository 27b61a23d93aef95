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

  // Tells the managers that have begun. An error in one does not keep it from the others.
  template <class... Values>
  void Tell(void (ManagerBase::*hook)(Values...), const std::type_identity_t<Values>&... values) {
    for (ManagerBase* manager : std::vector(_begun)) Engine::Guarded([&] { (manager->*hook)(values...); });
  }

 private:
  void BeginWave(ManagerInitializeTime wave);
  void Initialize(ManagerBase& manager);

  std::vector<ManagerBase*> _managers, _begun;  // they live as long as the loop
  bool _hasBegun[3] = {};
  bool _isFirstSession = false;
};

}  // namespace Brivanta::MarketingSDK::Core
