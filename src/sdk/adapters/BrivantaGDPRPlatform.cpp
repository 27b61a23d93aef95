/*
 * Answers whether the GDPR applies by requesting the player's location and turning the reply into
 * a compliance result. Fetch starts the request and OnLocationInfo sends the result on.
 */
#include "engine/data/Record.h"
#include "sdk/core/consent/ConsentPlatforms.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/UserUtils.h"

namespace {

constexpr const char* UnknownCountry = "ZZ";

// Finds out from the player's country whether the GDPR applies.
class BrivantaGDPRPlatform : public GDPRPlatformBase {
 public:
  void Fetch() override {
    // Before initialization no request is made and no result is sent.
    if (!IsInitialized()) return;
    SDKLog::Info("BrivantaGDPRPlatform - fetch gdpr status");
    UserUtils::RequestLocationInfo({this, &BrivantaGDPRPlatform::OnLocationInfo});
  }

 private:
  void OnLocationInfo(bool gdprApplies, const std::string& countryCode) {
    using enum GDPRComplianceResult;
    // An empty country outweighs `gdprApplies`: the result is Unknown, sent with "ZZ".
    const GDPRComplianceResult result = countryCode.empty() ? Unknown : gdprApplies ? Applies : DoesNotApply;
    SDKLog::Info(Engine::Format("BrivantaGDPRPlatform - GDPR Status - {0}", Engine::EnumName(result)));
    SendGdprComplianceResult(result, countryCode.empty() ? UnknownCountry : countryCode);
  }
};

const Engine::RegisterKind<GDPRPlatformBase, BrivantaGDPRPlatform> brivantaGdpr("Brivanta");

}  // namespace
