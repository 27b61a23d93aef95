#include "support/FakeBackend.h"

#include "sdk/core/MarketingSDK.h"

FakeBackend::FakeBackend() : _previous(MarketingSDK::BackendServiceManager()) { MarketingSDK::UseBackend(this); }

FakeBackend::~FakeBackend() { MarketingSDK::UseBackend(&_previous); }

void FakeBackend::Answer(const std::string& jsonKey, const std::string& jsonText) {
  Handle(jsonKey, [jsonText](const Engine::JsonValue&) { return Engine::JsonValue(jsonText); });
}

void FakeBackend::Ping(int timeoutInMilliseconds, const Engine::Action<bool>& onComplete) {
  if (IsReachable)
    BackendServiceManager::Ping(timeoutInMilliseconds, onComplete);
  else
    onComplete(false);
}

void FakeBackend::Post(const BackendQuery& query, const Engine::Action<Engine::JsonValue>& onResponse) {
  Queries.push_back(query);
  Engine::JsonValue data;
  if (const auto handler = _handlers.find(query.JsonKey); IsReachable && handler != _handlers.end())
    data.Set(query.JsonKey, handler->second(query.Variables));
  if (Latency <= 0) return onResponse(data);
  Engine::RunTask([latency = Latency, data, onResponse]() -> Engine::Task<> {
    co_await Engine::RealSeconds(latency);
    onResponse(data);
  });
}
