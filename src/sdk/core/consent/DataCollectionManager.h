#pragma once
#include "engine/base/Event.h"
#include "engine/frame/Loop.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

enum class GDPRComplianceResult { Unknown, Applies, DoesNotApply };
BOOST_DESCRIBE_ENUM(GDPRComplianceResult, Unknown, Applies, DoesNotApply)
enum class GDPRConsentStatus { None, Rejected, Accepted, NotRequired };
BOOST_DESCRIBE_ENUM(GDPRConsentStatus, None, Rejected, Accepted, NotRequired)

struct DataCollectionSave {
  static inline GDPRComplianceResult ComplianceResult = GDPRComplianceResult::Unknown;
  static inline GDPRConsentStatus ConsentStatus = GDPRConsentStatus::None;
  BOOST_DESCRIBE_CLASS(DataCollectionSave, (), (ComplianceResult, ConsentStatus), (), ())
};

// Finds out what the player allows others to know. Nobody asks here, since nothing leaves the device: the answer is
// that no consent is needed.
class DataCollectionManager : public Engine::Service {
 public:
  using Service::Service;

  void Initialize();
  bool IsFinished() const { return _isFinished; }
  Engine::Event<> OnFinished;

  static bool GDPRApplies() { return DataCollectionSave::ComplianceResult == GDPRComplianceResult::Applies; }
  static bool IsDataSharable() {
    return !GDPRApplies() || DataCollectionSave::ConsentStatus != GDPRConsentStatus::Rejected;
  }
  const ::CMPConsentResult& CMPConsentResult() const { return _cmpConsentResult; }
  UnifiedConsentStatus Status() const { return {IsDataSharable(), ATTStatus::NotAvailable, _cmpConsentResult}; }

  Engine::Event<ATTStatus> OnATTDialogResult;
  Engine::Event<GDPRConsentStatus> OnConsentStatusChanged;
  Engine::Event<::CMPConsentResult, std::string> OnCMPConsentResultChanged;  // gameScreen

 private:
  void Finish();

  ::CMPConsentResult _cmpConsentResult;
  bool _isFinished = false;
};
