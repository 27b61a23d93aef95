/*
 * Registers LeaderboardRemoteConfigs with the remote config through one static object.
 */
#include "social/leaderboards/LeaderboardRemoteConfigs.h"

#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<LeaderboardRemoteConfigs> leaderboardRemote;
