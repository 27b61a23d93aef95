#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/skeleton/KeyedValue.h"

namespace Engine {

// What a clip can move: of a bone, or of an object below a state machine.
enum class Channel : std::uint8_t { X, Y, Turn, ScaleX, ScaleY, Squash, Shear, Red, Green, Blue, Alpha, Count };

using ChannelValues = std::array<float, static_cast<int>(Channel::Count)>;
inline constexpr ChannelValues NeutralChannels{0, 0, 0, 1, 1, 0, 0, 1, 1, 1, 1};

// A moment of a clip that others wait for: a name, a whole number, or both.
struct AnimationEvent {
  std::string Name;
  int Value = 0;
  float Time = 0;
};

// Keyed motion of several targets, counted by their place in a list that its owner keeps. Its length and its events
// are all that the rules of a game see.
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
  std::vector<AnimationEvent> Events;  // in the order of time
  std::vector<Values> Moves;
  std::vector<Steps> Pictures, Orders;
};

}  // namespace Engine
