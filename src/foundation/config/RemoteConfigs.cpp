#include "foundation/config/RemoteConfigs.h"

#include "foundation/config/ThemeRemoteSettings.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<RemoteConfigs> game;
static const RemoteConfigDefinitionClass<ThemeRemoteSettings> theme;
