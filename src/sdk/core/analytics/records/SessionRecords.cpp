#include "sdk/core/analytics/records/SessionRecords.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

Identifications::Identifications(const std::optional<AttributionInfo>& attribution, OptionalText socialNetworkId,
                                 OptionalText gameAnalyticsId, const std::optional<MediationInfo>& mediation,
                                 OptionalText installationId, OptionalText storeLoginId, OptionalText messagingId)
    : facebook_id(std::move(socialNetworkId)),
      firebase_installation_uuid(std::move(installationId)),
      game_analyst_id(std::move(gameAnalyticsId)),
      store_login_id(std::move(storeLoginId)),
      firebase_messaging_uuid(std::move(messagingId)) {
  if (attribution)
    attribution_id.emplace().push_back({{ToLowerCase(Engine::EnumName(attribution->Platform)), attribution->Id},
                                        attribution->NetworkName,
                                        attribution->CampaignName,
                                        attribution->AdSetName,
                                        attribution->AdName,
                                        attribution->IsOrganic});
  if (mediation) mediation_id.emplace().push_back({ToLowerCase(Engine::EnumName(mediation->Platform)), mediation->Id});
}

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
