/*
 * Writes crash reports to files, for exceptions the game has handled and for fatal signals. Each
 * change of the user, keys or lines goes through Change, which locks the data and prepares a full
 * crash report in advance. The signal handler only writes that text and adds the signal's name and
 * the stack. Two report slots take turns, so the handler can read one while the other is being
 * filled. LogException builds its report from the same Header but writes it at once.
 */
#include "sdk/adapters/FirebaseCrashClient.h"

#include <execinfo.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <csignal>
#include <mutex>

#include "engine/base/Log.h"
#include "engine/data/DateText.h"
#include "engine/device/DeviceFacts.h"
#include "engine/storage/Files.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Calls;
using Engine::DeviceFacts;
using Engine::Files;

namespace {

constexpr std::size_t MostLetters = 10000;  // of the lines in a report
constexpr int FatalSignals[] = {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL};

// A signal handler cannot allocate, so the report is ready before the crash, except for the stack.
struct CrashReport {
  std::string Folder, File, Text;
};
std::array<CrashReport, 2> crashReports;
// Points to the finished slot, or is null when there is nothing to write.
std::atomic<const CrashReport*> nextCrashReport;
std::atomic<bool> isCrashing;  // the other threads may still log, and the handler reads the report
// Has the same order as FatalSignals, so one index serves both.
std::array<struct sigaction, std::size(FatalSignals)> earlierHandlers;

// write may take only part of the text, so the rest is tried again. An error ends the loop
// quietly, since a handler has nowhere to report it.
void WriteAll(int file, std::string_view text) {
  while (!text.empty()) {
    const ssize_t written = write(file, text.data(), text.size());
    if (written <= 0) return;
    text.remove_prefix(static_cast<std::size_t>(written));
  }
}

void OnFatalSignal(int signal, siginfo_t* info, void*) {
  isCrashing = true;
  // Taking the pointer leaves null behind, so if several threads crash, only the first one writes
  // the report.
  if (const CrashReport* report = nextCrashReport.exchange(nullptr)) {
    // Fails harmlessly if the folder exists. It is made here because no report may have been
    // written before.
    mkdir(report->Folder.c_str(), 0700);
    const int file = open(report->File.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    WriteAll(file, report->Text);
    const char* name = sigabbrev_np(signal);
    WriteAll(file, name ? name : "unknown signal");
    WriteAll(file, "\n");
    std::array<void*, 64> stack;
    // This variant writes straight to the file, while backtrace_symbols would allocate its result.
    backtrace_symbols_fd(stack.data(), backtrace(stack.data(), static_cast<int>(stack.size())), file);
    close(file);
  }
  // The process ends as it would have without this handler: the failing instruction runs again.
  for (std::size_t i = 0; i < std::size(FatalSignals); ++i)
    if (FatalSignals[i] == signal) sigaction(signal, &earlierHandlers[i], nullptr);
  // A signal sent by raise, abort or kill would not come again by itself after the return. The
  // raised one stays blocked until this handler ends and then meets the earlier handler.
  if (info->si_code <= 0) raise(signal);  // no instruction has failed
}

// An endless recursion leaves no room for the handler on the stack of the main thread.
void PrepareHandlerStack() {
  // Static, because the system keeps using this memory after the function has returned. It has
  // 65536 bytes.
  static std::array<char, 1 << 16> memory;
  stack_t current = {};
  if (sigaltstack(nullptr, &current) != 0 || !(current.ss_flags & SS_DISABLE)) return;  // as with sanitizers
  const stack_t stack = {.ss_sp = memory.data(), .ss_flags = 0, .ss_size = memory.size()};
  sigaltstack(&stack, nullptr);
}

void ListenToFatalSignals() {
  void* frame = nullptr;
  backtrace(&frame, 1);  // its first call allocates
  PrepareHandlerStack();
  for (std::size_t i = 0; i < std::size(FatalSignals); ++i) {
    struct sigaction action = {};
    action.sa_sigaction = OnFatalSignal;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    sigaction(FatalSignals[i], &action, &earlierHandlers[i]);
  }
}

void DeleteOldReports() {
  const Files::Lines names = Files::List(FirebaseCrashClient::Folder);
  // Relies on the list having the oldest names first. With 23 files and a limit of 20, the indexes
  // 0, 1 and 2 are deleted. Adding on the left avoids an unsigned subtraction that would wrap
  // around when there are fewer than 20 files.
  for (std::size_t i = 0; i + FirebaseCrashClient::MostFiles < names.size(); ++i)
    Files::Delete(Files::Path(FirebaseCrashClient::Folder) / names[i]);
}

std::string NameOf(Engine::DateTime time, int number) {
  return Engine::Format("{0}-{1}.txt", Engine::ToText(std::chrono::floor<std::chrono::seconds>(time)), number);
}

void AppendLine(std::string& lines, const std::string& line) {
  lines += line + "\n";
  // Cuts at the end of a line, so no partial line remains. With 10005 characters the search begins
  // at index 5, and everything up to the newline found there goes. A single line above the limit
  // is removed whole.
  if (lines.size() > MostLetters) lines.erase(0, lines.find('\n', lines.size() - MostLetters) + 1);
}

}  // namespace

FirebaseCrashClient::FirebaseCrashClient() {
  Engine::Guarded(DeleteOldReports);
  _logListener = Engine::Log::AddListener([this](Engine::LogLevel, const std::string& line) {
    try {
      Change([&] { AppendLine(_gameLog, line); });
    } catch (const std::exception&) {  // the data folder is out of reach; any thread may log, and none expects this
    }
  });
  // Changes nothing, but prepares the first report, so a crash before the first log line is
  // recorded too.
  Change([] {});
  static std::once_flag isListening;
  // The handlers belong to the process, so a second client must not install them again: it would
  // save OnFatalSignal as the earlier handler.
  std::call_once(isListening, ListenToFatalSignals);
}

FirebaseCrashClient::~FirebaseCrashClient() {
  Engine::Log::RemoveListener(_logListener);
  // A crash after this point finds null and leaves no report.
  nextCrashReport = nullptr;
}

template <class F>
void FirebaseCrashClient::Change(F change) {
  const std::lock_guard lock(_mutex);
  change();
  PrepareCrashReport();
}

std::string FirebaseCrashClient::Header() const {
  std::string text = Engine::Format("{0} {1}, {2} {3}\n", DeviceFacts::ProductName, DeviceFacts::Version,
                                    DeviceFacts::OperatingSystem(), DeviceFacts::OperatingSystemVersion()) +
                     _gameLog;
  if (!_userId.empty()) text += Engine::Format("User: {0}\n", _userId);
  for (const auto& [key, value] : _keys) text += Engine::Format("{0}: {1}\n", key, value);
  return text + _lines;
}

void FirebaseCrashClient::PrepareCrashReport() {
  if (isCrashing) return;
  const CrashReport* current = nextCrashReport;
  // Fills the slot that the handler would not read. At first the pointer is null, so slot 0 is
  // used, and then the two alternate.
  CrashReport& next = crashReports[current == &crashReports[0] ? 1 : 0];
  const Files::Path folder = Engine::DataRoot() / Folder;
  next = {folder, folder / NameOf(Engine::Time::Utc(), _reports), Header()};
  // Published last, when all three texts are complete.
  nextCrashReport = &next;
}

void FirebaseCrashClient::SetUserId(const std::string& userId) {
  Calls::Note("FirebaseCrash.SetUserId", userId);
  Change([&] { _userId = userId; });
}

void FirebaseCrashClient::SetCustomKey(const std::string& key, const std::string& value) {
  Calls::Note("FirebaseCrash.SetCustomKey", key, value);
  Change([&] { _keys[key] = value; });
}

void FirebaseCrashClient::Log(const std::string& line) {
  Calls::Note("FirebaseCrash.Log", line);
  Change([&] { AppendLine(_lines, line); });
}

void FirebaseCrashClient::LogException(const std::string& message) {
  Calls::Note("FirebaseCrash.LogException", message);
  std::string name, report;
  Change([&] {
    // The number keeps names apart within one second: two exceptions then end in "-0.txt" and
    // "-1.txt".
    name = NameOf(Engine::Time::Utc(), _reports++);  // the next one gets a file of its own
    report = Header() + message + "\n";
    // These lines belong to the report just made. The game's log, the keys and the user id stay
    // for the next one.
    _lines.clear();
  });
  // Outside the lock, because the warning below could come back to the log listener, which takes
  // the same mutex.
  try {
    Files::Write(Files::Path(Folder) / name, report);
    DeleteOldReports();
  } catch (const std::exception& error) {
    SDKLog::Warning(Engine::Format("The crash report cannot be written: {0}", error.what()));
  }
}
