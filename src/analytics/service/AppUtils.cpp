/*
 * Keeps the saved count of launches and offers a wait that polls until the device reports a
 * network.
 */
#include "analytics/service/AppUtils.h"

#include "engine/device/DeviceState.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<AppUtilsSave> launchSave(SaveFieldType::Synced);
static constexpr const char* LAUNCH_COUNT_CACHE_KEY = "TALLYMETRIC_LAUNCHCOUNT";  // of older builds

void AppUtils::IncrementAppLaunchCount() {
  int& count = AppUtilsSave::AppLaunchCount;
  // A saved 0 falls back to the old key: a 7 found there becomes 8. Once the count is above 0 the
  // key is not read.
  if (count == 0) count = Engine::Preferences::GetInt(LAUNCH_COUNT_CACHE_KEY);
  ++count;
  SaveManager::SaveClassAtFrameEnd<AppUtilsSave>();
}

Engine::Task<> AppUtils::CheckForInternet(double tryDelayInSeconds) {
  while (Engine::DeviceState::Current().network == Engine::Reachability::None)
    co_await Engine::Seconds(tryDelayInSeconds);
}
