#include "guidance/tutorials/TutorialSaveData.h"

#include "foundation/config/RemoteConfigs.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<TutorialSaveData> saved(SaveFieldType::Synced);

void TutorialSaveData::MarkPassedPropellerTutorial() {
  IsPropellerTutorialCompleted |= RemoteConfigs::PropellerUnlockLevel < GlobalSaveData::Level();
}

void TutorialSaveData::MarkPassedSuperPowerTutorials() {
  _isTileBreakerTutorialCompleted |= RemoteConfigs::TileBreakerUnlockLevel < GlobalSaveData::Level();
  _isRowBreakerTutorialCompleted |= RemoteConfigs::RowBreakerUnlockLevel < GlobalSaveData::Level();
  _isColumnBreakerTutorialCompleted |= RemoteConfigs::ColumnBreakerUnlockLevel < GlobalSaveData::Level();
}

void TutorialSaveData::SetBoosterTutorialCompleted() {
  _isBoosterTutorialCompleted = true;
  SaveManager::SaveClassAtFrameEnd<TutorialSaveData>();
}
