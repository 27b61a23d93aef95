#include <pty.h>
#include <unistd.h>

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/base/Log.h"
#include "engine/storage/Files.h"
#include "support/EngineTest.h"

namespace {

class LogTest : public EngineTest {};

// As after Ctrl-S, or when the network of a remote terminal is gone.
TEST_F(LogTest, NobodyWaitsForATerminalThatTakesNoText) {
  constexpr int lines = 20'000;
  int reader = -1, terminal = -1;
  ASSERT_EQ(openpty(&reader, &terminal, nullptr, nullptr, nullptr), 0);
  const int before = dup(STDERR_FILENO);
  dup2(terminal, STDERR_FILENO);
  Engine::Log::SetFile(Engine::DataRoot() / "log.txt");
  Engine::Log::SetConsole(true);

  std::mutex mutex;
  std::condition_variable changed;
  bool isWritten = false;
  std::string printed;
  std::thread person([&] {
    std::unique_lock lock(mutex);
    EXPECT_TRUE(changed.wait_for(lock, std::chrono::seconds(30), [&] { return isWritten; }));
    lock.unlock();
    char text[4096];
    while (!printed.ends_with("the end\r\n"))
      printed.append(text, std::max<ssize_t>(read(reader, text, sizeof text), 0));
  });
  for (int i = 0; i < lines; ++i) Engine::Log::Info("line {}", i);
  Engine::Log::Info("the end");
  {
    const std::lock_guard lock(mutex);
    isWritten = true;
  }
  changed.notify_all();
  person.join();

  Engine::Log::SetConsole(false);
  Engine::Log::SetFile("");
  dup2(before, STDERR_FILENO);
  for (const int file : {before, terminal, reader}) close(file);
  const std::string file = Engine::Files::Read(Engine::DataRoot() / "log.txt").value();
  EXPECT_EQ(std::ranges::count(file, '\n'), lines + 1);
  EXPECT_TRUE(printed.starts_with("line 0\r\nline 1\r\n"));
}

}  // namespace
