// What the adapters tell the outside services, as their local versions have recorded it.
#include <sys/wait.h>

#include <csignal>

#include "CallsTo.h"
#include "engine/device/Alert.h"
#include "engine/device/LocalNotifications.h"
#include "engine/objects/Object.h"
#include "engine/storage/Files.h"
#include "sdk/adapters/AppsflyerClient.h"
#include "sdk/adapters/FirebaseClient.h"
#include "sdk/adapters/FirebaseCrashClient.h"
#include "sdk/adapters/FirebaseMessagingClient.h"
#include "sdk/adapters/FirebaseRemoteConfigClient.h"
#include "sdk/adapters/FirebaseSDKController.h"
#include "sdk/adapters/GameAnalyticsClient.h"
#include "sdk/core/IntegrationChecker.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/analytics/CrashMonitoringManager.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "support/AssetFolder.h"
#include "support/GameTest.h"

using Engine::Kinds;
using testing::Contains;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

using Texts = std::vector<std::string>;

// The SDK runs with local clients that record each call as text. CallsTo returns the calls to one
// service and forgets them, so a second look shows only what has happened since the first.
class ServiceCallsTest : public GameTest, public Tracked {
 protected:
  ServiceCallsTest() {
    UseSettings("{}");
    // The entry for Android has no keys, which the last test expects to be reported.
    _assets.Write("GameAnalytics/Settings.json", R"({"platforms": [{"platform": "Android"}]})");
    _assets.Write("text/terms/consent.json",
                  R"({"Consent/Title": {"en": "Title"}, "Consent/Question": {"en": "May we?"},
                                                 "Consent/Accept": {"en": "Yes"}, "Consent/Refuse": {"en": "No"}})");
  }

  // Only replaces the file, so it has to come before the start of the SDK that is to use it.
  void UseSettings(const std::string& json) { _assets.Write("MarketingSettings.json", json); }
  // Starts the SDK in a new world. The half second lets answers arrive that the clients give in
  // later frames; tests that must act before that start the SDK themselves.
  void Start(double seconds = 0.5) {
    World.reset();
    World.emplace();
    MarketingSDK::Start();
    World->Run(seconds);
  }

 private:
  AssetFolder _assets;
};

// Fields that stay unset show up as empty entries in the expected texts, as in InstanceName= and
// Screen=. Cpm is reported as the Revenue of 0.5.
AdSuccessEvent ShownAd(const char* step) {
  AdSuccessEvent ad;
  ad.AdEventName = step;
  ad.Network = "net";
  ad.AdType = AdType::Rewarded;
  ad.AdName = "moves";
  ad.InstanceId = "7";
  ad.PlatformId = "IronSource";
  ad.Cpm = 0.5;
  return ad;
}
AdErrorEvent FailedAd(const char* step) {
  AdErrorEvent ad;
  // Copies only the part that both events share, so the expected text of a failed ad has an error
  // code and no revenue.
  static_cast<AdEvent&>(ad) = ShownAd(step);
  ad.AdErrorCode = -2;
  return ad;
}

