#include "social/network/FacebookConnectionManager.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/LeaderboardBoards.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "ui/widgets/controls/ProfileFrame.h"

ENGINE_COMPONENT(FacebookConnectionManager);

namespace {

constexpr const char* LoginLoading = "FacebookLogin";
constexpr int LinkedToAnotherPlayer = 1025;

AuthenticationsManager& SocialNetwork() { return MarketingSDK::Authentication(); }

std::vector<std::string> IdsOf(const std::vector<Friend>& friends) {
  std::vector<std::string> ids;
  for (const Friend& each : friends) ids.push_back(each.id);
  return ids;
}

void LoadProfilePicture(const std::string& id, const Action<Engine::Sprite>& done) {
  if (const auto& manager = FacebookConnectionManager::Instance())
    manager->profilePictures->GetPicture(id, done);
  else
    done({});
}

}  // namespace

void FacebookConnectionManager::OnCreated() {
  Singleton::OnCreated();
  if (!IsInstance()) return;
  ProfileFrame::LoadPicture = &LoadProfilePicture;
  const auto onLogin = [this](const std::string&, const std::string&, AuthPlatform platform, const std::string&) {
    if (platform != AuthPlatform::Facebook) return;
    if (!_isManuelLogin) FetchFriendsAndLink({});
    Signals::Get<UpdateOptionsPopup>().Dispatch();
  };
  SocialNetwork().OnLoginSuccessfully.Add(this, onLogin);
  SocialNetwork().OnLoginFailed.Add(this, [](const std::string&) { Signals::Get<UpdateOptionsPopup>().Dispatch(); });
  Signals::Get<GameSceneReloaded>().AddListener(this, &FacebookConnectionManager::CreateInitialFriendList);
}

void FacebookConnectionManager::StartLogin(const std::string& source) {
  if (!MarketingSDK::IsConnectedToInternet())
    return Signals::Get<RequestDialogPanel>().Dispatch(notConnectedToInternetWarning.Text());
  _isManuelLogin = true;
  const auto end = [this, source](bool isLinked, const std::string& message) {
    _isManuelLogin = false;
    Signals::Get<RequestCloseLoadingPopup>().Dispatch(LoginLoading);
    Signals::Get<RequestFacebookLoginStatusPopup>().Dispatch(isLinked, source, message);
    if (isLinked) Signals::Get<RequestLeaderboardPanelUpdate>().Dispatch();
  };
  const auto onLogin = [this, end](bool isLoggedIn) {
    if (!isLoggedIn) return end(false, "");
    FetchFriendsAndLink({this, [this, end](bool isLinked, int statusCode) {
                           end(isLinked,
                               statusCode == LinkedToAnotherPlayer ? accountAlreadyConnectedWarning.term : "");
                         }});
  };
  Signals::Get<RequestLoadingPopup>().Dispatch(LoginLoading);
  SocialNetwork().Login(AuthPlatform::Facebook, {this, onLogin}, source);
}

void FacebookConnectionManager::FetchFriendsAndLink(const Action<bool, int>& onComplete) {
  SocialNetwork().GetFriends(
      {this, [this, onComplete](const std::vector<Friend>& friends) { LinkToBackend(friends, onComplete); }});
}

void FacebookConnectionManager::LinkToBackend(const std::vector<Friend>& friends, const Action<bool, int>& onComplete) {
  CreateInitialFriendList();
  Signals::Get<UpdateFacebookRelatedLeaderboards>().Dispatch(true);
  const auto onAnswer = [onComplete](bool isLinked, const ConnectToFacebook& answer) {
    if (!isLinked) {  // a log-in without a linked account must not look like one
      SocialNetwork().Logout();
      Signals::Get<UpdateFacebookRelatedLeaderboards>().Dispatch(false);
    }
    onComplete(isLinked, answer.statusCode);
  };
  MarketingSDK::BackendServiceManager().ConnectFacebook(SocialNetwork().Token(), IdsOf(friends), {this, onAnswer});
}

void FacebookConnectionManager::UpdateFriendList(const Action<bool>& callback) {
  if (SocialNetwork().LoggedInPlatform() != AuthPlatform::Facebook) return;
  const auto send = [this, callback](const std::vector<Friend>& friends) {
    const auto onAnswer = [callback](bool isRead, const FeedFacebookFriends& answer) {
      callback(isRead && answer.statusCode == 0);
    };
    MarketingSDK::BackendServiceManager().FeedFacebookFriends(SocialNetwork().Token(), IdsOf(friends),
                                                              {this, onAnswer});
  };
  SocialNetwork().GetFriends({this, send});
}

void FacebookConnectionManager::CreateInitialFriendList() {
  std::vector<LeaderboardFriend>& saved = LeaderboardSaveData::leaderboardFriends;
  const std::vector<Friend> friends = SocialNetwork().Friends();
  if (!saved.empty() || friends.empty()) return;
  for (const Friend& each : friends) {
    LeaderboardFriend& row = saved.emplace_back();
    row.fbID = each.id;
    row.username = each.name;
  }
  LeaderboardFriend& player = saved.emplace_back();
  player.userID = UserUtils::UserId();
  if (const auto user = SocialNetwork().User()) player.fbID = user->id;
  FriendsBoard(saved).UpdatePlayer();
  LeaderboardManager::SortFriends(saved);
  SaveManager::SaveField<LeaderboardSaveData>({"leaderboardFriends"});
}

void FacebookConnectionManager::Logout() {
  SocialNetwork().Logout();
  Signals::Get<LoggedOutFromFacebook>().Dispatch();
  Signals::Get<UpdateOptionsPopup>().Dispatch();
  if (Instance())
    Signals::Get<RequestDialogPanel>().Dispatch(Engine::Replace(
        Instance()->disconnectedWarning.Text(), "{[CONNECTION_TYPE]}", Engine::EnumName(AuthPlatform::Facebook)));
}
