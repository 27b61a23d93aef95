#include "sdk/core/NetworkWatch.h"

#include "engine/frame/Time.h"
#include "sdk/core/MarketingSDK.h"

namespace {
constexpr double Interval = 2;     // seconds
constexpr int PingTimeout = 2000;  // ms
}  // namespace

NetworkWatch::NetworkWatch(Engine::Loop& loop)
    : Service(loop), _reachability(Engine::DeviceState::Current().network), _nextLook(Engine::Time::Real() + Interval) {
  loop.In(Engine::Phase::Application).Add(this, &NetworkWatch::Look);
  Validate();
}

void NetworkWatch::Look() {
  if (Engine::Time::Real() < _nextLook) return;
  _nextLook = Engine::Time::Real() + Interval;
  const Engine::Reachability old = std::exchange(_reachability, Engine::DeviceState::Current().network);
  Validate();
  if (old != _reachability) MarketingSDK::OnNetworkReachabilityChanged.Raise(old, _reachability);
}

void NetworkWatch::Validate() {
  if (_reachability == Engine::Reachability::None) return SetValidated(false);
  MarketingSDK::BackendServiceManager().Ping(PingTimeout, {this, &NetworkWatch::SetValidated});
}

void NetworkWatch::SetValidated(bool isAnswered) {
  const bool wasValidated = _isValidated;
  _isValidated = isAnswered && _reachability != Engine::Reachability::None;  // the answer may be older than the loss
  if (_isValidated && !wasValidated) OnValidated.Raise();
}
