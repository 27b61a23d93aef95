/*
 * Counts allocations per thread, by one of two ways chosen at compile time: a hook into the
 * sanitizer's allocator or a replaced `operator new`. Both raise the same counter, which the
 * constructor resets and `Count` reads.
 */
#include "support/Allocations.h"

#include <cstdlib>
#include <new>

namespace {
// One counter for the whole thread: creating a second `Allocations` also restarts the count of the
// first.
thread_local int counted = 0;
}

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
#define SANITIZER_HAS_HOOKS
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, std::size_t),
                                                         void (*onFree)(const volatile void*));
#else
void* operator new(std::size_t size) {
  ++counted;
  // `malloc(0)` may return null, which would look like a failure, so at least one byte is
  // requested.
  if (void* place = std::malloc(size ? size : 1)) return place;
  throw std::bad_alloc();
}
void operator delete(void* place) noexcept { std::free(place); }
void operator delete(void* place, std::size_t) noexcept { std::free(place); }
#endif

Allocations::Allocations() {
#ifdef SANITIZER_HAS_HOOKS
  // Static, so that the hooks are installed once, however many objects are created.
  [[maybe_unused]] static const int installed = __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void*, std::size_t) { ++counted; }, [](const volatile void*) {});
#endif
  Engine::Drawing::Current().drawsOnlyWhenNeeded = true;  // the graphics driver's allocations are not counted
  counted = 0;
}

int Allocations::Count() const { return counted; }
