#include "support/FakeBackend.h"

#include "sdk/core/MarketingSDK.h"

namespace {

// The first field that a GraphQL text asks for.
std::string FieldOf(const std::string& text) {
  const std::size_t start = text.find_first_not_of("{ \r\n", text.find('{'));
  if (start == std::string::npos) return {};
  return text.substr(start, text.find_first_of(" \r\n({}", start) - start);
}

}  // namespace

FakeBackend::FakeBackend() { MarketingSDK::UseBackend(this); }

FakeBackend::~FakeBackend() { MarketingSDK::UseBackend(nullptr); }

void FakeBackend::Answer(const std::string& field, const std::string& jsonText) {
  Handle(field, [jsonText](const Engine::JsonValue&) { return Engine::JsonValue(jsonText); });
}

void FakeBackend::Ping(int timeoutInMilliseconds, const Engine::Action<bool>& onComplete) {
  if (IsReachable)
    BackendServiceManager::Ping(timeoutInMilliseconds, onComplete);
  else
    onComplete(false);
}

void FakeBackend::Post(const BackendQuery& query, const Engine::Action<BackendResponse>& onResponse) {
  Queries.push_back(query);
  const std::string field = query.JsonKey.empty() ? FieldOf(query.Text) : query.JsonKey;
  BackendResponse response = BackendResponse::Failure(BackendResponse::ConnectionError);
  if (const auto refusal = _refusals.find(field); IsReachable && refusal != _refusals.end())
    response.ErrorTypes = {refusal->second};
  else if (const auto handler = _handlers.find(field); IsReachable && handler != _handlers.end())
    response = {Engine::JsonValue::Members{{field, handler->second(query.Variables)}}, {}};
  if (Latency <= 0) return onResponse(response);
  Engine::RunTask([latency = Latency, response, onResponse]() -> Engine::Task<> {
    co_await Engine::RealSeconds(latency);
    onResponse(response);
  });
}

int FakeBackend::Subscribe(BackendSubscription subscription) {
  Subscriptions[++_lastSubscription] = std::move(subscription);
  return _lastSubscription;
}

void FakeBackend::Push(const std::string& field, const Engine::JsonValue& message) {
  for (const auto& [id, subscription] : std::map(Subscriptions))
    if (FieldOf(subscription.Text) == field) subscription.OnData(Engine::JsonValue::Members{{field, message}});
}

void FakeBackend::Reconnect() {
  for (const auto& [id, subscription] : std::map(Subscriptions)) subscription.OnReconnected();
}
