/*
 * Asks the consent questions one after another in a routine on the main thread. Ask opens a
 * question and calls its adapter; the answer comes back through OnCompliance, OnATTStatus or
 * OnConsent, which store it and call Answered to close the question, and Run then moves on. The
 * same handlers also serve answers that come late or change after the flow, so they must not
 * assume that their question is open. Answered compares the combined status with the last reported
 * one and tells listeners about a difference.
 */
#include "sdk/core/consent/DataCollectionManager.h"

#include "engine/device/OtherApplications.h"
#include "sdk/core/MainThreadDispatcher.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/Modules.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

using Brivanta::MarketingSDK::Core::GenericUtilities::CreateInstanceFromTypeName;
using Engine::Time;

namespace {

const SaveDefinitionClass<DataCollectionSave> saved;

constexpr double RegionTimeout = 6;  // seconds; a little longer than the request's own timeout

// The dummies serve a game without these adapters.
struct DummyGDPRPlatform : GDPRPlatformBase {
  // Answering Unknown at once closes the question, so a game without this adapter does not sit
  // through RegionTimeout.
  void Fetch() override {
    LogDummy();
    SendGdprComplianceResult(GDPRComplianceResult::Unknown, "");
  }
};

struct DummyATTPlatform : ATTPlatformBase {
  ATTStatus GetATTStatus() const override { return ATTStatus::NotAvailable; }
  void ShowATTDialogOrGetStatus(const Engine::Action<ATTStatus>& onComplete) override {
    LogDummy();
    onComplete(GetATTStatus());
  }
};

struct DummyCMPPlatform : CMPPlatformBase {
  void RequestConsent() override {
    LogDummy();
    // The empty result has isApplicable false, so OnConsent leaves the saved consent status as it
    // is.
    OnConsentResult.Raise({}, "");
  }
};

}  // namespace

DataCollectionManager::DataCollectionManager(Engine::Loop& loop)
    : ManagerBase(loop),
      _gdpr(CreateInstanceFromTypeName<GDPRPlatformBase, DummyGDPRPlatform>()),
      _att(CreateInstanceFromTypeName<ATTPlatformBase, DummyATTPlatform>()),
      _cmp(CreateInstanceFromTypeName<CMPPlatformBase, DummyCMPPlatform>()) {
  _gdpr->OnGdprComplianceResult.Add(this, &DataCollectionManager::OnCompliance);
  _att->OnATTStatusChanged.Add(this, &DataCollectionManager::OnATTStatus);
  _cmp->OnConsentResult.Add(this, &DataCollectionManager::OnConsent);
}

void DataCollectionManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  // This is the baseline for Answered: the first answer raises OnDataSharingChanged only if it
  // leads to a status other than this one.
  _lastReportedStatus = consentStatus;
  MainThreadDispatcher::Instance().StartRoutine(Run());
}

// The loading screen waits for this, so only the steps that show a dialog have no timeout.
Engine::Task<> DataCollectionManager::Run() {
  co_await Engine::NextFrame();  // listeners are not yet registered during initialization
  const double deadline = Time::UnscaledNow() + RegionTimeout;
  Ask(Question::GDPR);
  // A returning player does not wait for a slow network: a late answer is saved for the next start.
  const auto isWaiting = [this] { return _openQuestion && GDPRComplianceResult() == ::GDPRComplianceResult::Unknown; };
  while (isWaiting() && Time::UnscaledNow() < deadline) co_await Engine::NextFrame();
  // The timeout takes the same path as a real answer of Unknown: the region counts as checked and
  // the question is closed.
  if (isWaiting()) OnCompliance(::GDPRComplianceResult::Unknown, "");
  // For a returning player the GDPR question may still be open here. Asking the next one replaces
  // it.
  Ask(Question::ATT);
  while (_openQuestion) co_await Engine::NextFrame();
  Ask(Question::CMP);
  while (_openQuestion) co_await Engine::NextFrame();
  // Set before the event, so that a listener already sees IsFinished() as true.
  _isFinished = true;
  OnFinished.Raise();
}

