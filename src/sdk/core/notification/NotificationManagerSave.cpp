/*
 * Registers the push token, notification setting and queue as saved data.
 */
#include "sdk/core/notification/NotificationManagerSave.h"

#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<NotificationManagerSave> saved;
