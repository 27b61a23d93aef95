#pragma once
#include "analytics/service/client/AnalyticsConfig.h"
#include "engine/data/JsonValue.h"
#include "engine/frame/Time.h"
#include "engine/net/Http.h"

namespace Brivanta::Tallymetric::Client {

// Sends requests to the event stream of a region, signed with temporary credentials of its identity pool.
class StreamClient {
 public:
  explicit StreamClient(Region region) : _region(std::move(region)) {}

  const Region& Where() const { return _region; }
  // Returns the answer to one operation of the stream service. Throws std::runtime_error with the reason when it has
  // failed and so have three more tries.
  Engine::Task<Engine::JsonValue> Call(std::string operation, Engine::JsonValue body);

 private:
  Engine::Task<Engine::JsonValue> Post(std::string address, std::string target, Engine::JsonValue body, bool isSigned);
  Engine::Task<Engine::HttpSignature> GetCredentials();

  const Region _region;
  std::string _identityId;
  Engine::HttpSignature _credentials;
  Engine::DateTime _credentialsEnd{};
  double _pause = 0;  // seconds before each request, while the service asks for fewer
};

}  // namespace Brivanta::Tallymetric::Client