void DataCollectionManager::Ask(Question question) {
  // Opened before the adapter is called, because the answer may arrive inside that call. Set
  // afterwards, it would reopen an answered question and Run would wait for ever.
  _openQuestion = question;
  try {
    if (question == Question::GDPR) {
      _gdpr->Initialize();
      _gdpr->Fetch();
    } else if (question == Question::ATT) {
      _att->Initialize();
      _att->ShowATTDialogOrGetStatus({this, &DataCollectionManager::OnATTStatus});
    } else {
      _cmp->Initialize();
      _cmp->RequestConsent();
    }
  } catch (const std::exception& error) {
    SDKLog::Error(Engine::Format("A question of consent has failed: {0}", error.what()));
    // Without this, Run would wait without end for an adapter that has thrown.
    _openQuestion.reset();
  }
}

void DataCollectionManager::Answered(Question question) {
  // An answer closes only its own question. If the GDPR result arrives while the ATT dialog is
  // showing, ATT stays open and Run keeps waiting for it.
  if (_openQuestion == question) _openQuestion.reset();
  if (std::exchange(_lastReportedStatus, Status()) != Status()) OnDataSharingChanged.Raise();
}

void DataCollectionManager::OnCompliance(::GDPRComplianceResult result, const std::string& countryCode) {
  SDKLog::Info(Engine::Format("{0}, GDPR compliance result received {1}", countryCode, Engine::EnumName(result)));
  _isRegionChecked = true;
  // An offline start gives Unknown and a journey DoesNotApply. Neither may undo the player's answer.
  const GDPRConsentStatus status = DataCollectionSave::ConsentStatus;
  const bool isAnswered = status == GDPRConsentStatus::Accepted || status == GDPRConsentStatus::Rejected;
  // With Applies and Accepted saved, a new DoesNotApply changes neither, so GDPRApplies() below
  // stays true. With None saved, DoesNotApply is stored and the status becomes NotRequired; a
  // later Applies turns that back into None. The result must be written before GDPRApplies() reads
  // it.
  if (result != ::GDPRComplianceResult::Unknown && !isAnswered) DataCollectionSave::ComplianceResult = result;
  SaveManager::SaveClassAtFrameEnd<DataCollectionSave>();
  if (!GDPRApplies())
    SetConsentStatus(GDPRConsentStatus::NotRequired);
  else if (DataCollectionSave::ConsentStatus == GDPRConsentStatus::NotRequired)
    SetConsentStatus(GDPRConsentStatus::None);
  Answered(Question::GDPR);
}

void DataCollectionManager::OnATTStatus(ATTStatus status) {
  // Stored before Answered, which builds the new status from it.
  _attStatus = status;
  OnATTDialogResult.Raise(status);
  Answered(Question::ATT);
}

void DataCollectionManager::OnConsent(::CMPConsentResult result, const std::string& gameScreen) {
  if (GDPRApplies() && result.isApplicable)
    SetConsentStatus(result.isConsentGiven ? GDPRConsentStatus::Accepted : GDPRConsentStatus::Rejected);
  // The dummy's empty result equals the initial value, so it raises no event here.
  if (std::exchange(_cmpConsentResult, result) != result) OnCMPConsentResultChanged.Raise(result, gameScreen);
  Answered(Question::CMP);
}

void DataCollectionManager::SetConsentStatus(GDPRConsentStatus status) {
  if (std::exchange(DataCollectionSave::ConsentStatus, status) == status) return;
  SaveManager::SaveClassAtFrameEnd<DataCollectionSave>();
  OnConsentStatusChanged.Raise(status);
}

void DataCollectionManager::OpenTermsOfUsePage() {
  Engine::OtherApplications::Current().OpenAddress(MarketingSDK::Settings().termsOfUseAddress);
}

void DataCollectionManager::OpenPrivacyPolicyPage() {
  Engine::OtherApplications::Current().OpenAddress(MarketingSDK::Settings().privacyPolicyAddress);
}
