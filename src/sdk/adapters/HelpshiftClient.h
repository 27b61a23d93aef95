/*
 * Describes the help desk as a set of virtual calls and two events. Current, from the base class,
 * hands out one shared instance, and a derived class that is registered for it can override the
 * calls. Whatever the service reports comes back through the events, so the adapter adds its
 * handlers before it calls Install.
 */
#pragma once
#include <map>
#include <vector>

#include "engine/base/Event.h"
#include "sdk/adapters/ServiceClient.h"

// The help desk.
class HelpshiftClient : public ServiceClient<HelpshiftClient> {
 public:
  using Data = std::map<std::string, std::string>;
  struct InstallOptions {
    // A caller that sets only enableLogging leaves the in-app notifications on.
    bool enableLogging = false, enableInAppNotification = true;
  };
  struct IssueField {
    std::string type, value;
  };
  // What a screen of the help desk learns about the player's problem.
  struct ScreenOptions {
    std::vector<std::string> tags;
    std::map<std::string, IssueField> customIssueFields;
  };
  enum class AuthenticationFailure { AUTH_TOKEN_NOT_PROVIDED, INVALID_AUTH_TOKEN, UNKNOWN };
  // Lets Engine::EnumName turn a reason into text such as "UNKNOWN". A new reason has to be added
  // to this list as well as to the enum.
  BOOST_DESCRIBE_NESTED_ENUM(AuthenticationFailure, AUTH_TOKEN_NOT_PROVIDED, INVALID_AUTH_TOKEN, UNKNOWN)

  virtual void Install(const std::string& appId, const std::string& domain, const InstallOptions& options);
  Engine::Event<std::string, Data> OnEvent;  // name, data
  Engine::Event<AuthenticationFailure> OnAuthenticationFailed;

  virtual void ShowConversation(const ScreenOptions& options);
  virtual void ShowFAQs(const ScreenOptions& options);
  virtual void ShowFAQSection(const std::string& sectionId, const ScreenOptions& options);
  virtual void ShowSingleFAQ(const std::string& faqId, const ScreenOptions& options);

  virtual void ClearAnonymousUserOnLogin();
  virtual void RequestUnreadCount();  // the result arrives through OnEvent
  virtual void Login(const Data& user);
  virtual void Logout();
  virtual void SetLanguage(const std::string& locale);
  virtual void RegisterPushToken(const std::string& token);
  virtual void HandlePush(const Data& message);
};
