#pragma once
#include <filesystem>
#include <mutex>

#include "analytics/service/cache/IEventCacher.h"

namespace Brivanta::Tallymetric::Constants {
constexpr const char* CACHE_DIR = "TallymetricCache";
constexpr const char* EVENT_CACHE_DIR = "TallymetricCache/Events";
}  // namespace Brivanta::Tallymetric::Constants

// The events of one cache file, in order.
class FileSystemCachedData : public ICachedData {
 public:
  std::filesystem::path FileInfo;
};

// Keeps events in small encrypted files, so that they survive the end of the game. Each file is sent as one batch.
class FileSystemEventCacher : public IEventCacher {
 public:
  // The oldest files are deleted beyond this, or a year without a network would fill the disk.
  static constexpr std::size_t LargestFileCount = 1000;

  explicit FileSystemEventCacher(std::string passPhrase);

  void CacheEvent(const Engine::JsonValue& event) override;
  std::vector<Batch> GetEvents() override;
  void OnTrackResult(bool success, const Batch& data, const FailedEvents& failedEvents) override;

  // A file is full when it has more events than this.
  int MaxEventCountInFile() const;
  void SetMaxEventCountInFile(int count);

 private:
  using Path = std::filesystem::path;

  // These need the lock.
  void FetchCachedFiles();
  void BeginFile();
  void AddFile(const Path& file);
  void RemoveFile(const Path& file);
  bool IsListed(const Path& file) const;

  // These take the lock themselves.
  std::shared_ptr<FileSystemCachedData> GetEventsFromFile(const Path& file);
  void UpdateFileWithEvents(const Path& file, const std::vector<Engine::JsonValue>& events);

  std::string EncryptedLine(const std::string& event) const;

  const std::string Hash;  // the pass phrase
  const Path ROOT_DIR;
  mutable std::mutex _lockObj;  // always locked before IOUtils::ReadWriteLocker
  Path _currentEventCacheFilePath;
  std::int64_t _lastStartSecond = 0;
  int _eventCountInFile = 0;
  int _maxEventCountInFile = 10;
  std::vector<Path> _cachedFiles;  // oldest first
};
