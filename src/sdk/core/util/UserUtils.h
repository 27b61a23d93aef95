#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/device/Locale.h"

struct UserUtilsSave {
  static inline std::string CountryCode;  // "TR", as found by the request for the consent region
  static inline bool GdprApplies = false;
  static inline std::string TempUserId;
  BOOST_DESCRIBE_CLASS(UserUtilsSave, (), (CountryCode, GdprApplies, TempUserId), (), ())
};

// Who plays.
class UserUtils {
 public:
  enum class PermissionStatus { NotDetermined, Denied, Authorized, Provisional, Ephemeral, RequestPending };

  // The constant id, or a temporary one as long as there is none.
  static std::string UserId();
  // Made when it is first asked for; it stays the player's own.
  static std::string ConstantUserId();
  static bool HasConstantUserId();
  // The player turned out to be somebody who has played before.
  static void SetConstantUserId(const std::string& userId);
  static inline Engine::Event<> OnUserIdChangedTempToConstant;
  static bool IsOldUserUsingTempUserId();

  // Answered before the call returns: the id, and whether it must not be used to follow the player.
  static void GetAdvertisingId(const Engine::Action<std::string, bool>& callback);

  static inline PermissionStatus NotificationStatus = PermissionStatus::NotDetermined;
  static void GetNotificationStatus(const Engine::Action<PermissionStatus>& callback = {});
  static PermissionStatus GetIDFAStatus() { return PermissionStatus::NotDetermined; }

  // Asks where the player is: whether the law on data protection applies there, and the country. That is empty when no
  // answer comes within five seconds. Who asks meanwhile gets the same answer.
  static void RequestLocationInfo(const Engine::Action<bool, std::string>& onComplete);

  static std::string GetLocaleCountry() { return Engine::DeviceCountry(); }
  static std::string GetLocaleLanguage() { return Engine::DeviceLanguage(); }
  static std::string GetVendorId() { return {}; }
};
