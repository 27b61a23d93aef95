#pragma once
#include "engine/net/HttpTransfers.h"
#include "engine/net/NetThread.h"

namespace Engine {

class SocketPeer;

// The game's connections to real servers. One thread serves them all; it starts with the first request.
class NetClient : public Service {
 public:
  explicit NetClient(Loop& loop) : Service(loop) {}
  ~NetClient() override;

  // The callbacks are called by the network thread.
  void Send(std::uint64_t id, HttpRequest request, HttpDone done);
  void Cancel(std::uint64_t id);
  // `near` gets what the server sends, and the end. `opened` gets the server's side.
  void Connect(HttpRequest request, std::shared_ptr<SocketPeer> near,
               std::function<void(std::shared_ptr<SocketPeer>)> opened);

  void AllowPlain(const std::string& address);
  void TrustAuthority(const std::string& certificate);

 private:
  struct Running {
    NetThread Thread;
    HttpTransfers Transfers{Thread.Context()};
  };
  Running& Run();

  std::shared_ptr<const NetTrust> _trust = std::make_shared<NetTrust>();
  std::unique_ptr<Running> _running;
};

}  // namespace Engine
