#pragma once
#include <filesystem>

#include "engine/base/Folders.h"
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"

// Takes the remote values from a file: {"TileBreakerUnlockLevel": 5, "WinStreak2RewardTypes": [2, 3]}. Without the file
// the game keeps its own.
class LocalRemoteConfigPlatform : public RemoteConfigPlatformBase {
 public:
  std::string PlatformID() const override { return "Local"; }
  void Initialize(const UnifiedConsentStatus& consentStatus) override;

 private:
  Values Read() const;

  std::filesystem::path _file = Engine::AssetRoot() / "Constants" / "RemoteConfig.json";
};
