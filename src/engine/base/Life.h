#pragma once
#include <cstdint>

namespace Engine {

// The slot through which a Ref or an Action checks that its target is still alive. Slots are reused but never freed,
// and their generation never repeats, so a reference is plain data that any thread may copy.
struct Life {
  std::uint64_t Generation = 1;
  std::uint32_t Use = 0;  // how often a pooled object has been taken from its pool
  Life* NextFree = nullptr;
};

// The slot of actions without an owner, which never expire.
inline constexpr Life Always;

// The base class of everything a Ref or an Action can point to.
class Tracked {
 public:
  Tracked() = default;
  Tracked(const Tracked&) {}
  Tracked& operator=(const Tracked&) { return *this; }
  virtual ~Tracked() { EndLife(); }

  const Life* GetLife() const {
    if (!_life) _life = NewLife();
    return _life;
  }

  // Cancels the callbacks left from the previous use of a pooled object. References stay valid.
  void BeginNewUse();

 protected:
  // Makes every Ref to this object null before the destructor runs.
  void EndLife();
  bool HasEnded() const { return _ended; }

 private:
  static Life* NewLife();

  mutable Life* _life = nullptr;
  bool _ended = false;
};

}  // namespace Engine
