#include "analytics/service/cache/IOUtils.h"

#include "analytics/service/TallymetricLogs.h"
#include "engine/storage/Files.h"

namespace {

template <class F>
auto AccessFile(const char* tag, F access) -> decltype(access()) {
  const std::lock_guard lock(IOUtils::ReadWriteLocker);
  try {
    return access();
  } catch (const std::exception& error) {
    TallymetricLogs::Error(error.what(), tag);
    return decltype(access())();
  }
}

}  // namespace

void IOUtils::AppendStringToFile(const std::filesystem::path& path, std::string_view text) {
  AccessFile(__func__, [&] { Engine::Files::Append(path, text); });
}

std::optional<std::string> IOUtils::ReadAllFromFile(const std::filesystem::path& path) {
  return AccessFile(__func__, [&] { return Engine::Files::Read(path); });
}

bool IOUtils::ReplaceFile(const std::filesystem::path& path, const std::filesystem::path& by) {
  return AccessFile(__func__, [&] {
    std::filesystem::rename(by, path);
    return true;
  });
}
