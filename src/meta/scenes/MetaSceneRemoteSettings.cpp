/*
 * Registers the fields of MetaSceneRemoteSettings with remote config through a static object.
 */
#include "meta/scenes/MetaSceneRemoteSettings.h"

#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<MetaSceneRemoteSettings> metaSceneRemoteSettings;
