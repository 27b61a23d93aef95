#pragma once
#include "app/game/ChooseServer.h"
#include "engine/frame/Loop.h"
#include "sdk/backend/BackendServers.h"

// Gives a game test the server that players have. Without it the game of a test is offline. Create it before the game
// begins, and anew for each new loop:
//
//   LiveServer server(*World);
//   ASSERT_TRUE(Begin());
class LiveServer {
 public:
  explicit LiveServer(Engine::Loop& loop) { ChooseServer(loop, ""); }
  ~LiveServer() { BackendServers::Chosen.reset(); }
  LiveServer(const LiveServer&) = delete;
  LiveServer& operator=(const LiveServer&) = delete;
};
