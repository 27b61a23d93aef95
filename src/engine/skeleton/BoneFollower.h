#pragma once
#include "engine/base/Event.h"
#include "engine/objects/Component.h"
#include "engine/skeleton/Skeleton.h"

namespace Engine {

// Keeps its object on a bone of a skeleton, in x and y, while it is on.
class BoneFollower : public Component {
 public:
  Ref<Skeleton> skeleton;
  std::string bone;

  // False, and it stays where it is, when the skeleton has no such bone.
  bool SetBone(std::string name);
  void Follow();  // now

 protected:
  void OnSwitched(bool enabled) override;

 private:
  Subscription _following;

  BOOST_DESCRIBE_CLASS(BoneFollower, (Component), (skeleton, bone), (), ())
};

}  // namespace Engine
