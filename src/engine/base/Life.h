#pragma once
#include <cstdint>

namespace Engine {

// The place that tells whether a target still lives. Places are reused but never freed, and their generation
// never repeats, so a reference is plain data that any thread may copy.
struct Life {
  std::uint64_t Generation = 1;
  std::uint32_t Use = 0;  // pooled objects: 0 before the first use, then one more each time they are taken
  Life* NextFree = nullptr;
};

// The life of what has no owner.
inline constexpr Life Always;

// Base of everything a Ref or an Action can point to.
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

  // Ends the callbacks that an earlier use of a pooled object left behind; references stay valid.
  void BeginNewUse();

 protected:
  // Empties every reference before the destructor runs.
  void EndLife();
  bool HasEnded() const { return _ended; }

 private:
  static Life* NewLife();

  mutable Life* _life = nullptr;
  bool _ended = false;
};

}  // namespace Engine
