#pragma once
#include <vector>

#include "sdk/core/ManagerBase.h"

namespace Brivanta::MarketingSDK::Core {

// The saved time of the first session.
struct ManagerWavesSave {
  static inline Engine::DateTime FirstSessionTime{};  // UTC; zero before the first session
  BOOST_DESCRIBE_CLASS(ManagerWavesSave, (), (FirstSessionTime), (), ())
};

// Creates the SDK's managers and initializes each in its wave (see ManagerInitializeTime).
class ManagerWaves : public Engine::Service {
 public:
  using Service::Service;

  template <class... Managers>
  void Make() {
    (_managers.push_back(&Owner.Get<Managers>()), ...);
  }
  void Begin();
  bool HasBegun() const { return _hasBegun[0]; }

  // Calls a hook on all initialized managers. An exception in one does not stop the others.
  template <class... Values>
  void Notify(void (ManagerBase::*hook)(Values...), const std::type_identity_t<Values>&... values) {
    for (ManagerBase* manager : std::vector(_initialized)) Engine::Guarded([&] { (manager->*hook)(values...); });
  }

 private:
  void BeginWave(ManagerInitializeTime wave);
  void Initialize(ManagerBase& manager);

  std::vector<ManagerBase*> _managers, _initialized;  // they live as long as the loop
  bool _hasBegun[3] = {};
  bool _isFirstSession = false;
};

}  // namespace Brivanta::MarketingSDK::Core
