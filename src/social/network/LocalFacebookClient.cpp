/*
 * Puts LocalSocialNetwork behind the FacebookClient interface. Calls that act go to the base class
 * first and then to the network, which alone gets the caller's callback, so the caller is answered
 * once.
 */
#include "engine/data/Record.h"
#include "sdk/adapters/FacebookClient.h"
#include "social/network/LocalSocialNetwork.h"

namespace {

// Connects the log-in to the social network inside the game.
class LocalFacebookClient : public FacebookClient {
 public:
  void LogIn(const std::vector<std::string>& readPermissions, const Action<>& onComplete) override {
    FacebookClient::LogIn(readPermissions, {});
    // The result is dropped here. A caller learns from CurrentAccessToken, which is empty after a
    // refusal without an earlier log-in, how it ended.
    Network().LogIn({this, [onComplete](bool) { onComplete(); }});
  }
  void LogOut() override {
    FacebookClient::LogOut();
    Network().LogOut();
  }
  std::optional<AccessToken> CurrentAccessToken() const override {
    return Network().IsLoggedIn() ? std::optional(AccessToken{Network().Token(), Network().UserId()}) : std::nullopt;
  }
  void Get(const std::string& query, const Action<std::string>& onComplete) override {
    FacebookClient::Get(query, {});
    Network().Get(query, onComplete);
  }

 private:
  static LocalSocialNetwork& Network() { return LocalSocialNetwork::Current(); }
};

const Engine::RegisterKind<FacebookClient, LocalFacebookClient> localFacebook("Local");

}  // namespace
