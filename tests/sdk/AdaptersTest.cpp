/*
 * Runs the SDK's managers against small fake adapters and compares what reaches them. A test
 * installs its fakes, starts the SDK, lets the world run so that delayed work happens, and then
 * reads one shared log of calls. Installing comes before the start that should use the adapter,
 * and a second start within a test shows what is kept from one run to the next. Where a test must
 * act as the outside service, it reaches the fake through its latest instance.
 */
#include "ModuleTest.h"
#include "engine/draw/Texture.h"
#include "sdk/core/IntegrationChecker.h"
#include "sdk/core/ManagerWaves.h"
#include "sdk/core/Modules.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/analytics/CrashMonitoringManager.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "support/FakeHost.h"

using namespace Brivanta::MarketingSDK::Core;
using Engine::Reachability;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

// Shared by the whole namespace because the fakes are created from their type alone, so a test
// can't hand them a log of its own.
std::vector<std::string> calls;

class AdaptersTest : public ModuleTest {
 protected:
  // The log outlives a single test, so entries of the previous one would otherwise show up in the
  // exact comparisons.
  AdaptersTest() { calls.clear(); }
};

struct Crashes : CrashMonitoringPlatformBase {
  CrashesPlatform PlatformID() const override { return CrashesPlatform::Dummy; }
  // Reporting the end at once makes the adapter ready without waiting. The other fakes do the
  // same.
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void SetCustomKey(const std::string& key, const std::string& value) override { calls.push_back(key + "=" + value); }
};

TEST_F(AdaptersTest, CrashReportsIncludeTheNetworkState) {
  EXPECT_THAT(MarketingSDK::InstalledModules(), IsEmpty());
  Install<CrashMonitoringPlatformBase, Crashes>("Crashes");
  EXPECT_EQ(MarketingSDK::InstalledModules().at(ModuleType::CrashMonitoring).at(0).name, "Crashes");
  Start();
  // The network is lost only after the start, so the log holds both states: Wifi from before this
  // line, NoInternet from the run that follows.
  Engine::DeviceState::Current().network = Reachability::None;
  World->Run(3);
  EXPECT_THAT(calls, ElementsAre("NetworkReachability=Wifi", "StoreName=", "NetworkReachability=NoInternet"));
}

// Wave and delay are template arguments, so each combination is a type of its own and one call of
// Make can create four different managers.
template <ManagerInitializeTime Wave, int Delay>
struct Manager : ManagerBase {
  explicit Manager(Engine::Loop& loop) : ManagerBase(loop, Wave, Delay) {}
  void Initialize(const UnifiedConsentStatus&, bool isFirstSession, DateTime) override {
    calls.push_back(Format("wave {} after {} first {}", static_cast<int>(Wave), Delay, isFirstSession));
  }
};

// The managers are listed in another order than the one in which they must start. Wave 0 without a
// delay comes first, its manager with delay 1 comes after wave 2, and wave 1 is held back until
// the backend answers.
TEST_F(AdaptersTest, ManagersInitializeInTheirWaves) {
  struct Backend : BackendServiceManager {
    // Answers within the call, so a change of the flag counts from the next ping on.
    void Ping(int, const Action<bool>& onComplete) override { onComplete(Answers); }
    bool Answers = false;
  } backend;
  MarketingSDK::UseBackend(&backend);
  using enum ManagerInitializeTime;
  World->Get<ManagerWaves>()
      .Make<Manager<Consent, -1>, Manager<Connection, -1>, Manager<SDKInitialize, 1>, Manager<SDKInitialize, -1>>();
  // Added before the start, because the event is raised ahead of the first wave and a later
  // listener would miss it.
  MarketingSDK::OnManagersCreated.Add(this, [] { calls.push_back("created"); });
  MarketingSDK::Start();
  World->Run(5);
  EXPECT_FALSE(MarketingSDK::IsConnectedToInternet()) << "there is a network, but no backend";
  calls.push_back("answers");
  // Going back to false and then to true shows that the connection is checked again and again. The
  // log still has a single entry for wave 1, so a returning connection doesn't initialize its
  // manager twice.
  for (const bool answers : {true, false, true}) {
    backend.Answers = answers;
    World->Run(3);
    EXPECT_EQ(MarketingSDK::IsConnectedToInternet(), answers);
  }
  // The backend is a local object, so the SDK has to let go of the pointer before the test ends.
  MarketingSDK::UseBackend(nullptr);
  EXPECT_THAT(calls, ElementsAre("created", "wave 0 after -1 first True", "wave 2 after -1 first True",
                                 "wave 0 after 1 first True", "answers", "wave 1 after -1 first True"));
}

