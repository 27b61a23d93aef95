#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "sdk/backend/BackendServiceManager.h"

// Replaces the game's backend while it exists. A query without a registered answer fails as it does offline.
//
//   FakeBackend backend;
//   backend.Answer("levelRaceAction", R"({"statusCode": 0})");
//   ... step the loop ...
//   EXPECT_EQ(backend.Queries.back().Variables["action"], "join");
class FakeBackend : public BackendServiceManager {
 public:
  // Returns the result as a JSON text, or null to fail the query.
  using Handler = std::function<Engine::JsonValue(const Engine::JsonValue& variables)>;

  FakeBackend();
  ~FakeBackend() override;

  void Answer(const std::string& jsonKey, const std::string& jsonText);
  void Handle(const std::string& jsonKey, Handler handler) { _handlers[jsonKey] = std::move(handler); }
  void Ping(int timeoutInMilliseconds, const Engine::Action<bool>& onComplete) override;

  bool IsReachable = true;            // false fails pings and queries
  double Latency = 0;                 // seconds until a query is answered
  std::vector<BackendQuery> Queries;  // every query that was posted, oldest first

 protected:
  void Post(const BackendQuery& query, const Engine::Action<Engine::JsonValue>& onResponse) override;

 private:
  BackendServiceManager& _previous;
  std::map<std::string, Handler> _handlers;
};
