/*
 * Makes an instance of each registered check, runs it against the SDK settings and gathers the
 * messages in one list.
 */
#include "sdk/core/IntegrationChecker.h"

#include "engine/data/Kinds.h"
#include "sdk/core/MarketingSDK.h"

std::vector<IntegrationCheckMessage> IntegrationChecker::GetIntegrationMessages() {
  const MarketingSettings& settings = MarketingSDK::Settings();
  std::vector<IntegrationCheckMessage> messages;
  for (const auto& kind : Engine::Kinds<IIntegrationCheck>::All()) {
    const std::shared_ptr<IIntegrationCheck> check = kind.Make();
    // A check that is turned off still leaves a warning, so its absence shows in the result.
    if (!check->IsShouldIntegrationCheck(settings)) {
      messages.push_back(
          {kind.Name, IntegrationCheckMessage::Type::Warning,
           "Dummy platform selected or integration control turned off. Please make sure the settings are correct."});
      continue;
    }
    for (IntegrationCheckMessage& message : check->IntegrationCheck(settings)) {
      // Replaces whatever name the check has filled in.
      message.integrationCheck = kind.Name;
      messages.push_back(std::move(message));
    }
  }
  return messages;
}
