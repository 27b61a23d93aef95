#pragma once
#include "engine/storage/Files.h"

namespace Engine {

// A small text file that must not be lost. A copy with a checksum lies beside it, so damage to either file is repaired
// at the next read. Errors are thrown as by Files.
class CheckedFile {
 public:
  static std::optional<std::string> Read(const Files::Path& path);
  static void Write(const Files::Path& path, std::string_view text);
};

}  // namespace Engine
