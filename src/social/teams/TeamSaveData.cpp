#include "social/teams/TeamSaveData.h"

#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<TeamSaveData> teamSave(SaveFieldType::Synced);
