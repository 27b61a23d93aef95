#pragma once
#include <cstddef>

#include "engine/draw/Drawing.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, std::size_t),
                                                         void (*onFree)(const volatile void*));
#endif

// Counts what is allocated while it lives. Only a build with the sanitizers can tell; any other counts nothing.
class Allocations {
 public:
  Allocations() {
#ifdef __SANITIZE_ADDRESS__
    [[maybe_unused]] static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, std::size_t) { ++counted; }, [](const volatile void*) {});
#endif
    Engine::Drawing::Current().drawsOnlyWhenNeeded = true;  // a window's driver allocates as it likes
    counted = 0;
  }
  int Count() const { return counted; }

 private:
  static inline thread_local int counted = 0;
};
