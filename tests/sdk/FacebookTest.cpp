/*
 * Runs the game's own Facebook adapters for login and analytics against a fake client. Calls go
 * from a manager through the adapter to SocialClient, whose base class records them, and CallsTo
 * returns the record as text. The fake answers at once with the player, answer or error that a
 * test has put into it. Since CallsTo also empties the record, each check sees only the calls made
 * after the previous one.
 */
#include "CallsTo.h"
#include "ModuleTest.h"
#include "engine/device/DeviceState.h"
#include "sdk/adapters/FacebookClient.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/services/AuthenticationsManager.h"

using Engine::Reachability;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// A client with one player.
struct SocialClient : FacebookClient, LatestInstance<SocialClient> {
  // The tests expect a missing key to prevent the start, so this client insists on having its
  // keys.
  bool NeedsKeys() const override { return true; }
  bool IsStarted() const override { return Starts && FacebookClient::IsStarted(); }
  std::optional<AccessToken> CurrentAccessToken() const override { return Player; }
  void LogIn(const std::vector<std::string>& permissions, const Action<>& onComplete) override {
    // The player is set before the base class receives the callback, so that whoever handles the
    // completion already finds the token. A cancelled login leaves the player as it was.
    if (!Cancels) Player = {"token", "42"};
    FacebookClient::LogIn(permissions, onComplete);
  }
  void LogOut() override { Player.reset(); }
  // An empty Error stands for success.
  void RefreshAccessToken(const Action<std::string>& onComplete) override { onComplete(Error); }
  void Get(const std::string& query, const Action<std::string>& onComplete) override {
    // The base class is called for its record only. It gets an empty callback, so that the
    // caller's runs once, with the prepared answer.
    FacebookClient::Get(query, {});
    onComplete(Answer);
  }
  // Static, because a test must choose it before the SDK creates the client. It outlives the test,
  // which is why the fixture sets it back to true.
  static inline bool Starts = true;
  std::optional<AccessToken> Player;
  bool Cancels = false;
  std::string Error, Answer;
};

class FacebookTest : public ModuleTest {
 protected:
  // The fake client goes in beside the game's two adapters, which ModuleTest had taken out. Both
  // keys are set, so a test that needs a missing one writes its own settings.
  FacebookTest() {
    SocialClient::Starts = true;
    Install<FacebookClient, SocialClient>();
    InstallOwn<AuthenticationsPlatformBase>("Facebook");
    InstallOwn<AnalyticsPlatformBase>("Facebook");
    UseSettings(R"({"SDKConfigs": {"FacebookAppId": "app", "FacebookClientToken": "secret"}})");
  }
};

// The start is written out here instead of calling Start(), because that would run the world
// before the first event could be logged. The early event must be kept and arrive last, after the
// client is activated.
TEST_F(FacebookTest, TheClientReceivesTheEventsInOrder) {
  World.reset();
  World.emplace();
  MarketingSDK::Start();
  AnalyticsManager& analytics = MarketingSDK::Analytics();
  analytics.LogGenericEvent("before the client is ready");
  World->Run(0.1);
  EXPECT_THAT(CallsTo("Facebook"),
              ElementsAre("Start(app)", "SetAutomaticEvents(True)", "SetAdvertiserIdCollection(True)", "ActivateApp()",
                          "SetAutomaticEvents(True)", "SetAdvertiserIdCollection(True)", "SetAdvertiserTracking(True)",
                          "ActivateApp()", "LogEvent(before the client is ready, , )"));

  AdSuccessEvent shown;
  shown.AdEventName = "rewarded_ad_shown";
  shown.Network = "Net";
  shown.AdType = AdType::Rewarded;
  shown.Cpm = 0.5;
  AdErrorEvent failed;
  failed.AdEventName = "interstitial_ad_load_failed";
  failed.AdErrorCode = 3;
  using Base = AnalyticsPlatformBase;
  // Sends one event through the manager and returns the first call it caused, or an empty text if
  // the client was not called. This relies on CallsTo emptying the record; otherwise every case
  // would see the first event again.
  const auto send = [&](auto operation, const auto&... values) {
    analytics.Send(operation, values...);
    const std::vector<std::string> calls = CallsTo("Facebook");
    return calls.empty() ? "" : calls.at(0);
  };
  const std::string one = "1", two = "2";
  // Each expected text holds the name, the value and the parameters. An event without a value
  // leaves the middle empty, as in "Step, , Number=4". Fields that were not set still appear, with
  // an empty text or their default, such as AdType=Banner for the failed ad.
  const std::pair<std::string, std::string> cases[] = {
      {send(&Base::LogGenericEventWithValue, std::string("Bought"), 2.5f, Base::Params{{"Item", "gold"}}),
       "Bought, 2.5, Item=gold"},
      {send(&Base::LogGenericEventWithParams, std::string("Step"), Base::Params{{"Number", 4}}), "Step, , Number=4"},
      {send(&Base::LogLevelEvent, 7, std::string("L7"), std::string("s1"), LevelStatus::Success, 0.0f,
            Base::Params{{"Moves", 3}}),
       "LevelEvent, , LevelProgressIndex=7 LevelID=L7 LevelStatus=Success LevelTime=0 LevelSessionID=s1 Moves=3"},
      {send(&Base::LogBannerAdShownEvent, one, two), "BannerAdShown, , "},
      {send(&Base::LogRewardedAdLoadRequestedEvent), "rewarded_ad_load_requested, , "},
      {send(&Base::LogRewardedAdShownEvent, shown),
       "rewarded_ad_shown, , Network=Net AdType=Rewarded AdOrigin= InstanceId= InstanceName= Revenue=0.5 "
       "RevenueCurrency= Screen="},
      {send(&Base::LogInterstitialAdLoadedFailEvent, failed),
       "interstitial_ad_load_failed, , AdErrorCode=3 Network= AdType=Banner AdOrigin= InstanceId= InstanceName= "
       "Screen="},
      {send(&Base::LogNativeAdFailed, one, two), "NativeAdFail, , NativeAdFailReason=2 NativeAdPlatformId=1"},
  };
  for (const auto& [call, expected] : cases) EXPECT_EQ(call, "LogEvent(" + expected + ")");
  // These three must not reach the client. Only the generic event with an empty parameter list
  // reports an error, the other two are dropped silently.
  EXPECT_EQ(send(&Base::LogRewardedMissedOpportunityEvent, one, one, one), "");
  EXPECT_EQ(send(&Base::LogInterstitialMissedOpportunityEvent, failed), "");
  EXPECT_EQ(send(&Base::LogGenericEventWithParams, std::string("Step"), Base::Params{}), "");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no parameters found to send with event")));
}