TEST_F(ServiceCallsTest, AnalyticsEventsInTheWordsOfEachService) {
  using Platform = AnalyticsPlatformBase;
  const AdInfo seen{0.25, "Net Work", "end", AdMediationPlatform::IronSource, "unit", "REWARDED", "exact"};
  // The expected texts end with the closing parenthesis of the call, so that each case only puts
  // the name of its event in front.
  const std::string list =
      "Network=net AdType=Rewarded AdOrigin=moves InstanceId=7 InstanceName= Revenue=0.5 "
      "RevenueCurrency= Screen=)";
  const std::string errors =
      "AdErrorCode=-2 Network=net AdType=Rewarded AdOrigin=moves InstanceId=7 InstanceName= "
      "Screen=)";
  const std::string impression =
      ", ad_platform=IronSource ad_source=Net Work ad_unit_name=unit ad_format=REWARDED "
      "value=0.25 currency=USD precision=exact)";
  // A single impression is reported to Firebase six times, under the plain name and five custom
  // ones, with the same parameters each time.
  Texts impressions;
  for (const char* name : {"", "_custom", "_custom_1", "_custom_2", "_custom_3", "_custom_4"})
    impressions.push_back(std::string("LogEvent(ad_impression") + name + impression);
  Brivanta::MarketingSDK::Core::IAP::IAPProductData product;
  product.productType = Brivanta::MarketingSDK::Core::IAP::ProductType::Subscription;
  Brivanta::MarketingSDK::Core::IAP::ProductInfo inStore;
  // The id, price and currency in the expected event come from the store's product, while the
  // product data supplies only the kind, hence subscription=True.
  inStore.id = "pass";
  inStore.meta.price = 4.5;
  inStore.meta.currencyCode = "EUR";

  // Log runs once on each adapter. An empty list means that the service must not be called at all,
  // and not that its calls are ignored.
  struct Case {
    std::function<void(Platform&)> Log;
    Texts Firebase, GameAnalytics;
  };
  const std::vector<Case> cases = {
      {[](auto& to) { to.SetUserId("me"); }, {"SetUserId(me)"}, {"SetCustomId(me)"}},
      {[](auto& to) { to.SetUserProperty("a", "b"); }, {"SetUserProperty(a, b)"}, {}},
      {[](auto& to) { to.DataSharableChanged({.dataSharable = false}); }, {}, {"SetEnabledEventSubmission(False)"}},
      {[](auto& to) { to.LogGenericEvent("a"); }, {"LogEvent(a, )"}, {"NewDesignEvent(a)"}},
      {[](auto& to) {
         // The key b is given twice on purpose: Firebase gets both entries, while GameAnalytics
         // gets the first only, with true written as 1.
         to.LogGenericEventWithValue("a", 1.5f, {{"b", true}, {"b", 5}});
       },
       {"LogEvent(a, b=True b=5 value=1.5)"},
       {"NewDesignEvent(a, 1.5, b=1)"}},
      {[](auto& to) {
         // GameAnalytics gets the values as parts of the event name, without their keys and four
         // at most, so g=3 is missing there.
         to.LogGenericEventWithParams("a", {{"b", 0.5}, {"c", 2}, {"d", "e"}, {"f", true}, {"g", 3}});
       },
       {"LogEvent(a, b=0.5 c=2 d=e f=True g=3)"},
       {"NewDesignEvent(a:0.5:2:e:True)"}},
      {[](auto& to) {
         // Success becomes Complete for GameAnalytics, which also gets a design event that carries
         // the time. The Retry below has no counterpart there and ends up as Undefined, with no
         // design event.
         to.LogLevelEvent(12, "12", "id", LevelStatus::Success, 53.5f, Platform::Params{{"a", 1}});
       },
       {"LogEvent(LevelEvent, LevelProgressIndex=12 LevelID=12 LevelStatus=Success LevelTime=53.5 LevelSessionID=id "
        "a=1)"},
       {"NewProgressionEvent(Complete, 12)", "NewDesignEvent(LevelEvent:12:12:Complete:53.5)"}},
      {[](auto& to) { to.LogLevelEvent(3, "b", "id", LevelStatus::Retry, {}, {}); },
       {"LogEvent(LevelEvent, LevelProgressIndex=3 LevelID=b LevelStatus=Retry LevelTime=0 LevelSessionID=id)"},
       {"NewProgressionEvent(Undefined, 3)"}},
      {[&](auto& to) { to.LogPurchaseEvent(product, inStore, "receipt", "store"); },
       {"LogEvent(in_app_purchase_custom, product_id=pass value=4.5 currency=EUR quantity=1 subscription=True)"},
       {}},

      {[](auto& to) { to.LogBannerAdLoadedEvent("IronSource", "unit"); },
       {"LogEvent(BannerAdLoaded, )"},
       {"NewAdEvent(Loaded, Banner, IronSource, unit, )"}},
      {[&](auto& to) { to.LogBannerAdImpressionEvent("IronSource", "unit", "level", seen); }, impressions, {}},
      {[](auto& to) { to.LogRewardedAdLoadRequestedEvent(); },
       {"LogEvent(rewarded_ad_load_requested, )"},
       {"NewAdEvent(Request, RewardedVideo, Local, , )"}},
      {[](auto& to) { to.LogRewardedAdLoadedSuccessEvent(ShownAd("a")); }, {"LogEvent(a, " + list}, {}},
      {[](auto& to) { to.LogRewardedAdClickedEvent(ShownAd("a")); },
       {"LogEvent(a, " + list},
       {"NewAdEvent(Clicked, RewardedVideo, IronSource, Rewarded, )"}},
      {[](auto& to) { to.LogInterstitialAdClickedEvent(ShownAd("a")); },
       {"LogEvent(a, )"},
       {"NewAdEvent(Clicked, Interstitial, IronSource, Rewarded, )"}},
      {[](auto& to) { to.LogAppOpenAdShownEvent(ShownAd("a")); },
       {"LogEvent(a, " + list},
       {"NewAdEvent(Show, AppOpen, IronSource, Rewarded, )"}},
      {[](auto& to) { to.LogAppOpenAdShowFailedEvent(FailedAd("a")); },
       {"LogEvent(a, " + errors},
       {"NewAdEvent(FailedShow, AppOpen, IronSource, 7, Unknown)"}},
      {[](auto& to) { to.LogRewardedAdRewardEarnedEvent(ShownAd("a")); },
       {"LogEvent(a, " + list},
       {"NewAdEvent(RewardReceived, RewardedVideo, IronSource, Rewarded, )"}},
      {[&](auto& to) { to.LogRewardedAdImpressionEvent(ShownAd("a"), seen); }, impressions, {}},
      {[&](auto& to) { to.LogRewardedAdImpressionSuccessEvent(ShownAd("a"), seen); },
       {"LogEvent(ad_impression_success" + impression},
       {}},
      {[](auto& to) { to.LogInterstitialMissedOpportunityEvent(FailedAd("a")); },
       {"LogEvent(a, " + errors},
       {"NewAdEvent(Undefined, Interstitial, IronSource, IronSource, )",
        "NewDesignEvent(InterstitialMissedOpportunity)"}},
      {[](auto& to) { to.LogAppOpenAdMissedOpportunityEvent("IronSource", "unit", "start"); },
       {"LogEvent(AppOpenAdMissedOpportunity, AdOrigin=start)"},
       {"NewAdEvent(Undefined, AppOpen, start, unit, )", "NewDesignEvent(AppOpenAdMissedOpportunity)"}},
      {[](auto& to) { to.LogNativeAdFailed("net", "late"); },
       {"LogEvent(NativeAdFail, NativeAdFailReason=late NativeAdPlatformId=net)"},
       {"NewDesignEvent(NativeAdFail:late:net)"}},
  };
  // The adapters are made by their registered names and used directly, so neither consent nor the
  // start of the SDK plays a part here.
  const auto firebase = Kinds<Platform>::Make("Firebase"), gameAnalytics = Kinds<Platform>::Make("GameAnalytics");
  // Taking the calls after each step keeps the cases apart; a call left over from one would make
  // the next one fail.
  for (std::size_t i = 0; i < cases.size(); ++i) {
    cases[i].Log(*firebase);
    EXPECT_THAT(CallsTo("Firebase"), ElementsAreArray(cases[i].Firebase)) << "case " << i;
    cases[i].Log(*gameAnalytics);
    EXPECT_THAT(CallsTo("GameAnalytics"), ElementsAreArray(cases[i].GameAnalytics)) << "case " << i;
  }
  // Empty parameters are an error for both adapters: each reports one and passes nothing on.
  firebase->LogGenericEventWithParams("a", {});
  gameAnalytics->LogGenericEventWithParams("a", {});
  EXPECT_EQ(TakeErrors().size(), 2u);
  EXPECT_THAT(Engine::Calls::Current().Take(), IsEmpty());
}

