/*
 * Converts bytes to and from hexadecimal, Base64 and percent-encoded text, makes random bytes and
 * UUIDs, and recognizes IP addresses. The converters share no changing state. The UUID functions
 * share an optional generator behind a mutex: RandomUuid draws from it while it is seeded,
 * otherwise from OpenSSL.
 */
#include "engine/data/Bytes.h"

#include <arpa/inet.h>
#include <openssl/rand.h>

#include <mutex>
#include <random>

namespace Engine {

namespace {
constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

bool IsLetterOrDigit(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); }

int HexValue(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  // Setting this bit turns upper-case letters into lower case, so one range check covers both.
  c |= 0x20;
  return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}
}  // namespace

std::string ToHex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    const std::string_view part = bytes.substr(i, 3);
    std::uint32_t bits = 0;
    // Bytes missing from the last group count as 0, so that the digits are always cut from 24
    // bits.
    for (std::size_t k = 0; k < 3; ++k) bits = bits << 8 | (k < part.size() ? static_cast<unsigned char>(part[k]) : 0u);
    // A group of n bytes gives n + 1 digits, and "=" fills the rest. The single byte "M" (0x4D)
    // gives the values 19 and 16, so "TQ==".
    for (std::size_t k = 0; k < 4; ++k) text += k <= part.size() ? Digits[bits >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  static const auto values = [] {
    std::array<signed char, 256> table;
    table.fill(-1);
    for (std::size_t i = 0; i < Digits.size(); ++i) table[static_cast<unsigned char>(Digits[i])] = static_cast<char>(i);
    return table;
  }();
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  std::uint32_t bits = 0;
  std::size_t digits = 0, padding = 0;
  for (const char c : text) {
    if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
    const int value = values[static_cast<unsigned char>(c)];
    if (c == '=') {
      ++padding;
      continue;
    }
    // No digit may follow a "=".
    if (value < 0 || padding > 0) return std::nullopt;
    bits = bits << 6 | static_cast<std::uint32_t>(value);
    ++digits;
    // The first digit of a group completes no byte. The second, third and fourth each complete one
    // and leave 4, 2 and 0 bits over, which the shift drops.
    if (digits % 4 != 1) bytes += static_cast<char>(bits >> (8 - digits % 4 * 2) % 8);
  }
  // The padding is required: "TQ==" is accepted, "TQ" is not.
  if (padding > 2 || (digits + padding) % 4 != 0) return std::nullopt;
  return bytes;
}

std::string PercentEncode(std::string_view text) {
  std::string encoded;
  for (const char c : text) {
    if (IsLetterOrDigit(c) || c == '-' || c == '.' || c == '_' || c == '~') {
      encoded += c;
    } else {
      const auto byte = static_cast<unsigned char>(c);
      encoded += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    }
  }
  return encoded;
}

std::string PercentDecode(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // "%41" becomes "A", while "%4" at the end or "%zz" stays as it is.
    const int high = text[i] == '%' && i + 2 < text.size() ? HexValue(text[i + 1]) : -1;
    const int low = high >= 0 ? HexValue(text[i + 2]) : -1;
    if (low >= 0) i += 2;
    decoded += low >= 0 ? static_cast<char>(high << 4 | low) : text[i];
  }
  return decoded;
}

std::string RandomBytes(std::size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(count)) != 1)
    throw std::runtime_error("The secure random number generator failed");
  return bytes;
}

namespace {
std::mutex uuidMutex;
std::optional<std::mt19937_64> uuidSource;

std::string UuidBytes() {
  const std::lock_guard lock(uuidMutex);
  if (!uuidSource) return RandomBytes(16);
  std::string bytes(16, '\0');
  for (char& byte : bytes) byte = static_cast<char>((*uuidSource)() & 0xFF);
  return bytes;
}
}  // namespace

// The same seed always restarts the same sequence.
void SeedUuids(std::optional<std::uint64_t> seed) {
  const std::lock_guard lock(uuidMutex);
  uuidSource.reset();
  if (seed) uuidSource.emplace(*seed);
}

std::string RandomUuid() {
  std::string bytes = UuidBytes();
  // The version, 4, goes into the upper half of byte 6, and the variant, binary 10, into the top
  // bits of byte 8.
  bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);
  bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
  std::string text = ToHex(bytes);
  // The places must ascend, because each one counts the hyphens inserted before it. The groups
  // become 8-4-4-4-12.
  for (const int place : {8, 13, 18, 23}) text.insert(place, 1, '-');
  return text;
}

IpVersion ReadIpVersion(std::string_view text) {
  const std::string address(text);
  unsigned char bytes[16];
  // inet_pton stops at the first null character and would accept an address with anything behind
  // it.
  if (address.find('\0') != std::string::npos) return IpVersion::None;
  if (inet_pton(AF_INET, address.c_str(), bytes) == 1) return IpVersion::V4;
  return inet_pton(AF_INET6, address.c_str(), bytes) == 1 ? IpVersion::V6 : IpVersion::None;
}

}  // namespace Engine
