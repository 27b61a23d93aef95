#pragma once
#include <string>
#include <string_view>

namespace Engine {

// These return the digest as raw bytes; use `ToHex` or `ToBase64` to get text.
std::string Md5(std::string_view bytes);  // not secure; only for formats that require it
std::string Sha256(std::string_view bytes);

}  // namespace Engine
