#include "sdk/core/util/UserUtils.h"

#include "engine/data/Bytes.h"
#include "engine/data/Preferences.h"
#include "sdk/core/save/SaveDefinitionClass.h"

namespace {

const SaveDefinitionClass<UserUtilsSave> saved;

constexpr const char* ConstantIdKey = "MarketingSDK_ConstantUserId";
constexpr const char* NoAdvertisingId = "00000000-0000-0000-0000-000000000000";

bool wasTempIdMadeNow = false;

// "en_GB.UTF-8", or "C".
std::string Locale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(name); value && *value) return value;
  return {};
}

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

std::string UserUtils::ConstantUserId() {
  if (!Engine::Preferences::Has(ConstantIdKey)) SetConstantUserId(Engine::RandomUuid());
  return Engine::Preferences::GetText(ConstantIdKey);
}

void UserUtils::SetConstantUserId(const std::string& userId) {
  const bool hadTempId = !Engine::Preferences::Has(ConstantIdKey) && !UserUtilsSave::TempUserId.empty();
  Engine::Preferences::SetText(ConstantIdKey, userId);
  if (hadTempId) OnUserIdChangedTempToConstant.Raise();
}

bool UserUtils::IsOldUserUsingTempUserId() {
  return !Engine::Preferences::Has(ConstantIdKey) && !UserUtilsSave::TempUserId.empty() && !wasTempIdMadeNow;
}

void UserUtils::GetAdvertisingId(const Engine::Action<std::string, bool>& callback) {
  callback(NoAdvertisingId, true);  // this platform has none
}

void UserUtils::GetNotificationStatus(const Engine::Action<PermissionStatus>& callback) {
  NotificationStatus = PermissionStatus::Authorized;  // a desktop asks nobody
  callback(NotificationStatus);
}

std::string UserUtils::GetLocaleCountry() {
  const std::string locale = Locale();
  const std::size_t country = locale.find('_');
  return country == std::string::npos ? "" : locale.substr(country + 1, 2);
}

std::string UserUtils::GetLocaleLanguage() {
  const std::string language = Locale().substr(0, 2);
  return language.size() == 2 && std::islower(language[0]) && std::islower(language[1]) ? language : "en";
}
