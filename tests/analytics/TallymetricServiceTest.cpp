// The analytics service as a whole: from an event of the game to the server, and the sessions.
#include "analytics/service/AppUtils.h"
#include "analytics/service/LanguageHelper.h"
#include "analytics/service/SessionHelper.h"
#include "analytics/service/SessionHelperSave.h"
#include "analytics/service/TallymetricLogs.h"
#include "analytics/service/TallymetricPlatform.h"
#include "analytics/service/TextConversionExtensions.h"
#include "engine/data/Bytes.h"
#include "engine/device/Application.h"
#include "engine/device/DeviceState.h"
#include "engine/frame/SteppedClock.h"
#include "engine/storage/Files.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/records/PlayRecords.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/DeviceUtils.h"
#include "sdk/core/util/UserUtils.h"
#include "support/GameTest.h"
#include "support/LiveServer.h"
#include "support/RecordedAnalytics.h"

namespace {

using TallymetricServiceTest = GameTest;

TEST_F(TallymetricServiceTest, EventsWaitForTheNetworkAndThenReachTheServer) {
  // An event that has not been delivered is a file in this folder, so the number of files is the
  // number of waiting events.
  const auto waiting = [] { return Engine::Files::List("TallymetricCache/Events").size(); };
  const LiveServer server(*World);
  auto& device = Engine::DeviceState::Current();
  device.network = Engine::Reachability::None;
  TallymetricPlatform platform;
  platform.SendClickEvent("main_menu", "play");
  // Ten seconds without a network neither deliver the event nor lose it.
  World->Run(10);
  EXPECT_EQ(waiting(), 1u);
  device.network = Engine::Reachability::LocalNetwork;
  EXPECT_TRUE(World->RunUntil([&] { return waiting() == 0; }, 10));
  // By the time the first event has left, the device's address is known as well. It is the
  // loopback address because the server runs on the same machine.
  EXPECT_EQ(DeviceUtils::IPAddress, "127.0.0.1");
  platform.SendClickEvent("main_menu", "play");
  // No frame has run since the click, so this shows that an event is stored first and sent later,
  // even with a network.
  EXPECT_EQ(waiting(), 1u);
  EXPECT_TRUE(World->RunUntil([&] { return waiting() == 0; }, 10));

  // From here on the network is still reachable, but after quitting an event is only stored.
  Engine::Application::Current().Quit();
  World->Run(5);
  platform.SendClickEvent("main_menu", "play");
  World->Run(5);
  EXPECT_EQ(waiting(), 1u);  // for the next start of the game
}

TEST_F(TallymetricServiceTest, ASessionWithoutANetworkIsSentWhenThereIsOne) {
  // The address is static, so it is emptied before and after the test to keep one test's value out
  // of another.
  DeviceUtils::IPAddress.clear();
  const LiveServer server(*World);
  Engine::DeviceState::Current().network = Engine::Reachability::None;
  Tallymetric::Create();
  MarketingSDK::Start();
  const RecordedAnalytics analytics;
  World->Run(1);
  // The remote config is ready while the device is offline. That alone sends no session; the
  // record follows within five seconds of the network's return.
  MarketingSDK::RemoteConfig().SetLoadingCompleted();
  World->Run(5);
  EXPECT_THAT(analytics.Named("session"), testing::IsEmpty());
  Engine::DeviceState::Current().network = Engine::Reachability::LocalNetwork;
  World->Run(5);
  EXPECT_EQ(analytics.Named("session").size(), 1u);
  MarketingSDK::RemoteConfig().SetLoadingCompleted();  // the game scene was loaded again
  EXPECT_EQ(analytics.Named("session").size(), 1u);
  DeviceUtils::IPAddress.clear();
}

TEST_F(TallymetricServiceTest, TestsWithTheSameIdShareAnEntry) {
  Tallymetric& service = Tallymetric::Create();
  // Entries are numbered by the first appearance of their id: 4 becomes ab_test_1 and 5 becomes
  // ab_test_2. The second 4 replaces variant "a" with "c" in its entry and doesn't add a third.
  for (const auto& [id, variant] : {std::pair(4, "a"), std::pair(5, "b"), std::pair(4, "c")})
    service.AddOrUpdateABTestData({.test_id = id, .test_variant = variant});
  const auto& tests = *service.StampGlobalData().AbTestObj;
  ASSERT_EQ(tests.size(), 2u);
  EXPECT_EQ(tests.at("ab_test_1").test_variant, "c");
  EXPECT_EQ(tests.at("ab_test_2").test_variant, "b");
}

TEST_F(TallymetricServiceTest, OnlyANewIdOfTheSamePlayerIsAReinstall) {
  MarketingSDK::Start();
  World->Run(0.5);
  const std::string device = UserUtils::ConstantUserId(), account = Engine::RandomUuid(),
                    friends = Engine::RandomUuid();
  UserUtilsSave::TempUserId.clear();
  Tallymetric& service = Tallymetric::Create();
  const RecordedAnalytics analytics;
  // Replacing the device's own id sends one reinstall record that names the old id as redundant.
  // The next change, from one account to another, sends none, although the new id is stamped on
  // the data in both cases.
  UserUtils::SetConstantUserId(account);
  EXPECT_EQ(service.StampGlobalData().UserId, account);
  UserUtils::SetConstantUserId(friends);
  EXPECT_EQ(service.StampGlobalData().UserId, friends);
  const auto sent = analytics.Named("log");
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0]["log_type"], "reinstall");
  EXPECT_EQ(sent[0]["message"]["redundant_user_id"], device);
}

