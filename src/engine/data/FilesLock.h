#pragma once
#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

[[noreturn]] void ThrowFileError(const char* what, const std::filesystem::path& path);
void MakeFolder(const std::filesystem::path& folder);  // with those above it, for their owner only
std::string ReadWhole(int file, const std::filesystem::path& path);

// Opens a file, made when it is missing, and keeps every other lock on it waiting: of this process and of others.
class FileLock {
 public:
  explicit FileLock(const std::filesystem::path& path);
  ~FileLock();
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;

  std::size_t Size() const;
  std::string Read() const { return ReadWhole(_file, _path); }
  void Write(std::string_view text);  // at the end; all of it or nothing
  void Resize(std::size_t size);
  void Sync();  // returns when a loss of power can no longer undo it

 private:
  std::filesystem::path _path;
  int _file;
};

}  // namespace Engine
