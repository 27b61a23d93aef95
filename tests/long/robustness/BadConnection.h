#pragma once
#include <functional>
#include <memory>
#include <string>

#include "support/LiveServer.h"

// What happens to the game's requests and to the answers on their way.
struct NetworkWeather {
  bool IsOffline = false;
  // Returns one of the faults in server/core/Faults.h for the next request of an operation, or an empty text.
  std::function<std::string(const std::string& operation)> Fault = [](const std::string&) { return std::string(); };
  // Changes the result of an operation, such as "levelRaceAction/join", or a live message, such as "teamMessageSent".
  std::function<void(const std::string& operation, Engine::JsonValue& result)> Change = [](const auto&, auto&) {};

  void Calm() {
    IsOffline = false;
    Fault = NetworkWeather().Fault;
  }
};

// The server that players have, behind a bad connection. Each new loop needs a new one, which also restarts the
// server.
class BadConnection {
 public:
  BadConnection(Engine::Loop& loop, std::shared_ptr<NetworkWeather> weather);

 private:
  LiveServer _server;
};
