#pragma once
#include <filesystem>

#include "engine/base/Folders.h"
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"

// Reads remote config from a file: {"TileBreakerUnlockLevel": 5, "WinStreak2RewardTypes": [2, 3]}. Without the file the
// defaults apply.
// STAND-IN: this is the only source of remote config; none is fetched over the network.
class LocalRemoteConfigPlatform : public RemoteConfigPlatformBase {
 public:
  std::string PlatformID() const override { return "Local"; }
  void Initialize(const UnifiedConsentStatus& consentStatus) override;

  // These replace the values of the file. The --remote option sets them.
  static inline Values Overrides;
  // Throws when the file is missing or holds no JSON object.
  static Values ReadFile(const std::filesystem::path& path);

 private:
  Values Read() const;

  std::filesystem::path _file = Engine::AssetRoot() / "Constants" / "RemoteConfig.json";
};
