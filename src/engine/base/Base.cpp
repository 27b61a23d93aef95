/*
 * Throws, counts and logs out of line for the headers' inline code.
 */
#include "engine/base/Event.h"
#include "engine/base/Log.h"
#include "engine/base/Ref.h"

namespace Engine {

void ThrowEmptyReference(const char* where) {
  throw EmptyReference(std::string("A null or expired Ref was dereferenced: ") + where);
}

std::uint64_t NextSubscriptionId() {
  static std::uint64_t last = 0;
  // The first id is 1, so the 0 of a default Subscription matches no listener.
  return ++last;
}

void LogCaught(const char* what) { Log::Error(what); }

}  // namespace Engine
