/*
 * Registers the A/B test and catalogue fields as remote config keys through static objects.
 */
#include "sdk/core/remote_config/AdapterRemoteConfigs.h"

#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<ABRemoteConfigs> tests;
static const RemoteConfigDefinitionClass<StoreRemoteConfigs> store;
