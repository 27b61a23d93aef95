#pragma once
#include <string>
#include <string_view>

// The form of the analytics cache and of old save files, as Base64. It is weak: nothing new is protected with it.
struct SecurityUtils {
  static std::string Encrypt(std::string_view text, std::string_view passPhrase);
  static std::string Decrypt(std::string_view text, std::string_view passPhrase);  // throws when it is something else
};
