#pragma once
#include <string>

// While it exists, a crash or an endless loop ends the process with a line that names the running case. It also limits
// the memory, so that a runaway allocation throws instead of exhausting the machine.
class CrashReporter {
 public:
  explicit CrashReporter(const std::string& caseName);
  ~CrashReporter();
  CrashReporter(const CrashReporter&) = delete;
  CrashReporter& operator=(const CrashReporter&) = delete;

  // Restarts the hang timer, which counts processor time. Call it once per frame.
  static void NoteProgress();
};
