#pragma once
#include <exception>

namespace Engine {

void LogCaught(const char* what);

// Runs a hook or callback and logs any exception instead of letting it propagate.
template <class F>
void Guarded(F&& f) {
  try {
    f();
  } catch (const std::exception& error) {
    LogCaught(error.what());
  } catch (...) {
    LogCaught("an unknown error");
  }
}

}  // namespace Engine
