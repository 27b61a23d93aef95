/*
 * Holds the state of the consent flow and answers whether data may be shared. The region result
 * and the consent status are saved static values, while the tracking permission, the dialog's
 * result and the progress of the flow live in the manager and start afresh with it. Status() joins
 * both kinds into the value that listeners of OnDataSharingChanged should read again.
 */
#pragma once
#include <memory>

#include "engine/objects/Routine.h"
#include "sdk/core/ManagerBase.h"
#include "sdk/core/consent/ConsentPlatforms.h"

// None means not answered yet, which blocks sharing where the GDPR applies. NotRequired is set
// where it is not known to apply.
BOOST_DEFINE_ENUM_CLASS(GDPRConsentStatus, None, Rejected, Accepted, NotRequired)

// The saved GDPR result and consent status.
struct DataCollectionSave {
  // Static, so the static queries below work without a manager instance.
  static inline GDPRComplianceResult ComplianceResult = GDPRComplianceResult::Unknown;
  static inline GDPRConsentStatus ConsentStatus = GDPRConsentStatus::None;
  BOOST_DESCRIBE_CLASS(DataCollectionSave, (), (ComplianceResult, ConsentStatus), (), ())
};

// Runs the consent flow: the GDPR region check, then the device's tracking permission, then the consent dialog.
class DataCollectionManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  explicit DataCollectionManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;

  bool IsFinished() const { return _isFinished; }
  Engine::Event<> OnFinished;

  static ::GDPRComplianceResult GDPRComplianceResult() { return DataCollectionSave::ComplianceResult; }
  static bool GDPRApplies() { return GDPRComplianceResult() == ::GDPRComplianceResult::Applies; }
  // Unknown or DoesNotApply gives true; Applies gives true only with Accepted, so None and
  // Rejected both block. This ignores whether the region was checked, which Status() adds.
  static bool IsDataSharable() {
    return !GDPRApplies() || DataCollectionSave::ConsentStatus == GDPRConsentStatus::Accepted;
  }
  const ::CMPConsentResult& CMPConsentResult() const { return _cmpConsentResult; }
  // Nothing may be shared before the region is known, or cannot be found out.
  UnifiedConsentStatus Status() const {
    // On a first start the saved result is Unknown and nothing is checked, so sharing is off
    // although IsDataSharable() is true. A saved result from an earlier start counts at once.
    const bool isRegionChecked = _isRegionChecked || GDPRComplianceResult() != ::GDPRComplianceResult::Unknown;
    return {isRegionChecked && IsDataSharable(), _attStatus, _cmpConsentResult};
  }
  // Asks the player for consent again.
  void ChangeConsent(const std::string& gameScreen) { _cmp->ChangeConsent(gameScreen); }

  Engine::Event<ATTStatus> OnATTDialogResult;
  Engine::Event<GDPRConsentStatus> OnConsentStatusChanged;
  Engine::Event<::CMPConsentResult, std::string> OnCMPConsentResultChanged;  // gameScreen
  Engine::Event<> OnDataSharingChanged;                                      // any part of Status() changed

  static void OpenTermsOfUsePage();
  static void OpenPrivacyPolicyPage();

 private:
  enum class Question { GDPR, ATT, CMP };

  Engine::Task<> Run();
  void Ask(Question question);
  void Answered(Question question);
  void OnCompliance(::GDPRComplianceResult result, const std::string& countryCode);
  void OnATTStatus(ATTStatus status);
  void OnConsent(::CMPConsentResult result, const std::string& gameScreen);
  void SetConsentStatus(GDPRConsentStatus status);

  std::shared_ptr<GDPRPlatformBase> _gdpr;
  std::shared_ptr<ATTPlatformBase> _att;
  std::shared_ptr<CMPPlatformBase> _cmp;
  ATTStatus _attStatus = ATTStatus::NotDetermined;
  ::CMPConsentResult _cmpConsentResult;
  UnifiedConsentStatus _lastReportedStatus;
  // Empty while no answer is awaited; Run polls it once per frame.
  std::optional<Question> _openQuestion;
  bool _isRegionChecked = false, _isFinished = false;
};
