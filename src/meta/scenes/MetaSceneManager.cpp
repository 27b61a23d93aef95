/*
 * Connects the scene manager to the rest of the game. On creation it loads the catalogue,
 * subscribes to game signals and to the remote configuration and network events, then works out
 * the play order and the saved progress. Loading a scene waits for the UI frame, whose signal
 * starts Initialize.
 */
#include "meta/scenes/MetaSceneManager.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/assets/AssetAddressManager.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

ENGINE_COMPONENT(MetaSceneManager);

void MetaSceneManager::OnCreated() {
  Singleton::OnCreated();
  // An object that is not the instance stops here, so it subscribes to nothing.
  if (!IsInstance()) return;
  // Has to come before the play order is read, since each id is checked against the catalogue.
  _catalog = MetaSceneCatalog::Load();
  AssetAddressManager::Initialize();

  using Self = MetaSceneManager;
  Signals::Get<GameStateChanged>().AddListener(this, &Self::OnGameStateChanged);
  Signals::Get<UIFrameCreated>().AddListener(this, [this] { Initialize(true); });
  Signals::Get<RequestMetaSceneTaskComplete>().AddListener(this, &Self::OnRequestMetaSceneTaskComplete);
  Signals::Get<RequestDiaryPanelMetaScene>().AddListener(this, &Self::DiaryPanelPlayMetaSceneFromStartToEnd);
  Signals::Get<MetaSceneReplaySkipButtonClicked>().AddListener(this, &Self::OnMetaSceneReplaySkipButtonClicked);
  Signals::Get<RequestEndlessLeagueEnterMetaScene>().AddListener(this, &Self::OnRequestEndlessLeagueEnterMetaScene);
  Signals::Get<RequestSwitchToNormalMetaScenesFromEndlessMetaScene>().AddListener(
      this, &Self::OnRequestSwitchToNormalMetaScenesFromEndlessMetaScene);
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, &Self::OnLoadingCompleted);
  MarketingSDK::OnNetworkReachabilityChanged.Add(this, &Self::OnNetworkReachabilityChanged);

  // The order comes first, because missing saved ids are filled in from it.
  UpdateMetaSceneIdsFromRemote();
  CheckAndUpdateMetaSceneCurrentAndCompletedIds();
}

void MetaSceneManager::OnDestroyed() {
  // These two events belong to the SDK, so the manager takes itself off them before it is gone.
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Remove(this, &MetaSceneManager::OnLoadingCompleted);
  MarketingSDK::OnNetworkReachabilityChanged.Remove(this, &MetaSceneManager::OnNetworkReachabilityChanged);
  // After a cloud restore the next manager may show another scene.
  if (GameStatus::IsReloadDestroy) SetCurrentMetaScene(nullptr);
  Singleton::OnDestroyed();
}
