#pragma once
#include <string>
#include <vector>

struct MarketingSettings;

struct IntegrationCheckMessage {
  enum class Type { Warning, Error };

  std::string integrationCheck;  // the name it is registered under
  Type type = Type::Warning;
  std::string description;
};

// Tells a developer what an adapter still lacks. Registered with Engine::RegisterKind.
class IIntegrationCheck {
 public:
  virtual ~IIntegrationCheck() = default;
  virtual bool IsShouldIntegrationCheck(const MarketingSettings& settings) const = 0;
  virtual std::vector<IntegrationCheckMessage> IntegrationCheck(const MarketingSettings& settings) const = 0;
};

struct IntegrationChecker {
  static std::vector<IntegrationCheckMessage> GetIntegrationMessages();
};
