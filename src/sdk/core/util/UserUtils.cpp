/*
 * Decides which id the player has and asks a server for his region. A constant id in the
 * preferences comes before the temporary one in UserUtilsSave, and SetConstantUserId raises one of
 * two events when the id in use changes. Region requests go through one service, which collects
 * the callbacks, saves a usable answer and then calls them all.
 */
#include "sdk/core/util/UserUtils.h"

#include "engine/device/LocalNotifications.h"
#include "engine/net/Http.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/Utils.h"

using Brivanta::MarketingSDK::Core::Utilities::Utils::GenerateUUID;

namespace {

const SaveDefinitionClass<UserUtilsSave> userUtilsSaveClass;

constexpr const char* ConstantIdKey = "MarketingSDK_ConstantUserId";
constexpr const char* GeneratedIdKey = "MarketingSDK_GeneratedUserId";  // of this device, before the sign-up

// Not saved, so it is true only in the run that made the temporary id. This is how
// IsOldUserUsingTempUserId tells a returning player from a new one.
bool wasTempIdMadeNow = false;

struct Location {
  bool gdprApplies = false;
  std::string countryCode;
  BOOST_DESCRIBE_CLASS(Location, (), (gdprApplies, countryCode), (), ())
};

class LocationRequest : public Engine::Service {
 public:
  using Service::Service;

  void Ask(const Engine::Action<bool, std::string>& onComplete) {
    _waiting.Add(onComplete);
    // While a request runs, the callback only joins the waiting ones.
    if (std::exchange(_isRunning, true)) return;
    const Engine::Action<Engine::HttpAnswer> answered(this, &LocationRequest::Answered);
    if (const std::string& host = MarketingSDK::Settings().consentRegionAddress; !host.empty())
      Engine::Http::Current().Get(host + "/gdpr", Timeout, answered);
    else
      BackendServers::Get("/gdpr", Timeout, answered);
  }

 private:
  static constexpr double Timeout = 5;

  void Answered(const Engine::HttpAnswer& answer) {
    Location location;
    std::string error;
    if (answer.IsSuccess() && !Engine::ReadJson(answer.Body, location, error))
      SDKLog::Error(Engine::Format("The answer about the player's region is unreadable: {0}", error));
    // A failed or unreadable answer leaves the code empty and ends in the other branch, which also
    // resets gdprApplies. The region saved from an earlier answer then stays as it was.
    if (location.countryCode.size() == 2) {
      UserUtilsSave::CountryCode = location.countryCode;
      UserUtilsSave::GdprApplies = location.gdprApplies;
      SaveManager::SaveClassAtFrameEnd<UserUtilsSave>();
    } else {
      location = {};
    }
    // The flag and the list are reset before the callbacks run, so one that asks again starts a
    // new request.
    _isRunning = false;
    std::exchange(_waiting, {}).Raise(location.gdprApplies, location.countryCode);
  }

  Engine::Event<bool, std::string> _waiting;
  bool _isRunning = false;
};

}  // namespace

std::string UserUtils::UserId() {
  std::string constant = Engine::Preferences::GetText(ConstantIdKey);
  if (!constant.empty()) return constant;
  if (UserUtilsSave::TempUserId.empty()) {
    UserUtilsSave::TempUserId = GenerateUUID();
    wasTempIdMadeNow = true;
  }
  return UserUtilsSave::TempUserId;
}

bool UserUtils::HasConstantUserId() { return !Engine::Preferences::GetText(ConstantIdKey).empty(); }

std::string UserUtils::ConstantUserId() {
  if (!HasConstantUserId()) {
    const std::string id = GenerateUUID();
    // Remembered so that SetConstantUserId can later see that the id it replaces came from this
    // device.
    Engine::Preferences::SetText(GeneratedIdKey, id);
    SetConstantUserId(id);
  }
  return Engine::Preferences::GetText(ConstantIdKey);
}

void UserUtils::SetConstantUserId(const std::string& userId) {
  // Reads the temporary id directly, because UserId would make one if there were none.
  const std::string before = HasConstantUserId() ? UserId() : UserUtilsSave::TempUserId;
  // Must be worked out before the new id is stored. If this device generated G and the sign-up
  // sets S, G equals the generated id and counts as temporary. If X then replaces S, it is a
  // change of constant id.
  const bool isTemporary = !HasConstantUserId() || before == Engine::Preferences::GetText(GeneratedIdKey);
  Engine::Preferences::SetText(ConstantIdKey, userId);
  // No event if there was no id before or it stays the same.
  if (before.empty() || before == userId) return;
  (isTemporary ? OnUserIdChangedTempToConstant : OnConstantUserIdChanged).Raise();
}

bool UserUtils::IsOldUserUsingTempUserId() {
  return !HasConstantUserId() && !UserUtilsSave::TempUserId.empty() && !wasTempIdMadeNow;
}

void UserUtils::GetAdvertisingId(const Engine::Action<std::string, bool>& callback) {
  const std::optional<Engine::AdvertisingId>& told = Engine::DeviceState::Current().advertisingId;
  if (!told) SDKLog::Error("The device does not tell its advertising id");
  const Engine::AdvertisingId id = told.value_or(Engine::AdvertisingId());
  callback(id.Id, id.IsLimited);
}

void UserUtils::GetNotificationStatus(const Engine::Action<PermissionStatus>& callback) {
  // The cast needs both enums to have the same values in the same order.
  NotificationStatus = static_cast<PermissionStatus>(Engine::LocalNotifications::Current().Permission());
  callback(NotificationStatus);
}

void UserUtils::RequestLocationInfo(const Engine::Action<bool, std::string>& onComplete) {
  Engine::Loop::Of<LocationRequest>().Ask(onComplete);
}
