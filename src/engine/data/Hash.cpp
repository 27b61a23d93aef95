/*
 * Computes digests and password hashes with OpenSSL and returns them as raw bytes in a
 * std::string, which may contain zero bytes. A call that OpenSSL refuses ends in an exception, so
 * a caller never receives a partial or empty hash.
 */
#include "engine/data/Hash.h"

#include <openssl/evp.h>

namespace Engine {

namespace {
std::string Digest(std::string_view bytes, const EVP_MD* kind) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr) != 1)
    throw std::runtime_error("The digest is not available");
  return std::string(reinterpret_cast<const char*>(digest), size);
}
}  // namespace

std::string Md5(std::string_view bytes) { return Digest(bytes, EVP_md5()); }
std::string Sha256(std::string_view bytes) { return Digest(bytes, EVP_sha256()); }

std::string PasswordHash(std::string_view password, std::string_view salt) {
  // scrypt needs about 128 * cost * blockSize bytes: 128 * 16384 * 8 is 16 MiB, which fits under
  // the 32 MiB of `maxMemory`. Raising `cost` or `blockSize` can make the call fail unless the
  // limit grows too. Changing any of them but the limit changes the hash.
  constexpr std::uint64_t cost = 1 << 14, blockSize = 8, parallelism = 1, maxMemory = 32 << 20;
  std::string hash(32, '\0');
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()), salt.size(),
                     cost, blockSize, parallelism, maxMemory, reinterpret_cast<unsigned char*>(hash.data()),
                     hash.size()) != 1)
    throw std::runtime_error("The password cannot be hashed");
  return hash;
}

}  // namespace Engine
