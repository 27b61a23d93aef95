#include "sdk/core/services/AuthenticationsManager.h"

#include "engine/data/EnumWords.h"
#include "engine/data/Kinds.h"
#include "engine/draw/Texture.h"
#include "engine/net/Http.h"
#include "engine/objects/Routine.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Preferences;

namespace {

constexpr double PictureTimeout = 8;             // seconds
constexpr std::size_t LargestPicture = 4 << 20;  // bytes

// STAND-IN: no adapter for a login service exists yet, so this fallback is always used.
struct DummyAuthenticationsPlatform : AuthenticationsPlatformBase {
  AuthPlatform PlatformID() const override { return AuthPlatform::Dummy; }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void Login(const std::string& source) override {
    LogDummy();
    LoginFailed(source);
  }
};

std::string UserIdKey(AuthPlatform platform) { return Engine::EnumName(platform) + "UserId"; }

std::shared_ptr<Engine::Texture> TextureOf(const Engine::HttpAnswer& answer) {
  if (!answer.IsSuccess() || answer.Body.size() > LargestPicture) return nullptr;
  const Engine::Picture picture = Engine::Picture::Decode(answer.Body, "A player's picture");
  return picture.IsEmpty() ? nullptr : std::make_shared<Engine::Texture>(picture);
}

}  // namespace

AuthenticationsManager::AuthenticationsManager(Engine::Loop& loop)
    : ManagerBase(loop, Brivanta::MarketingSDK::Core::ManagerInitializeTime::Consent) {
  for (const auto& kind : Engine::Kinds<AuthenticationsPlatformBase>::All()) Add(kind.Make());
  Add(std::make_shared<DummyAuthenticationsPlatform>());
}

void AuthenticationsManager::Add(std::shared_ptr<AuthenticationsPlatformBase> platform) {
  platform->OnLoginSuccessfully.Add(
      this, [this](const std::string& token, const std::string& userId, AuthPlatform where, const std::string& source) {
        Preferences::SetText(UserIdKey(where), userId);
        std::exchange(_awaitLogin, {}).Raise(true);
        OnLoginSuccessfully.Raise(token, userId, where, source);
      });
  platform->OnLoginFailed.Add(this, [this](const std::string& source) {
    std::exchange(_awaitLogin, {}).Raise(false);
    OnLoginFailed.Raise(source);
  });
  platform->OnUserFetched.Add(this, [this](const AuthUser& user) { std::exchange(_awaitUser, {}).Raise(user); });
  platform->OnFriendsFetched.Add(
      this, [this](const std::vector<Friend>& friends) { std::exchange(_awaitFriends, {}).Raise(friends); });
  _platforms.push_back(std::move(platform));
}

void AuthenticationsManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  for (const auto& platform : _platforms) Engine::Guarded([&] { platform->Initialize(consentStatus); });
}

void AuthenticationsManager::OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  for (const auto& platform : _platforms) Engine::Guarded([&] { platform->DataSharableChanged(consentStatus); });
}

AuthenticationsPlatformBase* AuthenticationsManager::Active() const {
  for (const auto& platform : _platforms)
    if (platform->IsLoggedIn()) return platform.get();
  return nullptr;
}

void AuthenticationsManager::Login(AuthPlatform platform, const Engine::Action<bool>& callback,
                                   const std::string& source) {
  _awaitLogin.Add(callback);
  const auto isIt = [platform](const auto& each) { return each->PlatformID() == platform; };
  (*std::find_if(_platforms.begin(), _platforms.end() - 1, isIt))->Login(source);
}

void AuthenticationsManager::Logout() {
  AuthenticationsPlatformBase* platform = Active();
  if (!platform) return;
  platform->LogOut();
  platform->User.reset();
  platform->Friends.clear();
  Preferences::Delete(UserIdKey(platform->PlatformID()));
}

void AuthenticationsManager::RefreshCurrentAccessToken() {
  if (IsLoggedIn()) Active()->RefreshCurrentAccessToken();
}

std::string AuthenticationsManager::GetUserId(AuthPlatform platform) const {
  return Preferences::GetText(UserIdKey(platform));
}

void AuthenticationsManager::GetUserInfo(const Engine::Action<AuthUser>& callback) {
  if (!IsLoggedIn()) return;
  _awaitUser.Add(callback);
  Active()->GetUserInfo();
}

void AuthenticationsManager::GetFriends(const Engine::Action<std::vector<Friend>>& callback) {
  if (!IsLoggedIn()) return SDKLog::Info("You have to Login to get Friends.");
  _awaitFriends.Add(callback);
  Active()->GetFriends();
}

void AuthenticationsManager::CallCustomApi(const std::string& path, const Engine::Action<std::string>& callback) {
  if (!IsLoggedIn()) return SDKLog::Info("You have to Login to make api call.");
  Active()->CallCustomApi(path, callback);
}

void AuthenticationsManager::GetUrlTexture(const std::string& url,
                                           const Engine::Action<std::shared_ptr<Engine::Texture>>& callback) {
  if (!url.starts_with("https://")) return Engine::PostToMain([callback] { callback(nullptr); });
  Engine::Http::Current().Get(url, PictureTimeout,
                              {this, [callback](const Engine::HttpAnswer& answer) { callback(TextureOf(answer)); }});
}
