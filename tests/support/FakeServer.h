#pragma once
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/net/NetHost.h"

// A backend server inside the test's process. It has accounts and live connections, and answers GraphQL queries with
// prepared results.
class FakeServer : public Engine::NetHost, public std::enable_shared_from_this<FakeServer> {
 public:
  using Answers = std::function<void(Engine::HttpAnswer)>;

  void Answer(Engine::HttpRequest request, Answers answer) override {
    const std::string path = request.Address.substr(request.Address.find('/', 8));
    Requests.push_back(path);
    if (IsDown) return answer({.Failure = Failure});
    if (path == "/ping") return answer({.Status = 204});
    Engine::JsonValue body;
    std::string error;
    Engine::ParseJson(request.Body, body, error);
    if (path == "/sign-up") {
      const std::string user = "player-" + std::to_string(++SignUps);
      Passwords[user] = "secret of " + user + PasswordEnding;
      Engine::JsonValue result = SignIn(user);
      result.Set("user_id", user);
      return answer({201, ToText(result)});
    }
    if (path == "/sign-in") {
      const std::string user = *body["user_id"].AsText();
      const bool isKnown = Passwords.contains(user) && body["password"] == Passwords[user];
      return answer(isKnown ? Engine::HttpAnswer{200, ToText(SignIn(user))} : Engine::HttpAnswer{401});
    }
    User.clear();
    for (const Engine::HttpHeader& header : request.Headers)
      if (header.Name == "Authorization" && header.Value.starts_with("Bearer "))
        User = Tokens[header.Value.substr(7)];
      else if (header.Name == "Idempotency-Key")
        Keys.insert(header.Value);
    if (User.empty()) return answer({401});
    Queries.push_back(body);
    if (Respond) return Respond(body, answer);
    answer({200, NextAnswer});
  }

  std::shared_ptr<Engine::SocketPeer> Connect(const Engine::HttpRequest&,
                                              std::shared_ptr<Engine::SocketPeer> client) override {
    ++Connections;
    if (IsDown) return nullptr;
    Client = std::move(client);
    return std::make_shared<Peer>(*this);
  }
  void Push(const std::string& id, const std::string& data) {
    Client->Send(R"({"type": "next", "id": ")" + id + R"(", "payload": {"data": )" + data + "}}");
  }

  std::map<std::string, std::string> Passwords, Tokens;  // user -> password, token -> user; clear them to refuse all
  std::string PasswordEnding;                            // of new players
  std::string User;                                      // who has sent the query
  int SignUps = 0, Connections = 0;
  bool IsDown = false;                                            // no request is answered
  Engine::HttpFailure Failure = Engine::HttpFailure::NotReached;  // while it is down
  std::string NextAnswer = R"({"data": {}})";
  std::function<void(const Engine::JsonValue& query, const Answers&)> Respond;  // instead of NextAnswer
  std::vector<std::string> Requests;                                            // their paths
  std::vector<Engine::JsonValue> Queries;
  std::set<std::string> Keys;                  // of the queries
  std::shared_ptr<Engine::SocketPeer> Client;  // the last one that connected
  std::vector<std::string> Messages;           // received over WebSockets: type and id

 private:
  struct Peer : Engine::SocketPeer {
    explicit Peer(FakeServer& server) : Server(server.shared_from_this()) {}
    void Send(std::string text) override {
      Engine::JsonValue message;
      std::string error;
      Engine::ParseJson(text, message, error);
      const std::string type = *message["type"].AsText();
      Server->Messages.push_back(message["id"].IsText() ? type + " " + *message["id"].AsText() : type);
      if (type != "connection_init") return;
      if (Server->Tokens.contains(*message["payload"]["token"].AsText()))
        Server->Client->Send(R"({"type": "connection_ack"})");
      else
        Server->Client->Close(4401, "Unauthorized");
    }
    void Close(int, const std::string&) override { Server->Messages.push_back("closed"); }
    const std::shared_ptr<FakeServer> Server;
  };

  Engine::JsonValue SignIn(const std::string& user) {
    const std::string token = "token-" + std::to_string(++_lastToken);
    Tokens[token] = user;
    return Engine::JsonValue::Members{{"token", token}, {"expires_in", 3600}, {"password", Passwords[user]}};
  }

  int _lastToken = 0;
};
