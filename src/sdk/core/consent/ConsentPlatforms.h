#pragma once
#include <string>

#include "sdk/core/PlatformBase.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

BOOST_DEFINE_ENUM_CLASS(GDPRComplianceResult, Unknown, Applies, DoesNotApply)

// Finds out whether the law on data protection applies to the player.
class GDPRPlatformBase : public PlatformBase {
 public:
  virtual void Initialize() { InitializeFinished(); }
  virtual void Fetch() = 0;                                                 // one answer each time
  Engine::Event<GDPRComplianceResult, std::string> OnGdprComplianceResult;  // countryCode

 protected:
  void SendGdprComplianceResult(GDPRComplianceResult result, const std::string& countryCode) {
    OnGdprComplianceResult.Raise(result, countryCode);
  }
};

// Asks whether the player may be followed across applications, where the device has such a question.
class ATTPlatformBase : public PlatformBase {
 public:
  virtual void Initialize() { InitializeFinished(); }
  virtual ATTStatus GetATTStatus() const = 0;
  virtual void ShowATTDialogOrGetStatus(const Engine::Action<ATTStatus>& onComplete) = 0;
  Engine::Event<ATTStatus> OnATTStatusChanged;  // later, in the settings of the device
};

// Asks for the player's consent.
class CMPPlatformBase : public PlatformBase {
 public:
  virtual void Initialize() { InitializeFinished(); }
  virtual void RequestConsent() = 0;
  // The answer, and again whenever the player thinks otherwise.
  Engine::Event<CMPConsentResult, std::string> OnConsentResult;  // gameScreen
};
