/*
 * Opens a client's WebSocket connection step by step: Start checks the address and sets the time
 * limit, a separate thread looks up the name, and the network thread then connects, adds TLS if
 * the address needs it and passes the stream to a SocketLink. A set _near marks the attempt as
 * undecided. Fail and ShakeHands take it out, and ConnectTo, its handlers and ShakeHands stop when
 * they find it empty, so a failure is reported at most once.
 */
#include "engine/net/SocketDial.h"

#include <boost/asio/ssl/context.hpp>

#include "engine/net/SocketLink.h"

namespace Engine {

namespace asio = boost::asio;

namespace {
constexpr double IdleTime = 60;  // seconds; the server is asked for a sign of life after half of them
}

SocketDial::SocketDial(NetThread& thread, HttpRequest request, std::shared_ptr<const NetTrust> trust,
                       std::shared_ptr<SocketPeer> near, Opened opened)
    : _queue(thread.Queue()),
      _request(std::move(request)),
      _trust(std::move(trust)),
      _opened(std::move(opened)),
      _near(std::move(near)),
      _timer(thread.Context()) {}

void SocketDial::Start() {
  const std::optional<NetAddress> address = NetAddress::Of(_request.Address);
  if (!address || !_trust->Allows(*address)) return Fail("the address needs wss");
  _address = *address;
  _timer.expires_after(std::chrono::milliseconds(static_cast<int>(_request.Timeout * 1000)));
  // The pending wait holds the dial, while the look-up has only a weak pointer. When the time is
  // up the dial can go, and a late result finds nothing.
  _timer.async_wait([self = shared_from_this()](Error error) {
    if (!error) self->Fail("no answer in time");
  });
  LookUp();
}

// On a thread of its own, because a name look-up can take long and cannot be stopped, not even when the game quits.
void SocketDial::LookUp() {
  std::thread([queue = _queue, dial = weak_from_this(), host = _address.Host, port = std::to_string(_address.Port)] {
    asio::io_context context;
    Error error;
    std::vector<Tcp::endpoint> found;
    for (const auto& entry : Tcp::resolver(context).resolve(host, port, error)) found.push_back(entry);
    queue->Post([dial, found] {
      if (const auto self = dial.lock()) self->ConnectTo(found);
    });
  }).detach();
}

void SocketDial::ConnectTo(std::vector<Tcp::endpoint> found) {
  if (!_address.IsEncrypted) std::erase_if(found, [](const auto& endpoint) { return !IsPrivate(endpoint.address()); });
  if (!_near) return;
  if (found.empty()) return Fail("the server has no address");
  // All at once: where a network silently drops IPv6, trying one after the other would use up the time limit.
  _connecting = found.size();
  for (const Tcp::endpoint& endpoint : found) {
    const auto socket = std::make_shared<Tcp::socket>(_timer.get_executor());
    socket->async_connect(endpoint, [self = shared_from_this(), socket](Error error) {
      --self->_connecting;
      // Another socket has won or the attempt has failed; this one closes when its handler is
      // gone.
      if (!self->_near || self->_stream) return;
      if (!error) return self->Use(std::move(*socket));
      if (self->_connecting == 0) self->Fail(error.message());
    });
  }
}

void SocketDial::Use(Tcp::socket socket) {
  _stream.emplace(std::move(socket));
  _address.IsEncrypted ? StartTls() : ShakeHands();
}

void SocketDial::StartTls() {
  // May go out of scope during the handshake, as the TLS stream keeps the underlying SSL_CTX
  // alive.
  asio::ssl::context tls(asio::ssl::context::tls_client);
  SSL_CTX_set_min_proto_version(tls.native_handle(), TLS1_2_VERSION);
  tls.set_default_verify_paths();
  _trust->AddAuthoritiesTo(tls.native_handle());
  _stream->StartTls(tls, boost::beast::role_type::client, _address.Host, [self = shared_from_this()](Error error) {
    error ? self->Fail(error.message()) : self->ShakeHands();
  });
}

void SocketDial::ShakeHands() {
  if (!_near) return;
  // What the earlier steps have used is taken off: with a timeout of 10 seconds and 3 gone, 7 are
  // left for the handshake.
  const auto left = _timer.expiry() - std::chrono::steady_clock::now();
  _timer.cancel();
  const auto link = std::make_shared<SocketLink>(std::move(*_stream), _queue, _request.LargestAnswer, IdleTime);
  link->Connect(_request, _address, left, std::exchange(_near, nullptr), _opened);
}

void SocketDial::Fail(const std::string& reason) {
  _timer.cancel();
  if (_stream) _stream->Close();
  if (const auto near = std::exchange(_near, nullptr)) near->Close(0, reason);
}

}  // namespace Engine
