/*
 * Finds out whether the player consents and reports it through OnConsentResult. RequestConsent
 * opens the dialog only where the GDPR applies and no decision is stored, while ChangeConsent
 * opens it every time. Both buttons lead to Answer. The stored status is only read here, so saving
 * a new decision is left to whoever receives the result.
 */
#include "engine/data/Record.h"
#include "engine/device/Alert.h"
#include "engine/text/Terms.h"
#include "sdk/core/consent/DataCollectionManager.h"

namespace {

// Asks for the consent that the GDPR requires, in a dialog of the game's own.
class LocalConsentPlatform : public CMPPlatformBase {
 public:
  void RequestConsent() override {
    if (!DataCollectionManager::GDPRApplies()) return OnConsentResult.Raise({}, "");
    const GDPRConsentStatus status = DataCollectionSave::ConsentStatus;
    // Any status besides these two means that the player has not decided yet.
    if (status != GDPRConsentStatus::Accepted && status != GDPRConsentStatus::Rejected) return ChangeConsent("");
    Answer(status == GDPRConsentStatus::Accepted, "");
  }

  void ChangeConsent(const std::string& gameScreen) override {
    const auto text = [](const char* term) { return Engine::Terms::Current().Text(term); };
    const auto choice = [&](const char* term, bool isConsentGiven) {
      // The button is pressed after ChangeConsent has returned, so the decision and the screen's
      // name are captured by value.
      return Engine::Alert::Choice{text(term),
                                   {this, [this, isConsentGiven, gameScreen] { Answer(isConsentGiven, gameScreen); }}};
    };
    Engine::Alert::Current().Show({text("Consent/Title"),
                                   text("Consent/Question"),
                                   {choice("Consent/Accept", true), choice("Consent/Refuse", false)}});
  }

 private:
  void Answer(bool isConsentGiven, const std::string& gameScreen) {
    OnConsentResult.Raise({.isApplicable = true, .isConsentGiven = isConsentGiven}, gameScreen);
  }
};

const Engine::RegisterKind<CMPPlatformBase, LocalConsentPlatform> localConsent("Local");

}  // namespace
