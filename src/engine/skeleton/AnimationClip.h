#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/skeleton/KeyedValue.h"

namespace Engine {

// A property that a clip can animate, on a bone or on an object below an Animator.
enum class Channel : std::uint8_t { X, Y, Turn, ScaleX, ScaleY, Squash, Shear, Red, Green, Blue, Alpha, Count };

using ChannelValues = std::array<float, static_cast<int>(Channel::Count)>;
inline constexpr ChannelValues NeutralChannels{0, 0, 0, 1, 1, 0, 0, 1, 1, 1, 1};

// An event at a given time of a clip. It has a name, an integer, or both.
struct AnimationEvent {
  std::string Name;
  int Value = 0;
  float Time = 0;
};

// Keyframed animation of several targets, which are indices into a list that the clip's owner keeps. Gameplay depends
// only on a clip's duration and events.
struct AnimationClip {
  struct Values {
    int Target;
    Channel What;
    KeyedValue Keys;
  };
  struct Step {
    float Time = 0;
    std::string Picture;
    int Order = 0;
  };
  struct Steps {
    int Target;
    std::vector<Step> Keys;
    const Step& At(float time) const;
  };

  std::string Name;
  float Duration = 0;
  bool Loops = false;
  std::vector<AnimationEvent> Events;  // sorted by time
  std::vector<Values> Moves;
  std::vector<Steps> Pictures, Orders;
};

}  // namespace Engine
