#pragma once
#include <filesystem>

#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"

// Takes the remote values from a file: {"TileBreakerUnlockLevel": 5, "WinStreak2RewardTypes": [2, 3]}. Without the file
// the game keeps its own.
class LocalRemoteConfigPlatform : public RemoteConfigPlatformBase {
 public:
  explicit LocalRemoteConfigPlatform(std::filesystem::path file) : _file(std::move(file)) {}

  std::string PlatformID() const override { return "Local"; }
  void Initialize(const UnifiedConsentStatus& consentStatus) override;

 private:
  Values Read() const;

  std::filesystem::path _file;
};
