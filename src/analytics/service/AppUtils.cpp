#include "analytics/service/AppUtils.h"

#include "engine/device/DeviceState.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<AppUtilsSave> launchSave(SaveFieldType::Synced);

void AppUtils::IncrementAppLaunchCount() {
  ++AppUtilsSave::AppLaunchCount;
  SaveManager::SaveClassAtFrameEnd<AppUtilsSave>();
}

Engine::Task<> AppUtils::CheckForInternet(double tryDelayInSeconds) {
  while (Engine::DeviceState::Current().network == Engine::Reachability::None)
    co_await Engine::Seconds(tryDelayInSeconds);
}
