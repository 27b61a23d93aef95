#pragma once
#include <string>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/objects/Object.h"
#include "engine/skeleton/AnimationClip.h"

namespace Engine {

// Applies a clip to the objects below a root, relative to their initial transforms.
class ObjectMotion {
 public:
  void Take(Object& root, const std::vector<std::string>& paths);  // only the first call has an effect
  void Apply(const AnimationClip& clip, float time);
  void Release(const AnimationClip& clip);  // restores the initial values

 private:
  struct Target {
    Ref<Object> What;
    Vec3 Position, Scale;
    float Angle = 0;
    Color Tint;
    Engine::Sprite Sprite;
    ChannelValues Values = NeutralChannels;
  };
  void Place(const AnimationClip& clip);

  std::vector<Target> _targets;
};

}  // namespace Engine
