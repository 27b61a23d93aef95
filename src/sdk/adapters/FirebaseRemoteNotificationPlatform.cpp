/*
 * Connects Firebase's push messages to the SDK's notification system. Listening needs two things,
 * a started Firebase and the player's permission, and begins when the later of them arrives.
 * Tokens come both as the answer to a request and as an event, and take the same way to the base
 * class and the admin panel. Messages pass their data on to the game, while their visible part is
 * only logged here. Channels are subscribed as topics named by their ids.
 */
#include "engine/data/Record.h"
#include "sdk/adapters/FirebaseMessagingClient.h"
#include "sdk/adapters/FirebaseSDKController.h"
#include "sdk/core/notification/NotificationManagerSave.h"
#include "sdk/core/notification/RemoteNotificationPlatformBase.h"
#include "sdk/core/services/AdminPanel.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Format;

namespace {

// Receives push messages, once the player has allowed notifications.
class FirebaseRemoteNotificationPlatform : public RemoteNotificationPlatformBase {
 public:
  std::string PlatformID() const override { return "Firebase"; }
  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    SDKLog::Info("Firebase, remote notification starting SDK initialize.");
    FirebaseSDKController::Initialize(consentStatus.dataSharable, Settings(),
                                      {this, &FirebaseRemoteNotificationPlatform::FirebaseSDKPostInitialize});
  }
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    FirebaseSDKController::SetDataSharable(consentStatus.dataSharable);
  }
  void SubscribeNotificationChannels(const Channels& channels) override {
    for (const GameNotificationChannel& channel : channels)
      FirebaseMessagingClient::Current().Subscribe(channel.Id, LogCompletion("SubscribeAsync_" + channel.Id));
  }
  void UnsubscribeNotificationChannels(const Channels& channels) override {
    for (const GameNotificationChannel& channel : channels)
      FirebaseMessagingClient::Current().Unsubscribe(channel.Id, LogCompletion("UnsubscribeAsync_" + channel.Id));
  }

 protected:
  void OnAuthorized() override {
    // Called after the SDK start as well as on permission, in either order. The call that comes
    // too early returns here, and the later one does the work.
    if (!FirebaseSDKController::IsInitialized() || !IsAuthorized()) return;
    FirebaseMessagingClient& client = FirebaseMessagingClient::Current();
    // Removes handlers left from an earlier call, so a second authorization does not make one
    // message arrive twice.
    StopListening();
    client.TokenReceived.Add(this, &FirebaseRemoteNotificationPlatform::OnToken);
    client.MessageReceived.Add(this, &FirebaseRemoteNotificationPlatform::OnMessage);
    // The handlers are in place before registration is switched on and a token is asked for, so a
    // token event raised by these calls is not missed.
    client.SetTokenRegistrationOnInitEnabled(true);
    client.GetToken({this, &FirebaseRemoteNotificationPlatform::OnTokenAnswer});
    SDKLog::Info("Firebase remote notification platform authorized.");
  }
  void OnUnauthorized() override {
    // Does nothing while the permission still stands, so a stray call cannot cut off the messages.
    if (!FirebaseSDKController::IsInitialized() || IsAuthorized()) return;
    StopListening();
    SDKLog::Info("Firebase remote notification platform unauthorized.");
  }

 private:
  void FirebaseSDKPostInitialize() {
    // Makes up for a permission that was given while Firebase was still starting. Initialization
    // finishes in either case, also without permission.
    if (IsEnabled()) OnAuthorized();
    InitializeFinished();
    SDKLog::Info("Firebase, remote notification initialized.");
    // The line starts with the token known by now. UseToken skips the panel until this line
    // exists, so an earlier token does no harm.
    _adminPanelLineItem = AdminPanel::AddAdminPanelItemWithLineItem(TokenTitle, RegistrationToken());
  }

  void StopListening() {
    FirebaseMessagingClient& client = FirebaseMessagingClient::Current();
    client.TokenReceived.Remove(this, &FirebaseRemoteNotificationPlatform::OnToken);
    client.MessageReceived.Remove(this, &FirebaseRemoteNotificationPlatform::OnMessage);
  }

  void OnTokenAnswer(const std::string& token, const ServiceOutcome& outcome) {
    // StopListening removes the event handlers but does not call back the pending token request,
    // hence this second check.
    if (!IsAuthorized()) return;  // the player has refused in the meantime
    // A canceled request may carry no errors, so front() is read only when the outcome is not
    // canceled; the condition then guarantees at least one error.
    if (outcome.IsCanceled || !outcome.Errors.empty())
      return SDKLog::Warning(outcome.IsCanceled ? "The push token request was canceled." : outcome.Errors.front());
    SDKLog::Info("GetTokenAsync Token: " + NotificationHelper::ForLog(token));
    UseToken(token);
  }
  void OnToken(const std::string& token) {
    SDKLog::Info("Registration Token: " + NotificationHelper::ForLog(token));
    UseToken(token);
  }
  void UseToken(const std::string& token) {
    // Can be raised more than once with the same token, because the answer and the event both lead
    // here.
    TokenReceived(token);
    if (_adminPanelLineItem) _adminPanelLineItem->UpdateInfo(TokenTitle, token);
  }

  void OnMessage(const std::optional<FirebaseMessage>& message) {
    if (!message) return;
    // Data and notification are independent: a message with both raises the event and is logged,
    // one with data alone is not logged, and an empty one does nothing.
    if (!message->Data.empty()) MessageReceived(message->Data);
    if (message->Notification) SDKLog::Info("Firebase remote notification received.\n" + Describe(*message));
  }
  static std::string Describe(const FirebaseMessage& message) {
    // Reads Notification without a check, so the caller must make sure that it is set. The sender,
    // link, channel and data appear only when present.
    std::string text =
        Format("Notification\nTitle: {0}\nBody: {1}\n", message.Notification->Title, message.Notification->Body);
    if (const auto& channel = message.Notification->ChannelId) text += Format("Android channel_id: {0}\n", *channel);
    if (!message.From.empty()) text += Format("From: {0}\n", message.From);
    if (message.Link) text += Format("Link: {0}\n", *message.Link);
    if (!message.Data.empty()) text += "Data:\n";
    for (const auto& [key, value] : message.Data) text += Format("   {0} : {1}\n", key, value);
    return text;
  }

  Engine::Action<ServiceOutcome> LogCompletion(const std::string& operation) {
    // The operation is captured by value, because the answer may come after the caller's text is
    // gone. For the channel "news" the log then reads "SubscribeAsync_news completed".
    return {this, [operation](const ServiceOutcome& outcome) { LogTaskCompletion(outcome, operation); }};
  }
  static bool LogTaskCompletion(const ServiceOutcome& outcome, const std::string& operation) {
    // Cancellation is looked at first, so a canceled operation is logged as information even if it
    // also carries errors. True means that it completed.
    if (outcome.IsCanceled) {
      SDKLog::Info(operation + " canceled.");
    } else if (!outcome.Errors.empty()) {
      SDKLog::Error(operation + " encounted an error.");
      for (const std::string& error : outcome.Errors) SDKLog::Error(error);
    } else {
      SDKLog::Info(operation + " completed");
      return true;
    }
    return false;
  }

  static constexpr const char* TokenTitle = "Firebase Messaging Token";
  std::optional<LineItemAdminPanelItem> _adminPanelLineItem;
};

const Engine::RegisterKind<RemoteNotificationPlatformBase, FirebaseRemoteNotificationPlatform> firebasePush("Firebase");

}  // namespace
