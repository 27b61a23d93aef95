#include "engine/base/Log.h"

#include <cstdio>
#include <fstream>
#include <mutex>
#include <vector>

namespace Engine {

namespace {
struct Output {
  std::recursive_mutex Mutex;
  std::vector<std::pair<int, Log::Listener>> Listeners;
  std::ofstream File;
  bool Console = true;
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
  if (out.Console) {
    // Standard output is reserved for the dumps of a script.
    std::fwrite(line.data(), 1, line.size(), stderr);
    std::fputc('\n', stderr);
  }
  if (out.File.is_open()) out.File << line << std::endl;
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

void Log::SetFile(const std::string& path) {
  Output& out = GetOutput();
  const std::lock_guard lock(out.Mutex);
  out.File = std::ofstream(path, std::ios::app);
}

void Log::SetConsole(bool on) { GetOutput().Console = on; }

}  // namespace Engine
