#pragma once
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read_until.hpp>
#include <boost/asio/write.hpp>
#include <functional>
#include <string>
#include <thread>

// A server on a free port that sends whatever a test wants, one connection after the other.
class RawServer {
 public:
  // One connection to a client. Its operations end without an error when the client is gone.
  class Connection {
   public:
    explicit Connection(boost::asio::ip::tcp::socket& socket) : _socket(socket) {}
    // Returns the request's head, or nothing at the end of the connection.
    std::string ReadRequest() {
      boost::system::error_code error;
      std::string request;
      boost::asio::read_until(_socket, boost::asio::dynamic_buffer(request), "\r\n\r\n", error);
      return error ? "" : request;
    }
    bool Send(std::string_view text) {
      boost::system::error_code error;
      boost::asio::write(_socket, boost::asio::buffer(text), error);
      return !error;
    }
    void WaitForClient() {
      while (!ReadRequest().empty()) {
      }
    }

   private:
    boost::asio::ip::tcp::socket& _socket;
  };

  explicit RawServer(std::function<void(Connection&)> serve)
      : _thread([this, serve = std::move(serve)] { Run(serve); }) {}
  ~RawServer() {
    {
      const std::lock_guard lock(_mutex);
      _isStopping = true;
      ::shutdown(_client, SHUT_RDWR);  // ends the wait for a client that keeps its connection
    }
    boost::system::error_code ignored;
    boost::asio::io_context context;
    boost::asio::ip::tcp::socket(context).connect(_endpoint, ignored);  // ends the accept below
    _thread.join();
  }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(_endpoint.port()); }

 private:
  void Run(const std::function<void(Connection&)>& serve) {
    while (true) {
      boost::asio::ip::tcp::socket socket = _acceptor.accept();
      if (!Begin(socket.native_handle())) return;
      Connection connection(socket);
      serve(connection);
      Begin(-1);
    }
  }

  bool Begin(int client) {
    const std::lock_guard lock(_mutex);
    _client = client;
    return !_isStopping;
  }

  boost::asio::io_context _context;
  boost::asio::ip::tcp::acceptor _acceptor{_context, {boost::asio::ip::address_v4::loopback(), 0}};
  const boost::asio::ip::tcp::endpoint _endpoint = _acceptor.local_endpoint();
  std::mutex _mutex;
  bool _isStopping = false;
  int _client = -1;
  std::thread _thread;
};
