/*
 * Logs the player in through FacebookClient and turns its answers into the user, friends and token
 * data of the base class. The client is started by FacebookSDKController, and OnClientStarted
 * reports the platform ready. A login runs from Login to OnLogin, which reads the token, announces
 * the login and then asks for the profile. Reading the token also sets UserId, and GetFriends and
 * CallCustomApi refuse to work while that is empty.
 */
#include "engine/data/Record.h"
#include "sdk/adapters/FacebookClient.h"
#include "sdk/adapters/FacebookSDKController.h"
#include "sdk/core/services/AuthenticationsPlatformBase.h"

namespace {

// Logs the player in to the social network, and reads the profile and the friends there.
class FacebookAuthenticationPlatform : public AuthenticationsPlatformBase {
 public:
  AuthPlatform PlatformID() const override { return AuthPlatform::Facebook; }

  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    SDKLog::Info("Facebook authentication,  starting SDK initialize.");
    _consentStatus = consentStatus;
    FacebookSDKController::Initialize(consentStatus.dataSharable,
                                      {this, &FacebookAuthenticationPlatform::OnClientStarted});
  }
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _consentStatus = consentStatus;
    FacebookSDKController::DataSharableChanged(consentStatus.dataSharable);
  }
  void OnNetworkReachabilityChanged(Engine::Reachability old, Engine::Reachability now) override {
    // Only the step from no network to some network repeats the start, with the last consent
    // given. A change from one kind of network to another does nothing.
    if (old == Engine::Reachability::None && now != Engine::Reachability::None) Initialize(_consentStatus);
  }
  void OnApplicationPause(bool isPaused) override {
    if (!isPaused) FacebookSDKController::Resume();
  }

  void Login(const Engine::Action<bool>& onComplete, const std::string& source) override {
    // The client's callback carries no result, so OnLogin has to ask IsLoggedIn. The arguments are
    // captured by value because the answer may come after this method has returned.
    FacebookClient::Current().LogIn(_permissions, {this, [this, onComplete, source] { OnLogin(onComplete, source); }});
  }
  void SetPermissions(const std::vector<std::string>& permissions) override { _permissions = permissions; }
  void LogOut() override { FacebookClient::Current().LogOut(); }
  bool IsLoggedIn() const override { return FacebookClient::Current().IsLoggedIn(); }

  // Also copies the user id of the token into UserId. Without a token the result is empty and
  // UserId keeps its earlier value.
  std::string GetCurrentAccessToken() override {
    const std::optional<FacebookClient::AccessToken> token = FacebookClient::Current().CurrentAccessToken();
    if (!token) return {};
    UserId = token->UserId;
    return token->Text;
  }
  void RefreshCurrentAccessToken() override {
    if (!IsLoggedIn()) return SDKLog::Warning("You cannot refresh Facebook token without login.");
    const auto onRefreshed = [this](const std::string& error) {
      if (!error.empty()) return SDKLog::Error(error);
      // Read in a statement of its own, because this call updates UserId. Inside the argument list
      // below, the order of the two would not be fixed.
      const std::string token = GetCurrentAccessToken();
      RefreshedAccessToken(token, UserId, PlatformID());
    };
    FacebookClient::Current().RefreshAccessToken({this, onRefreshed});
  }

  void GetUserInfo(const Engine::Action<bool, AuthUser>& onComplete) override {
    if (IsLoggedIn()) FetchProfile(onComplete);
  }
  void GetFriends(const Engine::Action<bool, std::vector<Friend>>& onComplete) override {
    if (UserId.empty()) return SDKLog::Error("You can not fetch user with null UserId.");
    const auto onAnswer = [this, onComplete](const std::string& answer) {
      const auto data = Read<FriendsData>(answer);
      if (data) FriendsFetched(data->friends.data);
      // The callback gets the member Friends and not the parsed data, so FriendsFetched has to run
      // first. When the answer cannot be read, the callback gets false and the list as it stood.
      onComplete(data.has_value(), Friends);
    };
    FacebookClient::Current().Get(
        Engine::Format("me?fields=friends{picture,name,gender,email}&limit={0}", requestLimit), {this, onAnswer});
  }
  void CallCustomApi(const std::string& query, const Engine::Action<std::string>& onComplete) override {
    if (UserId.empty()) return SDKLog::Error("You can not make custom api call with null UserId.");
    FacebookClient::Current().Get(query, onComplete);
  }

 private:
  void OnClientStarted(bool isInitialized) {
    if (!isInitialized) return;
    InitializeFinished();
    SDKLog::Info("Facebook authentication, initialized.");
  }

  void OnLogin(const Engine::Action<bool>& onComplete, const std::string& source) {
    // A cancelled and a failed login look the same here: both leave the player without a token.
    if (!IsLoggedIn()) {
      LoginFailed(source);
      return onComplete(false);
    }
    SDKLog::Info("Facebook authentication, user logged in.");
    // Comes before LoginSuccessfully, which is given the UserId that this call sets.
    const std::string token = GetCurrentAccessToken();
    LoginSuccessfully(token, UserId, PlatformID(), source);
    // No caller waits for this answer. The profile is fetched for UserFetched, and the login
    // counts as successful even if the query fails.
    FetchProfile({});
    onComplete(true);
  }

  void FetchProfile(const Engine::Action<bool, AuthUser>& onComplete) {
    const auto onAnswer = [this, onComplete](const std::string& answer) {
      const auto user = Read<AuthUser>(answer);
      if (!user) return onComplete(false, {});
      UserFetched(*user);
      // User is dereferenced here, so UserFetched must have set it by now.
      onComplete(true, *User);
    };
    FacebookClient::Current().Get(Engine::Format("me?fields=picture,name,gender,email&limit={0}", requestLimit),
                                  {this, onAnswer});
  }

  // Parses an answer into a T. A failed query returns quietly and unreadable JSON is logged, but
  // both give nullopt, so callers need a single test.
  template <class T>
  static std::optional<T> Read(const std::string& json) {
    T answer{};
    std::string error;
    if (json.empty()) return std::nullopt;  // the query has failed
    if (Engine::ReadJson(json, answer, error)) return answer;
    SDKLog::Error(Engine::Format("The answer of the social network is unreadable: {0}", error));
    return std::nullopt;
  }

  UnifiedConsentStatus _consentStatus;  // the last one given
  // Asked for at each login until SetPermissions replaces the whole list.
  std::vector<std::string> _permissions{"public_profile", "user_friends"};
};

const Engine::RegisterKind<AuthenticationsPlatformBase, FacebookAuthenticationPlatform> facebookLogin("Facebook");

}  // namespace
