#pragma once
#include <string>

#include "sdk/core/PlatformBase.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

BOOST_DEFINE_ENUM_CLASS(GDPRComplianceResult, Unknown, Applies, DoesNotApply)

// An adapter that finds out whether the GDPR applies to the player.
class GDPRPlatformBase : public PlatformBase {
 public:
  virtual void Initialize() { InitializeFinished(); }
  // Raises OnGdprComplianceResult once per call.
  virtual void Fetch() = 0;
  Engine::Event<GDPRComplianceResult, std::string> OnGdprComplianceResult;  // countryCode

 protected:
  void SendGdprComplianceResult(GDPRComplianceResult result, const std::string& countryCode) {
    OnGdprComplianceResult.Raise(result, countryCode);
  }
};

// An adapter that asks for permission to track the player across apps, on devices that have such a dialog.
class ATTPlatformBase : public PlatformBase {
 public:
  virtual void Initialize() { InitializeFinished(); }
  virtual ATTStatus GetATTStatus() const = 0;
  virtual void ShowATTDialogOrGetStatus(const Engine::Action<ATTStatus>& onComplete) = 0;
  Engine::Event<ATTStatus> OnATTStatusChanged;  // changed later in the device's settings
};

// An adapter for a consent management platform (CMP), which asks for the player's consent.
class CMPPlatformBase : public PlatformBase {
 public:
  virtual void Initialize() { InitializeFinished(); }
  // Asks only a player who has not answered yet.
  virtual void RequestConsent() = 0;
  // Asks again, so that the player can change the answer.
  virtual void ChangeConsent(const std::string& /*gameScreen*/) {}
  // Raised with the answer, and again whenever the player changes it.
  Engine::Event<CMPConsentResult, std::string> OnConsentResult;  // gameScreen
};
