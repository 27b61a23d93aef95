/*
 * Drives libcurl's multi interface from a boost::asio context. Through OnSocket and OnTimeout
 * libcurl says which events and which delay it wants; Watch and the timer wait for them and call
 * Proceed, which lets libcurl work and hands out the answers of ended transfers. _sockets holds
 * what libcurl wants watched now, while _connections holds the open sockets made by OpenSocket,
 * busy or kept. Nothing is locked, so calls must not overlap with the thread that runs the
 * context.
 */
#include "engine/net/HttpTransfers.h"

#include <sys/socket.h>
#include <unistd.h>

#include <boost/asio/ip/tcp.hpp>

#include "engine/base/Log.h"

namespace Engine {

namespace {
using Descriptor = boost::asio::posix::stream_descriptor;
}

// A socket that libcurl owns. The events are CURL_POLL_IN and CURL_POLL_OUT.
struct HttpTransfers::Socket {
  // Only borrows the number. It must be released before it is destroyed, or it would close
  // libcurl's socket.
  Descriptor Waiting;
  // Wanted is what libcurl asked for last. Watched is what has a wait pending, so that no event is
  // waited for twice.
  int Wanted = 0, Watched = 0;
};

HttpTransfers::HttpTransfers(boost::asio::io_context& context) : _context(context), _timer(context) {
  curl_multi_setopt(_multi, CURLMOPT_SOCKETFUNCTION, &HttpTransfers::OnSocket);
  curl_multi_setopt(_multi, CURLMOPT_SOCKETDATA, this);
  curl_multi_setopt(_multi, CURLMOPT_TIMERFUNCTION, &HttpTransfers::OnTimeout);
  curl_multi_setopt(_multi, CURLMOPT_TIMERDATA, this);
}

HttpTransfers::~HttpTransfers() {
  while (!_running.empty()) Stop(_running.begin()->first);
  // Cleaning up closes the kept connections, which calls back into this object, so the maps must
  // still exist.
  curl_multi_cleanup(_multi);
  for (const auto& [number, socket] : _sockets) socket->Waiting.release();
}

// Refuses plain http unless the request carries nothing or the trust allows the server. `done` is
// then called before Start returns.
void HttpTransfers::Start(std::uint64_t id, HttpRequest request, std::shared_ptr<const NetTrust> trust, HttpDone done) {
  const std::optional<NetAddress> address = NetAddress::Of(request.Address);
  const bool isPublic = request.CarriesNothing;
  if (!address || !(isPublic || trust->Allows(*address))) {
    Log::Warning("No request is sent to {}, which needs https", address ? address->HostAndPort() : request.Address);
    return done({.Failure = HttpFailure::NeedsHttps});
  }
  auto transfer = std::make_unique<HttpTransfer>(id, std::move(request), address->IsEncrypted, std::move(trust));
  CURL* const handle = transfer->Handle();
  // A std::map leaves its elements where they are, so the pointer to this entry that libcurl gets
  // below holds until the entry is destroyed.
  Running& running = _running[id] = {std::move(transfer), std::move(done), this};
  curl_easy_setopt(handle, CURLOPT_OPENSOCKETFUNCTION,
                   address->IsEncrypted || isPublic ? &OpenSocket : &OpenPrivateSocket);
  curl_easy_setopt(handle, CURLOPT_OPENSOCKETDATA, &running);
  curl_easy_setopt(handle, CURLOPT_CLOSESOCKETFUNCTION, &CloseSocket);
  // Gets `this` and not the entry, because a kept connection outlives the request that opened it.
  curl_easy_setopt(handle, CURLOPT_CLOSESOCKETDATA, this);
  DropConnectionsWithUnaskedData();
  curl_multi_add_handle(_multi, handle);
}

// Does nothing for an id that is unknown or has ended. The transfer is destroyed on return, after
// its handle has left the multi handle.
void HttpTransfers::Stop(std::uint64_t id) {
  const auto running = _running.extract(id);
  if (running) curl_multi_remove_handle(_multi, running.mapped().Transfer->Handle());
}

curl_socket_t HttpTransfers::OpenSocket(void* running, curlsocktype, curl_sockaddr* address) {
  const curl_socket_t number = socket(address->family, address->socktype | SOCK_CLOEXEC, address->protocol);
  // A new connection is in use, hence false.
  if (number != CURL_SOCKET_BAD) static_cast<Running*>(running)->All->_connections[number] = false;
  return number;
}

// Unencrypted requests go to the player's own network only, whatever the name look-up says.
curl_socket_t HttpTransfers::OpenPrivateSocket(void* running, curlsocktype type, curl_sockaddr* address) {
  boost::asio::ip::tcp::endpoint found;
  // The copied bytes include the address family, so the endpoint becomes an IPv4 or an IPv6 one by
  // itself.
  std::memcpy(found.data(), &address->addr, std::min<std::size_t>(address->addrlen, found.capacity()));
  HttpTransfer& transfer = *static_cast<Running*>(running)->Transfer;
  const bool isPrivate = IsPrivate(found.address());
  (isPrivate ? transfer.HasPrivateAddress : transfer.HasPublicAddress) = true;
  // After a refusal libcurl tries the next address, if there is one. If none is left, FailureOf
  // uses the two flags to tell why.
  return isPrivate ? OpenSocket(running, type, address) : CURL_SOCKET_BAD;
}

int HttpTransfers::CloseSocket(void* self, curl_socket_t number) {
  static_cast<HttpTransfers*>(self)->_connections.erase(number);
  return close(number);
}

// What a server sends on a kept connection, such as its last answer once more, would be taken for the next answer.
void HttpTransfers::DropConnectionsWithUnaskedData() {
  for (const auto& [number, isKept] : _connections) {
    char rest[4096];
    // Looks at one byte without taking it. 0 means that the server has closed and a negative
    // result that nothing is waiting; both are left to libcurl.
    if (!isKept || recv(number, rest, 1, MSG_PEEK | MSG_DONTWAIT) <= 0) continue;
    shutdown(number, SHUT_RDWR);  // libcurl then takes another
    while (recv(number, rest, sizeof(rest), MSG_DONTWAIT) > 0) {
    }
  }
}

int HttpTransfers::OnSocket(CURL*, curl_socket_t number, int events, void* self, void*) {
  HttpTransfers& transfers = *static_cast<HttpTransfers*>(self);
  const auto connection = transfers._connections.find(number);
  // When libcurl no longer watches a socket that is still open, its request is over and the
  // connection is kept.
  if (connection != transfers._connections.end()) connection->second = events == CURL_POLL_REMOVE;
  if (events == CURL_POLL_REMOVE) {
    const auto socket = transfers._sockets.extract(number);
    if (!socket) return 0;
    // A wait that is still pending ends later and holds its own pointer to the socket. Wanted 0
    // makes its handler return before it uses the released descriptor.
    socket.mapped()->Wanted = 0;
    socket.mapped()->Waiting.release();  // it stays open for the next request, or libcurl closes it
    return 0;
  }
  std::shared_ptr<Socket>& socket = transfers._sockets[number];
  if (!socket) socket.reset(new Socket{Descriptor(transfers._context, number)});
  socket->Wanted = events;
  transfers.Watch(socket);
  return 0;
}

// A negative time means that no timer is wanted. Even 0 goes through the timer, because libcurl
// must not be called from within its own callback.
int HttpTransfers::OnTimeout(CURLM*, long milliseconds, void* self) {
  HttpTransfers& transfers = *static_cast<HttpTransfers*>(self);
  transfers._timer.cancel();
  if (milliseconds < 0) return 0;
  transfers._timer.expires_after(std::chrono::milliseconds(milliseconds));
  transfers._timer.async_wait([&transfers](const boost::system::error_code& error) {
    if (!error) transfers.Proceed(CURL_SOCKET_TIMEOUT, 0);
  });
  return 0;
}

// Each wait ends after one event, so its handler starts the next. Proceed may change Wanted
// through OnSocket, and so Watch looks at it anew.
void HttpTransfers::Watch(const std::shared_ptr<Socket>& socket) {
  const auto watch = [&](int event, Descriptor::wait_type type, int selected) {
    if (!(socket->Wanted & event) || socket->Watched & event) return;
    socket->Watched |= event;
    socket->Waiting.async_wait(type, [this, socket, event, selected](const boost::system::error_code& error) {
      socket->Watched &= ~event;
      if (!(socket->Wanted & event)) return;
      Proceed(socket->Waiting.native_handle(), error ? CURL_CSELECT_ERR : selected);
      Watch(socket);
    });
  };
  watch(CURL_POLL_IN, Descriptor::wait_read, CURL_CSELECT_IN);
  watch(CURL_POLL_OUT, Descriptor::wait_write, CURL_CSELECT_OUT);
}

void HttpTransfers::Proceed(curl_socket_t socket, int events) {
  int count = 0;
  curl_multi_socket_action(_multi, socket, events, &count);
  while (const CURLMsg* message = curl_multi_info_read(_multi, &count)) {
    // Removing the handle makes the message invalid, so the result is copied first.
    const CURLcode result = message->data.result;
    // The entry leaves the map before its callback runs, so a Stop from there with the same id
    // finds nothing.
    const auto ended = _running.extract(HttpTransfer::Of(message->easy_handle).Id);
    curl_multi_remove_handle(_multi, ended.mapped().Transfer->Handle());
    ended.mapped().Done(ended.mapped().Transfer->TakeAnswer(result));
  }
}

}  // namespace Engine
