#include "analytics/service/cache/FileSystemEventCacher.h"

#include <algorithm>
#include <charconv>

#include "analytics/service/TallymetricLogs.h"
#include "analytics/service/cache/IOUtils.h"
#include "engine/storage/Files.h"
#include "sdk/core/util/SecurityUtils.h"
#include "sdk/core/util/TimeManager.h"

namespace {

constexpr const char* TAG = "FileSystemEventCacher";

// The second at which a file was started, which its name holds. Foreign files count as the oldest.
std::int64_t StartSecondOf(const std::filesystem::path& file) {
  constexpr std::string_view prefix = "events_";
  const std::string name = file.filename().string();
  std::int64_t second = 0;
  if (name.starts_with(prefix)) std::from_chars(name.data() + prefix.size(), name.data() + name.size(), second);
  return second;
}

}  // namespace

FileSystemEventCacher::FileSystemEventCacher(std::string passPhrase)
    : Hash(std::move(passPhrase)), ROOT_DIR(Engine::DataRoot() / Brivanta::Tallymetric::Constants::EVENT_CACHE_DIR) {
  const std::lock_guard lock(_lockObj);
  try {
    std::filesystem::create_directories(ROOT_DIR);
    FetchCachedFiles();
  } catch (const std::exception& error) {  // the game goes on without its old events
    TallymetricLogs::Error(error.what(), TAG);
  }
  BeginFile();
}

void FileSystemEventCacher::FetchCachedFiles() {
  for (const auto& entry : std::filesystem::directory_iterator(ROOT_DIR)) {
    if (!entry.is_regular_file()) continue;
    const std::string name = entry.path().filename().string();
    if (name.starts_with('.')) {  // such as a file whose replacement was interrupted
      TallymetricLogs::Warning("File name can not start with dot(.) -> " + name, "FetchCachedFiles");
      std::filesystem::remove(entry.path());
    } else {
      _cachedFiles.push_back(entry.path());
    }
  }
  std::sort(_cachedFiles.begin(), _cachedFiles.end(), [](const Path& a, const Path& b) {
    return std::pair(StartSecondOf(a), a) < std::pair(StartSecondOf(b), b);
  });
}

void FileSystemEventCacher::BeginFile() {
  TallymetricLogs::Debug("Events file name updated", TAG);
  // Names have whole seconds, and a file that is being sent is deleted afterwards. So no name is ever used again.
  _lastStartSecond = std::max(TimeManager::GetUtcNowUnixSeconds(), _lastStartSecond + 1);
  std::error_code error;
  while (true) {
    _currentEventCacheFilePath = ROOT_DIR / Engine::Format("events_{0}.dat", _lastStartSecond);
    if (!IsListed(_currentEventCacheFilePath) && !std::filesystem::exists(_currentEventCacheFilePath, error)) break;
    ++_lastStartSecond;
  }
  _eventCountInFile = 0;
}

void FileSystemEventCacher::CacheEvent(const Engine::JsonValue& event) {
  const std::lock_guard lock(_lockObj);
  const std::string text = ToText(event);
  TallymetricLogs::Debug("Cache Event: " + text, TAG);
  IOUtils::AppendStringToFile(_currentEventCacheFilePath, EncryptedLine(text));
  ++_eventCountInFile;
  AddFile(_currentEventCacheFilePath);
  if (_eventCountInFile > _maxEventCountInFile) BeginFile();
}

std::vector<IEventCacher::Batch> FileSystemEventCacher::GetEvents() {
  std::vector<Path> files;
  {
    const std::lock_guard lock(_lockObj);
    BeginFile();  // new events stay out of the files that are sent now
    files = _cachedFiles;
  }
  std::vector<Batch> batches;
  for (const Path& file : files)
    if (auto data = GetEventsFromFile(file)) batches.push_back(std::move(data));
  return batches;
}

