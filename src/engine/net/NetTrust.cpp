/*
 * Adds extra certificate authorities to a TLS context and tells private IP addresses from public
 * ones.
 */
#include "engine/net/NetTrust.h"

#include <openssl/pem.h>
#include <openssl/ssl.h>

namespace Engine {

void NetTrust::AddAuthoritiesTo(SSL_CTX* context) const {
  for (const std::string& authority : Authorities) {
    const std::unique_ptr<BIO, decltype(&BIO_free)> text(
        BIO_new_mem_buf(authority.data(), static_cast<int>(authority.size())), BIO_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(
        PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr), X509_free);
    // The store takes its own reference; a text that is no certificate is skipped.
    if (certificate) X509_STORE_add_cert(SSL_CTX_get_cert_store(context), certificate.get());
  }
}

bool IsPrivate(const boost::asio::ip::address& address) {
  if (address.is_loopback()) return true;
  if (address.is_v6()) {
    const auto v6 = address.to_v6();
    if (v6.is_v4_mapped()) return IsPrivate(make_address_v4(boost::asio::ip::v4_mapped, v6));
    return v6.is_link_local() || (v6.to_bytes()[0] & 0xfe) == 0xfc;
  }
  const std::uint32_t v4 = address.to_v4().to_uint();
  return v4 >> 24 == 10 || v4 >> 20 == 0xac1 || v4 >> 16 == 0xc0a8 || v4 >> 16 == 0xa9fe || v4 >> 22 == 0x191;
}

}  // namespace Engine
