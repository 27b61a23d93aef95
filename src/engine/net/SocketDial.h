/*
 * Takes one connection attempt from an address to a SocketLink, or tells the near peer why it
 * failed. A shared_ptr must own the dial before Start is called, since the callbacks hold it
 * through shared_from_this. The later steps follow one another through those callbacks.
 */
#pragma once
#include <boost/asio/steady_timer.hpp>

#include "engine/net/NetHost.h"
#include "engine/net/NetStream.h"
#include "engine/net/NetThread.h"
#include "engine/net/NetTrust.h"

namespace Engine {

// Connects to a WebSocket server: name look-up, TCP, TLS and the opening handshake, all within the request's time
// limit.
class SocketDial : public std::enable_shared_from_this<SocketDial> {
 public:
  using Opened = std::function<void(std::shared_ptr<SocketPeer>)>;

  SocketDial(NetThread& thread, HttpRequest request, std::shared_ptr<const NetTrust> trust,
             std::shared_ptr<SocketPeer> near, Opened opened);
  void Start();

 private:
  using Tcp = boost::asio::ip::tcp;
  using Error = boost::system::error_code;

  void LookUp();
  void ConnectTo(std::vector<Tcp::endpoint> found);
  void Use(Tcp::socket socket);
  void StartTls();
  void ShakeHands();
  void Fail(const std::string& reason);

  const std::shared_ptr<NetQueue> _queue;
  const HttpRequest _request;
  const std::shared_ptr<const NetTrust> _trust;
  const Opened _opened;
  // Null once it was told of a failure or handed to the link.
  std::shared_ptr<SocketPeer> _near;
  NetAddress _address;
  boost::asio::steady_timer _timer;
  // Attempts still without a result; the last one to fail reports.
  std::size_t _connecting = 0;
  std::optional<NetStream> _stream;
};

}  // namespace Engine
