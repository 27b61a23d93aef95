/*
 * Hands requests over to the network thread, where HttpTransfers or SocketDial carries them out.
 * The trust is a constant snapshot: AllowPlain and TrustAuthority put a changed copy in its place,
 * so a request that is already on its way keeps the one it got. _trust and _running have no lock,
 * so calls must not overlap.
 */
#include "engine/net/NetClient.h"

#include "engine/base/Log.h"
#include "engine/net/SocketDial.h"

namespace Engine {

NetClient::~NetClient() {
  // The thread must have stopped before Running is destroyed, since its Transfers go before its
  // Thread.
  if (_running) _running->Thread.Stop();
}

void NetClient::Send(std::uint64_t id, HttpRequest request, HttpDone done) {
  Running& running = Run();
  running.Thread.Queue()->Post(
      [&running, id, request = std::move(request), trust = _trust, done = std::move(done)]() mutable {
        running.Transfers.Start(id, std::move(request), std::move(trust), std::move(done));
      });
}

void NetClient::Cancel(std::uint64_t id) {
  // Without a running thread nothing has been sent, so there is nothing to stop.
  if (_running) _running->Thread.Queue()->Post([&running = *_running, id] { running.Transfers.Stop(id); });
}

void NetClient::Connect(HttpRequest request, std::shared_ptr<SocketPeer> near,
                        std::function<void(std::shared_ptr<SocketPeer>)> opened) {
  const auto dial =
      std::make_shared<SocketDial>(Run().Thread, std::move(request), _trust, std::move(near), std::move(opened));
  Run().Thread.Queue()->Post([dial] { dial->Start(); });
}

void NetClient::AllowPlain(const std::string& address) {
  const std::optional<NetAddress> server = NetAddress::Of(address);
  if (!server) return Log::Error("This is no address of a server: {}", address);
  NetTrust trust = *_trust;
  trust.PlainServers.insert(server->HostAndPort());
  _trust = std::make_shared<NetTrust>(std::move(trust));
}

void NetClient::TrustAuthority(const std::string& certificate) {
  NetTrust trust = *_trust;
  trust.Authorities.push_back(certificate);
  _trust = std::make_shared<NetTrust>(std::move(trust));
}

NetClient::Running& NetClient::Run() {
  if (!_running) {
    _running = std::make_unique<Running>();
    _running->Thread.Start();
  }
  return *_running;
}

}  // namespace Engine
