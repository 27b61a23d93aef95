#pragma once
#include <memory>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/services/HelpDeskPlatformBase.h"

// The way to those who help players. What the game knows of a player is told with each question.
class HelpDeskManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  struct IssueField {
    std::string Type, Value;  // "sl": one line, "n": a number, "multiline"
  };
  using Data = HelpDeskPlatformBase::Data;
  using Tags = HelpDeskPlatformBase::Tags;

  explicit HelpDeskManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _platform->DataSharableChanged(consentStatus);
  }

  void AddCustomIssueField(const std::string& key, const std::string& type, const std::string& value);
  void AddBackendEventsLog();  // its end, when it is too long for a field
  const std::map<std::string, IssueField>& Fields() const { return _fields; }
  void ShowConversation(const Tags& tags = {}) { _platform->ShowConversation(tags); }
  void ShowFAQs(const Tags& tags = {}) { _platform->ShowFAQs(tags); }

  void Login(const Data& user) { _platform->Login(user); }
  void Logout() { _platform->Logout(); }
  void SetLanguage(const std::string& language) { _platform->SetLanguage(language); }
  void RequestUnreadCount() { _platform->RequestUnreadCount(); }
  Engine::Event<std::string, Data> OnEvent;           // name, data
  Engine::Event<std::string> OnAuthenticationFailed;  // reason

 private:
  void AddUserIds();

  std::shared_ptr<HelpDeskPlatformBase> _platform;
  std::map<std::string, IssueField> _fields;
};
