#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/device/Locale.h"

// The saved region and temporary user id.
struct UserUtilsSave {
  static inline std::string CountryCode;  // "TR", as found by the request for the consent region
  static inline bool GdprApplies = false;
  static inline std::string TempUserId;
  BOOST_DESCRIBE_CLASS(UserUtilsSave, (), (CountryCode, GdprApplies, TempUserId), (), ())
};

// The player's ids, permissions and region.
class UserUtils {
 public:
  enum class PermissionStatus { NotDetermined, Denied, Authorized, Provisional, Ephemeral, RequestPending };

  // Returns the constant id, or a temporary one while there is none.
  static std::string UserId();
  // Generated on first use and then kept.
  static std::string ConstantUserId();
  static bool HasConstantUserId();
  // Sets the id that the backend knows the player by. Until the sign-up it is one that this device has generated.
  static void SetConstantUserId(const std::string& userId);
  static inline Engine::Event<> OnUserIdChangedTempToConstant;  // the id was one of this device until now
  static inline Engine::Event<> OnConstantUserIdChanged;        // such as that of another player's account
  static bool IsOldUserUsingTempUserId();

  // Calls back before it returns, with the id and whether ad tracking is limited.
  static void GetAdvertisingId(const Engine::Action<std::string, bool>& callback);

  static inline PermissionStatus NotificationStatus = PermissionStatus::NotDetermined;
  static void GetNotificationStatus(const Engine::Action<PermissionStatus>& callback = {});
  static PermissionStatus GetIDFAStatus() { return PermissionStatus::NotDetermined; }

  // Requests whether the GDPR applies and the player's country code. The code is empty if there is no response within
  // five seconds. Concurrent calls share one request.
  static void RequestLocationInfo(const Engine::Action<bool, std::string>& onComplete);

  static std::string GetLocaleCountry() { return Engine::DeviceCountry(); }
  static std::string GetLocaleLanguage() { return Engine::DeviceLanguage(); }
  static std::string GetVendorId() { return {}; }
};
