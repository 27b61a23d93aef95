/*
 * Listens to the managers of the marketing SDK and sends what they report as analytics events:
 * consent, logins, invite links, A/B tests, sign-up and sessions. The constructor only waits until
 * the managers exist, and the handler it registers then subscribes to them. Initialize starts the
 * analytics service, and its completion callback adds the subscription to new sessions. A session
 * event collects its data from the managers and the saves at the moment it is sent, and is dropped
 * while the device's address is unknown.
 */
#include "analytics/service/TallymetricAdapter.h"

#include <stdexcept>

#include "analytics/GameScreenNames.h"
#include "analytics/service/SessionHelper.h"
#include "analytics/service/Tallymetric.h"
#include "analytics/service/TallymetricLogs.h"
#include "engine/data/EnumWords.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/MainThreadDispatcher.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/Modules.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/analytics/records/PlayRecords.h"
#include "sdk/core/analytics/records/UserData.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AdminPanel.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/DeviceUtils.h"
#include "sdk/core/util/UserUtils.h"
#include "sdk/core/util/Utils.h"

using Brivanta::MarketingSDK::Core::Utilities::Utils::ToSnakeCase;

namespace {

const SaveDefinitionClass<TallymetricAdapterSave> signUpSave;

constexpr const char* IsSignedUpKey = "Tallymetric_IsSignedUpKey";  // of older builds
constexpr const char* SignUpScreen = GameScreenNames::SignUp;       // of the events that name no screen

std::optional<int> lastNotificationId;  // was already reported as the one that opened the game

bool IsHyperCasual() { return MarketingSDK::Settings().GameType == MarketingSettings::GameKind::HyperCasual; }

// The three consent flags are read from the manager at the time of the call, not from the signal
// that led here. The action and the type say what has changed, the flags what holds now.
void SendConsentEvent(const std::string& action, const char* type, const std::string& screen = SignUpScreen) {
  const DataCollectionManager& consent = MarketingSDK::DataCollectionManager();
  MarketingSDK::Tallymetric().SendConsentEvent(consent.GDPRApplies(), consent.IsDataSharable(),
                                               consent.CMPConsentResult().DataSharable(), action, type, screen);
}

const char* ActionWord(bool isAccepted) { return isAccepted ? "accept" : "reject"; }

// The data of the notification that opened the game. Each notification counts once.
std::optional<std::string> TakeLoginNotification() {
  const auto& notifications = MarketingSDK::NotificationManager();
  const auto last = notifications.GetLastNotificationInfo();
  // The id is compared with the one reported last: after 7, another 7 falls through to the push
  // data, while 8 is returned and remembered. A notification without an id has nothing to compare
  // and is returned.
  if (last && !last->Data.empty() && (!last->Id || lastNotificationId != last->Id)) {
    lastNotificationId = last->Id;
    return last->Data;
  }
  if (const auto& push = notifications.RemotePushData())
    if (const auto id = push->find("id"); id != push->end()) return id->second;
  return std::nullopt;
}

// The platform of the first installed module whose name contains one of the words.
template <class Platform>
Platform FindPlatform(ModuleType type, std::initializer_list<std::pair<const char*, Platform>> words) {
  // The order of the modules decides before the order of the words. Names are put in lower case
  // for the search, so the words must be in lower case too, or they would never match.
  const std::vector<ModuleInfo> modules = MarketingSDK::InstalledModules()[type];
  for (const ModuleInfo& module : modules)
    for (const auto& [word, platform] : words)
      if (TallymetricData::ToLowerCase(module.name).find(word) != std::string::npos) return platform;
  return Platform::Unknown;
}

}  // namespace

TallymetricAdapter::TallymetricAdapter() {
  // The other subscriptions need the managers, so they wait for this signal.
  MarketingSDK::OnManagersCreated.Add(this, &TallymetricAdapter::MarketingSDK_OnManagersCreated);
}

void TallymetricAdapter::Initialize() {
  // Without a started SDK only the sign-up event is left out; the service is initialized below in
  // either case.
  if (MarketingSDK::IsStarted())
    MainThreadDispatcher::Instance().StartRoutine([]() -> Engine::Task<> {
      // The routine is suspended here and goes on after Initialize has returned. The lambda
      // captures nothing, so it does not depend on the adapter or on the lambda object still being
      // there.
      co_await Engine::Frames(2);  // until the managers know who has invited the player
      SendSignUpEvent(MarketingSDK::AppTracking().ReferrerId());
    });
  // New sessions are subscribed to only in this callback, so one that begins earlier sends nothing
  // through OnNewSession. The load of the game may have completed before or after this point,
  // which is why both places can send the session event.
  Tallymetric::Initialize({this, [this] {
                             AdminPanel::AddAdminPanelItemWithLineItem("Tallymetric User Id", UserUtils::UserId());
                             SessionHelper::Current().OnNewSession.Add(this, &SendSessionEvent);
                             // On a slow network the game has loaded before the client address is known.
                             if (MarketingSDK::RemoteConfig().IsLoadingCompleted()) SendSessionEvent();
                           }});
}

