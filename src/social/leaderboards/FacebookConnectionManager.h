#pragma once
#include <string>

#include "foundation/signals/LeaderboardSignals.h"

// Logs the player in to and out of the social network.
// STAND-IN: there is no connection; every login is reported as failed.
class FacebookConnectionManager {
 public:
  static void Login(const std::string& source) {
    Signals::Get<RequestFacebookLoginStatusPopup>().Dispatch(false, source, "");
  }
  static void Logout() {}
};
