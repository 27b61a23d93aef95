/*
 * Answers what depends on the running app: its version, and its name unless the settings override
 * it.
 */
#include "sdk/core/MarketingSettings.h"

#include "engine/device/DeviceFacts.h"

int MarketingSettings::AppVersion() const { return Engine::DeviceFacts::VersionNumber; }

std::string MarketingSettings::OverrideAppName() const {
  return overrideAppName.empty() ? Engine::DeviceFacts::ProductName : overrideAppName;
}
