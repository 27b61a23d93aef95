/*
 * Writes each call to the help desk into Engine::Calls and does nothing more: no screen opens, and
 * neither of the client's two events is raised here. The methods that open a screen shorten their
 * options with NamesOf first, while Login and HandlePush write out the names and values of their
 * map with JoinParams.
 */
#include "sdk/adapters/HelpshiftClient.h"

using Engine::Calls;

namespace {

// A field may hold a long log, so only the names are recorded.
std::string NamesOf(const HelpshiftClient::ScreenOptions& options) {
  // The tag "vip" and a field with the key "level" give "#vip level". Tags keep their order, and
  // fields follow sorted by key.
  std::string text;
  for (const std::string& tag : options.tags) text += "#" + tag + " ";
  for (const auto& [key, field] : options.customIssueFields) text += key + " ";
  // Each entry ends with a space, so the last one is cut off. Without entries there is nothing to
  // remove, and pop_back on an empty string is undefined.
  if (!text.empty()) text.pop_back();
  return text;
}

}  // namespace

void HelpshiftClient::Install(const std::string& appId, const std::string& domain, const InstallOptions& options) {
  Calls::Note("Helpshift.Install", appId, domain, options.enableLogging, options.enableInAppNotification);
}

void HelpshiftClient::ShowConversation(const ScreenOptions& options) {
  Calls::Note("Helpshift.ShowConversation", NamesOf(options));
}
void HelpshiftClient::ShowFAQs(const ScreenOptions& options) { Calls::Note("Helpshift.ShowFAQs", NamesOf(options)); }
void HelpshiftClient::ShowFAQSection(const std::string& sectionId, const ScreenOptions& options) {
  Calls::Note("Helpshift.ShowFAQSection", sectionId, NamesOf(options));
}
void HelpshiftClient::ShowSingleFAQ(const std::string& faqId, const ScreenOptions& options) {
  Calls::Note("Helpshift.ShowSingleFAQ", faqId, NamesOf(options));
}

void HelpshiftClient::ClearAnonymousUserOnLogin() { Calls::Note("Helpshift.ClearAnonymousUserOnLogin"); }
void HelpshiftClient::RequestUnreadCount() { Calls::Note("Helpshift.RequestUnreadCount"); }
void HelpshiftClient::Login(const Data& user) { Calls::Note("Helpshift.Login", JoinParams(user)); }
void HelpshiftClient::Logout() { Calls::Note("Helpshift.Logout"); }
void HelpshiftClient::SetLanguage(const std::string& locale) { Calls::Note("Helpshift.SetLanguage", locale); }
// Only the fact of the call is recorded, not the token.
void HelpshiftClient::RegisterPushToken(const std::string&) { Calls::Note("Helpshift.RegisterPushToken"); }
void HelpshiftClient::HandlePush(const Data& message) { Calls::Note("Helpshift.HandlePush", JoinParams(message)); }
