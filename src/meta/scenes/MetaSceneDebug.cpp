// MetaSceneManager: the operations of the debug panel and of the administrator's buttons.
#include "engine/device/DebugOption.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"

namespace Game::MetaScene {

namespace {

// A tester who jumps ahead should not have the task popup opened by force.
void UseUpForcedPopupOpenings() {
  // Adds three to the saved count on each call, whatever it was before.
  for (int i = 0; i < 3; ++i) MetaSceneSaveData::IncrementMetaActiveStepsForceOpenShownCount();
}

void RefreshHomePageProgress() { Signals::Get<RequestMainMenuPanelMetaSceneProgress>().Dispatch(false, nullptr); }

// The table's buttons reach the manager through this check; only "cut-scene" bypasses it, as it
// just dispatches a signal.
MetaSceneManager& ReadyManager() {
  Engine::DebugOption::Require(GameStatus::CurrentGameState == GameState::Menu, "the menu is not shown");
  return *MetaSceneManager::Instance();
}

// The operation is a template argument, so each instance is a plain function without captures
// whose address fits into the table below.
template <void (MetaSceneManager::*Operation)()>
void RunOnManager() {
  (ReadyManager().*Operation)();
}

void BuildNextTask() {
  MetaSceneManager& manager = ReadyManager();
  // Builds the first available task. With none available, only the progress display is refreshed.
  if (const auto tasks = manager.GetAvailableTasks(); !tasks.empty()) manager.CompleteTask(tasks.front().taskId);
  RefreshHomePageProgress();
}

using Engine::DebugOption;
const DebugOption SceneDebugOptions[] = {
    DebugOption::Button("Scenes", "build-task", &BuildNextTask),
    DebugOption::Button("Scenes", "all-but-last-task",
                        &RunOnManager<&MetaSceneManager::CompleteAllTasksExceptLast__Editor>),
    DebugOption::Button("Scenes", "complete-scene", &RunOnManager<&MetaSceneManager::CompleteCurrentScene>),
    DebugOption::Button("Scenes", "next-scene", &RunOnManager<&MetaSceneManager::SwitchToNextMetaScene__Editor>),
    DebugOption::Button("Scenes", "last-scene", &RunOnManager<&MetaSceneManager::SwitchToLastMetaScene__Editor>),
    DebugOption::Button("Scenes", "reset-tasks", &RunOnManager<&MetaSceneManager::ResetCurrentCompletedTasks__Editor>),
    DebugOption::Button("Scenes", "reset-scenes", &RunOnManager<&MetaSceneManager::ResetMetaScene__ForEditorOnly>),
    DebugOption::Button("Scenes", "cut-scene", [] { Signals::Get<ShowCutSceneRequested>().Dispatch(); }),
    DebugOption::Button("Scenes", "league-arena",
                        &RunOnManager<&MetaSceneManager::OnRequestEndlessLeagueEnterMetaScene>),
};

}  // namespace

void MetaSceneManager::ResetMetaScene__ForEditorOnly() {
  // Asks for a decrease by the whole balance, 7 for 7 stars. A negative balance gives 0 instead of
  // a negative amount.
  GlobalSaveData::DecreaseStar(std::max(GlobalSaveData::PlayerStar(), 0), std::nullopt, true);
  MetaSceneSaveData::ResetMetaSceneLevel();
  Signals::Get<PlayerStarChanged>().Dispatch();
  // Initialize gets no level as an argument, so the saved level has to be reset before this call.
  Initialize(false);
  ClearAllCompletedTasks();
  Signals::Get<MetaSceneResetted>().Dispatch();
}

void MetaSceneManager::CompleteAllTasksExceptLast__Editor() {
  // Both conditions are read anew on each pass, since CompleteTask changes them. With 10 tasks and
  // 7 completed, 3 are left, so two more are built and the loop stops at 1. The first condition
  // protects front() and also ends the loop when several tasks remain but none is available. The
  // signed size keeps the subtraction from wrapping around.
  while (!GetAvailableTasks().empty() &&
         GetCurrentMetaSceneTaskCount() - std::ssize(MetaSceneSaveData::CompletedTaskIds()) > 1)
    CompleteTask(GetAvailableTasks().front().taskId);
  UseUpForcedPopupOpenings();
  RefreshHomePageProgress();
}

void MetaSceneManager::SwitchToNextMetaScene__Editor() {
  // Levels end at the scene count: with 5 scenes, level 4 still moves on and level 5 returns
  // without touching the save.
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

// Prepares the items again without a full Initialize. ResetMetaScene__ForEditorOnly has already
// run Initialize when it calls this.
void MetaSceneManager::ClearAllCompletedTasks() {
  MetaSceneSaveData::ResetCompletedTaskIds();
  PrepareMetaSceneItems(true);
}

}  // namespace Game::MetaScene
