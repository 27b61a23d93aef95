#pragma once
#include <map>

#include "engine/frame/Loop.h"
#include "sdk/adapters/firebase/FirebaseClient.h"

// Writes a report into the folder "crash-reports" for each handled exception, and when the game crashes.
class LocalFirebaseCrashClient : public Engine::Service, public FirebaseCrashClient {
 public:
  static constexpr const char* Folder = "crash-reports";
  static constexpr std::size_t MostFiles = 20;  // the newest ones are kept

  explicit LocalFirebaseCrashClient(Engine::Loop& loop);
  ~LocalFirebaseCrashClient() override;

  void SetUserId(const std::string& userId) override;
  void SetCustomKey(const std::string& key, const std::string& value) override;
  void Log(const std::string& line) override;
  void LogException(const std::string& message) override;

 private:
  std::string Header() const;
  void PrepareCrashReport();

  std::string _userId, _lines;
  std::map<std::string, std::string> _keys;
  int _reports = 0;
};
