#pragma once
#include "engine/base/Event.h"
#include "engine/objects/Component.h"
#include "engine/skeleton/Skeleton.h"

namespace Engine {

// Keeps its object at the x and y of a skeleton's bone while it is enabled.
class BoneFollower : public Component {
 public:
  Ref<Skeleton> skeleton;
  std::string bone;

  // Returns false and leaves the object where it is if the skeleton has no such bone.
  bool SetBone(std::string name);
  void Follow();  // moves the object immediately

 protected:
  void OnSwitched(bool enabled) override;

 private:
  Subscription _following;

  BOOST_DESCRIBE_CLASS(BoneFollower, (Component), (skeleton, bone), (), ())
};

}  // namespace Engine