void TallymetricAdapter::MarketingSDK_OnManagersCreated() {
  // Each load of the game scene completes once more.
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, [this] {
    // The exchange returns the old value: false at the first load, which sends the event, and true
    // at later ones, which do not. The flag is set even if SendSessionEvent then drops the event
    // for want of an address.
    if (!std::exchange(_hasLoaded, true)) SendSessionEvent();
  });
  MarketingSDK::RemoteConfig().OnUserABDataUpdated.Add(this, &SetABDataFromRemote);

  auto& consent = MarketingSDK::DataCollectionManager();
  consent.OnATTDialogResult.Add(this,
                                [](ATTStatus status) { SendConsentEvent(Engine::EnumName(status), "att_status"); });
  // Every status but Rejected is reported as "accept".
  consent.OnConsentStatusChanged.Add(this, [](GDPRConsentStatus status) {
    SendConsentEvent(ActionWord(status != GDPRConsentStatus::Rejected), "gdpr");
  });
  // This signal names the screen on which the player answered. If that is empty, the event falls
  // back to the sign-up screen, as the other consent events do.
  consent.OnCMPConsentResultChanged.Add(this, [](const CMPConsentResult& result, const std::string& screen) {
    SendConsentEvent(ActionWord(result.DataSharable()), "cmp", screen.empty() ? SignUpScreen : ToSnakeCase(screen));
  });
  MarketingSDK::NotificationManager().OnPermissionChanged.Add(this, [](UserUtils::PermissionStatus status) {
    if (IsHyperCasual())
      SendConsentEvent(ActionWord(status == UserUtils::PermissionStatus::Authorized), "notification");
  });

  auto& analytics = MarketingSDK::Analytics();
  analytics.OnLevelUpdated.Add(this, &SetHyperCasualUserData);
  // This signal brings only a name and a variant, so the other fields of the record keep their
  // defaults. SetABDataFromRemote fills in the id and the new-user flag as well.
  analytics.OnABTestDataUpdated.Add(this, [](const std::string& test, const std::string& variant) {
    MarketingSDK::Tallymetric().AddOrUpdateAbTestData(
        TallymetricData::ABTestData{.test_name = test, .test_variant = variant});
  });
  // Facebook is the one platform with a word of its own here; a login through another one is sent
  // as "undefined".
  MarketingSDK::Authentication().OnLoginSuccessfully.Add(
      this, [](const std::string&, const std::string& userId, AuthPlatform platform, const std::string& source) {
        MarketingSDK::Tallymetric().SendEvent(TallymetricData::SocialData(
            "social_login", platform == AuthPlatform::Facebook ? "facebook_login" : "undefined", source, userId));
      });
  MarketingSDK::AppTracking().OnInviteLinkGenerated.Add(
      this, [](const std::string&, const std::string& referenceToken, const std::string& source) {
        MarketingSDK::Tallymetric().SendEvent(
            TallymetricData::SocialData("social_share", "share_link_create", source, referenceToken));
      });
}

void TallymetricAdapter::SendSignUpEvent(const std::string& referenceToken) {
  // Either mark is enough to stop the event. The preference is only read, so that a player who
  // signed up under an older build is not counted again; new sign-ups are recorded in the save
  // alone.
  if (TallymetricAdapterSave::IsSignedUp || Engine::Preferences::GetInt(IsSignedUpKey) == 1) return;
  // An empty token means that nobody has invited the player, and is sent as false with an empty
  // text.
  MarketingSDK::Tallymetric().SendSignUpEvent(!referenceToken.empty(), referenceToken);
  TallymetricAdapterSave::IsSignedUp = true;
  SaveManager::SaveClassAtFrameEnd<TallymetricAdapterSave>();
}

void TallymetricAdapter::SendSessionEvent() {
  // The service accepts sessions only with the device's address, which it tells us itself.
  if (DeviceUtils::IPAddress.empty()) return TallymetricLogs::Info("The client address is unknown", __func__);
  // This must come after the address check, because taking a notification marks it as reported. A
  // session that is dropped above leaves it for the next attempt.
  std::optional<std::string> notification = TakeLoginNotification();
  // The referrer replaces the text of a notification, which still counts as reported.
  if (const std::string& referrer = MarketingSDK::AppTracking().ReferrerId(); !referrer.empty())
    notification = referrer;  // an invite link counts as well
  const DataCollectionManager& consent = MarketingSDK::DataCollectionManager();
  const std::string country =
      UserUtilsSave::CountryCode.empty() ? UserUtils::GetLocaleCountry() : UserUtilsSave::CountryCode;
  const std::string username = Tallymetric::Username();
  // The flag and the text come from the same optional, so without a notification or referrer they
  // are false and empty. A player without a name is sent under the user id.
  MarketingSDK::Tallymetric().SendSessionEvent(GetIdentifications(), notification.has_value(),
                                               notification.value_or(""), consent.GDPRApplies(),
                                               consent.IsDataSharable(), consent.CMPConsentResult().DataSharable(),
                                               country, username.empty() ? UserUtils::UserId() : username, "");
}

