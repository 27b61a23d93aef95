/*
 * Passes the service's answers on to whoever listens. The client calls a method that begins with a
 * small letter, and Raise logs the text and hands it unchanged to the event of the same name.
 */
#pragma once
#include <string>

#include "engine/objects/Component.h"
#include "sdk/core/util/SDKLog.h"

// Receives the callbacks of the attribution service's client and raises them as events.
class AppsflyerEventHandler : public Engine::Component {
 public:
  using Text = Engine::Event<std::string>;
  // Listeners should be added before the client starts, as a text is not stored here for those
  // that come later.
  Text OnConversionDataSuccess, OnConversionDataFail, OnAppOpenAttribution, OnAppOpenAttributionFailure,
      OnInviteLinkGenerated, OnInviteLinkGeneratedFailure, OnOpenStoreLinkGenerated;

  void onConversionDataSuccess(const std::string& text) {
    Raise(OnConversionDataSuccess, "OnConversionDataSuccess", text);
  }
  void onConversionDataFail(const std::string& text) { Raise(OnConversionDataFail, __func__, text); }
  void onAppOpenAttribution(const std::string& text) { Raise(OnAppOpenAttribution, __func__, text); }
  void onAppOpenAttributionFailure(const std::string& text) { Raise(OnAppOpenAttributionFailure, __func__, text); }
  void onInviteLinkGenerated(const std::string& text) { Raise(OnInviteLinkGenerated, __func__, text); }
  void onInviteLinkGeneratedFailure(const std::string& text) { Raise(OnInviteLinkGeneratedFailure, __func__, text); }
  void onOpenStoreLinkGenerated(const std::string& text) { Raise(OnOpenStoreLinkGenerated, __func__, text); }

 private:
  // Logs first, so the entry stands before whatever the listeners log in response.
  static void Raise(const Text& event, const char* name, const std::string& text) {
    SDKLog::Debug(Engine::Format("{0} called : {1}", name, text), name);
    event.Raise(text);
  }
};
