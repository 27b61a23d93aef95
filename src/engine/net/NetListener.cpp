/*
 * Serves a NetHost over a TCP port. Server accepts sockets and makes an HttpConnection of each,
 * which lives through the shared pointers in its pending handlers. A connection goes from ReadNext
 * over ReadBody and ReadMore to Answer, then through Write and WriteMore back to ReadNext; Upgrade
 * leaves this circle by giving the stream to a SocketLink. The host may answer on any thread, so
 * its answer is posted to the queue and the connection needs no lock. Shared must outlive the
 * thread, as connections refer to it.
 */
#include "engine/net/NetListener.h"

#include <sys/resource.h>

#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/write.hpp>
#include <boost/beast/websocket/rfc6455.hpp>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/ConnectionList.h"
#include "engine/net/SocketLink.h"

namespace Engine {

using boost::asio::ip::tcp;
namespace asio = boost::asio;
namespace http = boost::beast::http;
using Error = boost::system::error_code;

namespace {
// 8192 bytes. A longer header is answered with status 431 by EndReading.
constexpr std::size_t LargestHeader = 8 << 10;
constexpr std::size_t SmallRead = 512;  // so that other connections do not wait; Boost.Beast reads no more either
constexpr int SystemBuffer = 64 << 10;  // of each connection; by itself it would grow to several MB

// What all connections of a listener share.
struct Shared {
  const std::shared_ptr<NetHost> Host;
  const NetListenerSettings Settings;
  std::shared_ptr<NetQueue> Queue;
  const std::shared_ptr<ConnectionList> Connections;
  std::optional<asio::ssl::context> Tls;

  const char* Scheme() const { return Tls ? "https" : "http"; }
};

// Some files are left for everything else.
std::size_t ConnectionsWithin(std::size_t most) {
  constexpr std::size_t otherFiles = 100;
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return most;
  // With a limit of 1024 files, at most 924 connections are left. From 200 files down it is 100,
  // so the subtraction cannot go below zero or leave next to nothing.
  return std::min<std::size_t>(most, files.rlim_cur > 2 * otherFiles ? files.rlim_cur - otherFiles : otherFiles);
}

// An IPv4 client gets the same name whether it comes in by IPv4 or mapped into IPv6.
std::string NameOf(const asio::ip::address& address) {
  if (address.is_v4()) return address.to_string();
  if (address.to_v6().is_v4_mapped())
    return asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6()).to_string();
  asio::ip::address_v6::bytes_type network = address.to_v6().to_bytes();
  // Of the 16 bytes the first 8 stay, so all addresses of one /64 network have the same name. A
  // single client often has a whole such network to choose from.
  std::fill(network.begin() + 8, network.end(), 0);
  return asio::ip::make_address_v6(network).to_string();
}

// The client at the other end, which may be a proxy on this machine.
struct Sender {
  explicit Sender(const tcp::socket& socket) {
    Error error;
    const asio::ip::address address = socket.remote_endpoint(error).address();
    // The client may be gone already. The address then stays empty, and the sender does not count
    // as being on this machine.
    if (error) return;
    Address = NameOf(address);
    // A program on this machine may also connect by the machine's outer address; both ends then
    // have the same one.
    IsOnThisMachine = address == socket.local_endpoint(error).address() || Address.starts_with("127.");
  }
  std::string Address;
  bool IsOnThisMachine = false;
};

// The address of a proxy's visitor. The proxy has added it to what the visitor himself may have sent, so only the last
// one is true. Returns an empty text if there is none.
std::string VisitorOf(const http::fields& headers) {
  std::string_view last;
  const auto [begin, end] = headers.equal_range("X-Forwarded-For");
  // The header may occur several times, and the last one counts.
  for (auto header = begin; header != end; ++header) last = header->value();
  Error error;
  // Takes what is behind the last comma: "a, b" gives "b". Without a comma rfind returns npos, and
  // npos + 1 is 0, so the whole text is taken.
  const auto address = asio::ip::make_address(Trim(last.substr(last.rfind(',') + 1)), error);
  return error ? "" : NameOf(address);
}

// A client's connection. It answers one request after the other, until it becomes a WebSocket or ends.
class HttpConnection : public std::enable_shared_from_this<HttpConnection> {
 public:
  // The members are initialized in the order of their declaration, so _sender can still read the
  // socket before _stream takes it.
  HttpConnection(tcp::socket socket, Shared& shared)
      : _shared(shared), _sender(socket), _stream(std::move(socket)), _timer(_stream.get_executor()) {}

