#pragma once
#include <algorithm>

// The pause before the next attempt to reach a server. It doubles from 1 to 30 seconds until an attempt succeeds.
class RetryPause {
 public:
  double Next() { return std::exchange(_seconds, std::min(_seconds * 2, 30.0)); }
  void Reset() { _seconds = 1; }

 private:
  double _seconds = 1;
};
