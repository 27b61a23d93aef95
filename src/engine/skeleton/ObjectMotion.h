#pragma once
#include <string>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/objects/Object.h"
#include "engine/skeleton/AnimationClip.h"

namespace Engine {

// Puts the objects below one where a clip says, counted from where they stood at first.
class ObjectMotion {
 public:
  void Take(Object& root, const std::vector<std::string>& paths);  // the first time only
  void Apply(const AnimationClip& clip, float time);
  void Release(const AnimationClip& clip);  // back to where they stood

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
