#pragma once
#include "engine/device/DeviceState.h"

// Looks at the network from time to time. A connection is validated when the backend answers over it.
class NetworkWatch : public Engine::Service {
 public:
  explicit NetworkWatch(Engine::Loop& loop);

  Engine::Reachability Reachability() const { return _reachability; }
  bool IsValidated() const { return _isValidated; }
  Engine::Event<> OnValidated;  // each time a connection comes

 private:
  void Look();
  void Validate();
  void SetValidated(bool isAnswered);

  Engine::Reachability _reachability;
  bool _isValidated = false;
  double _nextLook = 0;
};
