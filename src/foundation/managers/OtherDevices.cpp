#include "foundation/managers/OtherDevices.h"

#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"
#include "foundation/managers/GameStatus.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveStores.h"

bool OtherDevices::MayHaveNews() {
  // The network is known when the menu is shown.
  const bool isStarting = GameStatus::CurrentGameState <= GameState::Loading;
  return Engine::Loop::Of<SaveStores>().MayHaveNews() && (isStarting || MarketingSDK::IsConnectedToInternet());
}

// Changes that arrive in a level are merged at its end.
void OtherDevices::Await(double longest, const Engine::Action<>& work) {
  if (GameStatus::IsInLevel() || !MayHaveNews()) return work();
  Engine::RunTask([=]() -> Engine::Task<> {
    const double giveUp = Engine::Time::Real() + longest;
    co_await Engine::Until([giveUp] { return !MayHaveNews() || Engine::Time::Real() >= giveUp; });
    if (!GameStatus::IsReloadDestroy) work();
  });
}
