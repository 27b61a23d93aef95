#include "store/purchases/IAPManagerSaveData.h"

#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<IAPManagerSaveData> saved(SaveFieldType::Synced, "Quillmoor.Store.StoreSaveData");
