/*
 * One static object ties the team settings to remote config.
 */
#include "social/teams/TeamRemoteSettings.h"

#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<TeamRemoteSettings> teamRemoteSettings;
