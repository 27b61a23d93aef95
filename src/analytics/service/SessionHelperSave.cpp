/*
 * Registers the session count for saving, and advances it with a save requested for the end of the
 * frame.
 */
#include "analytics/service/SessionHelperSave.h"

#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<SessionHelperSave> sessionSave(SaveFieldType::Synced);

void SessionHelperSave::CountSession() {
  ++SessionCount;
  SaveManager::SaveClassAtFrameEnd<SessionHelperSave>();
}
