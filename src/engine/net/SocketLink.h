#pragma once
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

#include "engine/net/ConnectionList.h"
#include "engine/net/NetAddress.h"
#include "engine/net/NetHost.h"
#include "engine/net/NetStream.h"
#include "engine/net/NetThread.h"

namespace Engine {

// A WebSocket connection over a NetStream, on the client's or the server's side. It belongs to the network thread and
// lives until the connection ends.
class SocketLink : public std::enable_shared_from_this<SocketLink> {
 public:
  using Request = boost::beast::http::request<boost::beast::http::string_body>;

  SocketLink(NetStream stream, std::shared_ptr<NetQueue> queue, std::size_t largestMessage, double idleTime);
  ~SocketLink();

  // What sends to the other side. Any thread may use and keep it.
  std::shared_ptr<SocketPeer> OtherSide();

  // Gives the stream back, to refuse the connection.
  NetStream TakeStream();
  // Completes the opening handshake. After that `near` gets the texts of the other side, and at last its end.
  void Accept(const Request& request, std::shared_ptr<SocketPeer> near, std::unique_ptr<ConnectionList::Entry> entry);
  void Connect(const HttpRequest& request, const NetAddress& address, std::chrono::steady_clock::duration timeout,
               std::shared_ptr<SocketPeer> near, std::function<void(std::shared_ptr<SocketPeer>)> opened);

  void Send(std::string text);
  void Close(int code, const std::string& reason);

 private:
  struct Stream;

  void Open();
  void ReadNext();
  void WriteNext();
  void End(int code, const std::string& reason);

  const std::shared_ptr<NetQueue> _queue;
  const std::unique_ptr<Stream> _stream;
  std::shared_ptr<SocketPeer> _near;
  std::unique_ptr<ConnectionList::Entry> _entry;  // null for a client
  std::deque<std::string> _outgoing;
  std::size_t _outgoingBytes = 0;
  bool _isOpen = false, _isWriting = false, _isClosing = false;
};

}  // namespace Engine
