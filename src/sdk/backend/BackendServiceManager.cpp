#include "sdk/backend/BackendServiceManager.h"

#include <memory>

#include "engine/device/Application.h"
#include "engine/frame/Time.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/SDKLog.h"

namespace {

constexpr int QueryPingTimeoutInMilliseconds = 2000;

// A query in flight. It owns the transport's callbacks, so a response that comes after its end is ignored.
class PendingQuery : public Engine::Tracked {
 public:
  using OnResponse = std::function<void(const BackendResponse&)>;

  PendingQuery(BackendQuery query, OnResponse onResponse)
      : Query(std::move(query)), _callers(Query.Cancellation), _onResponse(std::move(onResponse)) {
    Query.Cancellation.emplace();  // stops the transport whenever the query ends
    Engine::Application::Current().Quitting.Add(this, &PendingQuery::OnQuitting);
    if (Query.IsCancelableWhenInBackground) MarketingSDK::OnApplicationPrePause.Add(this, &PendingQuery::OnPause);
  }
  ~PendingQuery() override { Query.Cancellation->Cancel(); }

  void SetTimeLimit(double seconds) { _deadline = Engine::Time::Real() + seconds; }
  void Finish(const BackendResponse& response) {
    if (!HasEnded()) _response = response;
  }
  bool HasEnded() const { return _response || IsCancelled() || Engine::Time::Real() > _deadline; }
  void Respond() {
    if (!HasEnded()) return;
    const OnResponse onResponse = std::exchange(_onResponse, nullptr);
    if (!onResponse) return;
    if (IsCancelled())
      onResponse(BackendResponse::Failure(BackendResponse::Cancelled));
    else
      onResponse(_response ? *_response : BackendResponse::Failure(BackendResponse::TimedOut));
  }

  BackendQuery Query;

 private:
  bool IsCancelled() const { return _callers && _callers->IsCancelled(); }
  void OnPause(bool isPaused) {
    if (isPaused) Finish(BackendResponse::Failure(BackendResponse::Cancelled));
  }
  void OnQuitting() {
    OnPause(true);
    Respond();
  }

  const std::optional<Engine::Cancellation> _callers;
  OnResponse _onResponse;
  double _deadline = Engine::Time::Real();
  std::optional<BackendResponse> _response;
};

// Results may hold passwords, so the log tells where a value is wrong, but not the value.
void LogUnreadable(const std::string& error, const char* caller) {
  SDKLog::Error(Engine::Format("Invalid parsing. Exception : {0}", error.substr(0, error.find(", found "))), caller);
}

}  // namespace

void BackendServiceManager::Send(BackendQuery query, std::function<void(const BackendResponse&)> onResponse) {
  const auto owned = std::make_shared<PendingQuery>(std::move(query), std::move(onResponse));
  PendingQuery* pending = owned.get();
  const auto post = [this, pending](bool isReachable) {
    if (pending->HasEnded()) return;
    if (!isReachable) return pending->Finish(BackendResponse::Failure(BackendResponse::ConnectionError));
    pending->SetTimeLimit(pending->Query.Timeout);
    Post(pending->Query, {pending, &PendingQuery::Finish});
  };
  pending->SetTimeLimit(QueryPingTimeoutInMilliseconds / 1000.0);
  if (pending->Query.UsePingTest)
    Ping(QueryPingTimeoutInMilliseconds, {pending, post});
  else
    post(true);

  Engine::RunTask([owned]() -> Engine::Task<> {
    co_await Engine::Until([pending = owned.get()] { return pending->HasEnded(); });
    owned->Respond();
  });
}

void BackendServiceManager::SendQuery(const std::string& query, const Variables& variables, int timeout,
                                      const Engine::Action<BackendResponse>& onComplete) {
  Send({{}, query, variables, false, timeout}, [onComplete](const BackendResponse& response) { onComplete(response); });
}

bool BackendServiceManager::ReadResult(const BackendResponse& response, const std::string& jsonKey,
                                       const Engine::ValueType& type, void* record) {
  const Engine::JsonValue& result = response.Data[jsonKey];
  if (!response.IsSuccess() || result.IsNull()) return false;
  std::string error = "the result is not a JSON text";
  if (result.IsText() && Engine::ReadText(type, record, *result.AsText(), error)) return true;
  LogUnreadable(error, "SendQueryForJson");
  return false;
}

bool BackendServiceManager::ReadData(const BackendResponse& response, const Engine::ValueType& type, void* record) {
  if (!response.IsSuccess()) return false;
  std::string error;
  if (Engine::ReadValue(type, record, response.Data, error)) return true;
  LogUnreadable(error, "SendAction");
  return false;
}
