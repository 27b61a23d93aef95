#include "sdk/core/util/UserUtils.h"

#include "engine/data/Bytes.h"
#include "engine/data/Preferences.h"
#include "sdk/core/save/SaveDefinitionClass.h"

namespace {

const SaveDefinitionClass<UserUtilsSave> saved;

constexpr const char* ConstantIdKey = "MarketingSDK_ConstantUserId";
constexpr const char* NoAdvertisingId = "00000000-0000-0000-0000-000000000000";

bool wasTempIdMadeNow = false;

}  // namespace

std::string UserUtils::UserId() {
  std::string constant = Engine::Preferences::GetText(ConstantIdKey);
  if (!constant.empty()) return constant;
  if (UserUtilsSave::TempUserId.empty()) {
    UserUtilsSave::TempUserId = Engine::RandomUuid();
    wasTempIdMadeNow = true;
  }
  return UserUtilsSave::TempUserId;
}

bool UserUtils::HasConstantUserId() { return !Engine::Preferences::GetText(ConstantIdKey).empty(); }

std::string UserUtils::ConstantUserId() {
  if (!HasConstantUserId()) SetConstantUserId(Engine::RandomUuid());
  return Engine::Preferences::GetText(ConstantIdKey);
}

void UserUtils::SetConstantUserId(const std::string& userId) {
  const bool hadTempId = !HasConstantUserId() && !UserUtilsSave::TempUserId.empty();
  Engine::Preferences::SetText(ConstantIdKey, userId);
  if (hadTempId) OnUserIdChangedTempToConstant.Raise();
}

bool UserUtils::IsOldUserUsingTempUserId() {
  return !HasConstantUserId() && !UserUtilsSave::TempUserId.empty() && !wasTempIdMadeNow;
}

void UserUtils::GetAdvertisingId(const Engine::Action<std::string, bool>& callback) {
  callback(NoAdvertisingId, true);  // this platform has none
}

void UserUtils::GetNotificationStatus(const Engine::Action<PermissionStatus>& callback) {
  NotificationStatus = PermissionStatus::Authorized;  // a desktop asks nobody
  callback(NotificationStatus);
}
