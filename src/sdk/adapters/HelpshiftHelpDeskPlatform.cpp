/*
 * Connects the game's help desk interface to HelpshiftClient. Initialize checks the keys, installs
 * the client and then catches up on what came too early: the push token, the last push message and
 * the kept calls. The public requests go through Call, which ignores, keeps or runs them depending
 * on how far Initialize has come. Issue fields are only collected here and travel with the next
 * screen that opens, and events of the client are passed on to the base class.
 */
#include "engine/data/Record.h"
#include "engine/objects/Component.h"
#include "sdk/adapters/HelpshiftClient.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/notification/NotificationManagerSave.h"
#include "sdk/core/services/HelpDeskPlatformBase.h"

namespace {

constexpr float TokenDelay = 2;  // seconds until the token that was announced can be read from the device

// Opens the screens of the help desk, and hands the player's data, the push token and its messages to it.
class HelpshiftHelpDeskPlatform : public HelpDeskPlatformBase {
 public:
  void Initialize(const UnifiedConsentStatus&) override {
    const std::string& appId = Settings().SDKConfigs.HelpshiftAndroidAppId;
    const std::string& domainName = Settings().SDKConfigs.HelpshiftDomainName;
    HelpshiftClient& client = HelpshiftClient::Current();
    // Keys matter only to a client that asks for them. One whose NeedsKeys is false is installed
    // even with both settings empty.
    _isRefused = client.NeedsKeys() && (appId.empty() || domainName.empty());
    if (_isRefused) return SDKLog::Error("Helpshift, app id or domain name not set canceling initialization.");
    SDKLog::Info("Helpshift, help desk initializing.");
    // Set before the two catch-up steps below, because OnMessageReceived would otherwise just
    // store the message again.
    _helpshift = &client;
    // Both handlers are in place before Install, so an event raised during the installation is not
    // missed.
    _helpshift->OnEvent.Add(this, &HelpshiftHelpDeskPlatform::HandleHelpshiftEvent);
    _helpshift->OnAuthenticationFailed.Add(this, &HelpshiftHelpDeskPlatform::AuthenticationFailedForUser);
    _helpshift->Install(appId, domainName, {.enableLogging = SDKLog::LogLevel > SDKLog::Level::Warning});
    // The argument is not used. This call covers a token that was announced before the client was
    // there, because the routine drops a token when it finds no client.
    OnTokenReceived("");
    OnMessageReceived(_notificationData);
    InitializeFinished();
    // Each kept call goes through Call a second time, so IsInitialized has to be true by now, or
    // the call would be kept again. The exchange empties the member first, so that no call is
    // replayed twice.
    std::exchange(_earlyCalls, {}).Raise();
  }

  void ShowConversation(const Tags& tags) override {
    // The tags are copied, since a kept call outlives the caller's reference. GetConfig runs only
    // when the call goes through, so a screen requested early also gets the issue fields that were
    // added in the meantime.
    Call([=, this] { _helpshift->ShowConversation(GetConfig(tags)); });
  }
  void ShowFAQs(const Tags& tags) override {
    Call([=, this] { _helpshift->ShowFAQs(GetConfig(tags)); });
  }
  void ShowFAQSection(const std::string& sectionId, const Tags& tags) override {
    Call([=, this] { _helpshift->ShowFAQSection(sectionId, GetConfig(tags)); });
  }
  void ShowSingleFAQ(const std::string& faqId, const Tags& tags) override {
    Call([=, this] { _helpshift->ShowSingleFAQ(faqId, GetConfig(tags)); });
  }
  void ClearAnonymousUserOnLogin() override {
    Call([this] { _helpshift->ClearAnonymousUserOnLogin(); });
  }
  void RequestUnreadCount() override {
    Call([this] { _helpshift->RequestUnreadCount(); });
  }
  void Login(const Data& user) override {
    Call([=, this] { _helpshift->Login(user); });
  }
  void Logout() override {
    Call([this] { _helpshift->Logout(); });
  }
  void SetLanguage(const std::string& locale) override {
    Call([=, this] {
      _helpshift->SetLanguage(locale);
      SDKLog::Info("Helpshift, set " + locale + " language.", "SetLanguage");
    });
  }
  void AddCustomIssueField(const std::string& key, const std::string& type, const std::string& value) override {
    // Works at any time, as it needs no client. A second value for the same key replaces the
    // first, and the fields stay for all later screens.
    _customIssueField[key] = {type, value};
  }

