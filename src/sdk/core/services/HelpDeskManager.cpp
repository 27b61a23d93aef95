/*
 * Connects one help desk platform with the rest of the SDK: push messages and user ids go in, its
 * events and authentication failures come out. Data for support requests passes through
 * AddCustomIssueField, which keeps a copy and forwards it. User ids are attached at construction
 * and after each change, the server name and total spending at Initialize, and the backend log on
 * request.
 */
#include "sdk/core/services/HelpDeskManager.h"

#include <cmath>
#include <cstdio>

#include "sdk/core/MarketingSDK.h"
#include "sdk/core/Modules.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/notification/NotificationManager.h"

using namespace Brivanta::MarketingSDK::Core;

namespace {

// Serves a game without the adapter.
struct DummyHelpDeskPlatform : HelpDeskPlatformBase {
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void ShowConversation(const Tags&) override { LogDummy(); }
  void ShowFAQs(const Tags&) override { LogDummy(); }
};

}  // namespace

HelpDeskManager::HelpDeskManager(Engine::Loop& loop)
    : ManagerBase(loop, ManagerInitializeTime::Consent),
      _platform(GenericUtilities::CreateInstanceFromTypeName<HelpDeskPlatformBase, DummyHelpDeskPlatform>()) {
  _platform->OnEvent.Add(this, [this](const std::string& name, const Data& data) { OnEvent.Raise(name, data); });
  _platform->OnAuthenticationFailed.Add(this,
                                        [this](const std::string& reason) { OnAuthenticationFailed.Raise(reason); });
  Notification::NotificationManager& notifications = MarketingSDK::NotificationManager();
  notifications.OnTokenReceived.Add(_platform.get(), &HelpDeskPlatformBase::OnTokenReceived);
  notifications.OnMessageReceived.Add(_platform.get(), &HelpDeskPlatformBase::OnMessageReceived);
  // Runs before the platform is initialized, so an adapter must accept issue fields earlier than
  // its Initialize.
  AddUserIds();
  UserUtils::OnUserIdChangedTempToConstant.Add(this, &HelpDeskManager::AddUserIds);
  UserUtils::OnConstantUserIdChanged.Add(this, &HelpDeskManager::AddUserIds);
}

void HelpDeskManager::AddUserIds() {
  AddCustomIssueField("user_id", "sl", UserUtils::UserId());
  AddCustomIssueField("constant_user_id", "sl", UserUtils::ConstantUserId());
}

void HelpDeskManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  _platform->Initialize(consentStatus);
  double spent = 0;
  for (const auto& [id, sold] : IAPManagerSave::SoldItems) spent += sold.TotalPayment;
  // Rounds the sum once, to whole cents, and prints it with integers: 12.05 becomes 1205 and then
  // "12.05", where %02lld keeps the zero.
  const long long cents = std::llround(spent * 100);
  char text[32];
  std::snprintf(text, sizeof(text), "%lld.%02lld", cents / 100, cents % 100);
  AddCustomIssueField("environment", "sl", MarketingSDK::BackendServiceManager().ServerName());
  AddCustomIssueField("player_spend", "n", text);
}

void HelpDeskManager::AddCustomIssueField(const std::string& key, const std::string& type, const std::string& value) {
  // A key that is already present gets the new type and value, which lets AddUserIds run
  // repeatedly.
  _fields[key] = {type, value};
  _platform->AddCustomIssueField(key, type, value);
}

void HelpDeskManager::AddBackendEventsLog() {
  constexpr int MostCharacters = 100'000;
  const std::string log = MarketingSDK::BackendServiceManager().GetCachedEventsLog();
  // Walks back from the end and stops on the first byte of a UTF-8 character, so the cut does not
  // split one. With a limit of 2, "aéb" would keep "éb", three bytes. A shorter log is kept whole.
  std::size_t start = log.size();
  for (int characters = 0; start > 0 && characters < MostCharacters;)
    characters += (log[--start] & 0xc0) != 0x80;  // only the first byte of a character counts
  AddCustomIssueField("backend_events_log", "multiline", log.substr(start));
}
