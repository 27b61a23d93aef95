#include "engine/net/WebSocket.h"

#include "engine/net/NetHost.h"

namespace Engine {

// STAND-IN: only servers inside this process can be reached.
class WebSocket::Connection : public SocketPeer, public std::enable_shared_from_this<Connection> {
 public:
  explicit Connection(WebSocket* socket) : _socket(socket) {}

  void Open(const HttpRequest& request) {
    std::string address = request.Address;
    if (address.starts_with("ws")) address.replace(0, 2, "http");
    if (const auto host = Http::Current().HostOf(address)) _server = host->Connect(request, shared_from_this());
    Post([](WebSocket& socket, bool isOpen) { isOpen ? socket.Opened.Raise() : socket.Closed.Raise(0, ""); });
  }
  void Send(std::string text) override {
    Post([text = std::move(text)](WebSocket& socket, bool) { socket.Received.Raise(text); });
  }
  void Close(int code, const std::string& reason) override {
    Post([code, reason](WebSocket& socket, bool) { socket.Closed.Raise(code, reason); });
  }
  std::shared_ptr<SocketPeer> Server() const { return _server; }
  void Detach() {
    _socket = nullptr;
    if (_server) _server->Close(1000, "");
  }

 private:
  void Post(std::function<void(WebSocket&, bool)> work) {
    PostToMain([self = shared_from_this(), work = std::move(work)] {
      if (self->_socket) work(*self->_socket, self->_server != nullptr);
    });
  }

  WebSocket* _socket;
  std::shared_ptr<SocketPeer> _server;
};

WebSocket::WebSocket(HttpRequest request, const std::string&) : _connection(std::make_shared<Connection>(this)) {
  _connection->Open(request);
}

WebSocket::~WebSocket() { _connection->Detach(); }

void WebSocket::Send(std::string text) {
  if (_connection->Server()) _connection->Server()->Send(std::move(text));
}

void WebSocket::Close() {
  if (_connection->Server()) _connection->Server()->Close(1000, "");
}

}  // namespace Engine
