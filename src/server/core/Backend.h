#pragma once
#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "server/core/Connections.h"
#include "server/core/Faults.h"
#include "server/core/Operation.h"
#include "server/core/Request.h"

namespace Server {

// The game's backend: it answers one request after the other. It knows neither sockets nor threads; see Host.
class Backend {
 public:
  explicit Backend(const std::filesystem::path& folder);

  // Throws SlowWork when it needs the result of some; call it again with that.
  Reply Answer(const Request& request);
  // Does slow work itself.
  Reply AnswerAtOnce(Request& request);
  Reply Answer(const Engine::HttpRequest& request);
  // Call it before answers are sent: a client forgets what the backend has accepted. Returns false if the disk fails.
  bool Sync();

  Connections Live;
  Faults NextFaults;

  // Runs a debug command, such as "end level_race". An error is logged.
  void RunCommand(const std::string& line);

  // Runs the work on a call as one transaction, and delivers what it has published.
  void Run(Call& call, const std::function<void()>& work);
  Call NewCall(std::string playerId, Engine::JsonValue arguments);
  std::optional<std::string> PlayerOf(std::string_view token);
  std::optional<std::string> PlayerOf(const Engine::HttpRequest& request);

 private:
  Reply AnswerEndpoint(const Endpoint& endpoint, const Request& request);
  Reply AnswerQuery(const Request& request, std::string& operationName);
  void Remember(const std::string& id, const Engine::HttpAnswer& answer);

  Store _records;
  std::string _lastPlayer;  // debug commands act on this player
  // By player, key and content. The network may deliver a request twice, and the game may hear only the second answer.
  std::unordered_map<std::string, Engine::HttpAnswer> _lastAnswers;
  std::deque<std::pair<double, std::string>> _answerTimes;  // with the ids, oldest first
  std::size_t _answerBytes = 0;
};

}  // namespace Server
