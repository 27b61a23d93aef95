#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

std::string ToHex(std::string_view bytes);  // lower case
std::string ToBase64(std::string_view bytes);
// White space is skipped; none when the text is not Base64.
std::optional<std::string> FromBase64(std::string_view text);

// Everything but letters, digits and "-._~" becomes "%XX" of its UTF-8 bytes.
std::string PercentEncode(std::string_view text);
// A "%" without two hexadecimal digits behind it stays.
std::string PercentDecode(std::string_view text);

// From the system's secure source: for keys and identities, never for the rules of the game.
std::string RandomBytes(std::size_t count);
std::string RandomUuid();  // version 4, lower case, with hyphens
// For a run that can be repeated: from now on they follow from this number; none makes them random again.
void SeedUuids(std::optional<std::uint64_t> seed);

enum class IpVersion { None = 0, V4 = 4, V6 = 6 };
IpVersion ReadIpVersion(std::string_view text);

// Whether the regular expression finds a match anywhere in the text; throws for a broken expression.
bool HasMatch(std::string_view text, const std::string& pattern);

}  // namespace Engine