TEST_F(TallymetricServiceTest, TheServiceStartsOnce) {
  const LiveServer server(*World);
  std::vector<std::string> results;
  const Engine::Tracked owner;
  // Each answer is stored with the moment it was asked for, so a ready service gives "laterTrue".
  // The list stays without an entry if the callback is not called.
  const auto start = [&](const std::string& when) {
    Tallymetric::Initialize(
        {&owner, [&results, when](bool isReady) { results.push_back(when + Engine::ToText(isReady)); }});
  };
  // Neither this request nor the one made during the start is ever answered here; only the one
  // made after Initialized() turns true is.
  start("without the service");
  Tallymetric& service = Tallymetric::Create();
  // The second creation logs an error, and after the next step the first service is still the
  // instance.
  Tallymetric::Create();
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Can only have one Tallymetric SDK component")));
  World->Step(0.1f);
  EXPECT_EQ(Tallymetric::Instance(), &service);
  start("while it starts");
  EXPECT_TRUE(World->RunUntil([] { return Tallymetric::Initialized(); }, 10));
  start("later");
  EXPECT_THAT(results, testing::ElementsAre("laterTrue"));
}

TEST_F(TallymetricServiceTest, ALongPauseBeginsASession) {
  auto& session = SessionHelper::Current();
  EXPECT_EQ(AppUtilsSave::AppLaunchCount, 1);
  int begun = 0;
  session.OnNewSession.Add(&session, [&begun] { ++begun; });
  const auto pause = [&](double seconds) {
    // Pause and resume are each reported twice, to show that a repeated notice neither moves the
    // start of the pause nor counts it again.
    session.HandlePause(true);
    session.HandlePause(true);
    Engine::SkipSteppedClock(seconds);
    session.HandlePause(false);
    session.HandlePause(false);
  };
  EXPECT_EQ(session.SessionCount(), 1);
  Engine::SkipSteppedClock(5);
  // Pauses of 30 and 60 seconds continue the session and don't count towards its length, which
  // stays at the 5 seconds played. The limit itself still belongs to the old session; 61 seconds
  // begin a new one with a new id and length 0.
  pause(30);
  pause(60);
  EXPECT_EQ(begun, 0);
  EXPECT_DOUBLE_EQ(session.SessionLength(), 5);
  const std::string id = session.SessionId;
  pause(61);
  EXPECT_EQ(begun, 1);
  EXPECT_NE(session.SessionId, id);
  EXPECT_EQ(session.SessionCount(), 2);
  EXPECT_DOUBLE_EQ(session.SessionLength(), 0);
  Engine::SkipSteppedClock(-100);  // the player sets the clock back
  // The difference to the start would be negative now, and the length stops at 0.
  EXPECT_DOUBLE_EQ(session.SessionLength(), 0);
}

TEST_F(TallymetricServiceTest, ABuildFromAStoreLogsOnlyErrors) {
  using Level = SDKLog::Level;
  // Debug is asked for in each case. Of these names only GooglePlay turns it into Error;
  // TestFlight, Unknown and an empty name keep it.
  for (const auto& [store, level] : {std::pair("GooglePlay", Level::Error), std::pair("TestFlight", Level::Debug),
                                     std::pair("Unknown", Level::Debug), std::pair("", Level::Debug)}) {
    DeviceUtils::StoreName = store;
    TallymetricLogs::SetLogLevel(Level::Debug, false);
    EXPECT_EQ(TallymetricLogs::LogLevel.load(), level) << store;
  }
  TallymetricLogs::SetLogLevel(Level::Error, true);
}

TEST_F(TallymetricServiceTest, TextHelpersConvertLanguagesAndBytes) {
  // Numbers on both sides of the known languages are covered: 42 to 44 and -1 fall back to EN.
  const std::pair<int, const char*> languages[] = {{0, "AF"},  {3, "BY"},  {6, "ZH"},  {17, "IW"},
                                                   {37, "TR"}, {40, "CN"}, {41, "TW"}, {42, "EN"},
                                                   {43, "EN"}, {44, "EN"}, {-1, "EN"}};
  for (const auto& [language, code] : languages) EXPECT_EQ(LanguageHelper::Get2LetterISOCode(language), code);
  // The letters outside ASCII make the round trip cover characters longer than one byte. A missing
  // text stays missing and doesn't become an empty list of bytes.
  const std::string text = "Düğüm";
  EXPECT_EQ(TextConversionExtensions::ConvertByteToString(TextConversionExtensions::StringToBytes(text)), text);
  EXPECT_EQ(TextConversionExtensions::StringToBytes(std::nullopt), std::nullopt);
}

TEST_F(TallymetricServiceTest, EachStartIsASession) {
  const std::pair<int, int> cases[] = {{0, 1}, {1, 2}, {7, 8}};
  for (const auto& [stored, expected] : cases) {
    // Reset for each case, since building the helper also looks at the launches. Its constructor
    // counts the new session, so a stored 7 becomes 8.
    AppUtilsSave::AppLaunchCount = 0;
    SessionHelperSave::SessionCount = stored;
    EXPECT_EQ(SessionHelper(*World).SessionCount(), expected);
  }
  AppUtilsSave::AppLaunchCount = 4;
  SessionHelperSave::SessionCount = 0;  // it was lost
  // With the session count lost, the four earlier launches stand in for it and this start makes
  // five.
  EXPECT_EQ(SessionHelper(*World).SessionCount(), 5);
}

}  // namespace
