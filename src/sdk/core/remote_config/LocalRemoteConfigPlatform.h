#pragma once
#include <filesystem>

#include "engine/base/Folders.h"
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"

// Reads remote config from a file: {"TileBreakerUnlockLevel": 5, "WinStreak2RewardTypes": [2, 3]}. Without the file the
// defaults apply.
class LocalRemoteConfigPlatform : public RemoteConfigPlatformBase {
 public:
  std::string PlatformID() const override { return "Local"; }
  void Initialize(const UnifiedConsentStatus& consentStatus) override;

  // These replace the values of the file. The --remote option sets them.
  static inline Values Overrides;
  // Throws when the file is missing or holds no JSON object.
  static Values ReadFile(const std::filesystem::path& path);

  static Values Parse(std::string_view json);  // throws like ReadFile

 protected:
  static std::string TextOf(const Engine::JsonValue& value);
  Values Read() const;

 private:
  std::filesystem::path _file = Engine::AssetRoot() / "Constants" / "RemoteConfig.json";
};
