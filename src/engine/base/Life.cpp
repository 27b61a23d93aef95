#include "engine/base/Life.h"

#include <deque>

namespace Engine {

namespace {
struct Places {
  std::deque<Life> All;
  Life* Free = nullptr;
};

Places& GetPlaces() {
  static auto* places = new Places;  // outlives every static object that still points somewhere
  return *places;
}

Life endedLife{0, 0, nullptr};
}  // namespace

Life* Tracked::NewLife() {
  Places& places = GetPlaces();
  if (!places.Free) return &places.All.emplace_back();
  Life* life = places.Free;
  places.Free = life->NextFree;
  life->Use = 0;
  return life;
}

void Tracked::EndLife() {
  _ended = true;
  if (!_life || _life == &endedLife) {
    _life = &endedLife;
    return;
  }
  ++_life->Generation;
  Places& places = GetPlaces();
  _life->NextFree = places.Free;
  places.Free = _life;
  _life = &endedLife;
}

void Tracked::BeginNewUse() {
  const_cast<Life*>(GetLife())->Use++;
}

}  // namespace Engine
