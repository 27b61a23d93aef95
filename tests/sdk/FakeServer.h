/*
 * Plays the backend for tests by answering HTTP requests and WebSocket messages in memory. Signing
 * up or in issues a token, which later queries and the socket's first message must present. A
 * query is then recorded and answered by Respond if it is set, otherwise with NextAnswer. Tests
 * steer the server through its public fields and read there what it received.
 */
#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/net/NetHost.h"

// A backend server inside the test's process. It has one account and answers GraphQL queries with prepared results.
class FakeServer : public Engine::NetHost, public std::enable_shared_from_this<FakeServer> {
 public:
  using Answers = std::function<void(Engine::HttpAnswer)>;

  // The server has to be owned by a shared_ptr, because Connect hands out peers that call
  // shared_from_this.
  static std::shared_ptr<FakeServer> Start(const std::string& address) {
    const auto server = std::make_shared<FakeServer>();
    Engine::Http::Current().SetHost(address, server);
    return server;
  }

  void Answer(Engine::HttpRequest request, Answers answer) override {
    const std::string path = request.Address.substr(request.Address.find('/', 8));
    // Recorded before the check of IsDown, so attempts made without a network are counted too.
    Requests.push_back(path);
    if (IsDown) return answer({});
    if (path == "/ping") return answer({.Status = 204});
    Engine::JsonValue body;
    std::string error;
    Engine::ParseJson(request.Body, body, error);
    if (path == "/sign-up") {
      // A further sign-up replaces the account, so "player-1" is unknown once "player-2" exists.
      UserId = "player-" + std::to_string(++SignUps);
      return answer({201, ToText(SignedIn(true))});
    }
    if (path == "/sign-in") {
      const bool isKnown = body["user_id"] == UserId && body["password"] == Password;
      return answer(isKnown ? Engine::HttpAnswer{200, ToText(SignedIn(false))} : Engine::HttpAnswer{401});
    }
    bool isAuthorized = false;
    // Only the newest token is accepted, since each sign-in overwrites Token.
    for (const Engine::HttpHeader& header : request.Headers)
      isAuthorized |= header.Name == "Authorization" && header.Value == "Bearer " + Token;
    if (!isAuthorized) return answer({401});
    Queries.push_back(body);
    // Respond may keep the answer function and call it later, which lets a test delay an answer.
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
  // Needs a connected client. The data is inserted as it is and must be valid JSON.
  void Push(const std::string& id, const std::string& data) {
    Client->Send(R"({"type": "next", "id": ")" + id + R"(", "payload": {"data": )" + data + "}}");
  }

  std::string UserId, Password = "secret", Token;
  int SignUps = 0, Connections = 0;
  bool IsDown = false;  // no request is answered
  std::string NextAnswer = R"({"data": {}})";
  std::function<void(const Engine::JsonValue& query, const Answers&)> Respond;  // instead of NextAnswer
  std::vector<std::string> Requests;                                            // their paths
  std::vector<Engine::JsonValue> Queries;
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
      // Other messages are only recorded; the test reacts to them itself, for instance with Push.
      if (type != "connection_init") return;
      if (message["payload"]["token"] == Server->Token)
        Server->Client->Send(R"({"type": "connection_ack"})");
      else
        Server->Client->Close(4401, "Unauthorized");
    }
    void Close(int, const std::string&) override { Server->Messages.push_back("closed"); }
    const std::shared_ptr<FakeServer> Server;
  };

  Engine::JsonValue SignedIn(bool isNew) {
    Token = "token-" + std::to_string(++_lastToken);
    Engine::JsonValue result = Engine::JsonValue::Members{{"token", Token}, {"expires_in", 3600}};
    // The password and id are handed out at sign-up only, so the game has to remember them to sign
    // in.
    if (isNew) result.Set("user_id", UserId), result.Set("password", Password);
    return result;
  }

  int _lastToken = 0;
};
