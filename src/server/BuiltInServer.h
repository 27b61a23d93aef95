#pragma once
#include "engine/frame/Loop.h"
#include "engine/net/NetHost.h"

// The server inside the game, which answers at its address while this service exists. Its state lies in the player's
// data folder.
class BuiltInServer : public Engine::Service {
 public:
  static constexpr const char* Address = "http://knotwell.local";
  static constexpr const char* Region = "local";

  explicit BuiltInServer(Engine::Loop& loop);
  ~BuiltInServer() override;
};