TEST_F(ServiceCallsTest, FirebaseStartsOnceAndCollectsNothingBeforeTheConsent) {
  UseSettings(R"({"SDKConfigs": {"ABTestCohort": "b"}})");
  World.reset();
  World.emplace();
  // The helper Start would let time pass, but both events have to be logged before Firebase is
  // ready.
  MarketingSDK::Start();
  MarketingSDK::Analytics().LogGenericEvent("first");
  MarketingSDK::Analytics().LogGenericEvent("second");
  World->Run(0.5);
  // Collection is switched off before the ids are requested and on afterwards. The two early
  // events are held back until then and arrive in their original order, after the user property.
  EXPECT_THAT(CallsTo("Firebase"),
              ElementsAre("SetLogLevel(Info)", "CheckAndFixDependencies()", "SetAnalyticsCollectionEnabled(False)",
                          "GetInstallationId()", "GetInstallationToken()", "SetAnalyticsCollectionEnabled(True)",
                          "SetUserProperty(ABTestCohort, b)", "LogEvent(first, )", "LogEvent(second, )"));
  const std::string id = FirebaseSDKController::InstallationsId();
  EXPECT_THAT(MarketingSDK::Analytics().GetUserIdsEachPlatform(), Contains(testing::Pair("Firebase", id)));
  // A new world must not lead to a new installation id.
  Start();
  EXPECT_EQ(FirebaseSDKController::InstallationsId(), id);
}

