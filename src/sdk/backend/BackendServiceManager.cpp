#include "sdk/backend/BackendServiceManager.h"

#include <memory>

#include "engine/frame/Time.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/SDKLog.h"

namespace {

constexpr int QueryPingTimeoutInMilliseconds = 2000;

// A query in flight. It owns the transport's callbacks, so a response that comes after its end is ignored.
class PendingQuery : public Engine::Tracked {
 public:
  explicit PendingQuery(BackendQuery query) : Query(std::move(query)) {
    if (Query.IsCancelableWhenInBackground) MarketingSDK::OnApplicationPrePause.Add(this, &PendingQuery::OnPause);
  }
  ~PendingQuery() override { MarketingSDK::OnApplicationPrePause.Remove({this, &PendingQuery::OnPause}); }

  void SetTimeLimit(double seconds) { _deadline = Engine::Time::Real() + seconds; }
  void Finish(const Engine::JsonValue& data) {
    if (!HasEnded()) _data = data;
  }
  bool HasEnded() const { return _data || IsCancelled() || Engine::Time::Real() > _deadline; }
  Engine::JsonValue Result() const { return _data && !IsCancelled() ? (*_data)[Query.JsonKey] : Engine::JsonValue(); }

  const BackendQuery Query;

 private:
  bool IsCancelled() const { return Query.Cancellation && Query.Cancellation->IsCancelled(); }
  void OnPause(bool isPaused) {
    if (isPaused) Finish({});
  }

  double _deadline = Engine::Time::Real();
  std::optional<Engine::JsonValue> _data;
};

}  // namespace

void BackendServiceManager::Send(BackendQuery query, std::function<void(const Engine::JsonValue&)> onResult) {
  const auto owned = std::make_shared<PendingQuery>(std::move(query));
  PendingQuery* pending = owned.get();
  const auto post = [this, pending](bool isReachable) {
    if (!isReachable || pending->HasEnded()) return pending->Finish({});
    pending->SetTimeLimit(pending->Query.Timeout);
    Post(pending->Query, {pending, &PendingQuery::Finish});
  };
  pending->SetTimeLimit(QueryPingTimeoutInMilliseconds / 1000.0);
  if (pending->Query.UsePingTest)
    Ping(QueryPingTimeoutInMilliseconds, {pending, post});
  else
    post(true);

  Engine::RunTask([owned, pending, onResult = std::move(onResult)]() -> Engine::Task<> {
    co_await Engine::Until([pending] { return pending->HasEnded(); });
    onResult(owned->Result());
  });
}

bool BackendServiceManager::ReadResult(const Engine::JsonValue& result, const Engine::ValueType& type, void* record) {
  if (result.IsNull()) return false;
  std::string error = "the result is not a JSON text";
  if (result.IsText() && Engine::ReadText(type, record, *result.AsText(), error)) return true;
  SDKLog::Error(Engine::Format("Invalid parsing. Exception : {0}", error), "SendQueryForJson");
  return false;
}
