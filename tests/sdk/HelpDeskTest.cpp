/*
 * Checks which calls the game's Helpshift adapter makes when the help desk manager and push
 * messages reach it. HelpClient records the calls, and HelpPush lets a test deliver messages and
 * tokens as a device would. Events raised on the client travel the other way, through the adapter
 * to the manager's observers.
 */
#include "CallsTo.h"
#include "ModuleTest.h"
#include "sdk/adapters/HelpshiftClient.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/services/HelpDeskManager.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct HelpClient : HelpshiftClient, LatestInstance<HelpClient> {
  bool NeedsKeys() const override { return true; }
  // The recorded text names only the keys of the issue fields, so the options are kept to let a
  // test look at their values.
  void ShowConversation(const ScreenOptions& options) override {
    HelpshiftClient::ShowConversation(options);
    Options = options;
  }
  ScreenOptions Options;
};

struct HelpPush : RemoteNotificationPlatformBase, LatestInstance<HelpPush> {
  // Finishes at once, so that messages can be delivered without waiting for a real service.
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  using RemoteNotificationPlatformBase::MessageReceived, RemoteNotificationPlatformBase::TokenReceived;
};

class HelpDeskTest : public ModuleTest {
 protected:
  HelpDeskTest() {
    Install<HelpshiftClient, HelpClient>();
    InstallOwn<HelpDeskPlatformBase>("Helpshift");
    Install<RemoteNotificationPlatformBase, HelpPush>();
  }
};

TEST_F(HelpDeskTest, TheClientReceivesTheCallsInOrder) {
  UseSettings(R"({"SDKConfigs": {"HelpshiftDomainName": "help.test", "HelpshiftAndroidAppId": "app"}})");
  // Start() would run the world before the messages arrive, but this test needs them to come
  // before the installation.
  World.reset();
  World.emplace();
  MarketingSDK::Start();
  // The help desk is not installed yet, and keeps only the last of these.
  for (const char* text : {"one", "two"}) HelpPush::Made->MessageReceived({{"origin", "helpshift"}, {"text", text}});
  MarketingSDK::HelpDesk().SetLanguage("de");
  MarketingSDK::HelpDesk().Logout();
  // The calls made so far have to wait for the installation and then follow it in order, with the
  // push message first.
  World->Run(2.1);
  EXPECT_THAT(CallsTo("Helpshift"),
              ElementsAre("Install(app, help.test, True, True)", "HandlePush(origin=helpshift text=two)",
                          "SetLanguage(de)", "Logout()"));

  // A message of another origin must not be forwarded, so the next list of calls contains no
  // HandlePush.
  HelpPush::Made->MessageReceived({{"origin", "elsewhere"}});
  HelpPush::Made->TokenReceived("token");
  World->Run(2.1);
  HelpDeskManager& desk = MarketingSDK::HelpDesk();
  desk.AddCustomIssueField("level", "sl", "7");
  // The same key again replaces the field instead of adding a second one, so "8" is expected
  // below.
  desk.AddCustomIssueField("level", "sl", "8");
  desk.ShowConversation({"lost"});
  desk.ShowFAQs();
  desk.ShowFAQSection("playing");
  desk.ShowSingleFAQ("lives", {"lost"});
  desk.ClearAnonymousUserOnLogin();
  desk.Login({{"id", "42"}});
  desk.SetLanguage("en");
  desk.RequestUnreadCount();
  desk.Logout();
  // Only "level" comes from this test; the other fields are added on the way to the client. The
  // tag "lost" shows up as "#lost" in front of them.
  const std::string fields = "constant_user_id environment level player_spend user_id";
  EXPECT_THAT(CallsTo("Helpshift"),
              ElementsAre("RegisterPushToken()", "ShowConversation(#lost " + fields + ")", "ShowFAQs(" + fields + ")",
                          "ShowFAQSection(playing, " + fields + ")", "ShowSingleFAQ(lives, #lost " + fields + ")",
                          "ClearAnonymousUserOnLogin()", "Login(id=42)", "SetLanguage(en)", "RequestUnreadCount()",
                          "Logout()"));
  EXPECT_EQ(HelpClient::Made->Options.customIssueFields.at("level").value, "8");

  std::vector<std::string> events;
  desk.OnEvent.Add(this, [&](const std::string& name, const HelpDeskManager::Data&) { events.push_back(name); });
  desk.OnAuthenticationFailed.Add(this, [&](const std::string& reason) { events.push_back(reason); });
  HelpClient::Made->OnEvent.Raise("unread", {{"count", "1"}});
  // The reason is an enum value on the client's side and must reach the observer as its name.
  HelpClient::Made->OnAuthenticationFailed.Raise(HelpClient::AuthenticationFailure::INVALID_AUTH_TOKEN);
  EXPECT_THAT(events, ElementsAre("unread", "INVALID_AUTH_TOKEN"));
}

TEST_F(HelpDeskTest, WithoutAKeyCallsAreIgnored) {
  // The domain alone is not enough: without an app id the start reports one error, and later calls
  // never reach the client.
  UseSettings(R"({"SDKConfigs": {"HelpshiftDomainName": "help.test"}})");
  Start();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("app id or domain name not set")));
  MarketingSDK::HelpDesk().ShowFAQs();
  MarketingSDK::HelpDesk().Logout();
  EXPECT_THAT(CallsTo("Helpshift"), IsEmpty());
}

}  // namespace