TEST_F(ServiceCallsTest, ARefusalReachesEveryService) {
  // The saves are loaded first, so that the answer set below is not overwritten by loading.
  // SaveAll then leaves it for the new world that Start creates.
  SaveManager::Start();
  DataCollectionSave::ComplianceResult = GDPRComplianceResult::Applies;
  DataCollectionSave::ConsentStatus = GDPRConsentStatus::Rejected;
  SaveManager::SaveAll();
  Start();
  MarketingSDK::Analytics().LogGenericEvent("a");
  MarketingSDK::AppTracking().TrackEvent("a");
  // Take returns the calls to all services at once, each with the name of its service in front,
  // which CallsTo leaves out.
  const Texts calls = Engine::Calls::Current().Take();
  EXPECT_THAT(calls,
              testing::IsSupersetOf(
                  {"Firebase.SetAnalyticsCollectionEnabled(False)", "GameAnalytics.SetEnabledEventSubmission(False)",
                   "Appsflyer.SetConsent(True, False, False)", "Facebook.SetAutomaticEvents(False)",
                   "Facebook.SetAdvertiserIdCollection(False)", "Facebook.SetAdvertiserTracking(False)"}));
  // The others do not send the events that they receive.
  EXPECT_THAT(calls, testing::Not(Contains(testing::AnyOf(
                         "Firebase.SetAnalyticsCollectionEnabled(True)", StartsWith("FirebaseMessaging."),
                         StartsWith("Facebook.LogEvent"), StartsWith("Facebook.ActivateApp"),
                         StartsWith("Appsflyer.SendEvent"), StartsWith("Appsflyer.StartPurchaseConnector")))));
}

TEST_F(ServiceCallsTest, PurchasesAreReportedOnlyWhileThePlayerAllowsIt) {
  Start();
  // Drops the calls made during the start, so that each change below is judged alone.
  CallsTo("Appsflyer");
  const auto change = [&](bool isSharable) {
    MarketingSDK::AppTracking().OnDataSharableChanged({.dataSharable = isSharable});
    return CallsTo("Appsflyer");
  };
  EXPECT_THAT(change(false), Contains("StopPurchaseConnector()"));
  EXPECT_THAT(change(true), Contains(StartsWith("StartPurchaseConnector")));
  // Permission that was there already must not start the connector a second time.
  EXPECT_THAT(change(true), testing::Not(Contains(StartsWith("StartPurchaseConnector"))));
}

TEST_F(ServiceCallsTest, RemoteConfigIsFetchedOnceAtEachStart) {
  Start();
  EXPECT_THAT(CallsTo("FirebaseRemoteConfig"), ElementsAre("SetDefaults()", "Fetch(0)"));
  // Completing the loading must not lead to another fetch, even after a second.
  MarketingSDK::RemoteConfig().SetLoadingCompleted();
  World->Run(1);
  EXPECT_THAT(CallsTo("FirebaseRemoteConfig"), IsEmpty());
}

// Replaces the local client by one whose fetch always ends as canceled. Fetch records no call, so
// SetDefaults is the only one the test can expect.
struct FailingRemoteConfig : FirebaseRemoteConfigClient {
  // Static, because the SDK creates the client itself during Start and the test has to choose the
  // result before that.
  static inline FetchInfo Last;
  bool NeedsKeys() const override { return true; }
  void Fetch(double, const Action<ServiceOutcome>& done) override { done({.IsCanceled = true}); }
  FetchInfo Info() const override { return Last; }
};

TEST_F(ServiceCallsTest, AFailedFetchEndsTheLoadingToo) {
  { const Engine::RegisterKind<FirebaseRemoteConfigClient, FailingRemoteConfig> client("Real"); }
  using Client = FirebaseRemoteConfigClient;
  // A fetch that is still pending, one that was throttled and one that failed must all count as
  // finished, or whoever waits for the remote values would never go on.
  for (const Client::FetchInfo& info : std::vector<Client::FetchInfo>{
           {Client::FetchStatus::Pending},
           {Client::FetchStatus::Failure, Client::FetchFailure::Throttled, Engine::Time::Utc()},
           {Client::FetchStatus::Failure, Client::FetchFailure::Error}}) {
    FailingRemoteConfig::Last = info;
    Start();
    EXPECT_TRUE(MarketingSDK::RemoteConfig().IsRemoteFetched());
    EXPECT_THAT(CallsTo("FirebaseRemoteConfig"), ElementsAre("SetDefaults()"));
  }
  // The registration stays after the block above has ended. Clearing it gives the following tests
  // the local client again.
  Kinds<FirebaseRemoteConfigClient>::All().clear();
}

