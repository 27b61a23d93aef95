#include "analytics/TallymetricEventHelper.h"

#include "engine/base/Text.h"
#include "foundation/enums/EnumExtensions.h"

using Game::Enum::ToStringFast;

void TallymetricEventHelper::SendDiffEvent(DiffItemId itemId, DiffItemType itemType, std::int64_t itemAmount,
                                           DiffReason reason, DiffReasonAction reasonAction, std::int64_t lastValue,
                                           DiffType diffType, const std::string& reasonId,
                                           std::optional<std::int64_t> reasonStep, const std::string& reasonEventUuid,
                                           const std::string& transactionId) {
  MarketingSDK::Tallymetric().SendDiffEvent(ToStringFast(itemId), ToStringFast(itemType), itemAmount,
                                            ToStringFast(reason), ToStringFast(reasonAction), lastValue, diffType,
                                            Engine::ToSnakeCase(reasonId), reasonStep, reasonEventUuid, transactionId);
}
