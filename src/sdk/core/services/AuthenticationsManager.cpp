/*
 * Keeps an adapter for each installed social network, with a dummy behind them, and routes
 * requests to the right one. Login chooses by platform id, while logout, token, profile and friend
 * calls go to the first adapter that is logged in. Add connects an adapter's events before
 * Initialize starts it, so that the end of its initialization can resume an earlier login. A
 * successful login writes the user id to the preferences, where it stays over restarts until
 * Logout deletes it.
 */
#include "sdk/core/services/AuthenticationsManager.h"

#include "engine/data/EnumWords.h"
#include "engine/data/Kinds.h"
#include "engine/draw/Texture.h"
#include "engine/net/Http.h"
#include "engine/objects/Routine.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Preferences;

namespace {

constexpr double PictureTimeout = 8;             // seconds
// 4 << 20 is 4,194,304; a body of exactly this size is still accepted.
constexpr std::size_t LargestPicture = 4 << 20;  // bytes

// Refuses every login to a network whose adapter is not installed.
struct DummyAuthenticationsPlatform : AuthenticationsPlatformBase {
  AuthPlatform PlatformID() const override { return AuthPlatform::Dummy; }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void Login(const Engine::Action<bool>& onComplete, const std::string& source) override {
    LogDummy();
    LoginFailed(source);
    onComplete(false);
  }
};

// The key is built from the name of the enum value, as in "FacebookUserId", so renaming a value
// loses the ids stored under its old name.
std::string UserIdKey(AuthPlatform platform) { return Engine::EnumName(platform) + "UserId"; }

std::shared_ptr<Engine::Texture> TextureOf(const Engine::HttpAnswer& answer) {
  // The size is checked before decoding, so that an oversized body costs no decoding work. A
  // failed request, a body that is too large and an empty picture all give null.
  if (!answer.IsSuccess() || answer.Body.size() > LargestPicture) return nullptr;
  const Engine::Picture picture = Engine::Picture::Decode(answer.Body, "A player's picture");
  return picture.IsEmpty() ? nullptr : std::make_shared<Engine::Texture>(picture);
}

}  // namespace

AuthenticationsManager::AuthenticationsManager(Engine::Loop& loop)
    : ManagerBase(loop, Brivanta::MarketingSDK::Core::ManagerInitializeTime::Consent) {
  for (const auto& kind : Engine::Kinds<AuthenticationsPlatformBase>::All()) Add(kind.Make());
  // Must be added after all the others, because Login falls back to the last element.
  Add(std::make_shared<DummyAuthenticationsPlatform>());
}

void AuthenticationsManager::Add(std::shared_ptr<AuthenticationsPlatformBase> platform) {
  // Captures a raw pointer because the adapter owns this event: a shared pointer held by its own
  // handler would keep the adapter alive forever.
  platform->OnInitializeFinished.Add(this, [each = platform.get()] { ResumeLogin(*each); });
  platform->OnLoginSuccessfully.Add(
      this, [this](const std::string& token, const std::string& userId, AuthPlatform where, const std::string& source) {
        // Saved before the event is raised, so that a listener that calls GetUserId already gets
        // the new id.
        Preferences::SetText(UserIdKey(where), userId);
        OnLoginSuccessfully.Raise(token, userId, where, source);
      });
  platform->OnLoginFailed.Add(this, [this](const std::string& source) { OnLoginFailed.Raise(source); });
  _platforms.push_back(std::move(platform));
}

void AuthenticationsManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  for (const auto& platform : _platforms) {
    MarketingSDK::OnNetworkReachabilityChanged.Add(platform.get(),
                                                   &AuthenticationsPlatformBase::OnNetworkReachabilityChanged);
    Engine::Guarded([&] { platform->Initialize(consentStatus); });
  }
}

// A login lasts over restarts, but the profile and the friends are only in memory.
void AuthenticationsManager::ResumeLogin(AuthenticationsPlatformBase& platform) {
  if (!platform.IsLoggedIn()) return;
  platform.GetCurrentAccessToken();  // brings the user id back
  // The callbacks are empty because nobody waits for these results: an adapter that reports
  // through UserFetched and FriendsFetched leaves them in User and Friends.
  platform.GetUserInfo({});
  platform.GetFriends({});
}

void AuthenticationsManager::OnApplicationPause(bool isPaused) {
  for (const auto& platform : _platforms) Engine::Guarded([&] { platform->OnApplicationPause(isPaused); });
}

void AuthenticationsManager::OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  for (const auto& platform : _platforms) Engine::Guarded([&] { platform->DataSharableChanged(consentStatus); });
}

// If several adapters are logged in, the earliest in the list wins. The dummy is never returned,
// since it keeps the base IsLoggedIn, which is false.
AuthenticationsPlatformBase* AuthenticationsManager::Active() const {
  for (const auto& platform : _platforms)
    if (platform->IsLoggedIn()) return platform.get();
  return nullptr;
}

void AuthenticationsManager::Login(AuthPlatform platform, const Engine::Action<bool>& callback,
                                   const std::string& source) {
  // The search leaves out the last element, so a platform without a match, such as Facebook when
  // its adapter is not installed, yields end() - 1, which is the dummy. It raises the failure
  // event and then calls back with false. The dereference relies on the constructor having added
  // the dummy.
  const auto isIt = [platform](const auto& each) { return each->PlatformID() == platform; };
  (*std::find_if(_platforms.begin(), _platforms.end() - 1, isIt))->Login(callback, source);
}

void AuthenticationsManager::Logout() {
  // Held in a variable because the adapter may stop counting as logged in after LogOut, and a
  // second call to Active could then return another adapter or null.
  AuthenticationsPlatformBase* platform = Active();
  if (!platform) return;
  platform->LogOut();
  // The adapter object outlives the login, so without this the next player could see the previous
  // one's profile and friends.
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

void AuthenticationsManager::GetUserInfo(const Engine::Action<bool, AuthUser>& callback) {
  if (IsLoggedIn()) Active()->GetUserInfo(callback);
}

void AuthenticationsManager::GetFriends(const Engine::Action<bool, std::vector<Friend>>& callback) {
  if (!IsLoggedIn()) return SDKLog::Info("You have to Login to get Friends.");
  Active()->GetFriends(callback);
}

void AuthenticationsManager::CallCustomApi(const std::string& path, const Engine::Action<std::string>& callback) {
  if (!IsLoggedIn()) return SDKLog::Info("You have to Login to make api call.");
  Active()->CallCustomApi(path, callback);
}

void AuthenticationsManager::GetUrlTexture(const std::string& url,
                                           const Engine::Action<std::shared_ptr<Engine::Texture>>& callback) {
  // Any other scheme is refused without a request. The null is posted instead of delivered at
  // once, so the callback does not run inside this call.
  if (!url.starts_with("https://")) return Engine::PostToMain([callback] { callback(nullptr); });
  Engine::Http::Current().Get(url, PictureTimeout,
                              {this, [callback](const Engine::HttpAnswer& answer) { callback(TextureOf(answer)); }});
}