TEST_F(ServiceCallsTest, WithoutItsLibrariesFirebaseNeverStarts) {
  FirebaseClient::Current().missingDependency = "ServiceMissing";
  int calls = 0;
  // The callback must never run: without its libraries Firebase is not ready, and what waits for
  // it must not begin.
  const Action<> done(this, [&] { ++calls; });
  FirebaseSDKController::Initialize(true, MarketingSDK::Settings(), done);
  World->Run(0.1);
  // A second attempt neither calls back nor repeats the message, so exactly one error is expected
  // below.
  FirebaseSDKController::Initialize(true, MarketingSDK::Settings(), done);
  World->Run(0.1);
  EXPECT_EQ(calls, 0);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Could not resolve all Firebase dependencies: ServiceMissing")));
}

// The elements after the first are zero, so depth grows by one with each call and never becomes
// negative before the stack is used up. Adding room[2] after the call keeps it from being a tail
// call.
int EndlessRecursion(int depth) {
  volatile int room[100] = {depth};  // keeps the compiler from turning it into a loop
  return depth < 0 ? 0 : EndlessRecursion(room[0] + 1 - room[1]) + room[2];
}

TEST_F(ServiceCallsTest, CrashReportsAreFilesInTheDataFolder) {
  Start();
  CrashMonitoringManager& crashes = MarketingSDK::CrashMonitoring();
  // Takes the last name in the list as the newest report, so the names have to sort by age.
  const auto newest = [] {
    const std::filesystem::path folder = FirebaseCrashClient::Folder;
    return *Engine::Files::Read(folder / Engine::Files::List(folder).back());
  };
  crashes.SetUserId("me");
  crashes.SetCustomLog("level 12");
  crashes.LogCustomException("no cell");
  EXPECT_THAT(newest(),
              testing::AllOf(HasSubstr("User: me\nNetworkReachability: Wifi\nStoreName: \nlevel 12\nno cell")));
  // Replaces the earlier custom text: the reports below show "level 13" right after the store
  // name, without "level 12" or the exception.
  crashes.SetCustomLog("level 13");
  World->Run(1);
  // The crash happens in a forked child, which leaves its report in the same folder and takes only
  // itself down. The parent then reads that report.
  const auto reportOf = [&](void (*crash)()) {
    const pid_t child = fork();
    if (child == 0) {
      close(STDERR_FILENO);  // sanitizers print a report of their own
      crash();
      // Reached only if the crash did not end the process. The status 0 makes the check below
      // fail, and _exit keeps the child from running the rest of the tests.
      _exit(0);
    }
    int status = 0;
    // The report may be read only after the child has ended, as it is written while the child
    // crashes.
    waitpid(child, &status, 0);
    EXPECT_FALSE(WIFEXITED(status) && WEXITSTATUS(status) == 0);
    return newest();
  };
  Engine::Log::Info("The last line of the log");
  EXPECT_THAT(reportOf([] { raise(SIGABRT); }),
              testing::AllOf(HasSubstr("StoreName: \nlevel 13\nABRT\n"), HasSubstr("The last line of the log\n")));
  // Once the stack is used up, a signal handler can run only on a stack of its own, so this covers
  // more than another kind of signal.
  EXPECT_THAT(reportOf([] { EndlessRecursion(1); }), HasSubstr("StoreName: \nlevel 13\nSEGV\n"));
  // Twice the limit is written, so the older half has to be deleted.
  for (std::size_t i = 0; i < 2 * FirebaseCrashClient::MostFiles; ++i) crashes.LogCustomException("again");
  EXPECT_EQ(Engine::Files::List(FirebaseCrashClient::Folder).size(), FirebaseCrashClient::MostFiles);
}

