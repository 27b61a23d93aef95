#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// The encryption of the event cache and of old save files: Triple-DES in ECB mode, keyed by the MD5 of a pass phrase.
// It is weak, so do not use it for anything new.
std::string EncryptTripleDes(std::string_view bytes, std::string_view passPhrase);
std::optional<std::string> DecryptTripleDes(std::string_view bytes, std::string_view passPhrase);

// Authenticated encryption (AES-256-GCM) for everything new. Unseal fails if the data was modified or if the key or the
// context differs. A key is 32 random bytes; the context is associated data and is not stored in the result.
constexpr std::size_t SealKeySize = 32;
std::string Seal(std::string_view key, std::string_view text, std::string_view context);
std::optional<std::string> Unseal(std::string_view key, std::string_view sealed, std::string_view context);

}  // namespace Engine
