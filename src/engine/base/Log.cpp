#include "engine/base/Log.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <optional>
#include <vector>

namespace Engine {

namespace {
constexpr std::size_t LargestFile = 20 << 20;  // bytes, after which it begins anew

// Opens the standard error a second time, so that nobody waits for it: a terminal takes no text while it is stopped
// with Ctrl-S or its network is gone, and a pipe none while nobody reads it. Other kinds of output are written as
// usual. Standard output is reserved for the dumps of a script.
class ConsolePrinter {
 public:
  ConsolePrinter() {
    constexpr int flags = O_WRONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC;
    struct stat status {};
    const bool isTerminal = isatty(STDERR_FILENO);
    if (isTerminal || (fstat(STDERR_FILENO, &status) == 0 && S_ISFIFO(status.st_mode)))
      _file = open("/proc/self/fd/2", flags);
    if (isTerminal && _file < 0) _file = open("/dev/tty", flags);  // it belongs to another user, as after su
  }
  ~ConsolePrinter() {
    if (_file >= 0) close(_file);
  }
  ConsolePrinter(const ConsolePrinter&) = delete;

  // A reader who is there may need a moment for many lines. When he does not read, this waits once, and what finds no
  // room is lost.
  void Print(const std::string& line) {
    constexpr int mostWaits = 20;  // milliseconds
    if (_file < 0) {
      std::fwrite(line.data(), 1, line.size(), stderr);
      return;
    }
    const std::string text = _isLineCut ? '\n' + line : line;
    std::size_t printed = 0;
    for (int waits = _isFull ? mostWaits : 0;; ++waits) {
      printed += std::max<ssize_t>(write(_file, text.data() + printed, text.size() - printed), 0);
      _isFull = printed < text.size();
      if (!_isFull || waits == mostWaits) break;
      pollfd room{_file, POLLOUT, 0};
      poll(&room, 1, 1);
    }
    if (printed > 0) _isLineCut = _isFull;
  }

 private:
  int _file = -1;
  bool _isFull = false, _isLineCut = false;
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
  std::optional<ConsolePrinter> Printer;  // made for the first line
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
    if (!out.Printer) out.Printer.emplace();
    out.Printer->Print(line + '\n');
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
  Output& out = GetOutput();
  const std::lock_guard lock(out.Mutex);
  out.Console = on;
  out.ConsoleLevel = least;
  out.Printer.reset();  // the standard error may be another one now
}

}  // namespace Engine
