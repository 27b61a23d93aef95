/*
 * Runs a log-in in two steps, first at the social network and then at the backend, and undoes the
 * first when the second fails. StartLogin, or a log-in that ended without it, leads through
 * FetchFriendsAndLink to LinkToBackend. If the backend names another game's owner, AskWhichGame
 * may lead back to LinkToBackend with that owner agreed. `_isManuelLogin` keeps the two ways in
 * apart, and the preference under UnlinkedKey lets a later start notice a log-in that was cut
 * short. LinkAgainWhenNeeded runs beside all this.
 */
#include "social/network/FacebookConnectionManager.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/storage/Preferences.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendAccounts.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/LeaderboardBoards.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/network/LocalSocialNetwork.h"
#include "ui/popups/ConfirmationPopup.h"
#include "ui/widgets/controls/ProfileFrame.h"

ENGINE_COMPONENT(FacebookConnectionManager);

using Engine::Preferences;

namespace {

constexpr const char* LoginLoading = "FacebookLogin";
constexpr int LinkedToAnotherPlayer = 1025, LinkedToNobody = 1026;
constexpr const char* AnyOwner = "any";                        // a device code must lead to a game that exists
constexpr double SecondsBeforeLinkingAgain = 10;               // and twice as long after each attempt
constexpr const char* UnlinkedKey = "SocialLoginWithoutLink";  // the player whose log-in has not ended yet

AuthenticationsManager& SocialNetwork() { return MarketingSDK::Authentication(); }

std::vector<std::string> IdsOf(const std::vector<Friend>& friends) {
  std::vector<std::string> ids;
  for (const Friend& each : friends) ids.push_back(each.id);
  return ids;
}

// Without a manager `done` still gets its call, with an empty sprite.
void LoadProfilePicture(const std::string& id, const Action<Engine::Sprite>& done) {
  if (const auto& manager = FacebookConnectionManager::Instance())
    manager->profilePictures->GetPicture(id, done);
  else
    done({});
}

}  // namespace

void FacebookConnectionManager::OnCreated() {
  Singleton::OnCreated();
  // A second instance stops here, or every log-in would be handled twice.
  if (!IsInstance()) return;
  ProfileFrame::LoadPicture = &LoadProfilePicture;
  const auto onLogin = [this](const std::string&, const std::string&, AuthPlatform platform, const std::string&) {
    if (platform != AuthPlatform::Facebook) return;
    // A log-in from StartLogin goes on in its own callback. Fetching here as well would link the
    // account twice.
    if (!_isManuelLogin) FetchFriendsAndLink({});
    Signals::Get<UpdateOptionsPopup>().Dispatch();
  };
  SocialNetwork().OnLoginSuccessfully.Add(this, onLogin);
  SocialNetwork().OnLoginFailed.Add(this, [](const std::string&) { Signals::Get<UpdateOptionsPopup>().Dispatch(); });
  Signals::Get<GameSceneReloaded>().AddListener(this, &FacebookConnectionManager::CreateInitialFriendList);
  StartRoutine(LinkAgainWhenNeeded());
  // The key is still there only if StartLogin wrote it and its `end` did not run.
  if (!Preferences::Has(UnlinkedKey)) return;
  const std::string unlinked = Preferences::GetText(UnlinkedKey);
  // While the game is still that of the player who began, the log-in is undone, since it would
  // otherwise look complete without a confirmed link.
  if (unlinked == UserUtils::UserId() || BackendAccounts::IsOfPresentGame(unlinked))
    SocialNetwork().Logout();
  else
    LocalSocialNetwork::Current().KeepTypedCode();  // the log-in has ended with another game
  Preferences::Delete(UnlinkedKey);
}

