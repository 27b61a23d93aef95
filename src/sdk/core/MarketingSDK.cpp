#include "sdk/core/MarketingSDK.h"

#include <limits>

#include "engine/objects/Objects.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"

namespace {

class ApplicationEvents : public Engine::Component {
 public:
  static constexpr int Order = std::numeric_limits<int>::min();

  void OnFocusChanged(bool hasFocus) override { MarketingSDK::OnApplicationPreFocus.Raise(hasFocus); }
  void OnPaused(bool isPaused) override { MarketingSDK::OnApplicationPrePause.Raise(isPaused); }
};

}  // namespace

void MarketingSDK::Start() {
  Engine::Object::New("MarketingSDK", &Engine::Objects::Current().Root()).Add<ApplicationEvents>();
  SaveManager::Start();
  RemoteConfig().Initialize();
  OnManagersCreated.Raise();
}

RemoteConfigManager& MarketingSDK::RemoteConfig() { return Engine::Loop::Of<RemoteConfigManager>(); }

Brivanta::MarketingSDK::Core::Notification::NotificationManager& MarketingSDK::NotificationManager() {
  return Engine::Loop::Of<Brivanta::MarketingSDK::Core::Notification::NotificationManager>();
}