TEST_F(ServiceCallsTest, PushMessagesArriveOnlyWhileThePlayerAllowsThem) {
  World.reset();
  World.emplace();
  auto& permission = Engine::LocalNotifications::Current();
  // Has to be set before the SDK starts, since the first call expected below depends on it.
  permission.SetPermission(Engine::NotificationPermission::NotDetermined);
  MarketingSDK::Start();
  auto& notifications = MarketingSDK::NotificationManager();
  Texts received;
  // at throws when there is no id. The message without data and the empty one must therefore not
  // get here at all.
  notifications.OnMessageReceived.Add(this, [&](const auto& data) { received.push_back(data.at("id")); });
  // Five characters are enough to tell the token of the local client, which starts with "local",
  // from the later "fresh".
  notifications.OnTokenReceived.Add(this, [&](const std::string& token) { received.push_back(token.substr(0, 5)); });
  World->Run(0.5);
  auto& client = FirebaseMessagingClient::Current();
  const FirebaseMessage silent{.Data = {{"id", "silent"}}},
      shown{.Notification = FirebaseNotification{"Hello", "there", {}}, .From = "us"};
  // Raised before the player has been asked, so it must not reach the listener, although the
  // client delivers it.
  client.MessageReceived.Raise(silent);
  EXPECT_THAT(CallsTo("FirebaseMessaging"), ElementsAre("Unsubscribe(default)"));

  permission.RequestPermission();
  World->Run(0.1);
  EXPECT_THAT(CallsTo("FirebaseMessaging"),
              ElementsAre("SetTokenRegistrationOnInitEnabled(True)", "GetToken()", "Subscribe(default)"));
  for (const auto& message : {std::optional(silent), std::optional(shown), std::optional<FirebaseMessage>()})
    client.MessageReceived.Raise(message);
  client.TokenReceived.Raise("fresh");
  EXPECT_EQ(NotificationHelper::GetDeviceToken(), "fresh");

  // Makes the next request to the service fail, which is the unsubscribing caused by SetIsEnabled.
  client.outcome.Errors = {"Offline: no answer"};
  notifications.SetIsEnabled(false);
  World->Run(0.1);
  // Messages have to stop even though unsubscribing has failed and the service would still send
  // them. Of the three silent ones raised in this test only the second arrives.
  client.MessageReceived.Raise(silent);
  EXPECT_THAT(received, ElementsAre("local", "silent", "fresh"));
  EXPECT_THAT(CallsTo("FirebaseMessaging"), ElementsAre("Unsubscribe(default)"));
  EXPECT_THAT(TakeErrors(),
              ElementsAre(HasSubstr("UnsubscribeAsync_default encounted an error."), HasSubstr("Offline")));
}

TEST_F(ServiceCallsTest, ThePushServiceWaitsForTheConsent) {
  SaveManager::Start();
  // The law applies but no answer is stored, so the start has to ask the question.
  DataCollectionSave::ComplianceResult = GDPRComplianceResult::Applies;
  SaveManager::SaveAll();
  Start();
  auto& question = Engine::Alert::Current();
  // Choice 0 accepts and 1 refuses. The token is checked before ChangeConsent, which opens the
  // question again for the next answer.
  const auto answer = [&](std::size_t choice) {
    question.Choose(choice);
    World->Run(0.1);
    const bool hasToken = !NotificationHelper::GetDeviceToken().empty();
    MarketingSDK::DataCollectionManager().ChangeConsent("help");
    return hasToken;
  };
  // Without a question the answers below would mean nothing, so the test ends here in that case.
  ASSERT_TRUE(question.Shown());
  EXPECT_FALSE(answer(1));
  EXPECT_THAT(CallsTo("FirebaseMessaging"), IsEmpty());
  EXPECT_TRUE(answer(0));
  EXPECT_THAT(CallsTo("FirebaseMessaging"),
              ElementsAre("SetTokenRegistrationOnInitEnabled(True)", "GetToken()", "Subscribe(default)"));
  // Taking the consent back has to remove the token too, and not only the subscription.
  EXPECT_FALSE(answer(1));
  EXPECT_THAT(CallsTo("FirebaseMessaging"), ElementsAre("Unsubscribe(default)"));
}

