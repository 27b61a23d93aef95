/*
 * Offers the game one entry to customer support. Conversation, FAQ, login and language calls go
 * straight to the platform that the constructor created, while issue fields are also stored here
 * so that they can be read back. The platform's events are raised again by this class, so
 * listeners need not know the platform.
 */
#pragma once
#include <memory>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/services/HelpDeskPlatformBase.h"

// Opens customer support, and attaches data about the player to each support request.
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
  void AddBackendEventsLog();  // keeps only the end of a log that is too long
  // Refers to the live map, so fields added later show up in it.
  const std::map<std::string, IssueField>& Fields() const { return _fields; }
  void ShowConversation(const Tags& tags = {}) { _platform->ShowConversation(tags); }
  void ShowFAQs(const Tags& tags = {}) { _platform->ShowFAQs(tags); }
  // Does nothing unless the adapter overrides it; ShowConversation and ShowFAQs, in contrast, must
  // be implemented by every adapter.
  void ShowFAQSection(const std::string& sectionId, const Tags& tags = {}) {
    _platform->ShowFAQSection(sectionId, tags);
  }
  void ShowSingleFAQ(const std::string& faqId, const Tags& tags = {}) { _platform->ShowSingleFAQ(faqId, tags); }

  // Call this before Login, as it applies to the login that follows.
  void ClearAnonymousUserOnLogin() { _platform->ClearAnonymousUserOnLogin(); }
  void Login(const Data& user) { _platform->Login(user); }
  void Logout() { _platform->Logout(); }
  void SetLanguage(const std::string& language) { _platform->SetLanguage(language); }
  void RequestUnreadCount() { _platform->RequestUnreadCount(); }
  Engine::Event<std::string, Data> OnEvent;           // name, data
  Engine::Event<std::string> OnAuthenticationFailed;  // reason

 private:
  void AddUserIds();

  // Set in the constructor and used without a null check, so it must not be empty.
  std::shared_ptr<HelpDeskPlatformBase> _platform;
  std::map<std::string, IssueField> _fields;
};
