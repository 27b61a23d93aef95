#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

std::string ToHex(std::string_view bytes);  // lower case
std::string ToBase64(std::string_view bytes);
// Skips white space. Returns nullopt if the text is not valid Base64.
std::optional<std::string> FromBase64(std::string_view text);

// Everything but letters, digits and "-._~" becomes "%XX" of its UTF-8 bytes.
std::string PercentEncode(std::string_view text);
// A "%" that is not followed by two hexadecimal digits is kept.
std::string PercentDecode(std::string_view text);

// Returns cryptographically secure random bytes. Use it for keys and ids, never for game rules.
std::string RandomBytes(std::size_t count);
std::string RandomUuid();  // version 4, lower case, with hyphens
// Makes RandomUuid deterministic, for repeatable runs. Passing nullopt makes it random again.
void SeedUuids(std::optional<std::uint64_t> seed);

enum class IpVersion { None = 0, V4 = 4, V6 = 6 };
IpVersion ReadIpVersion(std::string_view text);

}  // namespace Engine
