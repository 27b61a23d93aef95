#include "app/game/SceneReload.h"

#include "app/game/GameManager.h"
#include "engine/objects/Scenes.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/ManagerBase.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveManager.h"
#include "ui/level/hint/HintLoadingWindow.h"
#include "ui/manager/UIInputBlockController.h"

using Engine::Scenes;

SceneReload::SceneReload(Engine::Loop& loop) : Service(loop) {
  SaveManager::OnChangedElsewhere.Add(this, &SceneReload::Restore);
  PlayerSwitch::WithoutGame = {this, &SceneReload::Begin};
}

// The other device must not end the level that is played on this one.
void SceneReload::WhenHome(const Engine::Action<>& work) {
  Engine::RunTask([work]() -> Engine::Task<> {
    co_await Engine::Until([] { return !GameStatus::IsInLevel(); });
    work();
  });
}

// The balances come from the backend and not with the saves, so they are fetched first.
void SceneReload::Restore() {
  if (std::exchange(_isRestoreWaiting, true)) return;
  WhenHome({this, [this] {
              MarketingSDK::BackendServiceManager().GetUserDataRequestWithAllKeys({this, &SceneReload::RestoreMerged});
            }});
}

void SceneReload::RestoreMerged(bool isMerged) {
  _isRestoreWaiting = false;
  if (!isMerged || GameStatus::IsInLevel()) {
    Engine::RunTask([tryAgain = Engine::Action<>(this, &SceneReload::Restore)]() -> Engine::Task<> {
      co_await Engine::RealSeconds(1);
      tryAgain();
    });
    return;
  }
  const auto onRestored = [this](bool isDifferent) {
    if (GameStatus::IsInLevel()) return Restore();  // it has begun meanwhile
    if (isDifferent) Begin();
  };
  SaveManager::Restore({this, onRestored}, [] { return !GameStatus::IsInLevel(); });
}

// Save data that arrives during a reload needs another one, because the new managers may have read the old data.
void SceneReload::Begin(const PlayerSwitch::Work& whileUnloaded) {
  if (!IsRunning()) {
    _routine = Engine::RunTask(Reload(whileUnloaded));
    return;
  }
  Engine::RunTask([this, whileUnloaded]() -> Engine::Task<> {
    co_await Engine::Until(_routine);
    Begin(whileUnloaded);
  });
}

bool SceneReload::IsGameReady() { return GameManager::Instance() && StartingManagers::Count == 0; }

void SceneReload::EndLevel() {
  if (!GameManager::Instance() || GameStatus::CurrentGameState != GameState::Gameplay) return;
  GameManager::Instance()->ResetAllInGameActions();
  GlobalSaveData::_isGameplayFinished = true;  // the player did not abandon the level
  GameManager::Instance()->ChangeGameState(GameState::Menu);
}

Engine::Task<> SceneReload::Reload(PlayerSwitch::Work whileUnloaded) {
  EndLevel();  // first, because the change to the menu hides every screen
  Signals::Get<RequestShowHintLoadingWindow>().Dispatch(
      std::make_shared<HintLoadingWindowProperties>(HintLoadingReason::MetaLoadingWait, 15));
  GameStatus::IsReloadDestroy = true;
  MicroDelayedCall::KillAll(false);
  Engine::Tweens::KillAll();
  Scenes::Load(Scenes::Empty);
  co_await Engine::Until([] { return Scenes::IsLoaded(Scenes::Empty); });
  GameStatus::IsReloadDestroy = false;
  if (whileUnloaded) co_await whileUnloaded();
  Scenes::Load(Scenes::Game);
  co_await Engine::Until([] { return IsGameReady(); });
  // Before the new scene's own blocks begin.
  Signals::Get<UIManagerChangeUserInputBlocking>().Dispatch(UIInputBlockController::RemoveAllReasons, false);
  Signals::Get<LoadingFinished>().Dispatch();
  Signals::Get<GameSceneReloaded>().Dispatch();
  Signals::Get<OnSaveDataRestoreFinished>().Dispatch();
  Signals::Get<RequestHideHintLoadingWindow>().Dispatch();
}
