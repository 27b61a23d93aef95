#pragma once
#include <boost/asio/ip/address.hpp>
#include <set>

#include "engine/net/NetAddress.h"

typedef struct ssl_ctx_st SSL_CTX;

namespace Engine {

// Which servers may be connected to, for HTTP and WebSocket alike.
struct NetTrust {
  std::set<std::string> PlainServers;    // host and port of those that need no encryption
  std::vector<std::string> Authorities;  // PEM certificates, in addition to the system's

  bool Allows(const NetAddress& address) const {
    return address.IsEncrypted || PlainServers.contains(address.HostAndPort());
  }
  void AddAuthoritiesTo(SSL_CTX* context) const;
};

// Whether it is the player's own machine, in his network, or in a private network between homes. Nothing is sent
// unencrypted to any other address.
bool IsPrivate(const boost::asio::ip::address& address);

}  // namespace Engine
