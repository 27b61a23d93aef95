/*
 * Registers the counters of the ad continues as synced data.
 */
#include "store/ads/AdSaveData.h"

#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<AdSaveData> adSave(SaveFieldType::Synced);
