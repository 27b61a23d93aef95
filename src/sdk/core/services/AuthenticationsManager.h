#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "sdk/core/ManagerBase.h"

enum class AuthPlatform { None, Dummy, Facebook };
BOOST_DESCRIBE_ENUM(AuthPlatform, None, Dummy, Facebook)

struct PictureData {
  int height = 0;
  bool isSilhouette = false;
  std::string url;
  int width = 0;
  BOOST_DESCRIBE_CLASS(PictureData, (), (height, isSilhouette, url, width), (), ())
};
struct Picture {
  PictureData data;
  BOOST_DESCRIBE_CLASS(Picture, (), (data), (), ())
};
struct Friend {
  std::string id, name;
  Picture picture;
  BOOST_DESCRIBE_CLASS(Friend, (), (id, name, picture), (), ())
};
struct AuthUser {
  Picture picture;
  std::string name, email, id;
  BOOST_DESCRIBE_CLASS(AuthUser, (), (picture, name, email, id), (), ())
};

// Signs the player in at a network of friends. None is installed: nobody can sign in, and everyone is told so.
class AuthenticationsManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  explicit AuthenticationsManager(Engine::Loop& loop)
      : ManagerBase(loop, Brivanta::MarketingSDK::Core::ManagerInitializeTime::Consent) {}

  bool IsLoggedIn() const { return LoggedInPlatform() != AuthPlatform::None; }
  AuthPlatform LoggedInPlatform() const { return AuthPlatform::None; }
  std::optional<AuthUser> User() const { return {}; }
  std::vector<Friend> Friends() const { return {}; }
  std::string Token() const { return {}; }
  std::string GetUserId(AuthPlatform platform) const;

  void Login(AuthPlatform platform, const Engine::Action<bool>& callback, const std::string& source);
  void Logout() {}
  void GetFriends(const Engine::Action<std::vector<Friend>>& callback);
  void CallCustomApi(const std::string& path, const Engine::Action<std::string>& callback);

  Engine::Event<std::string, std::string, AuthPlatform, std::string> OnLoginSuccessfully;  // token, userId, , source
  Engine::Event<std::string> OnLoginFailed;                                                // source
};
