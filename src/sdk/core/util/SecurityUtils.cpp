/*
 * Wraps Triple DES in Base64: Encrypt encrypts and then encodes, and Decrypt undoes the steps in
 * reverse order.
 */
#include "sdk/core/util/SecurityUtils.h"

#include <stdexcept>

#include "engine/data/Bytes.h"
#include "engine/data/Cipher.h"

std::string SecurityUtils::Encrypt(std::string_view text, std::string_view passPhrase) {
  return Engine::ToBase64(Engine::EncryptTripleDes(text, passPhrase));
}

std::string SecurityUtils::Decrypt(std::string_view text, std::string_view passPhrase) {
  const std::optional<std::string> bytes = Engine::FromBase64(text);
  std::optional<std::string> plain = bytes ? Engine::DecryptTripleDes(*bytes, passPhrase) : std::nullopt;
  // Bad Base64 and a failed decryption both end here, so callers cannot tell them apart.
  if (!plain) throw std::invalid_argument("The text was not encrypted this way");
  return std::move(*plain);
}