std::shared_ptr<FileSystemCachedData> FileSystemEventCacher::GetEventsFromFile(const Path& file) {
  TallymetricLogs::Debug("Found '" + file.filename().string() + "' File", TAG);
  const auto remove = [&](const std::string& warning) {
    TallymetricLogs::Warning(warning + "! Removing file...", TAG);
    const std::lock_guard lock(_lockObj);
    RemoveFile(file);
    return nullptr;
  };
  const std::optional<std::string> text = IOUtils::ReadAllFromFile(file);
  if (!text) return remove("Error when reading file: " + file.string() + " is missing or unreadable");
  if (text->find_first_not_of('\n') == std::string::npos) return remove("File is empty");

  auto data = std::make_shared<FileSystemCachedData>();
  data->FileInfo = file;
  for (std::size_t begin = 0, end; begin < text->size(); begin = end + 1) {
    end = std::min(text->find('\n', begin), text->size());
    if (end == begin) continue;
    try {
      Engine::JsonValue event;
      std::string error;
      if (!ParseJson(SecurityUtils::Decrypt(text->substr(begin, end - begin), Hash), event, error))
        throw std::invalid_argument(error);
      if (!event.IsObject()) throw std::invalid_argument("It is not a JSON object");
      data->Events.push_back(std::move(event));
    } catch (const std::exception& error) {
      TallymetricLogs::Warning(Engine::Format("Error when reading event: {0}! Skipping event...", error.what()),
                               __func__);
    }
  }
  return data;
}

void FileSystemEventCacher::OnTrackResult(bool success, const Batch& data, const FailedEvents& failedEvents) {
  const auto sent = std::dynamic_pointer_cast<const FileSystemCachedData>(data);
  if (!sent) return;
  if (success || !failedEvents) {
    const std::lock_guard lock(_lockObj);
    return RemoveFile(sent->FileInfo);
  }
  // Without a network every file fails whole, again and again. It already holds what it should.
  if (failedEvents->size() < sent->Events.size()) UpdateFileWithEvents(sent->FileInfo, *failedEvents);
}

// The main thread caches events in the meantime, so the lock is held only to put the new file in place of the old one.
void FileSystemEventCacher::UpdateFileWithEvents(const Path& file, const std::vector<Engine::JsonValue>& events) {
  TallymetricLogs::Debug(__func__, TAG);
  std::string lines;
  for (const Engine::JsonValue& event : events) lines += EncryptedLine(ToText(event));
  const Path unfinished = ROOT_DIR / ".refused";
  bool isWritten = true;
  try {
    Engine::Files::Write(unfinished, lines + "\n");
  } catch (const std::exception& error) {
    TallymetricLogs::Warning(error.what(), TAG);
    isWritten = false;
  }
  const std::lock_guard lock(_lockObj);
  if (!IsListed(file)) return;
  // On a full disk the refused events are lost, or those that were accepted would be sent again and again.
  if (!isWritten || !IOUtils::ReplaceFile(file, unfinished)) RemoveFile(file);
}

std::string FileSystemEventCacher::EncryptedLine(const std::string& event) const {
  return SecurityUtils::Encrypt(event, Hash) + "\n";
}

bool FileSystemEventCacher::IsListed(const Path& file) const {
  // The current file is the last one. Comparing the texts is much faster than comparing the paths.
  return std::any_of(_cachedFiles.rbegin(), _cachedFiles.rend(),
                     [&file](const Path& one) { return one.native() == file.native(); });
}

void FileSystemEventCacher::AddFile(const Path& file) {
  if (IsListed(file)) return;
  _cachedFiles.push_back(file);
  if (_cachedFiles.size() > LargestFileCount) RemoveFile(Path(_cachedFiles.front()));
}

void FileSystemEventCacher::RemoveFile(const Path& file) {
  std::erase(_cachedFiles, file);
  std::error_code error;
  std::filesystem::remove(file, error);
  if (error)
    TallymetricLogs::Warning(Engine::Format("{0} cannot be deleted: {1}", file.string(), error.message()), TAG);
}

int FileSystemEventCacher::MaxEventCountInFile() const {
  const std::lock_guard lock(_lockObj);
  return _maxEventCountInFile;
}

void FileSystemEventCacher::SetMaxEventCountInFile(int count) {
  const std::lock_guard lock(_lockObj);
  _maxEventCountInFile = count;
}
