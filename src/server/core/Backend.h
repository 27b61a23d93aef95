#pragma once
#include <deque>
#include <filesystem>
#include <functional>
#include <list>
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
  const Engine::HttpAnswer* FindAnswer(const std::string& playerId, const std::string& request) const;
  void Remember(const std::string& playerId, const std::string& request, const Engine::HttpAnswer& answer);

  Store _records;
  std::string _lastPlayer;  // debug commands act on this player
  // The network may deliver a request twice, and the game may hear only the second answer.
  struct KnownAnswer {
    std::string Request;  // its key and content
    Engine::HttpAnswer Answer;
    double Time;
  };
  struct LastAnswers {
    std::deque<KnownAnswer> All;  // oldest first
    std::size_t Bytes = 0;
    std::list<std::string>::iterator Place;  // in _answered
  };
  std::unordered_map<std::string, LastAnswers> _lastAnswers;  // by player
  std::list<std::string> _answered;                           // these players; who was answered last comes last
  std::size_t _answerBytes = 0;
};

}  // namespace Server
