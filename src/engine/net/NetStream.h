#pragma once
#include <array>
#include <boost/asio/buffer.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/role.hpp>
#include <functional>
#include <memory>

namespace boost::asio::ssl {
class context;
}

namespace Engine {

// A TCP connection, with or without TLS, that Boost.Beast can read and write. It hides the type of the callback, so the
// large templates below it are compiled only once, in its own file.
class NetStream {
 public:
  using executor_type = boost::asio::ip::tcp::socket::executor_type;
  using Error = boost::system::error_code;
  using Transferred = std::function<void(Error, std::size_t)>;

  explicit NetStream(boost::asio::ip::tcp::socket socket);
  ~NetStream();
  NetStream(NetStream&&) noexcept;
  NetStream& operator=(NetStream&&) noexcept;

  // Starts TLS. A client names the host that the certificate must be for.
  void StartTls(boost::asio::ssl::context& context, boost::beast::role_type role, const std::string& host,
                std::function<void(Error)> done);
  void EndSending();  // the other side reads the end, and can still send
  void Close();

  executor_type get_executor();
  template <class Buffers, class Handler>
  void async_read_some(const Buffers& buffers, Handler&& handler) {
    Read(FirstOf<boost::asio::mutable_buffer>(buffers)[0], Hide(std::forward<Handler>(handler)));
  }
  template <class Buffers, class Handler>
  void async_write_some(const Buffers& buffers, Handler&& handler) {
    Write(FirstOf<boost::asio::const_buffer>(buffers), Hide(std::forward<Handler>(handler)));
  }

  friend void beast_close_socket(NetStream& stream) { stream.Close(); }
  // WebSocket has its own closing handshake, so the connection beneath it needs none.
  friend void teardown(boost::beast::role_type, NetStream& stream, Error&) { stream.Close(); }
  template <class Handler>
  friend void async_teardown(boost::beast::role_type, NetStream& stream, Handler&& handler) {
    stream.Close();
    stream.Post([done = Hide(std::forward<Handler>(handler))] { done({}, 0); });
  }

 private:
  struct Connection;

  // The first buffers that are not empty. One operation need not transfer all of them.
  template <class Buffer>
  using FewBuffers = std::array<Buffer, 8>;
  template <class Buffer, class Buffers>
  static FewBuffers<Buffer> FirstOf(const Buffers& buffers) {
    FewBuffers<Buffer> first;
    std::size_t count = 0;
    const auto end = boost::asio::buffer_sequence_end(buffers);
    for (auto i = boost::asio::buffer_sequence_begin(buffers); i != end && count < first.size(); ++i)
      if (const Buffer buffer = *i; buffer.size() > 0) first[count++] = buffer;
    return first;
  }
  // Callbacks of Boost.Beast can only be moved, and std::function copies.
  template <class Handler>
  static Transferred Hide(Handler&& handler) {
    using Kept = std::decay_t<Handler>;
    return [kept = std::make_shared<Kept>(std::forward<Handler>(handler))](Error error, std::size_t count) {
      Kept handler = std::move(*kept);
      if constexpr (std::is_invocable_v<Kept&, Error, std::size_t>)
        handler(error, count);
      else
        handler(error);
    };
  }
  void Read(boost::asio::mutable_buffer into, Transferred done);
  void Write(const FewBuffers<boost::asio::const_buffer>& from, Transferred done);
  void Post(std::function<void()> work);

  std::unique_ptr<Connection> _connection;
};

}  // namespace Engine
