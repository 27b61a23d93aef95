// MetaSceneManager: the operations of the debug panel and of the administrator's buttons.
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"

namespace Game::MetaScene {

namespace {

// A tester who jumps ahead should not have the task popup opened by force.
void UseUpForcedPopupOpenings() {
  for (int i = 0; i < 3; ++i) MetaSceneSaveData::IncrementMetaActiveStepsForceOpenShownCount();
}

void RefreshHomePageProgress() { Signals::Get<RequestMainMenuPanelMetaSceneProgress>().Dispatch(false, nullptr); }

}  // namespace

void MetaSceneManager::ResetMetaScene__ForEditorOnly() {
  GlobalSaveData::DecreaseStar(std::max(GlobalSaveData::PlayerStar(), 0), std::nullopt, true);
  MetaSceneSaveData::ResetMetaSceneLevel();
  Signals::Get<PlayerStarChanged>().Dispatch();
  Initialize(false);
  ClearAllCompletedTasks();
  Signals::Get<MetaSceneResetted>().Dispatch();
}

void MetaSceneManager::CompleteAllTasksExceptLast__Editor() {
  while (!GetAvailableTasks().empty() &&
         GetCurrentMetaSceneTaskCount() - std::ssize(MetaSceneSaveData::CompletedTaskIds()) > 1)
    CompleteTask(GetAvailableTasks().front().taskId);
  UseUpForcedPopupOpenings();
  RefreshHomePageProgress();
}

void MetaSceneManager::SwitchToNextMetaScene__Editor() {
  if (MetaSceneSaveData::GetMetaSceneLevel() >= SceneCount()) return;
  MetaSceneSaveData::SwitchToNextMetaScene();
  UseUpForcedPopupOpenings();
  Initialize(false);
  RefreshHomePageProgress();
}

void MetaSceneManager::SwitchToLastMetaScene__Editor() {
  MetaSceneSaveData::SwitchToLastMetaScene();
  UseUpForcedPopupOpenings();
  Initialize(false);
  RefreshHomePageProgress();
}

void MetaSceneManager::ResetCurrentCompletedTasks__Editor() {
  MetaSceneSaveData::ResetCompletedTaskIds();
  Initialize(false);
  RefreshHomePageProgress();
}

void MetaSceneManager::ClearAllCompletedTasks() {
  MetaSceneSaveData::ResetCompletedTaskIds();
  PrepareMetaSceneItems(true);
}

void MetaSceneManager::CompleteTask(int taskId) {
  if (PlayableScene())
    MetaSceneUtils::CompleteTaskByTaskId(*PlayableScene(), _homeStage, taskId, {.shouldSendTaskCompleteSignal = true});
}

}  // namespace Game::MetaScene
