#include "app/startup/LoadingScene.h"

#include "analytics/TallymetricEventHelper.h"
#include "app/game/GameManager.h"
#include "app/game/GameStartUp.h"
#include "app/game/SceneReload.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DeviceFacts.h"
#include "engine/draw/Atlas.h"
#include "engine/objects/Scenes.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/GameFlowSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"

using Engine::Preferences;
using Engine::Scenes;

ENGINE_COMPONENT(LoadingScene);

namespace {

constexpr const char* LaunchCountKey = "Knotwell_AppLaunchCount";
constexpr int PingTimeout = 2000;  // ms

bool CountLaunch() {
  const int launches = Preferences::GetInt(LaunchCountKey);
  Preferences::SetInt(LaunchCountKey, launches + 1);
  if (launches == 0 && GameManager::InstalledBuildNumber() == -1)
    Preferences::SetInt(InstalledBuild::Key, Engine::DeviceFacts::VersionNumber);
  return launches == 0;
}

}  // namespace

Engine::Task<> LoadingScene::Load() {
  _isFirstSession = CountLaunch();
  co_await Engine::UnscaledSeconds(0.1);
  for (const char* folder : {"icons", "menu", "rewards"}) Engine::Atlas::Get().LoadAhead(folder);  // for the home page
  LinkNextPiece();
  Scenes::Add(Scenes::Sdk);
  co_await Engine::Until([] { return Scenes::IsLoaded(Scenes::Sdk) && MarketingSDK::IsStarted(); });
  LinkNextPiece();
  Engine::Loop::Of<SceneReload>();  // from now on a cloud restore may replace the save data
  TallymetricEventHelper::Initialize();
  MarketingSDK::BackendServiceManager().Ping(PingTimeout, {this, [this](bool isReached) { _isOnline = isReached; }});
  Scenes::Add(Scenes::Game);

  co_await Engine::UnscaledSeconds(Shortest / 2);
  LinkNextPiece();
  co_await Engine::UnscaledSeconds(Shortest / 2);
  LinkNextPiece();
  co_await Engine::Until([] { return MarketingSDK::DataCollectionManager().IsFinished(); });
  const double giveUp = Time::UnscaledNow() + LongestForRemote;
  co_await Engine::Until([this, giveUp] { return !IsRemoteAwaited() || Time::UnscaledNow() >= giveUp; });
  co_await Engine::Until([] { return SceneReload::IsGameReady(); });
  LinkNextPiece();
  // The second half of the start-up is queued first, so no answer to a request of the first half comes before it.
  Engine::PostToMain([] {
    Signals::Get<LoadingFinished>().Dispatch();
    Scenes::Unload(Scenes::Loading);
  });
  GameStartUp::Begin(*GameManager::Instance());
}

void LoadingScene::LinkNextPiece() {
  const std::size_t piece = _linkedPieces++;
  if (piece > 0 && piece <= links.size()) links[piece - 1]->SetActive(true);
  if (piece < pieces.size()) Engine::Tweens::Scale(pieces[piece], 1.35f, 0.3f).SetEase(Engine::Ease::OutBack);
}

void LoadingScene::OnDestroyed() { Engine::Atlas::Get().Unload("scenes/loading"); }

// A returning player who is offline does not wait for the remote config. The saves of another device come before the
// game begins, because its start changes the saves.
bool LoadingScene::IsRemoteAwaited() const {
  if (_isOnline && SaveManager::IsCheckingElsewhere()) return true;
  return !MarketingSDK::RemoteConfig().IsRemoteFetched() && (_isOnline || _isFirstSession);
}
