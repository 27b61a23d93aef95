/*
 * Registers the leaderboards' saved fields as belonging to the server's save.
 */
#include "social/leaderboards/LeaderboardSaveData.h"

#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<LeaderboardSaveData> leaderboardSave(SaveFieldType::OfServer);
