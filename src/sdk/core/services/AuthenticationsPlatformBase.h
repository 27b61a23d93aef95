#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/RecordDescription.h"
#include "engine/device/DeviceState.h"
#include "sdk/core/PlatformBase.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

enum class AuthPlatform { None, Dummy, Facebook };
BOOST_DESCRIBE_ENUM(AuthPlatform, None, Dummy, Facebook)

// The URL and size of a profile picture.
struct PictureData {
  int height = 0;
  bool isSilhouette = false;
  std::string url;
  int width = 0;
  static constexpr Engine::Note Notes[] = {{"isSilhouette", "is_silhouette"}};
  BOOST_DESCRIBE_CLASS(PictureData, (), (height, isSilhouette, url, width), (), ())
};
// A profile picture, in the social network's JSON format.
struct Picture {
  PictureData data;
  BOOST_DESCRIBE_CLASS(Picture, (), (data), (), ())
};
// A friend of the player on the social network.
struct Friend {
  std::string id, name;
  Picture picture;
  BOOST_DESCRIBE_CLASS(Friend, (), (id, name, picture), (), ())
};
// A list of friends, in the social network's JSON format.
struct Friends {
  std::vector<Friend> data;
  BOOST_DESCRIBE_CLASS(Friends, (), (data), (), ())
};
// The social network's response to a request for friends.
struct FriendsData {
  Friends friends;
  std::string id;
  BOOST_DESCRIBE_CLASS(FriendsData, (), (friends, id), (), ())
};
// The player's profile on the social network.
struct AuthUser {
  Picture picture;
  std::string name, email, id;
  BOOST_DESCRIBE_CLASS(AuthUser, (), (picture, name, email, id), (), ())
};

// An adapter for a social network login. It reports results through the protected methods.
class AuthenticationsPlatformBase : public PlatformBase {
 public:
  virtual AuthPlatform PlatformID() const = 0;
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void OnNetworkReachabilityChanged(Engine::Reachability /*old*/, Engine::Reachability /*now*/) {}
  virtual void OnApplicationPause(bool /*isPaused*/) {}

  virtual void Login(const Engine::Action<bool>& onComplete, const std::string& source) = 0;
  virtual void SetPermissions(const std::vector<std::string>& /*permissions*/) {}
  virtual void LogOut() {}
  // The callback receives whether the friends were read, and those that are known.
  virtual void GetFriends(const Engine::Action<bool, std::vector<Friend>>& /*onComplete*/) {}
  virtual void CallCustomApi(const std::string& /*query*/, const Engine::Action<std::string>& /*onComplete*/) {}
  virtual void RefreshCurrentAccessToken() {}
  virtual bool IsLoggedIn() const { return false; }
  virtual std::string GetCurrentAccessToken() { return {}; }
  // The callback receives whether the profile was read, and the profile.
  virtual void GetUserInfo(const Engine::Action<bool, AuthUser>& /*onComplete*/) {}

  std::string UserId;
  std::optional<AuthUser> User;
  std::vector<Friend> Friends;
  int requestLimit = 100;

  Engine::Event<std::string, std::string, AuthPlatform, std::string> OnLoginSuccessfully;
  Engine::Event<std::string> OnLoginFailed;
  Engine::Event<std::string, std::string, AuthPlatform> OnRefreshedAccessToken;
  Engine::Event<AuthUser> OnUserFetched;
  Engine::Event<std::vector<Friend>> OnFriendsFetched;

 protected:
  void LoginSuccessfully(const std::string& accessToken, const std::string& userId, AuthPlatform platform,
                         const std::string& source) {
    OnLoginSuccessfully.Raise(accessToken, userId, platform, source);
  }
  void LoginFailed(const std::string& source) { OnLoginFailed.Raise(source); }
  void RefreshedAccessToken(const std::string& accessToken, const std::string& userId, AuthPlatform platform) {
    OnRefreshedAccessToken.Raise(accessToken, userId, platform);
  }
  void UserFetched(const AuthUser& user) {
    User = user;
    OnUserFetched.Raise(user);
  }
  void FriendsFetched(const std::vector<Friend>& friends) {
    Friends = friends;
    OnFriendsFetched.Raise(friends);
  }
};
