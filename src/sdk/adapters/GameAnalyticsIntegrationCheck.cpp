/*
 * Checks before use that the game-analytics keys are filled in, both in the marketing settings and
 * in the service's own asset. The check applies when a game-analytics module is installed. It
 * gathers the problems as messages instead of stopping at the first, so one run shows them
 * together.
 */
#include "engine/assets/Resources.h"
#include "engine/data/Record.h"
#include "sdk/adapters/GameAnalyticsClient.h"
#include "sdk/core/IntegrationChecker.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/Modules.h"
#include "sdk/core/analytics/records/AnalyticData.h"

namespace {

// Finds missing keys of the game-analytics service.
class GameAnalyticsIntegrationCheck : public IIntegrationCheck {
 public:
  bool IsShouldIntegrationCheck(const MarketingSettings&) const override {
    const std::vector<ModuleInfo> modules = MarketingSDK::InstalledModules()[ModuleType::Analytic];
    return std::any_of(modules.begin(), modules.end(), [](const ModuleInfo& module) {
      // The name is lowered first, so that "GameAnalytics" becomes "gameanalytics", which contains
      // the text looked for.
      return TallymetricData::ToLowerCase(module.name).find("gameanalytic") != std::string::npos;
    });
  }

  std::vector<IntegrationCheckMessage> IntegrationCheck(const MarketingSettings& settings) const override {
    std::vector<IntegrationCheckMessage> messages;
    // Adds an error when the condition is false and otherwise does nothing, so the checks below
    // read as a list of what must be there.
    const auto require = [&](bool isThere, std::string description) {
      if (!isThere) messages.push_back({"", IntegrationCheckMessage::Type::Error, std::move(description)});
    };
    const MarketingSettings::Configs& keys = settings.SDKConfigs;
    require(!keys.GameAnalyticsAndroidGameKey.empty(), "GameAnalytics Android Game Key can not be empty.");
    require(!keys.GameAnalyticsAndroidSecretKey.empty(), "GameAnalytics Android Secret Key can not be empty.");
    std::string error;
    const auto service = Engine::Resources::Load<GameAnalyticsSettings>(GameAnalyticsSettings::Asset, error);
    require(service != nullptr, "Resources/GameAnalytics/Settings is empty.");
    // Without the asset there are no platforms to go through. The messages so far, including the
    // one about the asset, are still returned.
    if (!service) return messages;
    for (const GameAnalyticsSettings::Platform& each : service->platforms) {
      // Entries of other platforms may have empty keys. For Android a message reads
      // "Resources/GameAnalytics/Settings - Android Game Key can not be empty."
      if (each.platform != GameAnalyticsSettings::Android) continue;
      const std::string place = "Resources/GameAnalytics/Settings - " + each.platform;
      require(!each.gameKey.empty(), place + " Game Key can not be empty.");
      require(!each.secretKey.empty(), place + " Secret Key can not be empty.");
    }
    return messages;
  }
};

const Engine::RegisterKind<IIntegrationCheck, GameAnalyticsIntegrationCheck> gameAnalyticsCheck("GameAnalytics");

}  // namespace
