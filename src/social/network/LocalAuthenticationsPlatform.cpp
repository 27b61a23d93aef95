// Connects the SDK's log-in to the social network inside the game.
#include "engine/data/Kinds.h"
#include "engine/data/Record.h"
#include "sdk/core/services/AuthenticationsPlatformBase.h"
#include "social/network/LocalSocialNetwork.h"

namespace {

// Passes the SDK's calls on to LocalSocialNetwork and reports the results through the base class.
// It holds no state of its own: who is logged in is known to the network alone, so a log-in made
// elsewhere shows here too.
class LocalAuthenticationsPlatform : public AuthenticationsPlatformBase {
 public:
  AuthPlatform PlatformID() const override { return AuthPlatform::Facebook; }
  void Initialize(const UnifiedConsentStatus&) override {
    // A log-in kept from an earlier run never passes through Login, so its user has to be
    // requested here.
    if (IsLoggedIn()) {
      GetUserInfo();
      GetFriends();
    }
    InitializeFinished();
  }

  void Login(const std::string& source) override {
    Network().LogIn({this, [this, source](bool isLoggedIn) {
                       if (!isLoggedIn) return LoginFailed(source);
                       // The network posts its answer, so UserFetched may come after
                       // LoginSuccessfully. Listeners to the latter should not count on the name
                       // or picture.
                       GetUserInfo();
                       LoginSuccessfully(Network().Token(), Network().UserId(), PlatformID(), source);
                     }});
  }
  void LogOut() override { Network().LogOut(); }
  bool IsLoggedIn() const override { return Network().IsLoggedIn(); }
  std::string GetCurrentAccessToken() const override { return Network().Token(); }

  void GetUserInfo() override {
    CallCustomApi("me", {this, [this](const std::string& text) {
                           const Friend me = Read<Friend>(text);
                           UserFetched({.picture = me.picture, .name = me.name, .id = me.id});
                         }});
  }
  void GetFriends() override {
    CallCustomApi("me/friends",
                  {this, [this](const std::string& text) { FriendsFetched(Read<FriendsData>(text).friends.data); }});
  }
  // The path serves as the network's query, in which "me" stands for whoever is logged in.
  void CallCustomApi(const std::string& path, const Action<std::string>& callback) override {
    Network().Get(path, callback);
  }

 private:
  static LocalSocialNetwork& Network() { return LocalSocialNetwork::Current(); }
  template <class T>
  static T Read(const std::string& text) {
    T answer{};
    std::string error;
    // An error is only logged. The caller still gets a T, value-initialised but for what was read.
    if (!Engine::ReadJson(text, answer, error)) Log::Error("The social network's answer: {}", error);
    return answer;
  }
};

const Engine::RegisterKind<AuthenticationsPlatformBase, LocalAuthenticationsPlatform> localSocialNetwork(
    "LocalSocialNetwork");

}  // namespace
