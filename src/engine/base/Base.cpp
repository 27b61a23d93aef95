#include <map>
#include <mutex>

#include "engine/base/Event.h"
#include "engine/base/Log.h"
#include "engine/base/Ref.h"
#include "engine/base/Words.h"

namespace Engine {

void ThrowEmptyReference(const char* where) {
  throw EmptyReference(std::string("A reference is used whose target is gone: ") + where);
}

std::uint64_t NextSubscriptionId() {
  static std::uint64_t last = 0;
  return ++last;
}

void LogCaught(const char* what) {
  Log::Error(what);
}

const std::string& NumberWord(long long value) {
  static std::mutex lock;
  static std::map<long long, std::string> words;
  const std::lock_guard guard(lock);
  return words.try_emplace(value, ToText(value)).first->second;
}

}  // namespace Engine
