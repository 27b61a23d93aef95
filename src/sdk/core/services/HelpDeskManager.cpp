#include "sdk/core/services/HelpDeskManager.h"

#include <cmath>
#include <cstdio>

#include "engine/device/Calls.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/util/UserUtils.h"

HelpDeskManager::HelpDeskManager(Engine::Loop& loop)
    : ManagerBase(loop, Brivanta::MarketingSDK::Core::ManagerInitializeTime::Consent) {
  AddUserIds();
  UserUtils::OnUserIdChangedTempToConstant.Add(this, &HelpDeskManager::AddUserIds);
}

void HelpDeskManager::AddUserIds() {
  AddCustomIssueField("user_id", "sl", UserUtils::UserId());
  AddCustomIssueField("constant_user_id", "sl", UserUtils::ConstantUserId());
}

void HelpDeskManager::Initialize(const UnifiedConsentStatus&, bool, Engine::DateTime) {
  double spent = 0;
  for (const auto& [id, sold] : IAPManagerSave::SoldItems) spent += sold.TotalPayment;
  const long long cents = std::llround(spent * 100);
  char text[32];
  std::snprintf(text, sizeof(text), "%lld.%02lld", cents / 100, cents % 100);
  AddCustomIssueField("environment", "sl", "");  // no server is set up
  AddCustomIssueField("player_spend", "n", text);
}

void HelpDeskManager::AddCustomIssueField(const std::string& key, const std::string& type, const std::string& value) {
  _fields[key] = {type, value};
}

void HelpDeskManager::AddBackendEventsLog() {
  constexpr int MostCharacters = 100'000;
  const std::string log = MarketingSDK::BackendServiceManager().GetCachedEventsLog();
  std::size_t start = log.size();
  for (int characters = 0; start > 0 && characters < MostCharacters;)
    characters += (log[--start] & 0xc0) != 0x80;  // only the first byte of a character counts
  AddCustomIssueField("backend_events_log", "multiline", log.substr(start));
}

void HelpDeskManager::ShowConversation(const std::vector<std::string>&) { Engine::Calls::Note("ShowConversation"); }

void HelpDeskManager::ShowFAQs(const std::vector<std::string>&) { Engine::Calls::Note("ShowFAQs"); }