TEST_F(ServiceCallsTest, AttributionEvents) {
  UseSettings(R"({"LogLevel": "Debug", "InviteLinkCustomDomains": ["a.test", "b.test"]})");
  World.reset();
  World.emplace();
  MarketingSDK::Start();
  AppTrackingManager& tracking = MarketingSDK::AppTracking();
  // Kept until the client has started: it is expected as the last call, after Start(). An event
  // without parameters gets af_quantity=1.
  tracking.TrackEvent("early");  // before the client is ready
  World->Run(0.5);
  EXPECT_THAT(CallsTo("Appsflyer"),
              ElementsAre("Initialize()", "SetIsDebug(True)", "StartPurchaseConnector(True)",
                          "SetOneLinkCustomDomains(a.test b.test)", "StartAdRevenue(True)",
                          "SetConsent(False, False, False)", "Start()", "SendEvent(early, af_quantity=1)"));

  AdEvent ad;
  ad.AdType = AdType::Rewarded;
  // The tab and the space in the name show the two ways it is written: adnet_work in the event,
  // but only in lower case in LogAdRevenue.
  const AdInfo revenue{.Revenue = 0.1, .NetworkName = "Ad\tNet Work", .Placement = "End", .AdUnitId = "u"};
  const auto earn = [&](const char* platform) {
    ad.PlatformId = platform;
    tracking.TrackAdRevenueEvent(ad, revenue);
  };
  struct Case {
    std::function<void()> Track;
    Texts Calls;
  };
  const std::vector<Case> cases = {
      {[&] { tracking.TrackEvent("a", AppTrackingManager::Params()); }, {"SendEvent(a, )"}},
      {[&] { tracking.SetCustomerUserId("me"); }, {"SetCustomerUserId(me)"}},
      {[&] { tracking.TrackAdClick(AdType::Interstitial); }, {"SendEvent(bv_inter_click, af_quantity=1)"}},
      {[&] { tracking.TrackAdMissedOpportunity(AdType::AppOpen); }, {"SendEvent(bv_appopen_miss_opp, af_quantity=1)"}},
      {[&] {
         // Single banner impressions are not reported; the fifteen together leave one event.
         for (int i = 0; i < 15; ++i) tracking.TrackAdImpression(AdType::Banner);
       },
       {"SendEvent(banner_count_15, af_quantity=1)"}},
      {[&] {
         // Sets the saved count just below a milestone. The next impression makes it 5 and sends
         // rewarded_count_5 besides its own event.
         AppTrackingSave::RewardedCount = 4;
         tracking.TrackAdImpression(AdType::Rewarded);
       },
       {"SendEvent(bv_rew_imp, af_quantity=1)", "SendEvent(rewarded_count_5, af_quantity=1)"}},
      {[&] { earn("Applovin MAX"); },
       {"SendEvent(ad_revenue, ad_unit_id=u af_adrev_ad_type=rewarded "
        "af_adrev_mediated_network_name=applovin_max_sdk af_adrev_network_name=adnet_work af_adrev_placement_id=End "
        "af_currency=USD af_revenue=0.10000)",
        "LogAdRevenue(ad\tnet work, ApplovinMax, 0.1, USD, ad_type=Rewarded ad_unit=u placement=end)"}},
  };
  for (std::size_t i = 0; i < cases.size(); ++i) {
    cases[i].Track();
    EXPECT_THAT(CallsTo("Appsflyer"), ElementsAreArray(cases[i].Calls)) << "case " << i;
  }
  // A platform that is not known must send nothing at all, neither the event nor the revenue, and
  // leave one error.
  earn("Another");
  EXPECT_THAT(CallsTo("Appsflyer"), IsEmpty());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Undefined Ad Platform ID.")));
}

