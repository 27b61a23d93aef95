#pragma once

#include <cstdint>
#include <cstdio>
#include <string>
#include <string_view>

namespace Tools {

// Returns a 64-bit FNV-1a hash in hex, for use as a cache key.
inline std::string Hash(std::string_view text) {
  std::uint64_t hash = 0xcbf29ce484222325u;
  for (unsigned char byte : text) hash = (hash ^ byte) * 0x100000001b3u;
  char hex[17];
  std::snprintf(hex, sizeof hex, "%016llx", static_cast<unsigned long long>(hash));
  return hex;
}

}  // namespace Tools
