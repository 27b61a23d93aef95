/*
 * Registers the event's saved fields as synced, and requests their save for the end of the frame.
 */
#include "events/seven_streak/SevenStreakEventSaveData.h"

#include "engine/data/Record.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<SevenStreakEventSaveData> SevenStreakSaved(SaveFieldType::Synced);

void SevenStreakEventSaveData::Save() { SaveManager::SaveClassAtFrameEnd<SevenStreakEventSaveData>(); }
