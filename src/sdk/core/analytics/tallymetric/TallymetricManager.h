/*
 * Puts one object in front of a platform that is chosen in the constructor and kept from then on.
 * The Send and Set methods are templates that hand their arguments to the platform's virtual
 * method of the same name, so a changed parameter list there needs no change here, and a wrong
 * argument shows up as a compile error inside the template. These methods do not test
 * IsInitialized, whereas OnDataSharableChanged does.
 */
#pragma once
#include <memory>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/analytics/tallymetric/TallymetricPlatformBase.h"

// Forwards analytics calls to the installed Tallymetric platform, or to a dummy that logs them.
class TallymetricManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  explicit TallymetricManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override;

  // Asks the platform on each call; the manager keeps no flag of its own that could differ from
  // it.
  bool IsInitialized() const { return _platform->IsInitialized(); }
  bool IsDummy() const;

  // These take the arguments of the same operations of TallymetricPlatformBase.
  void SetLogLevel(const auto&... arguments) { _platform->SetLogLevel(arguments...); }
  // The record is bound by reference and keeps its dynamic type up to the platform.
  void SendEvent(const auto&... arguments) { _platform->SendEvent(arguments...); }
  // Arguments convert to the platform's parameter types inside this call. A string literal becomes
  // a temporary std::string that lives until the platform returns. A bare {} has no type to
  // deduce, so an empty optional must be passed as std::nullopt.
  void SendLevelEvent(const auto&... arguments) { _platform->SendLevelEvent(arguments...); }
  void SendAdImpressionEvent(const auto&... arguments) { _platform->SendAdImpressionEvent(arguments...); }
  void SendClickEvent(const auto&... arguments) { _platform->SendClickEvent(arguments...); }
  void SendConsentEvent(const auto&... arguments) { _platform->SendConsentEvent(arguments...); }
  void SendDiffEvent(const auto&... arguments) { _platform->SendDiffEvent(arguments...); }
  void SendGameEventEvent(const auto&... arguments) { _platform->SendGameEventEvent(arguments...); }
  void SendEventJoinEvent(const auto&... arguments) { _platform->SendEventJoinEvent(arguments...); }
  void SendSessionEvent(const auto&... arguments) { _platform->SendSessionEvent(arguments...); }
  void SendSignUpEvent(const auto&... arguments) { _platform->SendSignUpEvent(arguments...); }
  void SendSocialEvent(const auto&... arguments) { _platform->SendSocialEvent(arguments...); }
  void SendTutorialEvent(const auto&... arguments) { _platform->SendTutorialEvent(arguments...); }
  void SendUpgradeEvent(const auto&... arguments) { _platform->SendUpgradeEvent(arguments...); }
  void SendAdErrorEvent(const auto&... arguments) { _platform->SendAdErrorEvent(arguments...); }
  void SendErrorEvent(const auto&... arguments) { _platform->SendErrorEvent(arguments...); }
  void SendIAPEvent(const auto&... arguments) { _platform->SendIAPEvent(arguments...); }
  void SendBundleJoinEvent(const auto&... arguments) { _platform->SendBundleJoinEvent(arguments...); }
  // The pointers arrive as const references and are copied for the platform, so a std::move by the
  // caller does not empty its own pointer.
  void SetUserData(const auto&... arguments) { _platform->SetUserData(arguments...); }
  void SetUsername(const auto&... arguments) { _platform->SetUsername(arguments...); }
  void AddOrUpdateAbTestData(const auto&... arguments) { _platform->AddOrUpdateAbTestData(arguments...); }
  void SendAudioAdMissedOpportunityEvent(const auto&... arguments) {
    _platform->SendAudioAdMissedOpportunityEvent(arguments...);
  }

 private:
  // The forwarding methods dereference this without a test, so it must be set from construction
  // on.
  std::shared_ptr<TallymetricPlatformBase> _platform;
};
