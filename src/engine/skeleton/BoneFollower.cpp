/*
 * Moves an object to a bone's world position in the loop's Followers phase while enabled.
 */
#include "engine/skeleton/BoneFollower.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/frame/Loop.h"
#include "engine/objects/Object.h"

namespace Engine {

ENGINE_COMPONENT(BoneFollower);

bool BoneFollower::SetBone(std::string name) {
  // The name is kept even if the bone is unknown, and Follow does nothing until it can be found.
  bone = std::move(name);
  const bool isKnown = skeleton && skeleton->FindBone(bone) >= 0;
  if (isKnown) Follow();
  return isKnown;
}

void BoneFollower::Follow() {
  Skeleton* figure = skeleton.Get();
  const int index = figure ? figure->FindBone(bone) : -1;
  if (index < 0) return;
  const Vec3 at = figure->BoneToWorld(index);
  Transform& place = GetTransform();
  const Vec3 now = place.Position();
  // Keeps the object's own z, and skips the write when x and y are unchanged.
  if (at.x != now.x || at.y != now.y) place.SetPosition({at.x, at.y, now.z});
}

void BoneFollower::OnSwitched(bool enabled) {
  Event<>& phase = Loop::Current().In(Phase::Followers);
  if (enabled)
    _following = phase.Add(this, &BoneFollower::Follow);
  else
    phase.Remove(_following);
}

}  // namespace Engine