TEST_F(FacebookTest, WithoutAKeyTheClientIsNotStarted) {
  for (const char* keys : {R"({"FacebookClientToken": "secret"})", R"({"FacebookAppId": "app"})"}) {
    UseSettings(Format(R"({"SDKConfigs": {}})", keys));
    Start();
    // The event must not be kept or forwarded: the record stays empty, without even a Start.
    MarketingSDK::Analytics().LogGenericEvent("lost");
    EXPECT_THAT(CallsTo("Facebook"), IsEmpty()) << keys;
    TakeErrors();
  }
}

TEST_F(FacebookTest, NothingIsFetchedForAnUnknownPlayer) {
  // Makes the adapter directly, without starting the SDK or logging anyone in. Index 0 is the
  // game's adapter, as the fixture removed all others of this kind.
  const auto platform = Engine::Kinds<AuthenticationsPlatformBase>::All().at(0).Make();
  platform->GetUserInfo({});
  platform->GetFriends({});
  platform->CallCustomApi("me", {});
  platform->RefreshCurrentAccessToken();
  EXPECT_THAT(CallsTo("Facebook"), IsEmpty());
  // Four calls leave two errors, so part of them return without a word.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("fetch user with null UserId"), HasSubstr("null UserId")));
}

TEST_F(FacebookTest, AFailedStartIsRepeatedWhenTheNetworkReturns) {
  SocialClient::Starts = false;
  Start();
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Facebook Core, failed to initialize SDK.")));
  EXPECT_THAT(CallsTo("Facebook"), Each(HasSubstr("Start")));
  SocialClient::Starts = true;
  // The network has to be seen as gone before its return can count as a change, so the order of
  // the two states matters. Each gets 3 seconds to be noticed.
  for (const Reachability network : {Reachability::None, Reachability::CarrierData}) {
    Engine::DeviceState::Current().network = network;
    World->Run(3);
  }
  EXPECT_THAT(CallsTo("Facebook"), Contains("ActivateApp()"));
}

TEST_F(FacebookTest, ALoginBringsTheProfileAndTheFriends) {
  Start();
  AuthenticationsManager& manager = MarketingSDK::Authentication();
  std::vector<std::string> results;
  manager.OnLoginSuccessfully.Add(
      this, [&](const std::string& token, const std::string& id, AuthPlatform, const std::string& source) {
        results.push_back(token + " " + id + " " + source);
      });
  manager.OnLoginFailed.Add(this, [&](const std::string& source) { results.push_back("failed " + source); });
  // Empties the record first, so that the later check of the calls does not include the cancelled
  // login. The short run lets the login finish.
  const auto logIn = [&] {
    CallsTo("Facebook");
    manager.Login(AuthPlatform::Facebook, {this, [&](bool isIn) { results.push_back(isIn ? "in" : "out"); }},
                  "options");
    World->Run(0.1);
  };
  // Made points to a client only once the SDK has created one, so this has to follow Start().
  SocialClient::Made->Cancels = true;
  logIn();
  SocialClient::Made->Cancels = false;
  SocialClient::Made->Answer = R"({"id": "42", "name": "Ann", "picture": {"data": {"is_silhouette": true}}})";
  logIn();
  // Each attempt reports twice, first through the manager's event with the source "options" and
  // then through the callback of Login.
  EXPECT_THAT(results, ElementsAre("failed options", "out", "token 42 options", "in"));
  EXPECT_TRUE(manager.User()->picture.data.isSilhouette);

  SocialClient::Made->Answer = R"({"friends": {"data": [{"id": "7", "name": "Mara"}]}, "id": "42"})";
  // Reading the last result right away works because the fake client answers within the call. The
  // flag tells friends that were just fetched from those remembered earlier.
  const auto getFriends = [&] {
    manager.GetFriends({this, [&](bool isRead, const std::vector<Friend>& friends) {
                          results.push_back((isRead ? "read " : "known ") + friends.at(0).name);
                        }});
    return results.back();
  };
  EXPECT_EQ(getFriends(), "read Mara");
  EXPECT_THAT(CallsTo("Facebook"),
              ElementsAre("LogIn(public_profile user_friends)", "Get(me?fields=picture,name,gender,email&limit=100)",
                          "Get(me?fields=friends{picture,name,gender,email}&limit=100)"));
  // With an empty answer the manager falls back on the friends of the previous request and passes
  // false.
  SocialClient::Made->Answer = "";
  EXPECT_EQ(getFriends(), "known Mara");
  // The first refresh succeeds because Error is still empty; only the second leaves an error.
  manager.RefreshCurrentAccessToken();
  SocialClient::Made->Error = "Expired";
  manager.RefreshCurrentAccessToken();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Expired")));
}

}  // namespace