void FacebookConnectionManager::StartLogin(const std::string& source) {
  // Checked before any state is set, so there is nothing to undo on this way out.
  if (!MarketingSDK::IsConnectedToInternet() || BackendServers::All().empty())
    return ShowInfoDialog(notConnectedToInternetWarning.Text());
  _isManuelLogin = true;
  // Written before the log-in starts and deleted in `end`, so that a stop anywhere in between
  // leaves its trace for OnCreated.
  Preferences::SetText(UnlinkedKey, UserUtils::UserId());
  // The one way out of a started log-in. Each branch has to reach it, or the loading popup stays
  // open and `_isManuelLogin` keeps LinkAgainWhenNeeded idle.
  const auto end = [this, source](Link result) {
    _isManuelLogin = false;
    Preferences::Delete(UnlinkedKey);
    Signals::Get<RequestCloseLoadingPopup>().Dispatch(LoginLoading);
    // Covers both a log-in that did not come about and a player who chose to stay with the present
    // game. Neither gets a status popup.
    if (result == Link::Declined) return;
    // Failed has no message of its own and passes an empty one, as Done does. The popup's first
    // argument tells the two apart.
    const std::string message = result == Link::BelongsToAnotherPlayer ? accountAlreadyConnectedWarning.term
                                : result == Link::UnknownCode          ? unknownCodeWarning.term
                                                                       : "";
    // Only now is the typed code worth keeping. After a failure the log-out in LinkToBackend has
    // already dropped it.
    if (result == Link::Done) LocalSocialNetwork::Current().KeepTypedCode();
    Signals::Get<RequestFacebookLoginStatusPopup>().Dispatch(result == Link::Done, source, message);
    if (result == Link::Done) Signals::Get<RequestLeaderboardPanelUpdate>().Dispatch();
  };
  const auto onLogin = [this, end](bool isLoggedIn) {
    isLoggedIn ? FetchFriendsAndLink({this, end}) : end(Link::Declined);
  };
  Signals::Get<RequestLoadingPopup>().Dispatch(LoginLoading);
  SocialNetwork().Login(AuthPlatform::Facebook, {this, onLogin}, source);
}

void FacebookConnectionManager::FetchFriendsAndLink(const Action<Link>& onComplete) {
  // Whether the friends could be read is ignored: the link matters more, and goes on with whatever
  // list has come.
  SocialNetwork().GetFriends({this, [this, onComplete](bool, const std::vector<Friend>& friends) {
                                LinkToBackend(friends, onComplete,
                                              LocalSocialNetwork::Current().HasTypedCode() ? AnyOwner : "");
                              }});
}

// The player has not asked for it, so nothing else happens if the account belongs to somebody else by now.
Engine::Task<> FacebookConnectionManager::LinkAgainWhenNeeded() const {
  double pause = SecondsBeforeLinkingAgain;
  while (true) {
    co_await Engine::RealSeconds(pause);
    // Waiting rounds leave the pause as it is. Only an attempt doubles it, so attempts that keep
    // failing follow after 10, 20 and 40 seconds.
    if (_isManuelLogin || SocialNetwork().LoggedInPlatform() != AuthPlatform::Facebook ||
        BackendServiceManager::IsSocialAccountLinked())
      continue;
    pause *= 2;
    // The answer is not awaited. The next round finds out through IsSocialAccountLinked whether
    // another attempt is needed.
    MarketingSDK::BackendServiceManager().ConnectFacebook(SocialNetwork().Token(), IdsOf(SocialNetwork().Friends()),
                                                          {});
  }
}

// May run twice in one log-in: first without an agreed owner or with AnyOwner, then with the owner
// whose game the player accepted. `onComplete` is called once the answer is final, not when a
// question is still open.
void FacebookConnectionManager::LinkToBackend(const std::vector<Friend>& friends, const Action<Link>& onComplete,
                                              const std::string& agreedOwner) {
  CreateInitialFriendList();
  // Shown as connected before the backend answers; `fail` takes it back with false.
  Signals::Get<UpdateFacebookRelatedLeaderboards>().Dispatch(true);
  const auto fail = [onComplete](Link result) {  // a log-in without a linked account must not look like one
    SocialNetwork().Logout();
    Signals::Get<UpdateFacebookRelatedLeaderboards>().Dispatch(false);
    Signals::Get<UpdateOptionsPopup>().Dispatch();
    onComplete(result);
  };
  // There are three outcomes: linked, an owner to ask about, or a status code that `fail` turns
  // into a result. The owner is looked at before the status code, so a named owner leads to the
  // question whatever the code is.
  const auto onAnswer = [=, this](bool isLinked, const ConnectToFacebook& answer) {
    if (isLinked) return onComplete(Link::Done);
    // The owner is copied into the callback because `answer` is only a reference and the player
    // may reply long after this call has returned.
    if (!answer.owner.empty())
      return AskWhichGame(answer,
                          {this, [=, this, owner = answer.owner] { LinkToBackend(friends, onComplete, owner); }},
                          {this, [fail] { fail(Link::Declined); }});
    fail(answer.statusCode == LinkedToAnotherPlayer ? Link::BelongsToAnotherPlayer
         : answer.statusCode == LinkedToNobody      ? Link::UnknownCode
                                                    : Link::Failed);
  };
  MarketingSDK::BackendServiceManager().ConnectFacebook(SocialNetwork().Token(), IdsOf(friends), {this, onAnswer}, {},
                                                        agreedOwner);
}

