#pragma once
#include "engine/net/Http.h"

namespace Engine {

// One end of an open WebSocket connection, as the other end sees it.
class SocketPeer {
 public:
  virtual ~SocketPeer() = default;
  // Both may be called by any thread. Nothing is delivered after Close.
  virtual void Send(std::string text) = 0;
  virtual void Close(int code, const std::string& reason) = 0;
};

// A server that answers HTTP requests and WebSocket connections. The same one can serve the game in its own process
// (Http::SetHost) and other games over a real port (NetListener).
class NetHost {
 public:
  virtual ~NetHost() = default;

  // `answer` is called exactly once, by any thread. Status 0 ends the connection without a response.
  virtual void Answer(HttpRequest request, std::function<void(HttpAnswer)> answer) = 0;
  // A client has connected. The host sends to `client` and gets the client's texts and end through the returned peer.
  // Null refuses the connection.
  virtual std::shared_ptr<SocketPeer> Connect(const HttpRequest& request, std::shared_ptr<SocketPeer> client) = 0;
};

}  // namespace Engine
