/*
 * Gives one holder at a time exclusive use of a file through flock, and reads, appends, shortens
 * and syncs it through the same descriptor. The constructor returns once it holds the lock, and
 * closing the descriptor ends it. ThrowFileError takes its reason from errno, so nothing that can
 * change errno may run before it.
 */
#include "engine/storage/FilesLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Engine {

void ThrowFileError(const char* what, const std::filesystem::path& path) {
  throw std::filesystem::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

void MakeFolder(const std::filesystem::path& folder) {
  struct stat status;
  if (folder.empty() || stat(folder.c_str(), &status) == 0) return;
  MakeFolder(folder.parent_path());
  // EEXIST means that another thread or process made the folder since the check above, which is
  // fine.
  if (mkdir(folder.c_str(), 0700) != 0 && errno != EEXIST) ThrowFileError("Cannot make the folder", folder);
}

std::string ReadWhole(int file, const std::filesystem::path& path) {
  struct stat status;
  if (fstat(file, &status) != 0) ThrowFileError("Cannot read the file", path);
  std::string text(static_cast<std::size_t>(status.st_size), '\0');
  for (std::size_t done = 0; done < text.size();) {
    const ssize_t count = pread(file, text.data() + done, text.size() - done, static_cast<off_t>(done));
    // The file is shorter than fstat said. With 60 of 100 bytes read, the text is cut to 60, which
    // also ends the loop.
    if (count == 0) text.resize(done);
    if (count > 0) done += static_cast<std::size_t>(count);
    if (count < 0 && errno != EINTR) ThrowFileError("Cannot read the file", path);
  }
  return text;
}

FileLock::FileLock(const std::filesystem::path& path) : _path(path) {
  const auto tryOpen = [&] { return open(path.c_str(), O_RDWR | O_APPEND | O_CREAT | O_CLOEXEC, 0600); };
  while (true) {
    _file = tryOpen();
    if (_file < 0 && errno == ENOENT) {
      MakeFolder(path.parent_path());
      _file = tryOpen();
    }
    if (_file < 0) ThrowFileError("Cannot open the file", path);
    while (flock(_file, LOCK_EX) != 0 && errno == EINTR) {
    }
    struct stat own, current;
    // After a rename over the path, the lock is on an old file that nobody else opens, so only
    // matching inodes count.
    if (fstat(_file, &own) == 0 && stat(path.c_str(), &current) == 0 && own.st_ino == current.st_ino) return;
    close(_file);  // the file was replaced while we waited for the lock
  }
}

FileLock::~FileLock() { close(_file); }

std::size_t FileLock::Size() const { return static_cast<std::size_t>(lseek(_file, 0, SEEK_END)); }

void FileLock::Write(std::string_view text) {
  const std::size_t before = Size();
  while (!text.empty()) {
    const ssize_t written = write(_file, text.data(), text.size());
    if (written >= 0) {
      text.remove_prefix(static_cast<std::size_t>(written));
    } else if (errno != EINTR) {
      // Resize can change errno, so the reason is kept. If 30 of 100 bytes reached a file of 500,
      // it is cut back to 500.
      const int reason = errno;
      Resize(before);
      errno = reason;
      ThrowFileError("Cannot write the file", _path);
    }
  }
}

void FileLock::Resize(std::size_t size) {
  if (ftruncate(_file, static_cast<off_t>(size)) != 0) ThrowFileError("Cannot shorten the file", _path);
}

void FileLock::Sync() {
  if (fsync(_file) != 0) ThrowFileError("Cannot write the file to the disk", _path);
}

}  // namespace Engine