// The other game takes the place of this one. A new game has nothing that the player would miss.
void FacebookConnectionManager::AskWhichGame(const ConnectToFacebook& other, const Action<>& playOther,
                                             const Action<>& stay) const {
  if (GlobalSaveData::Level() == 1) return playOther();
  // The loading popup was closed for the question, so it is opened again for the second request.
  // `end` closes it.
  const auto agree = [playOther] {
    Signals::Get<RequestLoadingPopup>().Dispatch(LoginLoading);
    playOther();
  };
  // With 42 as the other level and 7 as the present one, a text "{[OTHER_LEVEL]} or {[LEVEL]}"
  // becomes "42 or 7".
  const std::string question =
      Engine::Replace(Engine::Replace(otherGameQuestion.Text(), "{[OTHER_LEVEL]}", Engine::ToText(other.level)),
                      "{[LEVEL]}", Engine::ToText(GlobalSaveData::Level()));
  Signals::Get<RequestCloseLoadingPopup>().Dispatch(LoginLoading);
  Signals::Get<RequestShowConfirmationPopup>().Dispatch(
      std::make_shared<ConfirmationPopupProperties>(otherGameTitle, question, Action<>(this, agree), stay, stay));
}

void FacebookConnectionManager::UpdateFriendList(const Action<bool>& callback) {
  if (SocialNetwork().LoggedInPlatform() != AuthPlatform::Facebook) return;
  // Two requests in a row: the friends are read from the social network and then sent to the
  // backend. The callback gets true only if both were answered and the backend's status is 0.
  const auto send = [this, callback](bool isRead, const std::vector<Friend>& friends) {
    if (!isRead) return callback(false);  // the backend keeps the friends that it knows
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
  // A saved list is left alone, so the repeated calls from scene reloads and links cannot replace
  // scores that are already there. Without friends nothing is written, and a later call can still
  // fill the list.
  if (!saved.empty() || friends.empty()) return;
  for (const Friend& each : friends) {
    LeaderboardFriend& row = saved.emplace_back();
    row.fbID = each.id;
    row.username = each.name;
  }
  // Taken after the loop, because adding further rows could move the vector's memory and leave
  // this reference dangling.
  LeaderboardFriend& player = saved.emplace_back();
  player.userID = UserUtils::UserId();
  if (const auto user = SocialNetwork().User()) player.fbID = user->id;
  // Comes before the sorting, so that the order takes account of what it changes. Sorting may move
  // the rows, so `player` must not be used after it.
  FriendsBoard(saved).UpdatePlayer();
  LeaderboardManager::SortFriends(saved);
  SaveManager::SaveField<LeaderboardSaveData>({"leaderboardFriends"});
}

// The log-out and its signals work without an instance. Only the dialogs need one, for their
// texts.
void FacebookConnectionManager::Logout() {
  SocialNetwork().Logout();
  Signals::Get<LoggedOutFromFacebook>().Dispatch();
  Signals::Get<UpdateOptionsPopup>().Dispatch();
  if (!Instance()) return;
  // A level of 0 means that there is no left game to offer, and the player is only told of the
  // disconnection.
  if (const int level = MarketingSDK::BackendServiceManager().LevelOfLeftGame())
    Instance()->AskAboutLeftGame(level);
  else
    ShowInfoDialog(Engine::Replace(Instance()->disconnectedWarning.Text(), "{[CONNECTION_TYPE]}",
                                   Engine::EnumName(AuthPlatform::Facebook)));
}

// Only agreeing has an action here, so a refusal keeps the present game.
void FacebookConnectionManager::AskAboutLeftGame(int level) const {
  const auto goBack = [] { MarketingSDK::BackendServiceManager().ReturnToLeftGame(); };
  Signals::Get<RequestShowConfirmationPopup>().Dispatch(std::make_shared<ConfirmationPopupProperties>(
      otherGameTitle, Engine::Replace(leftGameQuestion.Text(), "{[LEVEL]}", Engine::ToText(level)),
      Action<>(this, goBack)));
}
