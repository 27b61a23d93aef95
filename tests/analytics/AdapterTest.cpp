// The analytics events that follow from what happens in the SDK.
#include "analytics/service/TallymetricAdapter.h"
#include "engine/device/LocalNotifications.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/DeviceUtils.h"
#include "support/GameTest.h"
#include "support/RecordedAnalytics.h"

namespace {

using testing::ElementsAre;

// The tests raise the SDK's own events and look at what the adapter makes of them. They call the
// adapter itself just for its static Send methods.
class AdapterTest : public GameTest {
 protected:
  // Both members exist before this body runs, so whatever the start of the SDK sends is recorded
  // too. Clear drops it, and each test begins with an empty record.
  AdapterTest() {
    MarketingSDK::Start();
    World->Run(0.5);
    Analytics.Clear();
  }

  const TallymetricAdapter Adapter;
  RecordedAnalytics Analytics;
};

TEST_F(AdapterTest, AnswersToConsentQuestionsAreSent) {
  auto& consent = MarketingSDK::DataCollectionManager();
  // The ATT answer keeps its spelling, "Denied", while a rejected GDPR question is sent as
  // "reject". Neither event names a screen, and "sign_up" takes its place.
  consent.OnATTDialogResult.Raise(ATTStatus::Denied);
  consent.OnConsentStatusChanged.Raise(GDPRConsentStatus::Rejected);
  // Two true values give "accept"; a false second one is enough for "reject". The screen is
  // written in snake case, and an empty one becomes "sign_up".
  consent.OnCMPConsentResultChanged.Raise({true, true}, "SettingsPopup");
  consent.OnCMPConsentResultChanged.Raise({true, false}, "");
  // Only hyper-casual games send these here.
  MarketingSDK::NotificationManager().OnPermissionChanged.Raise(UserUtils::PermissionStatus::Denied);
  MarketingSDK::Analytics().OnLevelUpdated.Raise(3);
  EXPECT_THAT(Analytics.Named("consent"),
              ElementsAre(HasMembers(R"({"action": "Denied", "type": "att_status", "screen": "sign_up"})"),
                          HasMembers(R"({"action": "reject", "type": "gdpr", "screen": "sign_up"})"),
                          HasMembers(R"({"action": "accept", "type": "cmp", "screen": "settings_popup"})"),
                          HasMembers(R"({"action": "reject", "type": "cmp", "screen": "sign_up"})")));
  // Counts envelopes of every name, so the permission change and the level update must not have
  // sent anything under another name either.
  EXPECT_EQ(Analytics.Envelopes.size(), 4u);
}

TEST_F(AdapterTest, LoginsInvitesAndTheFirstSignUpAreSent) {
  MarketingSDK::Authentication().OnLoginSuccessfully.Raise("token", "7", AuthPlatform::Facebook, "settings");
  // The second argument ends up in detail and the third in reason; the link itself is not expected
  // in the event.
  MarketingSDK::AppTracking().OnInviteLinkGenerated.Raise("link", "reference", "team");
  // The second call must send nothing, because a sign-up is reported once.
  for (int i = 0; i < 2; ++i) TallymetricAdapter::SendSignUpEvent("friend");
  EXPECT_THAT(
      Analytics.Named("social"),
      ElementsAre(
          HasMembers(R"({"type": "social_login", "action": "facebook_login", "reason": "settings", "detail": "7"})"),
          HasMembers(
              R"({"type": "social_share", "action": "share_link_create", "reason": "team", "detail": "reference"})")));
  EXPECT_THAT(Analytics.Named("sign_up"),
              ElementsAre(HasMembers(R"({"is_referred": true, "reference_token": "friend"})")));
}

TEST_F(AdapterTest, ANotificationOpensOnlyOneSession) {
  // This call is dropped, not kept for later: the two calls after the address is known give
  // exactly two events.
  TallymetricAdapter::SendSessionEvent();
  EXPECT_THAT(Analytics.Named("session"), testing::IsEmpty());  // the service has not told the address yet
  DeviceUtils::IPAddress = "127.0.0.1";
  auto& notifications = Engine::LocalNotifications::Current();
  // Scheduled for the present moment, so that it is due after the second that runs before Open.
  const int id = notifications.Schedule({.title = "Lives", .time = Engine::Time::Local(), .data = "full_lives"});
  World->Run(1);
  ASSERT_TRUE(notifications.Open(id));
  // The first session takes the notification's data as its id and uses it up; the second is an
  // ordinary one.
  for (int i = 0; i < 2; ++i) TallymetricAdapter::SendSessionEvent();
  // The address is static and would otherwise stay set for the tests that follow.
  DeviceUtils::IPAddress.clear();
  EXPECT_THAT(Analytics.Named("session"),
              ElementsAre(HasMembers(R"({"is_notification_login": true, "notification_id": "full_lives"})"),
                          HasMembers(R"({"is_notification_login": false, "notification_id": ""})")));
}

}  // namespace
