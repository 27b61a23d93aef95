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
  void CloseAll();

  void Deliver(const std::string& channel, const Engine::JsonValue& message);
  // Lets simulated players act for those who are subscribed. Call it once a second.
  void Tick();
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

  Backend& _backend;
  std::map<int, Connection> _all;
  int _lastId = 0;
};

}  // namespace Server
