#include "engine/base/Log.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <vector>

namespace Engine {

namespace {
constexpr std::size_t LargestFile = 20 << 20;  // bytes, after which it begins anew

struct Output {
  void BeginFile() {
    std::error_code ignored;
    std::filesystem::path before = Path;
    before.replace_filename(Path.stem().string() + "-before" + Path.extension().string());
    std::filesystem::rename(Path, before, ignored);
    File = std::ofstream(Path);
    FileSize = 0;
  }

  std::recursive_mutex Mutex;
  std::vector<std::pair<int, Log::Listener>> Listeners;
  std::filesystem::path Path;
  std::ofstream File;
  std::size_t FileSize = 0;
  bool Console = true;
  LogLevel ConsoleLevel = LogLevel::Info;
  int LastId = 0;
};

Output& GetOutput() {
  static auto* output = new Output;
  return *output;
}
}  // namespace

void Log::Write(LogLevel level, std::string_view text) {
  Output& out = GetOutput();
  const std::lock_guard lock(out.Mutex);
  const std::string line(text);
  if (out.Console && level >= out.ConsoleLevel) {
    // Standard output is reserved for the dumps of a script.
    std::fwrite(line.data(), 1, line.size(), stderr);
    std::fputc('\n', stderr);
  }
  if (out.File.is_open()) {
    if (out.FileSize >= LargestFile) out.BeginFile();
    out.File.clear();  // the disk may have been full
    out.File << line << std::endl;
    out.FileSize += line.size() + 1;
  }
  const auto listeners = out.Listeners;
  for (const auto& [id, listener] : listeners) listener(level, line);
}

int Log::AddListener(Listener listener) {
  Output& out = GetOutput();
  const std::lock_guard lock(out.Mutex);
  out.Listeners.emplace_back(++out.LastId, std::move(listener));
  return out.LastId;
}

void Log::RemoveListener(int id) {
  Output& out = GetOutput();
  const std::lock_guard lock(out.Mutex);
  std::erase_if(out.Listeners, [id](const auto& entry) { return entry.first == id; });
}

// What was in log.txt is kept as log-before.txt.
void Log::SetFile(const std::string& path) {
  Output& out = GetOutput();
  const std::lock_guard lock(out.Mutex);
  out.Path = path;
  out.BeginFile();
}

void Log::SetConsole(bool on, LogLevel least) {
  GetOutput().Console = on;
  GetOutput().ConsoleLevel = least;
}

}  // namespace Engine