  // The device's own token counts, not the one that is announced.
  void OnTokenReceived(const std::string&) override {
    // The routine holds a Ref instead of a plain pointer, because the platform may be gone when
    // the wait is over.
    HostHandler().StartRoutine([platform = Engine::Ref<HelpshiftHelpDeskPlatform>(this)]() -> Engine::Task<> {
      co_await Engine::UnscaledSeconds(TokenDelay);
      const std::string& token = NotificationHelper::GetDeviceToken();
      SDKLog::Info("Device token : " + NotificationHelper::ForLog(token), "OnTokenReceived");
      // The client is looked up after the wait. A token announced one second before a successful
      // Initialize is therefore still registered, one second after it.
      if (platform && platform->_helpshift && !token.empty()) platform->_helpshift->RegisterPushToken(token);
    });
  }
  void OnMessageReceived(const Data& pushData) override {
    if (pushData.empty()) return;
    if (!_helpshift) {
      // A newer message replaces the one kept before. Initialize passes it in again, and its
      // origin is checked then.
      _notificationData = pushData;
      return;
    }
    const auto origin = pushData.find("origin");
    // Messages from another origin, or without one, are not for the help desk and are left alone.
    if (origin != pushData.end() && origin->second == "helpshift") _helpshift->HandlePush(pushData);
  }

 private:
  // Calls that come before the client is installed are kept. Without its keys, which are then missing for the whole
  // run, they are ignored.
  template <class F>
  void Call(F call, const char* operation = __builtin_FUNCTION()) {
    // Tested before IsInitialized, because after a refusal the calls would be kept for a replay
    // that does not come. The default of operation is the name of the calling method, so the log
    // shows "ShowFAQs", for example.
    if (_isRefused)
      return SDKLog::Warning(Engine::Format("Helpshift, {0} is ignored, because there is no client.", operation),
                             operation);
    if (!IsInitialized()) {
      // The name is handed on explicitly. Inside the lambda the default would give the name of the
      // lambda's own function instead of the request.
      _earlyCalls.Add(this, [=, this] { Call(call, operation); });
      return;
    }
    call();
    SDKLog::Info(Engine::Format("Helpshift, {0} called.", operation), operation);
  }

  HelpshiftClient::ScreenOptions GetConfig(const Tags& tags) const { return {tags, _customIssueField}; }

  void HandleHelpshiftEvent(const std::string& eventName, const Data& eventData) {
    HandleEvent(eventName, eventData);
    SDKLog::Info("Helpshift, Handle " + eventName + " event.");
  }
  void AuthenticationFailedForUser(HelpshiftClient::AuthenticationFailure reason) {
    // The base class gets the reason as text, such as "INVALID_AUTH_TOKEN".
    AuthenticationFailed(Engine::EnumName(reason));
    SDKLog::Warning(Engine::Format("Helpshift, Authentication failed! Reason: {0}.", Engine::EnumName(reason)));
  }

  // Not owned: the holder behind HelpshiftClient::Current keeps the instance alive.
  HelpshiftClient* _helpshift = nullptr;  // until it is installed
  bool _isRefused = false;
  Engine::Event<> _earlyCalls;
  Data _notificationData;  // the last push message before that
  std::map<std::string, HelpshiftClient::IssueField> _customIssueField;
};

// Exists for its constructor, which registers the platform under this name when the program
// starts.
const Engine::RegisterKind<HelpDeskPlatformBase, HelpshiftHelpDeskPlatform> helpshift("Helpshift");

}  // namespace
