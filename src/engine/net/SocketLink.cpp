/*
 * Exchanges text messages over a WebSocket and passes what arrives to the near peer. After the
 * opening handshake of Accept or Connect, Open starts a chain of reads and a chain of writes, each
 * with one operation at a time; their handlers hold the link and so keep it alive. Other threads
 * reach it through a FarPeer, which posts to the network thread, so the link's state needs no
 * lock. End reports the end to near, unless Close was called on this side first.
 */
#include "engine/net/SocketLink.h"

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <boost/beast/websocket/stream.hpp>

#include "engine/base/Text.h"

namespace Engine {

namespace http = boost::beast::http;
namespace websocket = boost::beast::websocket;
using Error = boost::system::error_code;

namespace {
// Whoever does not read is given up when so much waits for him: some hundred messages.
constexpr std::size_t LargestQueue = 256 << 10;

// Sends to the other side of a link as long as it lives.
class FarPeer : public SocketPeer {
 public:
  FarPeer(std::shared_ptr<NetQueue> queue, std::weak_ptr<SocketLink> link)
      : _queue(std::move(queue)), _link(std::move(link)) {}
  void Send(std::string text) override {
    // The weak pointer lets a peer be kept after the connection has ended; its texts are then
    // dropped.
    _queue->Post([link = _link, text = std::move(text)]() mutable {
      if (const auto open = link.lock()) open->Send(std::move(text));
    });
  }
  void Close(int code, const std::string& reason) override {
    _queue->Post([link = _link, code, reason] {
      if (const auto open = link.lock()) open->Close(code, reason);
    });
  }

