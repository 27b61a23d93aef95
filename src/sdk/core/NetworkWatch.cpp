/*
 * Keeps the last known network state and whether the backend answers over it. Every Interval
 * seconds Poll reads the state anew and Validate pings the backend, whose answer reaches
 * SetValidated. Without a network no ping is sent.
 */
#include "sdk/core/NetworkWatch.h"

#include "engine/frame/Time.h"
#include "sdk/core/MarketingSDK.h"

namespace {
constexpr double Interval = 2;     // seconds
constexpr int PingTimeout = 2000;  // ms
}  // namespace

NetworkWatch::NetworkWatch(Engine::Loop& loop)
    : Service(loop), _reachability(Engine::DeviceState::Current().network), _nextPoll(Engine::Time::Real() + Interval) {
  loop.In(Engine::Phase::Application).Add(this, &NetworkWatch::Poll);
  Validate();
}

void NetworkWatch::Poll() {
  if (Engine::Time::Real() < _nextPoll) return;
  _nextPoll = Engine::Time::Real() + Interval;
  const Engine::Reachability old = std::exchange(_reachability, Engine::DeviceState::Current().network);
  Validate();
  // With no network, Validate has already cleared _isValidated, so listeners do not see the old
  // validation.
  if (old != _reachability) MarketingSDK::OnNetworkReachabilityChanged.Raise(old, _reachability);
}

void NetworkWatch::Validate() {
  if (_reachability == Engine::Reachability::None) return SetValidated(false);
  MarketingSDK::BackendServiceManager().Ping(PingTimeout, {this, &NetworkWatch::SetValidated});
}

void NetworkWatch::SetValidated(bool isAnswered) {
  const bool wasValidated = _isValidated;
  _isValidated = isAnswered && _reachability != Engine::Reachability::None;  // the network may have gone since the ping
  // Only a change from false to true raises it: answers true, true, false, true raise it twice.
  if (_isValidated && !wasValidated) OnValidated.Raise();
}
