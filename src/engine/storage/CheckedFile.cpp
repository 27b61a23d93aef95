#include "engine/storage/CheckedFile.h"

#include "engine/base/Log.h"
#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"

namespace Engine {

namespace {
Files::Path CopyOf(const Files::Path& path) { return path.string() + ".copy"; }

// The copy has the checksum in its first line.
std::string WithChecksum(std::string_view text) { return ToHex(Sha256(text)).append("\n").append(text); }

std::optional<std::string> ReadCopy(const Files::Path& path) {
  const std::optional<std::string> copy = Files::Read(CopyOf(path));
  if (!copy) return std::nullopt;
  const std::size_t end = copy->find('\n');
  if (end == std::string::npos || WithChecksum(copy->substr(end + 1)) != *copy) return std::nullopt;
  return copy->substr(end + 1);
}
}  // namespace

std::optional<std::string> CheckedFile::Read(const Files::Path& path) {
  std::exception_ptr failure;
  const auto tryToRead = [&](auto read) -> std::optional<std::string> {
    try {
      return read(path);
    } catch (const std::exception&) {  // a bad sector in one file must not hide the other
      failure = std::current_exception();
      return std::nullopt;
    }
  };
  const std::optional<std::string> text = tryToRead(&Files::Read), copy = tryToRead(&ReadCopy);
  if (!text && !copy && failure) std::rethrow_exception(failure);
  if (text == copy) return text;
  if (copy) Log::Warning("{} is missing or damaged and is restored from its copy", path.string());
  const std::optional<std::string>& intact = copy ? copy : text;
  try {
    Write(path, *intact);
  } catch (const std::exception& error) {
    Log::Warning("{} cannot be repaired: {}", path.string(), error.what());
  }
  return intact;
}

// The copy comes first: the reader prefers it, so it must never be older than the file. Once it is written, the text is
// saved, and reporting a failure would be wrong.
void CheckedFile::Write(const Files::Path& path, std::string_view text) {
  Files::Write(CopyOf(path), WithChecksum(text));
  try {
    Files::Write(path, text);
  } catch (const std::exception& error) {
    Log::Warning("Only the copy of {} is written: {}", path.string(), error.what());
  }
}

}  // namespace Engine