 private:
  const std::shared_ptr<NetQueue> _queue;
  const std::weak_ptr<SocketLink> _link;
};
}  // namespace

struct SocketLink::Stream : websocket::stream<NetStream, false> {
  using stream::stream;
  boost::beast::flat_buffer Incoming;
  websocket::response_type Response;  // to a client's handshake
  websocket::close_reason Reason;
};

SocketLink::SocketLink(NetStream stream, std::shared_ptr<NetQueue> queue, std::size_t largestMessage, double idleTime)
    : _queue(std::move(queue)), _stream(std::make_unique<Stream>(std::move(stream))) {
  const std::chrono::milliseconds idle(static_cast<int>(idleTime * 1000));
  // The first limit is for the handshake, the second for silence; true sends pings, so that a
  // quiet but living connection stays open.
  _stream->set_option(websocket::stream_base::timeout{idle, idle, true});
  _stream->read_message_max(largestMessage);
  _stream->text(true);
}

// Reports the end if the link is destroyed together with its handlers, as when the context goes.
SocketLink::~SocketLink() { End(0, ""); }

std::shared_ptr<SocketPeer> SocketLink::OtherSide() { return std::make_shared<FarPeer>(_queue, weak_from_this()); }

NetStream SocketLink::TakeStream() { return std::move(_stream->next_layer()); }

void SocketLink::Accept(const Request& request, std::shared_ptr<SocketPeer> near,
                        std::unique_ptr<ConnectionList::Entry> entry) {
  _near = std::move(near);
  _entry = std::move(entry);
  // A strong pointer would make a cycle, as the link owns the entry.
  _entry->Close = [link = weak_from_this()] {
    if (const auto open = link.lock()) open->End(0, "too many connections");
  };
  const std::string_view offered = request[http::field::sec_websocket_protocol];
  // Of several offered subprotocols the first is taken: "chat, news" is answered with "chat".
  _stream->set_option(websocket::stream_base::decorator(
      [protocol = std::string(Trim(Split(offered, ',').front()))](websocket::response_type& response) {
        if (!protocol.empty()) response.set(http::field::sec_websocket_protocol, protocol);
      }));
  _stream->async_accept(request, [self = shared_from_this()](Error error) {
    if (error) return self->End(0, error.message());
    self->Open();
  });
}

void SocketLink::Connect(const HttpRequest& request, const NetAddress& address,
                         std::chrono::steady_clock::duration timeout, std::shared_ptr<SocketPeer> near,
                         std::function<void(std::shared_ptr<SocketPeer>)> opened) {
  _near = std::move(near);
  websocket::stream_base::timeout limits;
  _stream->get_option(limits);
  limits.handshake_timeout = timeout;
  _stream->set_option(limits);
  _stream->set_option(websocket::stream_base::decorator([headers = request.Headers](websocket::request_type& sent) {
    for (const HttpHeader& header : headers) sent.set(header.Name, header.Value);
  }));
  const auto offered = std::find_if(request.Headers.begin(), request.Headers.end(), [](const HttpHeader& header) {
    return boost::beast::iequals(header.Name, "Sec-WebSocket-Protocol");
  });
  const std::string protocol = offered == request.Headers.end() ? "" : offered->Value;
  _stream->async_handshake(_stream->Response, address.HostAndPort(), address.Target,
                           [self = shared_from_this(), protocol, opened = std::move(opened)](Error error) {
                             if (error) return self->End(0, error.message());
                             // An absent field reads as empty, so this also passes when no
                             // subprotocol was offered and none was answered.
                             if (self->_stream->Response[http::field::sec_websocket_protocol] != protocol)
                               return self->End(0, "the server does not speak " + protocol);
                             // Comes before the first read, so that the caller has the peer before
                             // near gets a text.
                             opened(self->OtherSide());
                             self->Open();
                           });
}

void SocketLink::Open() {
  _isOpen = true;
  ReadNext();
  WriteNext();
}

void SocketLink::Send(std::string text) {
  if (_isClosing) return;
  text.shrink_to_fit();  // a text that was put together may take twice its size
  // The string object counts too, so that even empty texts reach the limit.
  _outgoingBytes += text.size() + sizeof text;
  if (_outgoingBytes > LargestQueue) return End(0, "the other side does not read");
  _outgoing.push_back(std::move(text));
  if (_entry) _entry->Hold(_outgoingBytes);
  WriteNext();
}

void SocketLink::Close(int code, const std::string& reason) {
  // Texts queued before still go out: WriteNext sends the close frame only once the queue is
  // empty. Dropping near means that it is not told of an end that this side asked for.
  if (std::exchange(_isClosing, true)) return;
  _near.reset();
  // A control frame carries 125 bytes, of which the code takes 2.
  _stream->Reason = {static_cast<websocket::close_code>(code), reason.substr(0, 123)};  // all that a frame can hold
  WriteNext();
}

void SocketLink::ReadNext() {
  _stream->async_read(_stream->Incoming, [self = shared_from_this()](Error error, std::size_t) {
    const websocket::close_reason& reason = self->_stream->reason();
    // 1005 stands for a close frame without a code.
    if (error == websocket::error::closed)
      return self->End(reason.code == websocket::close_code::none ? 1005 : reason.code, reason.reason.c_str());
    if (error) return self->End(0, error.message());
    if (self->_entry) self->_entry->Use();
    const auto text = self->_stream->Incoming.cdata();
    if (const auto near = self->_near) near->Send({static_cast<const char*>(text.data()), text.size()});
    self->_stream->Incoming.clear();
    self->ReadNext();
  });
}

void SocketLink::WriteNext() {
  if (!_isOpen || _isWriting) return;
  if (_outgoing.empty() && !_isClosing) return;
  _isWriting = true;
  // _isWriting stays true from here on, so nothing can follow the close frame. The pending read
  // then ends the connection.
  if (_outgoing.empty()) return _stream->async_close(_stream->Reason, [self = shared_from_this()](Error) {});
  // The buffer points into the front text, which must stay until the handler runs; push_back on a
  // deque does not move it.
  _stream->async_write(boost::asio::buffer(_outgoing.front()), [self = shared_from_this()](Error error, std::size_t) {
    self->_isWriting = false;
    if (error) return;  // the pending read ends the connection
    self->_outgoingBytes -= self->_outgoing.front().size() + sizeof(std::string);
    self->_outgoing.pop_front();
    if (self->_entry) self->_entry->Hold(self->_outgoingBytes);
    self->WriteNext();
  });
}

void SocketLink::End(int code, const std::string& reason) {
  _isClosing = true;
  // Makes the pending operations fail, whose handlers then let go of the link.
  _stream->next_layer().Close();
  if (const auto near = std::exchange(_near, nullptr)) near->Close(code, reason);
}

}  // namespace Engine
