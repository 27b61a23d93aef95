#include "analytics/service/client/StreamClient.h"

#include <algorithm>
#include <cmath>

#include "analytics/service/TallymetricSettings.h"
#include "analytics/service/client/ServiceAddress.h"
#include "engine/base/Random.h"
#include "engine/net/HttpTask.h"
#include "sdk/backend/BackendServers.h"

namespace Brivanta::Tallymetric::Client {

namespace {

constexpr double RequestTimeout = 30;  // seconds
constexpr int MaxRetryCount = 3;
constexpr double FirstPause = 0.5, LongestPause = 20;  // seconds
constexpr auto RenewalMargin = std::chrono::minutes(5);

bool Names(const Engine::HttpAnswer& answer, std::string_view error) {
  return !answer.IsSuccess() && answer.Body.find(error) != std::string::npos;
}

bool IsThrottled(const Engine::HttpAnswer& answer) {
  return answer.Status == 429 || Names(answer, "Throttl") || Names(answer, "ProvisionedThroughputExceeded");
}

bool HasOldCredentials(const Engine::HttpAnswer& answer) {
  return answer.Status == 403 || Names(answer, "ExpiredToken");
}

std::string ReasonOf(const Engine::HttpAnswer& answer) {
  if (answer.Status == 0) return "there was no answer";
  return Engine::Format("status {0}: {1}", answer.Status, answer.Body.substr(0, 200));
}

}  // namespace

Engine::Task<Engine::JsonValue> StreamClient::Call(std::string operation, Engine::JsonValue body) {
  const std::string address =
      ServiceAddress(TallymetricSettings::Current().streamAddress, "/analytics/stream", _region.region);
  co_return co_await Post(address, "Kinesis_20131202." + operation, std::move(body), true);
}

Engine::Task<Engine::JsonValue> StreamClient::Post(std::string address, std::string target, Engine::JsonValue body,
                                                   bool isSigned) {
  for (int retries = 0;; ++retries) {
    if (_pause > 0) co_await Engine::RealSeconds(_pause);
    Engine::HttpRequest request{.Method = "POST",
                                .Address = address,
                                .Headers = {{"Content-Type", "application/x-amz-json-1.1"}, {"X-Amz-Target", target}},
                                .Body = ToText(body),
                                .Timeout = RequestTimeout};
    if (isSigned) request.Signature = co_await GetCredentials();
    const Engine::HttpAnswer answer = co_await Engine::FetchHttp(std::move(request));
    if (answer.IsSuccess()) {
      _pause = _pause > FirstPause ? _pause / 2 : 0;
      Engine::JsonValue result;
      if (std::string error; !ParseJson(answer.Body, result, error)) throw std::runtime_error(error);
      co_return result;
    }
    if (IsThrottled(answer)) _pause = std::clamp(_pause * 2, FirstPause, LongestPause);
    if (isSigned && HasOldCredentials(answer)) _credentialsEnd = {};
    const bool canSucceedLater =
        answer.Status == 0 || answer.Status >= 500 || IsThrottled(answer) || (isSigned && HasOldCredentials(answer));
    if (!canSucceedLater || retries == MaxRetryCount) throw std::runtime_error(ReasonOf(answer));
    if (answer.Status == 0) address = BackendServers::Elsewhere(address);
    co_await Engine::RealSeconds(Engine::VisualRandom().Unit() * std::min(std::exp2(retries), LongestPause));
  }
}

Engine::Task<Engine::HttpSignature> StreamClient::GetCredentials() {
  if (Engine::Time::Utc() + RenewalMargin < _credentialsEnd) co_return _credentials;
  const std::string address =
      ServiceAddress(TallymetricSettings::Current().identityAddress, "/analytics/identity", _region.region);
  const std::string service = "AWSCognitoIdentityService.";
  std::string identityId = std::exchange(_identityId, {});  // kept only while the service accepts it
  if (identityId.empty()) {
    const Engine::JsonValue identity = co_await Post(
        address, service + "GetId", Engine::JsonValue::Members{{"IdentityPoolId", _region.poolId}}, false);
    const std::string* id = identity["IdentityId"].AsText();
    if (!id) throw std::runtime_error("the identity has no id");
    identityId = *id;
  }
  const Engine::JsonValue answer = co_await Post(address, service + "GetCredentialsForIdentity",
                                                 Engine::JsonValue::Members{{"IdentityId", identityId}}, false);
  const Engine::JsonValue& credentials = answer["Credentials"];
  const auto textOf = [&credentials](const char* name) {
    const std::string* text = credentials[name].AsText();
    if (!text) throw std::runtime_error(Engine::Format("the credentials have no {0}", name));
    return *text;
  };
  _credentials = {.Region = _region.region,
                  .Service = "kinesis",
                  .KeyId = textOf("AccessKeyId"),
                  .Secret = textOf("SecretKey"),
                  .Token = textOf("SessionToken")};
  const Engine::JsonValue& end = credentials["Expiration"];
  const double seconds = end.AsWhole() ? static_cast<double>(*end.AsWhole()) : end.AsReal() ? *end.AsReal() : 0;
  constexpr double latest = 1e11;  // the calendar ends later
  _credentialsEnd = Engine::DateTime(std::chrono::seconds(std::llround(std::clamp(seconds, 0.0, latest))));
  _identityId = identityId;
  co_return _credentials;
}

}  // namespace Brivanta::Tallymetric::Client