TEST_F(ServiceCallsTest, TheReferrerComesFromTheLinkOrTheCampaign) {
  using Link = AppsflyerDeepLink;
  const char* campaign = R"({"af_status": "Non-organic", "is_first_launch": true, "deep_link_sub10": "campaign"})";
  struct Case {
    const char *What, *Data;
    Link Opened;
    const char* Referrer;
    bool IsDeferred = false;
  };
  // Campaign data counts only for an install that is not organic and only at the first launch. A
  // link takes precedence over it only if it is deferred: the same link gives "campaign" without
  // the flag and "link" with it. A link with an error status is ignored.
  for (const Case& install : std::vector<Case>{
           {"an organic install",
            R"({"af_status": "ORGANIC", "is_first_launch": true, "deep_link_sub10": "x"})",
            {},
            ""},
           {"a later start",
            R"({"af_status": "Non-organic", "is_first_launch": false, "deep_link_sub10": "x"})",
            {},
            ""},
           {"unreadable data", "oops", {}, ""},
           {"a campaign", campaign, {}, "campaign"},
           {"a link", campaign, {Link::Status::Found, false, {{"deep_link_sub10", "link"}}}, "campaign"},
           {"a deferred link", campaign, {Link::Status::Found, true, {{"deep_link_sub10", "link"}}}, "link", true},
           {"a broken link", "{}", {Link::Status::Error, false, {{"deep_link_sub10", "link"}}}, ""}}) {
    World.reset();
    World.emplace();
    MarketingSDK::Start();
    auto& client = AppsflyerClient::Current();
    // Holds back the client's own answer, so that the link arrives before the campaign data. That
    // way the deferred link also has to survive the data that follows it.
    client.answerFrames = std::nullopt;
    World->Run(0.2);
    client.DeepLinkReceived.Raise(install.Opened);
    // From here on the client answers after one frame, with the data of this case.
    client.answerFrames = 1;
    client.conversionData = install.Data;
    client.RequestConversionData();
    World->Run(0.1);
    // The last case expects an empty referrer right after one that had "link", so nothing may
    // carry over from the previous world.
    EXPECT_EQ(MarketingSDK::AppTracking().ReferrerId(), install.Referrer) << install.What;
    EXPECT_EQ(MarketingSDK::AppTracking().IsDeferredDeepLink(), install.IsDeferred) << install.What;
  }
}

TEST_F(ServiceCallsTest, InviteLinksCarryTheIdOfThePlayer) {
  Start();
  EXPECT_EQ(MarketingSDK::AppTracking().GenerateInviteLink("team"), "") << "no template is set";
  UseSettings(R"({"InviteLinkTemplate": "Play.Test/A"})");
  Start();
  // The template has capitals and no scheme; the link is in lower case and starts with https. The
  // id is added without being asked for.
  const std::string link = "https://play.test/a?deep_link_sub10=" + UserUtils::ConstantUserId();
  AppTrackingManager& tracking = MarketingSDK::AppTracking();
  EXPECT_EQ(tracking.GenerateInviteLink("team"), link);
  // The parameter that carries the id cannot be replaced: "me" is dropped with an error. Other
  // values are percent-encoded, so that the & and # in "a&b #1" do not cut the link apart.
  EXPECT_EQ(tracking.GenerateInviteLink("team", {{"deep_link_sub10", "me"}, {"team", "a&b #1"}}),
            link + "&team=a%26b%20%231");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Don't use deep_link_sub10 parameter!")));
}

// Behaves like the local client and still records its calls, but asks for keys as a real one does.
// A service that started without them would therefore show up in the calls.
template <class Client>
struct RealClient : Client {
  bool NeedsKeys() const override { return true; }
};

TEST_F(ServiceCallsTest, ARealServiceStaysOffWithoutItsKeys) {
  {
    const Engine::RegisterKind<AppsflyerClient, RealClient<AppsflyerClient>> attribution("Real");
    const Engine::RegisterKind<GameAnalyticsClient, RealClient<GameAnalyticsClient>> gameAnalytics("Real");
  }
  // One key for each service is not enough to start it. For GameAnalytics the secret key is
  // missing, which is the first message expected below.
  UseSettings(R"({"SDKConfigs": {"AppsflyerDevKey": "k", "GameAnalyticsAndroidGameKey": "k"}})");
  Start();
  MarketingSDK::Analytics().LogGenericEvent("a");
  MarketingSDK::AppTracking().TrackEvent("a");
  EXPECT_THAT(Engine::Calls::Current().Take(),
              testing::Not(Contains(testing::AnyOf(StartsWith("Appsflyer."), StartsWith("GameAnalytics.")))));
  // Both registrations outlive their block and would replace the local clients in later tests.
  Kinds<AppsflyerClient>::All().clear();
  Kinds<GameAnalyticsClient>::All().clear();
  Texts found;
  for (const auto& message : IntegrationChecker::GetIntegrationMessages())
    if (message.integrationCheck == "GameAnalytics") found.push_back(message.description);
  // The first message is about the settings of the SDK, where only the game key is set. The other
  // two are about GameAnalytics' own file, whose Android entry has neither key.
  EXPECT_THAT(found, ElementsAre("GameAnalytics Android Secret Key can not be empty.",
                                 "Resources/GameAnalytics/Settings - Android Game Key can not be empty.",
                                 "Resources/GameAnalytics/Settings - Android Secret Key can not be empty."));
}

}  // namespace
