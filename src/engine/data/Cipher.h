#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// The form of the event cache and of old save files: Triple-DES block by block, keyed by the MD5 of a pass phrase.
// It is weak: nothing new is protected with it.
std::string EncryptTripleDes(std::string_view bytes, std::string_view passPhrase);
std::optional<std::string> DecryptTripleDes(std::string_view bytes, std::string_view passPhrase);

// The cipher for everything new, AES-256-GCM: what was changed, or sealed under another key or context, does not open.
// A key is 32 random bytes; the context says what the text belongs to and is not kept in the result.
constexpr std::size_t SealKeySize = 32;
std::string Seal(std::string_view key, std::string_view text, std::string_view context);
std::optional<std::string> Unseal(std::string_view key, std::string_view sealed, std::string_view context);

}  // namespace Engine
