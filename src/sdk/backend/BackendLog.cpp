/*
 * Appends text to a file through one work queue and shortens the file when it grows past its
 * limit. Append copies the text, since the caller's view may be gone when the queue gets to it.
 * Read finishes the queue first, so that earlier appends are in its result.
 */
#include "sdk/backend/BackendLog.h"

#include "engine/base/Guard.h"
#include "engine/objects/WorkQueue.h"
#include "engine/storage/Files.h"

using Engine::Files;

namespace {
constexpr const char* FileName = "backend-events.txt";

Engine::WorkQueue& Writing() {
  static Engine::WorkQueue queue;
  return queue;
}

std::string ReadFile() {
  std::string log;
  Engine::Guarded([&] { log = Files::Read(FileName).value_or(""); });
  return log;
}

void Write(const std::string& lines) {
  Files::Append(FileName, lines);
  if (Files::Size(FileName).value_or(0) <= BackendLog::MostCharacters) return;
  const std::string log = ReadFile();
  // Half of it goes, so that it is not cut at every line.
  const std::size_t start = log.find('\n', log.size() - BackendLog::MostCharacters / 2);
  // With 1,000,001 characters the search starts at 500,001, so at most 499,999 are kept, beginning
  // with a whole line.
  Files::Write(FileName, start == std::string::npos ? "" : std::string_view(log).substr(start + 1));
}
}  // namespace

void BackendLog::Append(std::string_view lines) {
  Writing().Add(
      [text = std::string(lines) + (lines.ends_with('\n') ? "" : "\n")] { Engine::Guarded([&text] { Write(text); }); });
}

std::string BackendLog::Read() {
  Writing().Finish();
  return ReadFile();
}