struct Tracker : AppTrackingPlatformBase, LatestInstance<Tracker> {
  // TrackEvent logs the token it is given, so each rewarded impression appears as "seen".
  Tracker() { RewardedImpressionEventToken = "seen"; }
  std::string PlatformID() const override { return "Tracker"; }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void TrackEvent(const std::string& token, const std::optional<Params>&) override { calls.push_back(token); }
  void TrackRewardedFifthEvent(int count) override { calls.push_back(std::to_string(count)); }
  // The assignment fills the output parameter and also supplies the end of the link: the token
  // becomes "me" and the result "link/me".
  std::string GenerateInviteLink(const Params&, std::string& token) override { return "link/" + (token = "me"); }
  // The keys match the two methods below, which tell the manager where to find the referrer and
  // the deferred mark.
  Params DeepLinkParamsDictionary() const override { return {{"from", "you"}, {"later", "true"}}; }
  std::string DeepLinkReferrerIdKey() const override { return "from"; }
  std::string DeferredIdKey() const override { return "later"; }
  using AppTrackingPlatformBase::DeepLinkReceived;
};

// Two runs with three rewarded ads each make six. The fifth is the second ad of the second run, so
// "5" appears after five "seen" only if the count of three survived the restart. The banners add
// nothing to the log.
TEST_F(AdaptersTest, AdCountsPersistAndInviteLinksAreTracked) {
  Install<AppTrackingPlatformBase, Tracker>();
  for (int run = 0; run < 2; ++run) {
    Start();
    for (int i = 0; i < 3; ++i) MarketingSDK::AppTracking().TrackAdImpression(AdType::Rewarded);
    MarketingSDK::AppTracking().TrackAdImpression(AdType::Banner);
    World->Run(0.1);
  }
  AppTrackingManager& tracking = MarketingSDK::AppTracking();
  tracking.OnInviteLinkGenerated.Add(this, [](const auto& link, const auto& token, const auto& source) {
    calls.push_back(link + " " + token + " " + source);
  });
  EXPECT_EQ(tracking.GenerateInviteLink("leaderboard"), "link/me");
  EXPECT_THAT(calls, ElementsAre("seen", "seen", "seen", "seen", "seen", "5", "seen", "link/me me leaderboard"));
  // The referrer and the deferred mark are read from the dictionary of the fake: "from" gives
  // "you", and the text "true" under "later" counts as deferred.
  Tracker::Made->DeepLinkReceived();
  EXPECT_EQ(tracking.ReferrerId(), "you");
  EXPECT_TRUE(tracking.IsDeferredDeepLink());
}

struct Network : AuthenticationsPlatformBase {
  AuthPlatform PlatformID() const override { return AuthPlatform::Facebook; }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void Login(const Action<bool>& onComplete, const std::string& source) override {
    // UserId is set while the arguments are built, so IsLoggedIn already holds when the completion
    // is called.
    LoginSuccessfully("token", UserId = "42", PlatformID(), source);
    onComplete(true);
  }
  void LogOut() override { UserId.clear(); }
  bool IsLoggedIn() const override { return !UserId.empty(); }
  void GetFriends(const Action<bool, std::vector<Friend>>& onComplete) override {
    // The friends are reported to the base class first, and its Friends are what the caller then
    // receives.
    FriendsFetched({{"7", "Mara", {}}});
    onComplete(true, Friends);
  }
};

TEST_F(AdaptersTest, FriendsAreKnownOnlyWhileLoggedIn) {
  // Used once without an adapter and once with one. The first time, the login fails with its
  // source and completes with false, and the friends callback must stay silent, since at(0) would
  // throw on an empty list.
  const auto logIn = [this] {
    Start();
    AuthenticationsManager& manager = MarketingSDK::Authentication();
    manager.OnLoginFailed.Add(this, [](const std::string& source) { calls.push_back("failed " + source); });
    manager.Login(AuthPlatform::Facebook, {this, [](bool isIn) { calls.push_back(isIn ? "in" : "out"); }}, "options");
    manager.GetFriends({this, [](bool, const std::vector<Friend>& friends) { calls.push_back(friends.at(0).name); }});
  };
  logIn();
  Install<AuthenticationsPlatformBase, Network>();
  logIn();
  EXPECT_THAT(calls, ElementsAre("failed options", "out", "in", "Mara"));
  AuthenticationsManager& manager = MarketingSDK::Authentication();
  EXPECT_EQ(manager.LoggedInPlatform(), AuthPlatform::Facebook);
  EXPECT_EQ(manager.GetUserId(AuthPlatform::Facebook), "42");
  // Logging out must also forget what was fetched: the friends are gone and the user id reads as
  // empty text.
  manager.Logout();
  EXPECT_FALSE(manager.IsLoggedIn());
  EXPECT_THAT(manager.Friends(), IsEmpty());
  EXPECT_EQ(manager.GetUserId(AuthPlatform::Facebook), "");
}