  // Separate from the constructor because shared_from_this works only once a shared pointer owns
  // the connection.
  void Start() {
    // The list holds a weak pointer, so it can close the connection but does not keep it alive.
    _entry = _shared.Connections->Add(_sender.Address, [connection = weak_from_this()] {
      if (const auto open = connection.lock()) open->Close();
    });
    if (!_shared.Tls) return ReadNext();
    RestartTimer();
    _stream.StartTls(*_shared.Tls, boost::beast::role_type::server, "", [self = shared_from_this()](Error error) {
      if (error) return self->Close();
      self->ReadNext();
    });
  }

 private:
  void ReadNext() {
    RestartTimer();
    _entry->Hold(0);
    // A parser reads one message only, so each request gets a new one. _buffer stays, as it may
    // already hold the start of the next request.
    _parser.emplace();
    _parser->header_limit(LargestHeader);
    _parser->body_limit(_shared.Settings.LargestBody);
    http::async_read_header(_stream, _buffer, *_parser, [self = shared_from_this()](Error error, std::size_t) {
      error ? self->EndReading(error) : self->ReadBody();
    });
  }

  void ReadBody() {
    // A proxy may send the requests of several visitors over the same connection.
    const std::string visitor = _sender.IsOnThisMachine ? VisitorOf(_parser->get()) : "";
    _clientAddress = visitor.empty() ? _sender.Address : visitor;
    _entry->Belong(_clientAddress);
    if (_parser->chunked()) return Refuse(http::status::length_required);  // small chunks would take much time
    const std::size_t size = _parser->content_length().value_or(0);
    _entry->Use();
    _entry->Hold(size);
    _parser->eager(true);  // goes on behind the header
    Error error;
    if (size > 0 && _buffer.size() > 0) _buffer.consume(_parser->put(_buffer.data(), error));  // usually all of it
    error ? EndReading(error) : ReadMore();
  }

  // Reads piece by piece, so the entry learns of the progress. The timer is not restarted here:
  // header and body must arrive within one IdleTime, counted from ReadNext.
  void ReadMore() {
    if (_parser->is_done()) return Answer();
    http::async_read_some(_stream, _buffer, *_parser, [self = shared_from_this()](Error error, std::size_t) {
      if (error) return self->EndReading(error);
      self->_entry->Use();
      self->ReadMore();
    });
  }

  void EndReading(Error error) {
    if (error == http::error::body_limit) return Refuse(http::status::payload_too_large);
    if (error == http::error::header_limit) return Refuse(http::status::request_header_fields_too_large);
    // Beast's parse errors share one category, so bad_method serves to recognize them.
    // end_of_stream and partial_message are in it too, but mean that the client has stopped
    // sending, so no answer is written.
    const bool isMalformed = error.category() == make_error_code(http::error::bad_method).category() &&
                             error != http::error::end_of_stream && error != http::error::partial_message;
    isMalformed ? Refuse(http::status::bad_request) : Close();
  }

  void Answer() {
    // From here the host has one IdleTime to answer, or the connection closes.
    RestartTimer();
    _buffer.shrink_to_fit();
    auto& received = _parser->get();
    HttpRequest request = RequestOf(received);
    if (boost::beast::websocket::is_upgrade(received)) return Upgrade(request);
    // Numbers start at 1, so 0 means that no answer is awaited. The answer to request 3 sets
    // _awaited from 3 to 0; another one for 3 then matches nothing, even while request 4 is
    // waiting.
    const std::uint64_t number = _awaited = ++_requests;
    _entry->IsAwaited = true;
    // The host may keep this callback for long. The weak pointer lets the connection end
    // meanwhile.
    const auto answer = [queue = _shared.Queue, connection = weak_from_this(), number](HttpAnswer answer) {
      queue->Post([connection, number, answer = std::move(answer)]() mutable {
        const auto self = connection.lock();
        if (!self || self->_awaited != number) return;  // the host has answered twice
        self->_awaited = 0;
        self->Write(std::move(answer));
      });
    };
    try {
      _shared.Host->Answer(std::move(request), answer);
    } catch (const std::exception& error) {
      Log::Error("The server failed at {}: {}", std::string(received.target()), error.what());
      // Takes the same way as the host's own answer. If the host answered before it threw, the
      // number lets only one of the two through.
      answer({.Status = 500});
    }
  }

