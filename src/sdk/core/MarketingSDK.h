#pragma once
#include <string>
#include <vector>

#include "engine/base/Action.h"

// The connection to the maker's servers.
class BackendServiceManager {
 public:
  using UsernameAnswer = Engine::Action<bool, std::vector<std::string>, std::string>;  // success, errorTypes, userData

  virtual ~BackendServiceManager() = default;
  virtual std::string Region() const { return {}; }  // "us-east-1"
  virtual void SetUsername(const std::string& /*username*/, const UsernameAnswer& onComplete = {}) {
    onComplete(false, {}, {});
  }
};

class AppTrackingManager {
 public:
  std::string GenerateInviteLink(const std::string& /*source*/) { return {}; }
};

class TallymetricManager {
 public:
  void SetUsername(const std::string& /*username*/) {}
};

// Hands out the services of the maker. They are asked for at every use and never kept.
class MarketingSDK {
 public:
  static ::BackendServiceManager& BackendServiceManager() { return *_backend; }
  static ::AppTrackingManager& AppTracking() { return _appTracking; }
  static ::TallymetricManager& Tallymetric() { return _tallymetric; }

  static void UseBackend(::BackendServiceManager* backend) { _backend = backend ? backend : &_noBackend; }

 private:
  static inline ::BackendServiceManager _noBackend;
  static inline ::BackendServiceManager* _backend = &_noBackend;
  static inline ::AppTrackingManager _appTracking;
  static inline ::TallymetricManager _tallymetric;
};
