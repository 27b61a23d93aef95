/*
 * Declares the purchase history as synced save data through a static object.
 */
#include "sdk/core/iap/IAPManagerSave.h"

#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<IAPManagerSave> saved(SaveFieldType::Synced);
