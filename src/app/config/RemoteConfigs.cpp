/*
 * Creates one definition object for each of the two settings structs at program start.
 */
#include "app/config/RemoteConfigs.h"

#include "app/config/ThemeRemoteSettings.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<RemoteConfigs> game;
static const RemoteConfigDefinitionClass<ThemeRemoteSettings> theme;
