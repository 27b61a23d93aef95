/*
 * Shows the leaderboard tab that depends on a Facebook log-in, and switches between a log-in
 * offer, an invitation and the list itself. GetData first sends the friend list, then reads the
 * board, and a successful read ends in Arrange. Arrange is the one place that decides what is
 * visible, so enabling the tab and the Facebook signals lead there too.
 */
#include "analytics/ClickButtonNames.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "player/PlayerUtils.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "social/leaderboards/LeaderboardBoards.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardRemoteConfigs.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/leaderboards/ui/LeaderboardContainer.h"
#include "social/network/FacebookConnectionManager.h"

namespace {

// The player's friends from the social network. Without a log-in it offers one.
class FriendsLeaderboardContainer : public LeaderboardContainer {
 public:
  Ref<Object> fbLoginPanel, fbNoFriendsPanel, inviteFriends;
  Ref<GenericButton> fbLoginButton, inviteFriendsButton;

  bool ExistsRemotely() const override { return LeaderboardRemoteConfigs::FriendsLeaderboardActive; }
  // A board with a single row counts as having no friends on it, here as in Arrange.
  bool HasBoard() const override { return MarketingSDK::Authentication().IsLoggedIn() && _board.Count() > 1; }

  void GetData(bool forceUpdate, bool) override {
    const bool isLoggedIn = MarketingSDK::Authentication().IsLoggedIn();
    // Without a log-in the time is not noted, so the first call after logging in can fetch at
    // once. HasEnoughTimePassed runs before forceUpdate is looked at, so a forced fetch that is
    // also due starts a new waiting period.
    if (!isLoggedIn || (!HasEnoughTimePassed(_lastRefreshTime) && !forceUpdate)) return;
    // The board is fetched even if the backend did not take the new list of friends.
    FacebookConnectionManager::Instance()->UpdateFriendList(
        {this, [this](bool) {
           LeaderboardManager::Instance()->GetFriendsLeaderboardData({this, [this](bool isRead) {
                                                                        if (isRead) Arrange();
                                                                      }});
         }});
  }

  void OnCreated() override {
    LeaderboardContainer::OnCreated();
    fbLoginButton->Clicked.Add(this, [] {
      FacebookConnectionManager::Login("friends_leaderboard");
      SendClick(ClickButtonNames::FacebookLogin);
    });
    inviteFriendsButton->Clicked.Add(this, [] {
      Game::Common::Utils::Invite("friends_leaderboard");
      SendClick(ClickButtonNames::InviteFriends);
    });
    Signals::Get<UpdateFacebookRelatedLeaderboards>().AddListener(this, [this](bool) { Arrange(); });
    Signals::Get<LoggedOutFromFacebook>().AddListener(this, [this] { Arrange(); });
  }

  void OnEnabled() override { Arrange(); }

 protected:
  void UpdatePlayer() override {
    _board.UpdatePlayer();
    if (GetObject().IsActive()) leaderboardGrid->UpdateView();
  }

 private:
  void Arrange() {
    _board.UpdatePlayer();
    const bool isLoggedIn = MarketingSDK::Authentication().IsLoggedIn(), hasFriends = _board.Count() > 1;
    fbLoginPanel->SetActive(!isLoggedIn);
    inviteFriends->SetActive(isLoggedIn);
    // Logged in with one row, the player sees this panel and the invite button but no grid; with
    // two rows the grid takes the panel's place.
    fbNoFriendsPanel->SetActive(isLoggedIn && !hasFriends);
    leaderboardGrid->GetObject().SetActive(isLoggedIn && hasFriends);
    // While the tab is hidden only the panels are switched. The rows wait for OnEnabled, which
    // arranges everything again.
    if (GetObject().IsActive() && isLoggedIn) leaderboardGrid->Show(_board);
  }

  FriendsBoard _board{LeaderboardSaveData::leaderboardFriends};
  DateTime _lastRefreshTime;
  BOOST_DESCRIBE_CLASS(FriendsLeaderboardContainer, (LeaderboardContainer),
                       (fbLoginPanel, fbNoFriendsPanel, inviteFriends, fbLoginButton, inviteFriendsButton), (), ())
};
ENGINE_COMPONENT(FriendsLeaderboardContainer);

}  // namespace