  // Takes the body, which may be large.
  HttpRequest RequestOf(SocketLink::Request& received) const {
    // Only the body is moved out. The header stays in the parser, where Upgrade and Write still
    // need it.
    HttpRequest request{
        .Method = received.method_string(), .Body = std::move(received.body()), .ClientAddress = _clientAddress};
    const std::string_view host = received[http::field::host], target = received.target();
    request.Address = Format("{}://{}{}", _shared.Scheme(), host, target);
    for (const auto& field : received) request.Headers.push_back({field.name_string(), field.value()});
    return request;
  }

  void Upgrade(const HttpRequest& request) {
    const auto link = std::make_shared<SocketLink>(std::move(_stream), _shared.Queue, _shared.Settings.LargestMessage,
                                                   _shared.Settings.IdleTime);
    // The link must exist before the host is asked, since the host gets the link's other side. If
    // the host returns null, the stream is taken back to send status 403.
    if (auto host = _shared.Host->Connect(request, link->OtherSide())) {
      // The pending wait holds this connection. Without it the connection ends, while the link
      // lives on with the stream and the entry.
      _timer.cancel();
      return link->Accept(_parser->get(), std::move(host), std::move(_entry));
    }
    _stream = link->TakeStream();
    Refuse(http::status::forbidden);
  }

  // Without a parser Write takes the answer as the last one. The rest of the refused request may
  // be unread, so the start of a next one could not be found.
  void Refuse(http::status status) {
    _parser.reset();
    Write({.Status = static_cast<int>(status)});
  }

  void Write(HttpAnswer answer) {
    _entry->IsAwaited = false;
    if (answer.Status == 0) return Close();
    RestartTimer();
    _entry->Hold(answer.Body.size());
    // The serializer only refers to the response, so this is a member that stays until everything
    // is written.
    _response = {};
    _response.result(static_cast<unsigned>(answer.Status));
    // Insert keeps earlier fields of the same name, which a repeated Set-Cookie needs.
    for (const HttpHeader& header : answer.Headers) _response.insert(header.Name, header.Value);
    const bool isLast = !_parser || !_parser->get().keep_alive();
    _response.keep_alive(!isLast);
    // Read before the body is moved away. The answer to HEAD states this length but has no body.
    const std::size_t size = answer.Body.size();
    if (!_parser || _parser->get().method() != http::verb::head) _response.body() = std::move(answer.Body);
    // Answers with these two statuses have no body, so no length is stated.
    if (answer.Status != 204 && answer.Status != 304) _response.content_length(size);
    _serializer.emplace(_response);
    WriteMore(isLast);
  }

  void WriteMore(bool isLast) {
    http::async_write_some(_stream, *_serializer, [self = shared_from_this(), isLast](Error error, std::size_t) {
      if (error) return self->Close();
      self->_entry->Use();
      if (!self->_serializer->is_done()) return self->WriteMore(isLast);
      // Frees the body now, as the connection may wait long for its next request.
      self->_response = {};
      if (!isLast) return self->ReadNext();
      self->_stream.EndSending();
      self->Drain();
    });
  }

  // Closing while the client still sends would reset the connection, and the client would lose the answer.
  void Drain() {
    // What still arrives is thrown away. This ends when the client closes, or at the latest when
    // the timer that Write started runs out.
    _buffer.clear();
    _stream.async_read_some(_buffer.prepare(SmallRead), [self = shared_from_this()](Error error, std::size_t) {
      error ? self->Close() : self->Drain();
    });
  }

  // Setting a new time cancels the wait before, whose handler then gets an error and does nothing.
  // IdleTime is in seconds, so 0.5 becomes 500 ms. The handler owns the connection, which
  // therefore lives while the timer runs.
  void RestartTimer() {
    _timer.expires_after(std::chrono::milliseconds(static_cast<int>(_shared.Settings.IdleTime * 1000)));
    _timer.async_wait([self = shared_from_this()](Error error) {
      if (!error) self->Close();
    });
  }

  // Pending handlers now end with an error and may call this once more. The connection is
  // destroyed when the last of them has let go of it.
  void Close() {
    _timer.cancel();
    _stream.Close();
  }

