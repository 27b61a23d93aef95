#pragma once
#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

[[noreturn]] void ThrowFileError(const char* what, const std::filesystem::path& path);
void MakeFolder(const std::filesystem::path& folder);  // also creates its parents, all with owner-only access
std::string ReadWhole(int file, const std::filesystem::path& path);

// Opens or creates a file and holds an exclusive lock on it, against both other threads and other processes.
class FileLock {
 public:
  explicit FileLock(const std::filesystem::path& path);
  ~FileLock();
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;

  std::size_t Size() const;
  std::string Read() const { return ReadWhole(_file, _path); }
  void Write(std::string_view text);  // appends the whole text or nothing
  void Resize(std::size_t size);
  void Sync();  // flushes to the disk, so that the data survives a power loss

 private:
  std::filesystem::path _path;
  int _file;
};

}  // namespace Engine