TallymetricData::Identifications TallymetricAdapter::GetIdentifications() {
  auto& tracking = MarketingSDK::AppTracking();
  // Until the tracking service has delivered its conversion data, the player counts as organic and
  // only the platform and the tracking id are known.
  TallymetricData::AttributionInfo attribution{
      .Platform = GetAppTrackingPlatform(), .Id = tracking.AppTrackingUserId(), .IsOrganic = true};
  // The conversion data replaces everything but the platform, which comes from the installed
  // module. The values are given by position, so they must follow the order of the fields in
  // AttributionInfo.
  if (const auto found = tracking.AppTrackingConversionData())
    attribution = {attribution.Platform, found->Id,     found->NetworkName, found->CampaignName,
                   found->AdSetName,     found->AdName, found->IsOrganic};
  std::string installationId;
  // The first id that is not empty wins among the platforms whose name contains "firebase". If
  // there is none, the installation id stays empty.
  for (const auto& [platform, id] : MarketingSDK::Analytics().GetUserIdsEachPlatform())
    if (installationId.empty() && TallymetricData::ToLowerCase(platform).find("firebase") != std::string::npos)
      installationId = id;
  const auto& authentication = MarketingSDK::Authentication();
  const bool isInNetwork = authentication.LoggedInPlatform() == AuthPlatform::Facebook;
  // These values are given by position too. The Facebook id is filled in only while the player is
  // logged in there.
  return {attribution,
          isInNetwork ? authentication.GetUserId(AuthPlatform::Facebook) : "",
          "",
          TallymetricData::MediationInfo{GetAdPlatform(), UserUtils::UserId()},
          installationId,
          std::nullopt,
          NotificationManagerSave::LastRegistrationToken};
}

AppTrackingPlatform TallymetricAdapter::GetAppTrackingPlatform() {
  return FindPlatform<AppTrackingPlatform>(ModuleType::AppTracking, {{"adjust", AppTrackingPlatform::Adjust},
                                                                     {"appsflyer", AppTrackingPlatform::Appsflyer}});
}

AdMediationPlatform TallymetricAdapter::GetAdPlatform() {
  return FindPlatform<AdMediationPlatform>(ModuleType::Ad, {{"ironsource", AdMediationPlatform::IronSource},
                                                            {"applovin", AdMediationPlatform::ApplovinMax}});
}

// Runs at each update of the remote A/B data and passes on the whole list, including tests that
// were sent before. The receiving call adds or updates.
void TallymetricAdapter::SetABDataFromRemote() {
  for (const UserABConfigData& test : MarketingSDK::RemoteConfig().UserAbConfigDataList())
    MarketingSDK::Tallymetric().AddOrUpdateAbTestData(
        TallymetricData::ABTestData{test.isForNewUser, test.testId, test.testName, test.testVariant});
}

void TallymetricAdapter::SetHyperCasualUserData(int level) {
  if (!IsHyperCasual()) return;
  MarketingSDK::Tallymetric().SetUserData(std::make_shared<TallymetricData::HyperCasualUserData>(level),
                                          std::make_shared<TallymetricData::HyperCasualLiteUserData>(level));
}

void TallymetricAdapter::SendLevelEvent(int levelProgressIndex, LevelStatus status, const std::string& levelId,
                                        const std::string& sessionId, std::optional<float> time) {
  if (!IsHyperCasual()) return;
  // The position in this array is the numeric value of LevelStatus: 0 becomes Fail, 1 Finish, 2
  // Start and so on up to 5, Halt. A change to the order of that enum needs the same change here.
  constexpr ProgressType types[] = {ProgressType::Fail, ProgressType::Finish, ProgressType::Start,
                                    ProgressType::Skip, ProgressType::Retry,  ProgressType::Halt};
  const auto index = static_cast<std::size_t>(status);
  // A negative status becomes a huge number in the unsigned cast, so this one comparison catches
  // both ends. Games of other kinds have returned before it and never throw.
  if (index >= std::size(types)) throw std::out_of_range("status");
  // The level before is taken to be one less: progress index 5 is sent as previous level 4 and
  // current level 5.
  MarketingSDK::Tallymetric().SendLevelEvent(levelProgressIndex - 1, levelProgressIndex, levelId, sessionId, time,
                                             types[index], "experience");
}
