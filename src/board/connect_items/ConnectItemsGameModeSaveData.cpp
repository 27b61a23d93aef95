/*
 * Registers the record of played connect-items levels as synced save data, adds to it and searches
 * it.
 */
#include "board/connect_items/ConnectItemsGameModeSaveData.h"

#include "foundation/utils/Lists.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<ConnectItemsGameModeSaveData> connectItemsSaved(SaveFieldType::Synced);

void ConnectItemsGameModeSaveData::AddCurrentLevelToPlayedConnectItemsGameModeLevels() {
  // The level number is read at this moment, so the call has to come before a win raises it;
  // Connect therefore calls this before SwitchToSuccess.
  _playedConnectItemsGameModeLevels.push_back(GlobalSaveData::Level());
  // Saved together with the reward, so that a crash cannot pay it twice.
  SaveManager::SaveClassAtFrameEnd<ConnectItemsGameModeSaveData>();
}

bool ConnectItemsGameModeSaveData::IsCurrentLevelConnectItemsGameModeLevelPlayed() {
  return Game::Common::Contains(_playedConnectItemsGameModeLevels, GlobalSaveData::Level());
}
