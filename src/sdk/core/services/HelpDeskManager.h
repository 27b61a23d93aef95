#pragma once
#include <map>
#include <string>
#include <vector>

#include "sdk/core/ManagerBase.h"

// The way to those who help players. What the game knows of a player is told with each question.
class HelpDeskManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  struct IssueField {
    std::string Type, Value;  // "sl": one line, "n": a number, "multiline"
  };

  explicit HelpDeskManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;

  void AddCustomIssueField(const std::string& key, const std::string& type, const std::string& value);
  void AddBackendEventsLog();  // its end, when it is too long for a field
  const std::map<std::string, IssueField>& Fields() const { return _fields; }
  void ShowConversation(const std::vector<std::string>& tags = {});
  void ShowFAQs(const std::vector<std::string>& tags = {});

 private:
  void AddUserIds();

  std::map<std::string, IssueField> _fields;
};
