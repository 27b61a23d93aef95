/*
 * Reads and writes files below the data root, which is chosen at first use or set by SetDataRoot.
 * Write fills a temporary file and renames it over the target, so a reader finds either the old
 * text or the new one. Reading takes a shared lock, and the asynchronous functions run the same
 * code on the pool.
 */
#include "engine/storage/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/storage/FilesLock.h"

namespace Engine {

namespace {
constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
constexpr std::string_view TemporarySuffix = ".unfinished";

// Guards root. The number is atomic, so it can be read without the lock, and it changes whenever
// another folder is set.
std::mutex rootMutex;
std::filesystem::path root;
std::atomic<int> rootNumber = 1;

std::filesystem::path DefaultRoot() {
  const char* data = std::getenv("XDG_DATA_HOME");
  // A relative XDG_DATA_HOME is ignored, while "/data" gives "/data/knotwell". The user database
  // is asked only if HOME is unset or empty.
  if (data && *data == '/') return std::filesystem::path(data) / "knotwell";
  const char* home = std::getenv("HOME");
  const passwd* user = home && *home ? nullptr : getpwuid(getuid());
  return std::filesystem::path(user ? user->pw_dir : home ? home : "/") / ".local/share/knotwell";
}

// Opens a file with a shared lock. Unlike FileLock, it does not create a missing file.
struct Reader {
  explicit Reader(const std::filesystem::path& path) : File(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
    // A file that does not exist, or whose parent is no folder, leaves File negative instead of
    // throwing.
    if (File < 0 && errno != ENOENT && errno != ENOTDIR) ThrowFileError("Cannot open the file", path);
    // Only a wait interrupted by a signal is repeated. After another error, as on a file system
    // without locks, the file is read unlocked.
    while (File >= 0 && flock(File, LOCK_SH) != 0 && errno == EINTR) {
    }
  }
  ~Reader() {
    if (File >= 0) close(File);
  }
  int File;
};

// Turns "a/b.txt" into "a/.b.txt.unfinished". It lies in the same folder because a rename works
// only within one file system.
std::filesystem::path TemporaryPathOf(const std::filesystem::path& path) {
  std::string name(1, '.');
  name.append(path.filename().string()).append(TemporarySuffix);
  return path.parent_path() / name;
}
}  // namespace

std::filesystem::path DataRoot() {
  const std::lock_guard lock(rootMutex);
  if (root.empty()) root = DefaultRoot();
  MakeFolder(root);
  return root;
}

void SetDataRoot(std::filesystem::path folder) {
  const std::lock_guard lock(rootMutex);
  if (root == folder) return;
  root = std::move(folder);
  ++rootNumber;
}

int DataRootNumber() { return rootNumber; }

std::optional<std::string> Files::Read(const Path& path) {
  const Path full = DataRoot() / path;
  const Reader reader(full);
  if (reader.File < 0) return std::nullopt;
  std::string text = ReadWhole(reader.File, full);
  // Append puts this mark at the start of a new file; it is not part of the text.
  if (text.starts_with(ByteOrderMark)) text.erase(0, ByteOrderMark.size());
  return text;
}

std::optional<Files::Lines> Files::ReadLines(const Path& path) {
  const std::optional<std::string> text = Read(path);
  if (!text) return std::nullopt;
  Lines lines;
  for (std::size_t begin = 0; begin < text->size();) {
    // "a\r\nb" gives "a" and "b". Empty lines are kept, but a final line break adds no empty line
    // after it.
    const std::size_t end = std::min(text->find('\n', begin), text->size());
    const bool hasReturn = end > begin && (*text)[end - 1] == '\r';
    lines.push_back(text->substr(begin, end - begin - hasReturn));
    begin = end + 1;
  }
  return lines;
}

void Files::Write(const Path& path, std::string_view text) {
  const Path full = DataRoot() / path;
  const Path temporary = TemporaryPathOf(full);
  FileLock file(temporary);
  file.Resize(0);  // discards what a crash may have left in the temporary file
  file.Write(text);
  // The text must be on the disk before the rename, or a crash could leave the new name with
  // incomplete contents.
  file.Sync();
  if (rename(temporary.c_str(), full.c_str()) != 0) ThrowFileError("Cannot replace the file", full);
}

void Files::Append(const Path& path, std::string_view text) {
  if (text.empty()) return;
  FileLock file(path.is_absolute() ? path : DataRoot() / path);
  file.Write(file.Size() == 0 ? std::string(ByteOrderMark).append(text) : std::string(text));
}

Files::Lines Files::List(const Path& folder) {
  const Path full = DataRoot() / folder;
  Lines names;
  if (!std::filesystem::exists(full)) return names;
  for (const auto& entry : std::filesystem::directory_iterator(full)) {
    const std::string name = entry.path().filename().string();
    // Hides the temporary files of writes that are under way or were cut off.
    if (entry.is_regular_file() && !name.ends_with(TemporarySuffix)) names.push_back(name);
  }
  // A directory iterator has no fixed order.
  std::sort(names.begin(), names.end());
  return names;
}

// Returns false if there was nothing to delete; other errors throw.
bool Files::Delete(const Path& path) { return std::filesystem::remove(DataRoot() / path); }

std::optional<std::uintmax_t> Files::Size(const Path& path) {
  std::error_code error;
  const std::uintmax_t size = std::filesystem::file_size(DataRoot() / path, error);
  return error ? std::nullopt : std::optional(size);
}

Task<std::optional<Files::Lines>> Files::ReadLinesAsync(Path path) {
  // The job owns its path, since it can run after the caller's is gone.
  return OnPool([path = std::move(path)] { return ReadLines(path); });
}
Task<> Files::WriteAsync(Path path, std::string text) {
  return OnPool([path = std::move(path), text = std::move(text)] { Write(path, text); });
}

}  // namespace Engine
