#pragma once
#include <filesystem>

#include "engine/net/NetHost.h"

namespace Engine {

// Where a NetListener listens, and what it accepts.
struct NetListenerSettings {
  std::string Address = "127.0.0.1";  // the host part of an URL; "0.0.0.0" and "::" accept from other machines
  int Port = 0;                       // 0 takes any free one
  // PEM files, for https and wss. Both empty: plain http and ws.
  std::filesystem::path Certificate, Key;
  std::size_t LargestBody = 8 << 20;
  std::size_t LargestMessage = 1 << 20;  // that a WebSocket client may send
  double IdleTime = 60;  // seconds after which a silent connection is closed; a request or an answer takes no longer
  // Beyond them a new client takes the place of an idle one; see ConnectionList. Fewer if the process may not open as
  // many files.
  std::size_t MostConnections = 10'000;
  std::size_t MostBytes = 256 << 20;  // of all large requests and answers that are on their way
};

// Serves a NetHost over HTTP and WebSocket on a real port. It needs no Loop. All connections share one thread, on which
// it calls the host; the host may answer from any other.
class NetListener {
 public:
  // Throws when the address cannot be listened on or the certificate cannot be read.
  NetListener(std::shared_ptr<NetHost> host, NetListenerSettings settings = {});
  // Closes all connections. The host is not called any more.
  ~NetListener();

  int Port() const;
  std::string Address() const;  // such as "http://127.0.0.1:8470"

 private:
  class Server;
  std::unique_ptr<Server> _server;
};

}  // namespace Engine
