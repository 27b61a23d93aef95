/*
 * Carries a query to the transport and its result back to the caller once, whether it is answered,
 * times out, is cancelled or the game quits. Send makes a PendingQuery, which a task holds until
 * the query has ended; then the response is read into a record and handed over. Transport, ping
 * and pause only store a response through Finish, and the task notices it. ReadResult and ReadData
 * fill the described record and return false after a failure.
 */
#include "sdk/backend/BackendServiceManager.h"

#include <memory>

#include "engine/device/Application.h"
#include "engine/frame/Time.h"
#include "engine/objects/BesideFrames.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/SDKLog.h"

namespace {

constexpr int QueryPingTimeoutInMilliseconds = 2000;
constexpr std::size_t LongText = 16 << 10;  // bytes; reading them takes about half a millisecond

// A query in flight. It owns the transport's callbacks, so a response that comes after its end is ignored.
class PendingQuery : public Engine::Tracked {
 public:
  using Read = std::function<std::shared_ptr<const void>(const BackendResponse&)>;
  using Done = std::function<void(const void*)>;

  // _callers has to take the caller's cancellation before the body replaces it in Query, which
  // works because Query is declared first. HasEnded then polls the caller's one, while the
  // transport gets the query's own.
  PendingQuery(BackendQuery query, Read read, Done done)
      : Query(std::move(query)), _callers(Query.Cancellation), _read(std::move(read)), _done(std::move(done)) {
    Query.Cancellation.emplace();  // stops the transport whenever the query ends
    Engine::Application::Current().Quitting.Add(this, &PendingQuery::OnQuitting);
    if (Query.IsCancelableWhenInBackground) MarketingSDK::OnApplicationPrePause.Add(this, &PendingQuery::OnPause);
  }
  ~PendingQuery() override { Query.Cancellation->Cancel(); }

  void SetTimeLimit(double seconds) { _deadline = Engine::Time::Real() + seconds; }
  void Finish(const BackendResponse& response) {
    // The first response stays. One that comes after the deadline is dropped too, so Respond
    // reports TimedOut.
    if (!HasEnded()) _response = std::make_shared<const BackendResponse>(response);
  }
  bool HasEnded() const { return _response || IsCancelled() || Engine::Time::Real() > _deadline; }
  // Parses a long text beside the frames, with its own copies of the reader and the shared
  // response. Shorter texts are left to Respond.
  Engine::Task<> ReadIfLong() {
    const std::string* text = _response ? _response->Data[Query.JsonKey].AsText() : nullptr;
    if (text && text->size() >= LongText)
      _result = co_await Engine::BesideFrames([read = _read, response = _response] { return read(*response); });
  }
  void Respond() {
    if (!HasEnded()) return;
    // Taken out before the call, so that a quit during ReadIfLong and the task's own Respond do
    // not both report.
    const Done done = std::exchange(_done, nullptr);
    if (!done) return;
    // A cancellation wins even over a result that has already been read.
    if (IsCancelled())
      _result = _read(BackendResponse::Failure(BackendResponse::Cancelled));
    else if (!_result)
      _result = _read(_response ? *_response : BackendResponse::Failure(BackendResponse::TimedOut));
    done(_result->get());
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
  const Read _read;
  Done _done;
  double _deadline = Engine::Time::Real();
  std::shared_ptr<const BackendResponse> _response;
  std::optional<std::shared_ptr<const void>> _result;
};

// Results may hold passwords, so the log tells where a value is wrong, but not the value.
void LogUnreadable(const std::string& error, const char* caller) {
  SDKLog::Error(Engine::Format("Invalid parsing. Exception : {0}", error.substr(0, error.find(", found "))), caller);
}

}  // namespace

void BackendServiceManager::Send(BackendQuery query, Read read, std::function<void(const void*)> done) {
  const auto owned = std::make_shared<PendingQuery>(std::move(query), std::move(read), std::move(done));
  PendingQuery* pending = owned.get();
  const auto post = [this, pending](bool isReachable) {
    if (pending->HasEnded()) return;
    if (!isReachable) return pending->Finish(BackendResponse::Failure(BackendResponse::ConnectionError));
    // The limit starts anew after the ping: with a Timeout of 8 seconds, a query with a ping test
    // may take 2 + 8 = 10 seconds.
    pending->SetTimeLimit(pending->Query.Timeout);
    Post(pending->Query, {pending, &PendingQuery::Finish});
  };
  pending->SetTimeLimit(QueryPingTimeoutInMilliseconds / 1000.0);
  if (pending->Query.UsePingTest)
    Ping(QueryPingTimeoutInMilliseconds, {pending, post});
  else
    post(true);

  // The task keeps the query alive. When it ends, the destructor cancels whatever the transport
  // still has under way.
  Engine::RunTask([owned]() -> Engine::Task<> {
    co_await Engine::Until([pending = owned.get()] { return pending->HasEnded(); });
    co_await owned->ReadIfLong();
    owned->Respond();
  });
}

// The reader copies the response and never returns null, so a failure also arrives as a response,
// with its error types.
void BackendServiceManager::SendQuery(const std::string& query, const Variables& variables, int timeout,
                                      const Engine::Action<BackendResponse>& onComplete) {
  Send(
      {{.Timeout = timeout}, {}, query, variables},
      [](const BackendResponse& response) { return std::make_shared<const BackendResponse>(response); },
      [onComplete](const void* response) { onComplete(*static_cast<const BackendResponse*>(response)); });
}

bool BackendServiceManager::ReadResult(const BackendResponse& response, const std::string& jsonKey,
                                       const Engine::ValueType& type, void* record) {
  const Engine::JsonValue& result = response.Data[jsonKey];
  // A failed request or an absent result is not a parsing error, so it is not logged.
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
