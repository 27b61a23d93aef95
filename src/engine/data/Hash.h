#pragma once
#include <string>
#include <string_view>

namespace Engine {

// The digests as raw bytes; `ToHex` and `ToBase64` write them as texts.
std::string Md5(std::string_view bytes);  // for formats that ask for it; it protects nothing
std::string Sha256(std::string_view bytes);

}  // namespace Engine
