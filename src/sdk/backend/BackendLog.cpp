#include "sdk/backend/BackendLog.h"

#include "engine/base/Guard.h"
#include "engine/storage/Files.h"

using Engine::Files;

namespace {
constexpr const char* FileName = "backend-events.txt";
}  // namespace

void BackendLog::Append(std::string_view lines) {
  Engine::Guarded([&] {
    Files::Append(FileName, std::string(lines) + (lines.ends_with('\n') ? "" : "\n"));
    if (Files::Size(FileName).value_or(0) <= MostCharacters) return;
    const std::string log = Read();
    const std::size_t start = log.find('\n', log.size() - MostCharacters / 2);  // so that it is not cut at every line
    Files::Write(FileName, start == std::string::npos ? "" : std::string_view(log).substr(start + 1));
  });
}

std::string BackendLog::Read() {
  std::string log;
  Engine::Guarded([&] { log = Files::Read(FileName).value_or(""); });
  return log;
}
