/*
 * Carries bytes over a TCP socket, either directly or through a TLS layer that is set on top of it
 * later. Read and Write pick the layer at each call, so callers use the same functions before and
 * after StartTls. Close does not wait for pending operations but makes them complete with an
 * error.
 */
#include "engine/net/NetStream.h"

#include <boost/asio/post.hpp>
#include <boost/asio/ssl.hpp>
#include <optional>

namespace Engine {

using boost::asio::ip::tcp;
namespace ssl = boost::asio::ssl;

// Lives on the heap because Tls holds a reference to Socket: moving a NetStream moves only the
// pointer, so the reference stays valid.
struct NetStream::Connection {
  tcp::socket Socket;
  std::optional<ssl::stream<tcp::socket&>> Tls;
};

NetStream::NetStream(tcp::socket socket) : _connection(new Connection{std::move(socket)}) {
  Error ignored;
  _connection->Socket.set_option(tcp::no_delay(true), ignored);
}

NetStream::~NetStream() = default;
NetStream::NetStream(NetStream&&) noexcept = default;
NetStream& NetStream::operator=(NetStream&&) noexcept = default;

void NetStream::StartTls(ssl::context& context, boost::beast::role_type role, const std::string& host,
                         std::function<void(Error)> done) {
  auto& tls = _connection->Tls.emplace(_connection->Socket, context);
  if (role == boost::beast::role_type::server) return tls.async_handshake(ssl::stream_base::server, std::move(done));
  // make_address fails for a name such as example.org, and only then is the host sent to the
  // server, as the TLS extension for it does not allow IP addresses.
  Error notAnAddress;
  boost::asio::ip::make_address(host, notAnAddress);
  if (notAnAddress) SSL_set_tlsext_host_name(tls.native_handle(), host.c_str());
  tls.set_verify_mode(ssl::verify_peer);
  tls.set_verify_callback(ssl::host_name_verification(host));
  tls.async_handshake(ssl::stream_base::client, std::move(done));
}

void NetStream::EndSending() {
  Error ignored;
  _connection->Socket.shutdown(tcp::socket::shutdown_send, ignored);
}

void NetStream::Close() {
  if (!_connection) return;  // another stream has taken it over
  Error ignored;
  _connection->Socket.shutdown(tcp::socket::shutdown_send, ignored);
  _connection->Socket.close(ignored);
}

NetStream::executor_type NetStream::get_executor() { return _connection->Socket.get_executor(); }

void NetStream::Read(boost::asio::mutable_buffer into, Transferred done) {
  if (_connection->Tls)
    _connection->Tls->async_read_some(into, std::move(done));
  else
    _connection->Socket.async_read_some(into, std::move(done));
}

void NetStream::Write(const FewBuffers<boost::asio::const_buffer>& from, Transferred done) {
  if (_connection->Tls)
    _connection->Tls->async_write_some(from, std::move(done));
  else
    _connection->Socket.async_write_some(from, std::move(done));
}

void NetStream::Post(std::function<void()> work) { boost::asio::post(get_executor(), std::move(work)); }

}  // namespace Engine
