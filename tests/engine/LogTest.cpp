/*
 * Points the standard error output at a pipe or a terminal that the test controls, then checks
 * what the log prints there. The parameter chooses the terminal when true.
 */
#include <poll.h>
#include <pty.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "engine/storage/Files.h"
#include "support/EngineTest.h"

namespace {

// The log prints into a terminal or a pipe, which the test reads.
class LogTest : public EngineTest, public testing::WithParamInterface<bool> {
 protected:
  void SetUp() override {
    int ends[2] = {-1, -1};
    ASSERT_EQ(GetParam() ? openpty(&ends[0], &ends[1], nullptr, nullptr, nullptr) : pipe(ends), 0);
    _reader = ends[0];
    // Standard error becomes the writing end, so the extra descriptor can be closed.
    dup2(ends[1], STDERR_FILENO);
    close(ends[1]);
    Engine::Log::SetConsole(true);
  }
  ~LogTest() override {
    dup2(_before, STDERR_FILENO);
    Engine::Log::SetConsole(false);
    for (const int file : {_before, _reader}) close(file);
  }

  // Reads what arrives within the time.
  void Read(int milliseconds) {
    char text[4096];
    // The wait starts again after each chunk, so this returns once nothing has come for that long,
    // or on a hang-up without data.
    for (pollfd reader{_reader, POLLIN, 0}; poll(&reader, 1, milliseconds) > 0 && (reader.revents & POLLIN);)
      Printed.append(text, std::max<ssize_t>(read(_reader, text, sizeof text), 0));
    // A terminal turns each line feed into a carriage return and a line feed.
    std::erase(Printed, '\r');
  }
  std::string Printed;

 private:
  // Saved during construction, before SetUp redirects the output, and put back by the destructor.
  const int _before = dup(STDERR_FILENO);
  int _reader = -1;
};

// As after Ctrl-S, or when the network of a remote terminal is gone.
TEST_P(LogTest, NobodyWaitsForAnOutputThatIsNotRead) {
  // About 209,000 bytes, more than the 65,536 that a Linux pipe holds by default, so a blocking
  // write would hang here.
  constexpr int lines = 20'000;
  Engine::Log::SetFile(Engine::DataRoot() / "log.txt");
  for (int i = 0; i < lines; ++i) Engine::Log::Info("line {}", i);
  Engine::Log::SetFile("");
  const std::string file = Engine::Files::Read(Engine::DataRoot() / "log.txt").value();
  EXPECT_EQ(std::ranges::count(file, '\n'), lines);

  for (int tries = 0; tries < 1000 && !Printed.ends_with("\nonce more\n"); ++tries) {
    Read(10);
    Engine::Log::Info("once more");
  }
  EXPECT_TRUE(Printed.starts_with("line 0\nline 1\n"));
  EXPECT_TRUE(Printed.ends_with("\nonce more\n"));
}

TEST_P(LogTest, TheLastLineBeforeACrashIsPrinted) {
  const pid_t child = fork();
  if (child == 0) {
    Engine::Log::Info("the last line");
    // Skips exit handlers and the flushing of buffers, so the line must be out when Info returns.
    _exit(0);
  }
  waitpid(child, nullptr, 0);
  for (int tries = 0; tries < 100 && Printed.empty(); ++tries) Read(10);
  EXPECT_EQ(Printed, "the last line\n");
}

INSTANTIATE_TEST_SUITE_P(Outputs, LogTest, testing::Bool());

}  // namespace
