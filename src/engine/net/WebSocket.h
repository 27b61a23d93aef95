#pragma once
#include "engine/net/Http.h"

namespace Engine {

// A WebSocket connection to a server. Its events are raised on the main thread, in order. Destroying it closes the
// connection without a further event.
class WebSocket : public Tracked {
 public:
  // `request` gives the ws or wss URL, the headers and the time limit for the connection.
  WebSocket(HttpRequest request, const std::string& subprotocol);
  ~WebSocket() override;

  void Send(std::string text);
  void Close();

  Event<> Opened;
  Event<std::string> Received;
  Event<int, std::string> Closed;  // the close code and its reason; 0 when the connection failed or was lost

 private:
  class Connection;
  std::shared_ptr<Connection> _connection;
};

}  // namespace Engine
