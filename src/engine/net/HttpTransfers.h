#pragma once
#include <boost/asio/posix/stream_descriptor.hpp>
#include <boost/asio/steady_timer.hpp>
#include <map>

#include "engine/net/HttpTransfer.h"

namespace Engine {

// Runs HTTP requests by libcurl on the network thread, which waits for libcurl's sockets and timer.
class HttpTransfers {
 public:
  explicit HttpTransfers(boost::asio::io_context& context);
  ~HttpTransfers();  // drops the requests that have not ended

  void Start(std::uint64_t id, HttpRequest request, std::shared_ptr<const NetTrust> trust, HttpDone done);
  void Stop(std::uint64_t id);  // its callback is not called any more

 private:
  struct Socket;
  struct Running {
    std::unique_ptr<HttpTransfer> Transfer;
    HttpDone Done;
    HttpTransfers* All;
  };

  static curl_socket_t OpenSocket(void* running, curlsocktype, curl_sockaddr* address);
  static curl_socket_t OpenPrivateSocket(void* running, curlsocktype type, curl_sockaddr* address);
  static int CloseSocket(void* self, curl_socket_t number);
  static int OnSocket(CURL*, curl_socket_t number, int events, void* self, void*);
  static int OnTimeout(CURLM*, long milliseconds, void* self);
  void Watch(const std::shared_ptr<Socket>& socket);
  void Proceed(curl_socket_t socket, int events);
  void DropConnectionsWithUnaskedData();

  boost::asio::io_context& _context;
  boost::asio::steady_timer _timer;
  std::map<curl_socket_t, std::shared_ptr<Socket>> _sockets;
  std::map<curl_socket_t, bool> _connections;  // true while one is kept for the next request
  CURLM* const _multi = curl_multi_init();
  std::map<std::uint64_t, Running> _running;
};

}  // namespace Engine
