#pragma once
#include "engine/device/DeviceState.h"

// Polls the network state. A connection counts as validated when the backend answers over it.
class NetworkWatch : public Engine::Service {
 public:
  explicit NetworkWatch(Engine::Loop& loop);

  Engine::Reachability Reachability() const { return _reachability; }
  bool IsValidated() const { return _isValidated; }
  Engine::Event<> OnValidated;  // raised each time a connection is validated

 private:
  void Poll();
  void Validate();
  void SetValidated(bool isAnswered);

  Engine::Reachability _reachability;
  bool _isValidated = false;
  double _nextPoll = 0;
};
