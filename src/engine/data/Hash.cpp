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

}  // namespace Engine
