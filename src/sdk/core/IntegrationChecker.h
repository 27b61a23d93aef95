#pragma once
#include <string>
#include <vector>

struct MarketingSettings;

// A warning or error from an integration check.
struct IntegrationCheckMessage {
  enum class Type { Warning, Error };

  std::string integrationCheck;  // the name it is registered under
  Type type = Type::Warning;
  std::string description;
};

// Checks whether an adapter is set up correctly. Implementations are registered with Engine::RegisterKind.
class IIntegrationCheck {
 public:
  virtual ~IIntegrationCheck() = default;
  virtual bool IsShouldIntegrationCheck(const MarketingSettings& settings) const = 0;
  virtual std::vector<IntegrationCheckMessage> IntegrationCheck(const MarketingSettings& settings) const = 0;
};

// Runs all registered integration checks.
struct IntegrationChecker {
  static std::vector<IntegrationCheckMessage> GetIntegrationMessages();
};
