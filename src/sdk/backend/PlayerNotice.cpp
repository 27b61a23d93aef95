/*
 * Shows each notice once per loop, as soon as the remote configuration is loaded and a dialog can
 * appear.
 */
#include "sdk/backend/PlayerNotice.h"

#include <set>

#include "engine/base/Log.h"
#include "engine/frame/Loop.h"
#include "engine/text/Terms.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

namespace {

struct PlayerNotices : Engine::Service {
  using Service::Service;
  std::set<std::string> Shown;
};

}  // namespace

void TellPlayer(const char* term) {
  // Noted before the wait, so a repeated call meanwhile adds no second dialog.
  if (!Engine::Loop::Of<PlayerNotices>().Shown.insert(term).second) return;
  // The task keeps only the pointer, so the term must outlive the wait.
  Engine::RunTask([term]() -> Engine::Task<> {
    co_await Engine::Until(
        [] { return MarketingSDK::RemoteConfig().IsLoadingCompleted() && MarketingSDK::InfoDialog.IsAlive(); });
    co_await Engine::RealSeconds(1);
    const std::string text = Engine::Terms::Current().Text(term);
    Engine::Log::Warning("{}", text);
    MarketingSDK::ShowInfoDialogPanel(text);
  });
}
