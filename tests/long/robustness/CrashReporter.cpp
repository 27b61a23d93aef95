/*
 * Turns fatal signals and a stalled game into a message with the running case and a backtrace. The
 * constructor installs the handler, a timer and a memory limit, and the destructor takes them
 * back. The state is global because a signal handler gets no object, so only one reporter may
 * exist at a time.
 */
#include "long/robustness/CrashReporter.h"

#include <execinfo.h>
#include <sys/resource.h>
#include <sys/time.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <string_view>

namespace {

#ifdef __SANITIZE_ADDRESS__
// The sanitizers report crashes themselves, and reserve more memory than any limit allows.
constexpr int ReportedSignals[] = {SIGPROF, SIGABRT};
constexpr int HangSeconds = 200;
constexpr rlim_t MemoryLimit = RLIM_INFINITY;
#else
constexpr int ReportedSignals[] = {SIGPROF, SIGABRT, SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGTRAP};
constexpr int HangSeconds = 10;
constexpr rlim_t MemoryLimit = rlim_t(2) << 30;
#endif

std::string runningCase;
std::atomic<int> secondsWithoutProgress;
rlimit originalMemoryLimit;
struct sigaction originalActions[NSIG];

void WriteToStandardError(std::string_view text) {
  [[maybe_unused]] const auto written = write(STDERR_FILENO, text.data(), text.size());
}

void OnReportedSignal(int number) {
  // The timer ticks once per second of processor time. With a limit of 10, nine ticks without
  // progress return here and the tenth is reported.
  if (number == SIGPROF && ++secondsWithoutProgress < HangSeconds) return;
  WriteToStandardError(number == SIGPROF ? "\nThe game hangs: " : "\nThe game crashed: ");
  WriteToStandardError(runningCase);
  void* frames[24];
  backtrace_symbols_fd(frames, backtrace(frames, std::size(frames)), STDERR_FILENO);
  // The signal is blocked while its handler runs, so the raised one arrives on return and ends the
  // process by its default action.
  std::signal(number, SIG_DFL);
  std::raise(number);
}

void SetProcessorTimer(int seconds) {
  const itimerval timer{{seconds, 0}, {seconds, 0}};
  setitimer(ITIMER_PROF, &timer, nullptr);
}

}  // namespace

CrashReporter::CrashReporter(const std::string& caseName) {
  runningCase = caseName + "\n";
  NoteProgress();

  static char handlerStack[1 << 16];  // so that a stack overflow is reported too
  const stack_t stack{handlerStack, 0, sizeof(handlerStack)};
  sigaltstack(&stack, nullptr);
  struct sigaction action {};
  action.sa_handler = OnReportedSignal;
  action.sa_flags = SA_ONSTACK | SA_RESTART;
  for (const int number : ReportedSignals) sigaction(number, &action, &originalActions[number]);
  SetProcessorTimer(1);

  getrlimit(RLIMIT_DATA, &originalMemoryLimit);
  // A stricter limit that is already in force stays, and the hard limit is kept so that the
  // destructor can restore the old value.
  const rlimit limit{std::min(MemoryLimit, originalMemoryLimit.rlim_cur), originalMemoryLimit.rlim_max};
  setrlimit(RLIMIT_DATA, &limit);
}

CrashReporter::~CrashReporter() {
  setrlimit(RLIMIT_DATA, &originalMemoryLimit);
  // The timer stops before the handlers go, since a SIGPROF without a handler would end the
  // process.
  SetProcessorTimer(0);
  for (const int number : ReportedSignals) sigaction(number, &originalActions[number], nullptr);
}

void CrashReporter::NoteProgress() { secondsWithoutProgress = 0; }
