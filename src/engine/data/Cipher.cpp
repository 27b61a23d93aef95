/*
 * Encrypts and decrypts byte strings through OpenSSL. Begin prepares a context for one cipher, key
 * and direction, and Run sends the data through it and finishes it. A sealed text is the nonce,
 * the encrypted text and the tag in this order; Unseal cuts it at the same places, so a change to
 * the layout makes stored data unreadable.
 */
#include "engine/data/Cipher.h"

#include <openssl/evp.h>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"

namespace Engine {

namespace {
constexpr int NonceSize = 12, TagSize = 16;

unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }
const unsigned char* Raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
int Size(std::string_view bytes) { return static_cast<int>(bytes.size()); }

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

Context Begin(const EVP_CIPHER* cipher, std::string_view key, const unsigned char* nonce, bool encrypts) {
  Context context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  // OpenSSL gets only a pointer to the key and would read past the end of a short one.
  if (Size(key) != EVP_CIPHER_get_key_length(cipher)) throw std::invalid_argument("The key has a wrong size");
  if (!context || EVP_CipherInit_ex(context.get(), cipher, nullptr, Raw(key), nonce, encrypts) != 1)
    throw std::runtime_error("The cipher is not available");
  return context;
}

std::optional<std::string> Run(EVP_CIPHER_CTX* context, std::string_view bytes) {
  // Padding can make the output longer than the input, so there is room for a block more, and the
  // result is cut afterwards.
  std::string result(bytes.size() + EVP_MAX_BLOCK_LENGTH, '\0');
  int size = 0, rest = 0;
  // The final call detects bad padding or, with GCM, a tag that does not match. No decrypted bytes
  // may be returned before it succeeds.
  if (EVP_CipherUpdate(context, Raw(result), &size, Raw(bytes), Size(bytes)) != 1 ||
      EVP_CipherFinal_ex(context, Raw(result) + size, &rest) != 1)
    return std::nullopt;
  result.resize(static_cast<std::size_t>(size + rest));
  return result;
}

std::string CipherTextOrThrow(std::optional<std::string> result) {
  if (!result) throw std::runtime_error("The text could not be encrypted");
  return std::move(*result);
}
}  // namespace

std::string EncryptTripleDes(std::string_view bytes, std::string_view passPhrase) {
  return CipherTextOrThrow(Run(Begin(EVP_des_ede_ecb(), Md5(passPhrase), nullptr, true).get(), bytes));
}

std::optional<std::string> DecryptTripleDes(std::string_view bytes, std::string_view passPhrase) {
  if (bytes.empty()) return std::nullopt;  // even an empty text encrypts to one padding block
  return Run(Begin(EVP_des_ede_ecb(), Md5(passPhrase), nullptr, false).get(), bytes);
}

std::string Seal(std::string_view key, std::string_view text, std::string_view context) {
  // GCM must never use a nonce twice with the same key, so each call draws a new one and stores it
  // in front.
  std::string sealed = RandomBytes(NonceSize);
  const Context cipher = Begin(EVP_aes_256_gcm(), key, Raw(sealed), true);
  int ignored = 0;
  std::string tag(TagSize, '\0');
  // Without an output buffer the bytes count as associated data: they affect the tag but are not
  // encrypted. They must come before the text.
  if (EVP_CipherUpdate(cipher.get(), nullptr, &ignored, Raw(context), Size(context)) != 1)
    throw std::runtime_error("The text could not be encrypted");
  sealed += CipherTextOrThrow(Run(cipher.get(), text));
  // The tag exists only after Run has finished the encryption.
  if (EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_AEAD_GET_TAG, TagSize, tag.data()) != 1)
    throw std::runtime_error("The text could not be encrypted");
  return sealed + tag;
}

std::optional<std::string> Unseal(std::string_view key, std::string_view sealed, std::string_view context) {
  // The shortest valid input is 28 bytes, an empty text. Anything shorter would make the
  // subtractions below wrap around.
  if (Size(sealed) < NonceSize + TagSize) return std::nullopt;
  const Context cipher = Begin(EVP_aes_256_gcm(), key, Raw(sealed), false);
  std::string tag(sealed.substr(sealed.size() - TagSize));
  int ignored = 0;
  // The expected tag must be set before Run, whose final call compares it.
  if (EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_AEAD_SET_TAG, TagSize, tag.data()) != 1 ||
      EVP_CipherUpdate(cipher.get(), nullptr, &ignored, Raw(context), Size(context)) != 1)
    return std::nullopt;
  return Run(cipher.get(), sealed.substr(NonceSize, sealed.size() - NonceSize - TagSize));
}

}  // namespace Engine
