/*
 * Registers the team battle's remote config and save data through static objects, which have
 * internal linkage and so cannot be named from other files.
 */
#include "events/team_battle/TeamBattleEventData.h"

#include "engine/data/Record.h"
#include "events/team_battle/TeamBattleEventRemoteConfigs.h"
#include "events/team_battle/TeamBattleEventSaveData.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/remote_config/RemoteRange.h"
#include "sdk/core/save/SaveDefinitionClass.h"

static const RemoteConfigDefinitionClass<TeamBattleEventRemoteConfigs> teamBattleRemote;
static const SaveDefinitionClass<TeamBattleEventSaveData> teamBattleSave(SaveFieldType::OfServer);
// Gives the three gain settings the bounds 0 and 1000. A further gain setting would need its own
// entry.
static const RemoteRange teamBattleGainRanges[] = {{TeamBattleEventRemoteConfigs::NLevelTeamBattleGain, 0, 1000},
                                                   {TeamBattleEventRemoteConfigs::HLevelTeamBattleGain, 0, 1000},
                                                   {TeamBattleEventRemoteConfigs::VHLevelTeamBattleGain, 0, 1000}};
