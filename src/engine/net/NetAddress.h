#pragma once
#include <optional>
#include <string>

namespace Engine {

// The parts of an http, https, ws or wss URL.
struct NetAddress {
  bool IsEncrypted = false;
  std::string Host;  // an IPv6 address has no brackets
  int Port = 0;
  std::string Target;  // path and query

  std::string HostAndPort() const;  // as in the Host header, which leaves out the usual port
  static std::optional<NetAddress> Of(const std::string& url);
};

// "ws://" becomes "http://", and "wss://" becomes "https://".
std::string ToHttp(const std::string& url);

}  // namespace Engine
