#include "events/rush/RushEventSaveData.h"

#include "engine/data/Record.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<RushEventSaveData> RushEventSaved(SaveFieldType::Synced);

void RushEventSaveData::Save() { SaveManager::SaveClassAtFrameEnd<RushEventSaveData>(); }

void RushEventSaveData::FollowCurrentEventID() {
  if (std::exchange(lastEventID, currentEventID) != currentEventID) AutoJoinPopupShowCountForCurrentEventID = 0;
}
