#pragma once
#include <map>
#include <mutex>

#include "sdk/adapters/ServiceClient.h"

// Firebase's crash reports. Without the real service a report is a file in the folder "crash-reports": one for each
// handled exception, and one when the game crashes. It also has the last lines of the game's log.
class FirebaseCrashClient : public ServiceClient<FirebaseCrashClient> {
 public:
  static constexpr const char* Folder = "crash-reports";
  static constexpr std::size_t MostFiles = 20;  // the newest ones are kept

  FirebaseCrashClient();
  ~FirebaseCrashClient() override;

  virtual void SetUserId(const std::string& userId);
  virtual void SetCustomKey(const std::string& key, const std::string& value);
  virtual void Log(const std::string& line);  // for the next report
  virtual void LogException(const std::string& message);

 private:
  template <class F>
  void Change(F change);
  std::string Header() const;
  void PrepareCrashReport();

  int _logListener = 0;
  std::mutex _mutex;  // any thread may log; nothing is logged while it is locked
  std::string _userId, _lines, _gameLog;
  std::map<std::string, std::string> _keys;
  int _reports = 0;
};
