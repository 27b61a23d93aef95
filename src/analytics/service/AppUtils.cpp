#include "analytics/service/AppUtils.h"

#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<AppUtilsSave> launchSave(SaveFieldType::Synced);

void AppUtils::IncrementAppLaunchCount() {
  ++AppUtilsSave::AppLaunchCount;
  SaveManager::SaveClassAtFrameEnd<AppUtilsSave>();
}
