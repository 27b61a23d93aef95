/*
 * Hands out Life slots and takes them back through a free list threaded through NextFree. A slot
 * is made when GetLife is first called, so untracked objects cost none.
 */
#include "engine/base/Life.h"

#include <deque>

namespace Engine {

namespace {
struct LifeSlots {
  std::deque<Life> All;
  Life* Free = nullptr;
};

LifeSlots& GetLifeSlots() {
  static auto* slots = new LifeSlots;  // never freed, because static objects may still refer to a slot
  return *slots;
}

// Shared by all ended objects. Its generation 0 matches no real slot, as those start at 1.
Life endedLife{0, 0, nullptr};
}  // namespace

Life* Tracked::NewLife() {
  LifeSlots& slots = GetLifeSlots();
  // A deque does not move its elements when it grows at the end, so slot pointers stay valid.
  if (!slots.Free) return &slots.All.emplace_back();
  Life* life = slots.Free;
  slots.Free = life->NextFree;
  life->Use = 0;
  return life;
}

void Tracked::EndLife() {
  _ended = true;
  if (!_life || _life == &endedLife) {
    _life = &endedLife;
    return;
  }
  // Must come before the slot is reused, so that old references no longer match it.
  ++_life->Generation;
  LifeSlots& slots = GetLifeSlots();
  _life->NextFree = slots.Free;
  slots.Free = _life;
  _life = &endedLife;
}

void Tracked::BeginNewUse() { const_cast<Life*>(GetLife())->Use++; }

}  // namespace Engine
