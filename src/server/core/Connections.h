#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/net/NetHost.h"
#include "server/core/Operation.h"
#include "server/core/QueryField.h"

namespace Server {

class Backend;

// The WebSocket connections of players, which speak the protocol graphql-transport-ws.
class Connections {
 public:
  explicit Connections(Backend& backend) : _backend(backend) {}

  int Open(std::shared_ptr<Engine::SocketPeer> client);
  void Receive(int connection, const std::string& text);
  void Remove(int connection) { _all.erase(connection); }
  void CloseUnlessSignedIn(int connection);
  void CloseAll();

  void Deliver(const std::string& channel, const Engine::JsonValue& message);
  // The channels whose subscribers see simulated players act, each with one of its subscriptions. Call Tick for each
  // once a second.
  using Watched = std::map<std::string, std::pair<int, std::string>>;
  Watched WatchedChannels() const;
  void Tick(int connection, const std::string& subscription);
  bool HasSubscriptions() const;

 private:
  struct Listening {
    const Subscription* Source;
    QueryField Field;
    std::string Channel;
  };
  struct Connection {
    std::shared_ptr<Engine::SocketPeer> Client;
    std::string PlayerId;  // empty before connection_init
    std::map<std::string, Listening> Subscriptions;
  };

  void Handle(int id, Connection& connection, const Engine::JsonValue& message);
  void Subscribe(int id, Connection& connection, const std::string& name, const Engine::JsonValue& payload);
  void Close(int id, int code, const char* reason);
  void CloseOldest(const std::string& playerId);  // if the player has too many connections

  Backend& _backend;
  std::map<int, Connection> _all;
  int _lastId = 0;
};

}  // namespace Server
