/*
 * Connects to a host in this process if Http knows one for the address, and otherwise through
 * NetClient. Either way the server talks to a shared Connection, which carries its calls to the
 * main thread and raises the events of its owner there. A null _owner means that the WebSocket is
 * closed or destroyed, so work that was posted earlier raises nothing.
 */
#include "engine/net/WebSocket.h"

#include "engine/net/NetClient.h"
#include "engine/net/NetHost.h"

namespace Engine {

namespace {
constexpr int NormalClosure = 1000;
}

// The client's side of the connection, as the server sees it. It outlives the WebSocket when the server keeps it.
class WebSocket::Connection : public SocketPeer, public std::enable_shared_from_this<Connection> {
 public:
  explicit Connection(WebSocket& owner) : _owner(&owner) {}

  // From the server, by any thread.
  void Send(std::string text) override {
    PostToMain([self = shared_from_this(), text = std::move(text)] {
      if (self->_owner) self->_owner->Received.Raise(text);
    });
  }
  void Close(int code, const std::string& reason) override {
    PostToMain([self = shared_from_this(), code, reason] { self->End(code, reason); });
  }

  // The rest belongs to the main thread.
  void Open(std::shared_ptr<SocketPeer> server) {
    // The WebSocket was closed or destroyed while the connection was being made.
    if (!_owner) return server->Close(NormalClosure, "");
    _server = std::move(server);
    // Sent before Opened is raised, so that they precede whatever its handlers send.
    for (std::string& text : std::exchange(_unsent, {})) _server->Send(std::move(text));
    _owner->Opened.Raise();
  }
  void SendToServer(std::string text) {
    if (!_owner) return;
    _server ? _server->Send(std::move(text)) : _unsent.push_back(std::move(text));
  }
  void End(int code, const std::string& reason) {
    // Taken out first, so that Closed is raised only once, even if both sides close.
    WebSocket* const owner = std::exchange(_owner, nullptr);
    _server.reset();
    if (owner) owner->Closed.Raise(code, reason);
  }
  void CloseServer() {
    if (const auto server = std::exchange(_server, nullptr)) server->Close(NormalClosure, "");
  }
  void Leave() {
    _owner = nullptr;
    CloseServer();
  }

 private:
  WebSocket* _owner;
  std::shared_ptr<SocketPeer> _server;
  std::vector<std::string> _unsent;  // texts that were sent before the connection was open
};

WebSocket::WebSocket(HttpRequest request, const std::string& subprotocol)
    : _connection(std::make_shared<Connection>(*this)) {
  if (!subprotocol.empty()) request.Headers.push_back({"Sec-WebSocket-Protocol", subprotocol});
  const auto host = Http::Current().HostOf(request.Address);
  if (!host) {
    Loop::Of<NetClient>().Connect(std::move(request), _connection, [connection = _connection](auto server) {
      // Passed on because _owner and _server belong to the main thread, whichever thread brings
      // the answer.
      PostToMain([connection, server] { connection->Open(server); });
    });
    return;
  }
  PostToMain([connection = _connection, host, request = std::move(request)] {
    const auto server = host->Connect(request, connection);
    // Without a server, Closed is raised with code 0 and Opened never was.
    server ? connection->Open(server) : connection->End(0, "refused");
  });
}

WebSocket::~WebSocket() { _connection->Leave(); }

void WebSocket::Send(std::string text) { _connection->SendToServer(std::move(text)); }

void WebSocket::Close() {
  _connection->CloseServer();
  PostToMain([connection = _connection] { connection->End(NormalClosure, ""); });
}

}  // namespace Engine
