#pragma once
#include "sdk/adapters/FacebookClient.h"

// Starts the client of the social network once for all adapters that use it.
class FacebookSDKController : public CoreControllerBase {
 public:
  static FacebookClient& Client();
  static bool IsInitialized();

  // The callback receives whether the client has started. A start without keys fails for the rest of the run, and later
  // calls are ignored.
  static void Initialize(bool dataSharable, const Engine::Action<bool>& completeCallback);
  static void DataSharableChanged(bool dataSharable);
};
