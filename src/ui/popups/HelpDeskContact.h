#pragma once
#include <string>

#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/HelpDeskManager.h"

// Opens a help desk conversation with one tag, and attaches the log of the backend events.
inline void ContactHelpDesk(const std::string& tag) {
  MarketingSDK::HelpDesk().AddBackendEventsLog();
  MarketingSDK::HelpDesk().ShowConversation({tag});
}
