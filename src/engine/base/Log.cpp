#include "engine/base/Log.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace Engine {

namespace {
constexpr std::size_t LargestFile = 20 << 20;  // bytes, after which it begins anew

// Prints on a thread of its own. A terminal takes no text while it is stopped with Ctrl-S or its network is gone, and
// nobody else may wait for that.
class TerminalPrinter {
 public:
  static TerminalPrinter& Get() {
    static auto* printer = new TerminalPrinter;  // its thread never ends
    return *printer;
  }

  void Print(std::string_view text) {
    constexpr std::size_t mostWaiting = 1 << 20;  // bytes
    const std::lock_guard lock(_mutex);
    if (_waiting.size() < mostWaiting) _waiting += text;
    _changed.notify_all();
  }

 private:
  TerminalPrinter() {
    std::thread([this] { Run(); }).detach();
    std::atexit([] { Get().Finish(); });
  }

  void Run() {
    std::unique_lock lock(_mutex);
    while (true) {
      _changed.wait(lock, [this] { return !_waiting.empty(); });
      const std::string text = std::exchange(_waiting, {});
      _isPrinting = true;
      lock.unlock();
      for (std::size_t printed = 0; printed < text.size();) {
        const ssize_t size = write(STDERR_FILENO, text.data() + printed, text.size() - printed);
        if (size < 0 && errno != EINTR) break;
        printed += static_cast<std::size_t>(std::max<ssize_t>(size, 0));
      }
      lock.lock();
      _isPrinting = false;
      _changed.notify_all();
    }
  }

  // The last lines of a program often say why it ends.
  void Finish() {
    std::unique_lock lock(_mutex);
    _changed.wait_for(lock, std::chrono::seconds(1), [this] { return _waiting.empty() && !_isPrinting; });
  }

  std::mutex _mutex;
  std::condition_variable _changed;
  std::string _waiting;
  bool _isPrinting = false;
};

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
    if (isatty(STDERR_FILENO)) {
      TerminalPrinter::Get().Print(line + '\n');
    } else {
      std::fwrite(line.data(), 1, line.size(), stderr);
      std::fputc('\n', stderr);
    }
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
