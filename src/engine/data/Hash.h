#pragma once
#include <string>
#include <string_view>

namespace Engine {

// These return the digest as raw bytes; use `ToHex` or `ToBase64` to get text.
std::string Md5(std::string_view bytes);  // not secure; only for formats that require it
std::string Sha256(std::string_view bytes);
// For stored passwords: deliberately slow (scrypt), so that a stolen hash is hard to guess. The salt is random bytes.
std::string PasswordHash(std::string_view password, std::string_view salt);

}  // namespace Engine