TEST_F(AdaptersTest, PicturesAreDownloadedOnlyOverHttps) {
  // Each of the three addresses would deliver the same valid picture, 3 wide and 2 high. A width
  // of 0 therefore comes from the scheme of the address and not from a missing file.
  const auto sendPicture = [](const auto&, const auto& answer) { answer({200, Engine::Picture(3, 2).ToPng()}); };
  const FakeHost secure("https://p.test", sendPicture), plain("http://p.test", sendPicture),
      file("file://", sendPicture);
  for (const auto& [url, width] :
       std::map<std::string, int>{{"https://p.test/1", 3}, {"http://p.test/1", 0}, {"file:///1", 0}}) {
    // Starts at -1 to tell a callback that never came from one that came without a texture, which
    // gives 0.
    int found = -1;
    MarketingSDK::Authentication().GetUrlTexture(
        url, {this, [&](const auto& texture) { found = texture ? texture->Width() : 0; }});
    // The callback writes to a local variable of this pass, so the answer has to arrive before the
    // pass ends.
    World->Run(0.1);
    EXPECT_EQ(found, width) << url;
  }
}

struct Push : RemoteNotificationPlatformBase, LatestInstance<Push> {
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  // The sign in front of the channel id tells subscribing from unsubscribing in the shared log.
  void SubscribeNotificationChannels(const Channels& channels) override { calls.push_back("+" + channels.at(0).Id); }
  void UnsubscribeNotificationChannels(const Channels& channels) override { calls.push_back("-" + channels.at(0).Id); }
  using RemoteNotificationPlatformBase::MessageReceived, RemoteNotificationPlatformBase::TokenReceived;
};

struct Desk : HelpDeskPlatformBase, LatestInstance<Desk> {
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void ShowConversation(const Tags&) override {}
  void ShowFAQs(const Tags&) override {}
  // Joins type and value, so the expected fields check both: "n 15.05" is type "n" with the value
  // 15.05.
  void AddCustomIssueField(const std::string& key, const std::string& type, const std::string& value) override {
    Fields[key] = type + " " + value;
  }
  void OnTokenReceived(const std::string& token) override { calls.push_back(token); }
  void OnMessageReceived(const Data& data) override { calls.push_back(data.at("text")); }
  Data Fields;
};

TEST_F(AdaptersTest, TheHelpDeskReceivesPlayerDataAndPushMessages) {
  Install<RemoteNotificationPlatformBase, Push>();
  Install<HelpDeskPlatformBase, Desk>();
  SaveManager::Start();
  // The expected spend is 4.99 + 10.06 = 15.05. The amount of the second item is taken as it
  // stands and not multiplied by its 2, which would give 25.11.
  IAPManagerSave::SoldItems = {{"a", {"a", 1, 4.99}}, {"b", {"b", 2, 10.06}}};
  SaveManager::SaveAll();
  // Comes after the purchases are set and saved, because the fields of the help desk are compared
  // straight after the start.
  Start();
  const std::string id = "sl " + UserUtils::ConstantUserId();
  EXPECT_THAT(Desk::Made->Fields, ElementsAre(Pair("constant_user_id", id), Pair("environment", "sl "),
                                              Pair("player_spend", "n 15.05"), Pair("user_id", id)));

  // The push adapter receives the token and the message, and the log shows that the help desk gets
  // both passed on.
  Push::Made->TokenReceived("token");
  Push::Made->MessageReceived({{"text", "hello"}});
  EXPECT_TRUE(MarketingSDK::NotificationManager().RemotePushData());
  MarketingSDK::NotificationManager().SetIsEnabled(false);
  EXPECT_FALSE(Push::Made->IsAuthorized());
  World->Run(0.1);
  // The log has no second "+default" after this start, so the choice to switch notifications off
  // outlives the run.
  Start();
  EXPECT_THAT(calls, ElementsAre("+default", "token", "hello", "-default", "-default"));
  EXPECT_EQ(NotificationHelper::GetDeviceToken(), "token");
}

template <bool IsOn>
struct Check : IIntegrationCheck {
  bool IsShouldIntegrationCheck(const MarketingSettings&) const override { return IsOn; }
  std::vector<IntegrationCheckMessage> IntegrationCheck(const MarketingSettings&) const override {
    // The name is left empty here, yet the message is expected under "A", the name given at
    // installation.
    return {{"", IntegrationCheckMessage::Type::Error, "No key"}};
  }
};

// The check that is switched off never gets to report "No key". A message of type 0 about the
// dummy platform takes its place, while the active check keeps its error of type 1.
TEST_F(AdaptersTest, ADisabledIntegrationCheckGivesAWarning) {
  Install<IIntegrationCheck, Check<true>>("A");
  Install<IIntegrationCheck, Check<false>>("B");
  for (const auto& message : IntegrationChecker::GetIntegrationMessages())
    calls.push_back(Format("{} {} {}", message.integrationCheck, static_cast<int>(message.type), message.description));
  EXPECT_THAT(calls, ElementsAre("A 1 No key", testing::StartsWith("B 0 Dummy platform selected")));
}

}  // namespace
