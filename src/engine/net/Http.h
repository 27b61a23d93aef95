#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Loop.h"
#include "engine/objects/Routine.h"

namespace Engine {

class NetHost;

struct HttpHeader {
  std::string Name, Value;
};

// Signs a request with an access key, in version 4 of the "AWS" scheme.
struct HttpSignature {
  std::string Region, Service, KeyId, Secret;
  std::string Token;  // of a temporary key
};

struct HttpRequest {
  std::string Method = "GET";
  std::string Address;  // an http or https URL
  std::vector<HttpHeader> Headers;
  std::string Body;
  double Timeout = 8;  // seconds, name look-up and connection included
  std::optional<Engine::Cancellation> Cancellation;
  std::size_t LargestAnswer = 8 << 20;  // bytes, after decompression
  std::filesystem::path Download;       // if set, the body of a successful response replaces this file
  std::optional<HttpSignature> Signature;
  bool CarriesNothing = false;  // such as a ping, which may go to any server without encryption
  // The IP address that a NetListener got the request from, or that of the visitor for whom a proxy on this machine has
  // sent it. Of IPv6 only the network, because each client can use all addresses in it.
  std::string ClientAddress;
};

// Why a request got no response.
enum class HttpFailure {
  None,
  TimedOut,
  NotReached,
  Cancelled,
  Certificate,
  NeedsHttps,  // the address allows no request without encryption
  TooLarge,
  NotSaved
};

// An HTTP response.
struct HttpAnswer {
  int Status = 0;  // 0 if there was no response
  std::string Body;
  std::vector<HttpHeader> Headers;
  HttpFailure Failure = HttpFailure::None;
  std::string Host;  // the one that answered, after redirects

  bool IsSuccess() const { return Status >= 200 && Status < 300; }
};

// Sends HTTP requests, many at once. No frame waits for one.
class Http : public Service {
 public:
  explicit Http(Loop& loop);
  static Http& Current() { return Loop::Of<Http>(); }

  // `done` is called exactly once, in a later frame or when the loop closes.
  void Send(HttpRequest request, Action<HttpAnswer> done);
  void Get(const std::string& address, double timeout, Action<HttpAnswer> done);

  // Sends every request whose address begins with `address` to a server inside this process. Null removes it.
  void SetHost(const std::string& address, std::shared_ptr<NetHost> host);
  std::shared_ptr<NetHost> HostOf(const std::string& address) const;

  // Allows http and ws, without encryption, to a server that the player has named. It must have a private address; see
  // IsPrivate.
  void AllowPlain(const std::string& address);
  // Accepts the certificates of another authority than the system's; `certificate` is its own, as PEM text.
  void TrustAuthority(const std::string& certificate);

 private:
  struct Waiting {
    std::uint64_t Id;
    Action<HttpAnswer> Done;
    std::optional<Cancellation> Cancelled;
    double GiveUp;
    bool IsOutside;  // the server is not in this process

    bool IsCancelled() const { return Cancelled && Cancelled->IsCancelled(); }
  };

  static constexpr std::size_t LongAnswer = 16 << 10;  // bytes

  static void EndOnMain(const Ref<Http>& http, std::uint64_t id, HttpAnswer answer);
  void EndLateAndCancelled();
  void End(std::uint64_t id, HttpAnswer answer);
  void EndAll();

  std::vector<std::pair<std::string, std::shared_ptr<NetHost>>> _hosts;
  std::vector<Waiting> _waiting;
  std::uint64_t _lastId = 0;
  std::int64_t _frameOfLongAnswer = -1;
};

}  // namespace Engine
