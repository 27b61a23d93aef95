#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/data/JsonValue.h"
#include "engine/frame/SteppedClock.h"
#include "engine/storage/Files.h"
#include "server/core/Backend.h"
#include "support/EngineTest.h"

// A fixture with an empty server and the players who sign up there. No game runs; see LiveServer for that.
class ServerTest : public EngineTest {
 protected:
  // A signed-in player, who sends the same texts as the game.
  class Player {
   public:
    explicit Player(ServerTest& test);

    // Returns the result; the text of a JSON result is parsed. After an error it returns null and sets ErrorType.
    // Signs in again when the token has expired.
    Engine::JsonValue Send(const std::string& query, Engine::JsonValue variables = {});
    // Opens a WebSocket connection and subscribes. The messages appear in Received.
    void Subscribe(const std::string& query, Engine::JsonValue variables = {});

    std::string Id, Password, Secret, Token;
    std::string ErrorType;  // of the last response
    std::vector<Engine::JsonValue> Received;

   private:
    void SignIn();

    ServerTest& _test;
  };

  // A day of the events' calendar, whose 14 days begin on a Monday.
  static constexpr Engine::DateTime CalendarDay(int day, std::chrono::hours time = {}) {
    return std::chrono::sys_days(std::chrono::year(2026) / 6 / 8) + std::chrono::days(day) + time;
  }

  Engine::HttpAnswer Post(const std::string& path, const Engine::JsonValue& body, const std::string& token = {});
  void Restart();  // as after a crash

  std::string ClientAddress;  // from which the requests come

  std::optional<Server::Backend> Backend{Engine::DataRoot() / "server"};
};
