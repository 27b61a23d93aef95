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
  // Returns the result, which is a JSON text for most queries, or null to fail the query.
  using Handler = std::function<Engine::JsonValue(const Engine::JsonValue& variables)>;

  FakeBackend();
  ~FakeBackend() override;

  // A query is known by its field: the first word in the braces of its text, such as "teamCreate".
  void Answer(const std::string& field, const std::string& jsonText);
  void Handle(const std::string& field, Handler handler) { _handlers[field] = std::move(handler); }
  // Refuses the queries for a field with an error type such as "1061".
  void Refuse(const std::string& field, const std::string& errorType) { _refusals[field] = errorType; }

  int Subscribe(BackendSubscription subscription) override;
  void Unsubscribe(int id) override { Subscriptions.erase(id); }
  // Sends a live message to the subscriptions to a field.
  void Push(const std::string& field, const Engine::JsonValue& message);
  // The live connection is back after a break.
  void Reconnect();

  void Ping(int timeoutInMilliseconds, const Engine::Action<bool>& onComplete) override;
  void GetUserDataRequestWithAllKeys(const Engine::Action<bool>& onComplete) override { onComplete(IsReachable); }

  bool IsReachable = true;            // false fails pings and queries
  double Latency = 0;                 // seconds until a query is answered
  std::vector<BackendQuery> Queries;  // every query that was posted, oldest first
  std::map<int, BackendSubscription> Subscriptions;

 protected:
  void Post(const BackendQuery& query, const Engine::Action<BackendResponse>& onResponse) override;

 private:
  std::map<std::string, Handler> _handlers;
  std::map<std::string, std::string> _refusals;
  int _lastSubscription = 0;
};
