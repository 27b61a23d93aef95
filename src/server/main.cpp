// The entry point of ./serve: the server as a program of its own, for several games. See Usage.
#include <fcntl.h>
#include <malloc.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/signalfd.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <csignal>
#include <iostream>

#include "engine/base/Log.h"
#include "engine/net/NetListener.h"
#include "engine/storage/DataFolderClaim.h"
#include "engine/storage/Files.h"
#include "server/core/Host.h"

namespace {

constexpr const char* Usage =
    R"(knotwell-server [--listen 127.0.0.1:8470] [--data FOLDER]

  --listen HOST:PORT  where games reach the server; port 0 takes any free one
  --data FOLDER       folder for the state and the log

A game joins with ./play --server http://HOST:PORT. To let other machines in, listen on 0.0.0.0:8470; they name the
address of this one. http works within a network and in private networks between homes, such as a VPN. Everybody else
needs an https address, which a proxy in front of the server provides. Choose an address that stays: another address is
another server to the games.

Each line of the standard input is a debug command; "help" lists them.
)";

enum Status { Done = 0, CannotStart = 1, InvalidArguments = 2 };

struct Options {
  // A game's largest request copies its whole save data.
  Engine::NetListenerSettings Listener{.Port = 8470, .LargestBody = 1 << 20, .LargestMessage = 8 << 10};
  std::filesystem::path Data = Engine::DataRoot() / "shared-server";
};

bool ReadAddress(const std::string& text, Engine::NetListenerSettings& settings) {
  const std::size_t colon = text.rfind(':');
  if (colon == text.npos || colon == 0) return false;
  const bool hasBrackets = text[0] == '[' && text[colon - 1] == ']';  // as in the URL of an IPv6 address
  settings.Address = hasBrackets ? text.substr(1, colon - 2) : text.substr(0, colon);
  const char* const end = text.data() + text.size();
  return std::from_chars(text.data() + colon + 1, end, settings.Port).ptr == end && settings.Port >= 0 &&
         settings.Port < 65536;
}

// Returns nothing when the arguments are invalid.
std::optional<Options> ReadOptions(int count, char** words) {
  Options options;
  for (int i = 1; i < count; i += 2) {
    const std::string name = words[i], value = i + 1 < count ? words[i + 1] : "";
    if (name == "--data" && !value.empty())
      options.Data = std::filesystem::absolute(value);
    else if (name != "--listen" || !ReadAddress(value, options.Listener))
      return std::nullopt;
  }
  return options;
}

// The signals that end the program. One that was ignored at the start stays ignored, as nohup wants it.
sigset_t EndingSignals() {
  sigset_t signals;
  sigemptyset(&signals);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
    struct sigaction before {};
    sigaction(signal, nullptr, &before);
    if (before.sa_handler != SIG_IGN) sigaddset(&signals, signal);
  }
  return signals;
}

// The server goes on when nobody reads its output any more, and in the background of a terminal.
void OutliveTerminal() {
  for (const int signal : {SIGPIPE, SIGTTIN, SIGTTOU}) std::signal(signal, SIG_IGN);
  // In place of a closed input or output. The files that the server opens would take its number.
  int file = 0;
  while (file >= 0 && file <= STDERR_FILENO) file = open("/dev/null", O_RDWR);
  close(file);
}

// Hands the lines of the standard input to the server until a signal ends the program.
void RunUntilSignal(int signals, Server::Host& host) {
  pollfd sources[] = {{signals, POLLIN, 0}, {STDIN_FILENO, POLLIN, 0}};
  std::string text;
  while (poll(sources, 2, -1) < 0 || !sources[0].revents) {
    if (!sources[1].revents) continue;
    char buffer[4096];
    const ssize_t size = read(STDIN_FILENO, buffer, sizeof buffer);
    if (size < 0 && errno == EIO) {  // what is typed is for another program of the terminal
      poll(sources, 1, 1000);
      continue;
    }
    if (size <= 0) sources[1].fd = -1;  // a closed input is not watched any more
    text.append(buffer, static_cast<std::size_t>(std::max<ssize_t>(size, 0)));
    for (std::size_t end; (end = text.find('\n')) != text.npos; text.erase(0, end + 1))
      if (end > 0) host.RunCommand(text.substr(0, end));
  }
}

// Each player needs a connection or two, and the usual limit is 1,024 files.
void AllowManyFiles() {
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

// Each hashed password takes 16 MB for a moment, which every thread would keep.
void ReturnLargeMemory() {
  mallopt(M_MMAP_THRESHOLD, 4 << 20);
  mallopt(M_TRIM_THRESHOLD, 16 << 20);
}

int Serve(const Options& options) {
  OutliveTerminal();
  const sigset_t signals = EndingSignals();
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);  // before there are other threads, which inherit it

  Engine::SetDataRoot(options.Data);
  const Engine::DataFolderClaim claim;
  if (claim.IsHeldByAnother())
    throw std::runtime_error("Another server runs with the data in " + options.Data.string());
  AllowManyFiles();
  ReturnLargeMemory();
  Engine::Log::SetFile((options.Data / "log.txt").string());
  // A line for each request would fill the disk in time if the output is kept in a file, such as that of nohup.
  if (!isatty(STDERR_FILENO)) Engine::Log::SetConsole(true, Engine::LogLevel::Warning);
  const auto host = std::make_shared<Server::Host>(options.Data);
  const Engine::NetListener listener(host, options.Listener);
  std::cout << "Listening on " << listener.Address() << std::endl;
  RunUntilSignal(signalfd(-1, &signals, 0), *host);
  return Done;
}

}  // namespace

int main(int count, char** words) {
  if (count == 2 && words[1] == std::string_view("--help")) {
    std::cout << Usage;
    return Done;
  }
  const std::optional<Options> options = ReadOptions(count, words);
  if (!options) {
    std::cerr << Usage;
    return InvalidArguments;
  }
  try {
    return Serve(*options);
  } catch (const std::exception& error) {  // such as a port that is taken
    std::cerr << error.what() << "\n";
    return CannotStart;
  }
}
