#pragma once
#include <string>

#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"

// Counts the launches of the game and the player's sessions. A session begins at the start of the game and after a long
// pause; short pauses do not count in its length.
class SessionHelper : public Engine::Service {
 public:
  explicit SessionHelper(Engine::Loop& loop);
  static SessionHelper& Current() { return Engine::Loop::Of<SessionHelper>(); }

  int SessionIdRenewalIntervalInSeconds = 60;  // a longer pause ends the session
  std::string SessionId;                       // for the log
  Engine::Event<> OnNewSession;                // raised after a long pause

  int SessionCount() const;
  void SetSessionCount(int count);
  // Begins the count of a player who has no session yet, such as one who has just signed in on this device.
  void CountFirstSession();
  void IncrementSessionCount();
  void ResetSession();

  double SessionLength();  // in seconds; asking for it ends a pause
  void HandlePause(bool paused);

 private:
  Engine::DateTime _sessionStartTime, _pauseStartTime;
  bool _fromPaused = false;
  double _waitedAtPauseTime = 0;  // seconds of the short pauses
};