  Shared& _shared;
  const Sender _sender;
  std::string _clientAddress;  // of the present request
  std::unique_ptr<ConnectionList::Entry> _entry;
  NetStream _stream;
  asio::steady_timer _timer;
  boost::beast::flat_buffer _buffer;
  std::optional<http::request_parser<http::string_body>> _parser;
  http::response<http::string_body> _response;
  std::optional<http::response_serializer<http::string_body>> _serializer;
  std::uint64_t _requests = 0, _awaited = 0;
};
}  // namespace

class NetListener::Server {
 public:
  // Listening is set up before the thread starts. If it fails, the caller gets the exception;
  // otherwise Port is known and clients can connect once the constructor returns.
  Server(std::shared_ptr<NetHost> host, NetListenerSettings settings)
      : _shared{.Host = std::move(host),
                .Settings = settings,
                .Queue = nullptr,
                .Connections =
                    std::make_shared<ConnectionList>(ConnectionsWithin(settings.MostConnections), settings.MostBytes),
                .Tls = {}},
        _acceptor(_thread.Context()),
        _pause(_thread.Context()) {
    // _shared is built before _thread, so the queue can only be filled in here.
    _shared.Queue = _thread.Queue();
    const NetListenerSettings& chosen = _shared.Settings;
    if (!chosen.Certificate.empty()) {
      auto& tls = _shared.Tls.emplace(asio::ssl::context::tls_server);
      SSL_CTX_set_min_proto_version(tls.native_handle(), TLS1_2_VERSION);
      tls.use_certificate_chain_file(chosen.Certificate);
      tls.use_private_key_file(chosen.Key, asio::ssl::context::pem);
    }
    try {
      const auto found = tcp::resolver(_thread.Context()).resolve(chosen.Address, std::to_string(chosen.Port));
      const tcp::endpoint endpoint = *found.begin();
      _acceptor.open(endpoint.protocol());
      _acceptor.set_option(tcp::acceptor::reuse_address(true));
      _acceptor.set_option(tcp::acceptor::send_buffer_size(SystemBuffer));  // connections inherit both
      _acceptor.set_option(tcp::acceptor::receive_buffer_size(SystemBuffer));
      _acceptor.bind(endpoint);
      _acceptor.listen();
    } catch (const boost::system::system_error& error) {
      throw std::runtime_error(
          Format("Cannot listen on {} port {}: {}", chosen.Address, chosen.Port, error.code().message()));
    }
    // If the settings ask for port 0 the system chooses one, so the real number is read back.
    Port = _acceptor.local_endpoint().port();
    AcceptNext();
    _thread.Start();
  }
  // The handlers use `this` and _shared, so the thread stops before any member is destroyed.
  ~Server() { _thread.Stop(); }

  std::string Address() const {
    const std::string& host = _shared.Settings.Address;
    // An IPv6 address has colons itself, and the brackets set it apart from the port.
    return Format(host.find(':') == std::string::npos ? "{}://{}:{}" : "{}://[{}]:{}", _shared.Scheme(), host, Port);
  }

  int Port;

 private:
  void AcceptNext() {
    _acceptor.async_accept([this](Error error, tcp::socket socket) {
      if (!error) {
        std::make_shared<HttpConnection>(std::move(socket), _shared)->Start();
        return AcceptNext();
      }
      // Usually too many open files. Connections that end will free some.
      Log::Warning("Cannot accept a connection: {}", error.message());
      // Trying again at once would most likely fail again and keep the thread busy, so it waits
      // 100 ms.
      _pause.expires_after(std::chrono::milliseconds(100));
      _pause.async_wait([this](Error) { AcceptNext(); });
    });
  }

  Shared _shared;
  NetThread _thread;  // destroyed before the host, which it tells that its connections have ended
  tcp::acceptor _acceptor;
  asio::steady_timer _pause;
};

NetListener::NetListener(std::shared_ptr<NetHost> host, NetListenerSettings settings)
    : _server(std::make_unique<Server>(std::move(host), std::move(settings))) {}

// Defined here because the unique_ptr needs the complete Server to destroy it.
NetListener::~NetListener() = default;
int NetListener::Port() const { return _server->Port; }
std::string NetListener::Address() const { return _server->Address(); }

}  // namespace Engine
