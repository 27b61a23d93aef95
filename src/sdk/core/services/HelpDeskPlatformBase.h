#pragma once
#include <map>
#include <string>
#include <vector>

#include "sdk/core/PlatformBase.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

// An adapter for a customer support service.
class HelpDeskPlatformBase : public PlatformBase {
 public:
  using Data = std::map<std::string, std::string>;
  using Tags = std::vector<std::string>;

  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void AddCustomIssueField(const std::string& /*key*/, const std::string& /*type*/,
                                   const std::string& /*value*/) {}
  virtual void ShowConversation(const Tags& tags) = 0;
  virtual void ShowFAQs(const Tags& tags) = 0;
  virtual void ShowFAQSection(const std::string& /*sectionId*/, const Tags& /*tags*/) {}
  virtual void ShowSingleFAQ(const std::string& /*faqId*/, const Tags& /*tags*/) {}
  // Makes the next login forget what the player asked before it.
  virtual void ClearAnonymousUserOnLogin() {}
  virtual void Login(const Data& /*user*/) {}
  virtual void Logout() {}
  virtual void SetLanguage(const std::string& /*language*/) {}
  virtual void RequestUnreadCount() {}  // the result arrives through OnEvent
  virtual void OnTokenReceived(const std::string& /*pushToken*/) {}
  virtual void OnMessageReceived(const Data& /*pushData*/) {}

  Engine::Event<std::string, Data> OnEvent;
  Engine::Event<std::string> OnAuthenticationFailed;

 protected:
  void HandleEvent(const std::string& name, const Data& data) { OnEvent.Raise(name, data); }
  void AuthenticationFailed(const std::string& reason) { OnAuthenticationFailed.Raise(reason); }
};
