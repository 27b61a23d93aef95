#pragma once
#include <memory>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/services/AuthenticationsPlatformBase.h"

namespace Engine {
class Texture;
}

// Logs the player in to a social network. A login fails if that network's adapter is not installed.
class AuthenticationsManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  explicit AuthenticationsManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override;
  void OnApplicationPause(bool isPaused) override;

  void Login(AuthPlatform platform, const Engine::Action<bool>& callback, const std::string& source);
  // Token, userId, platform, source.
  Engine::Event<std::string, std::string, AuthPlatform, std::string> OnLoginSuccessfully;
  Engine::Event<std::string> OnLoginFailed;  // source
  void Logout();

  bool IsLoggedIn() const { return Active() != nullptr; }
  AuthPlatform LoggedInPlatform() const { return IsLoggedIn() ? Active()->PlatformID() : AuthPlatform::None; }
  std::optional<AuthUser> User() const { return IsLoggedIn() ? Active()->User : std::nullopt; }
  std::vector<Friend> Friends() const { return IsLoggedIn() ? Active()->Friends : std::vector<Friend>(); }
  std::string GetCurrentAccessToken() const { return IsLoggedIn() ? Active()->GetCurrentAccessToken() : ""; }
  std::string Token() const { return GetCurrentAccessToken(); }
  void RefreshCurrentAccessToken();
  std::string GetUserId(AuthPlatform platform) const;  // also from an earlier run

  // These never call back if the player is not logged in.
  void GetUserInfo(const Engine::Action<bool, AuthUser>& callback = {});  // whether it was read, and the profile
  void GetFriends(const Engine::Action<bool, std::vector<Friend>>& callback);
  void CallCustomApi(const std::string& path, const Engine::Action<std::string>& callback);

  // Downloads an image from an https URL. The callback receives null on failure.
  void GetUrlTexture(const std::string& url, const Engine::Action<std::shared_ptr<Engine::Texture>>& callback);

 private:
  void Add(std::shared_ptr<AuthenticationsPlatformBase> platform);
  static void ResumeLogin(AuthenticationsPlatformBase& platform);
  AuthenticationsPlatformBase* Active() const;

  std::vector<std::shared_ptr<AuthenticationsPlatformBase>> _platforms;  // the dummy is the last
};
