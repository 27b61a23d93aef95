/*
 * Keeps the player's meta progress in static fields, which are registered as a synced save. Most
 * setters also request a save at the end of the frame. MetaSceneManager uses them when a scene is
 * finished and the next one begins, while the jumps at the end rewrite the progress and announce
 * the new index.
 */
#include "meta/scenes/MetaSceneSaveData.h"

#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialManager.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

namespace Game::MetaScene {

namespace {

const SaveDefinitionClass<MetaSceneSaveData> metaSceneSaveData(SaveFieldType::Synced);

void SaveProgressAtFrameEnd() { SaveManager::SaveClassAtFrameEnd<MetaSceneSaveData>(); }

// Only the level survives of the scene progress. The save is requested by ResetCompletedTaskIds,
// after the other fields have been set.
void JumpToMetaSceneLevel(int level) {
  MetaSceneSaveData::_metaSceneLevel = level;
  MetaSceneSaveData::_currentMetaSceneVersionNumber = -1;
  MetaSceneSaveData::_currentMetaSceneId.clear();
  MetaSceneSaveData::_completedMetaSceneIds.clear();
  MetaSceneSaveData::ResetCompletedTaskIds();
  Signals::Get<MetaSceneIndexChanged>().Dispatch();
}

}  // namespace

void MetaSceneSaveData::SetTaskIdCompleted(int taskId) {
  // IsSceneCompleted counts these entries, so an id listed twice would complete a scene one task
  // early.
  if (!Common::Contains(_completedTaskIds, taskId)) _completedTaskIds.push_back(taskId);
  SaveProgressAtFrameEnd();
}

void MetaSceneSaveData::SetIsCutsceneShown(bool isShown) {
  _isCutsceneShown = isShown;
  SaveProgressAtFrameEnd();
}

void MetaSceneSaveData::SetIsDialogueDue(bool isDue) {
  _isDialogueDue = isDue;
  SaveProgressAtFrameEnd();
}

// Requests no save, nor does the version setter; OnNextMetaSceneLoaded saves after calling both.
void MetaSceneSaveData::SetCurrentMetaSceneId(std::string id) { _currentMetaSceneId = std::move(id); }

void MetaSceneSaveData::SetCurrentMetaSceneVersionNumber(int version) { _currentMetaSceneVersionNumber = version; }

void MetaSceneSaveData::IncrementMetaSceneLevel() {
  ++_metaSceneLevel;
  SaveProgressAtFrameEnd();
}

void MetaSceneSaveData::ResetCompletedTaskIds() {
  _completedTaskIds.clear();
  SaveProgressAtFrameEnd();
}

void MetaSceneSaveData::IncrementMetaActiveStepsForceOpenShownCount() {
  ++_metaActiveStepsForceOpenShownCount;
  SaveProgressAtFrameEnd();
}

bool MetaSceneSaveData::ShouldForceOpenMetaActiveStep() {
  const auto& manager = MetaSceneManager::Instance();
  // Without an available task the minimum is the largest int, so the balance test keeps the popup
  // from being forced.
  return manager && _metaActiveStepsForceOpenShownCount < MetaSceneRemoteSettings::MetaActiveStepsForceOpenCount &&
         GlobalSaveData::PlayerStar() >= manager->GetMinimumStarToCompleteATask() &&
         !Common::Contains(TutorialManager::TutorialLevels, GlobalSaveData::Level());
}

void MetaSceneSaveData::OnRestored() { Signals::Get<MetaSceneInitialLoadingCompleted>().Dispatch(); }

void MetaSceneSaveData::SwitchToNextMetaScene() { JumpToMetaSceneLevel(_metaSceneLevel + 1); }

// Takes the level from the number of scenes in the manager's list, so the manager must exist.
void MetaSceneSaveData::SwitchToLastMetaScene() {
  JumpToMetaSceneLevel(static_cast<int>(MetaSceneManager::Instance()->MetaSceneMinifiedInformations().size()));
}

void MetaSceneSaveData::ResetMetaSceneLevel() {
  _metaActiveStepsForceOpenShownCount = 0;
  JumpToMetaSceneLevel(1);
}

}  // namespace Game::MetaScene
