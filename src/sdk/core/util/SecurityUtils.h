#pragma once
#include <string>
#include <string_view>

// The encryption of the analytics cache and of legacy save files, as Base64. It is weak: do not use it for new data.
struct SecurityUtils {
  static std::string Encrypt(std::string_view text, std::string_view passPhrase);
  static std::string Decrypt(std::string_view text, std::string_view passPhrase);  // throws on invalid input
};
