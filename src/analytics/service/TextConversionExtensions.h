/*
 * Copies the bytes one by one without checking that they are valid UTF-8. A missing value stays
 * missing, and an empty one stays empty.
 */
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Converts between texts and their UTF-8 bytes.
struct TextConversionExtensions {
  using Bytes = std::vector<std::uint8_t>;

  static std::optional<std::string> ConvertByteToString(const std::optional<Bytes>& bytes) {
    return bytes ? std::optional(std::string(bytes->begin(), bytes->end())) : std::nullopt;
  }
  static std::optional<Bytes> StringToBytes(const std::optional<std::string>& text) {
    return text ? std::optional(Bytes(text->begin(), text->end())) : std::nullopt;
  }
};
