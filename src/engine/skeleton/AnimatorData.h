#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/skeleton/AnimationClip.h"
#include "engine/skeleton/NamedFile.h"

namespace Engine {

// States with clips that move objects, as written in assets/animators/NAME.json:
//
//   {
//     "floats": {"Speed": 1},
//     "states": {
//       "Rest": {"on": {"Jump": "Jumping"}},
//       "Jumping": {"clip": "Jump", "speed": 2, "times": "Speed", "then": "Rest"}
//     },
//     "clips": {"Jump": {"duration": 1, "events": [[0.5, "OnTop"]], "objects": {"body": {"y": [[0.5, 1], [1, 0]]}}}}
//   }
//
// It begins with the first state. "on" names the triggers that lead on, "then" where it goes when the clip has ended.
// Clips are those of ClipReader.h: what they say counts from where the template has put an object, which is named by
// its path ("." is the object itself). An event calls the operation of that name.
struct AnimatorData {
  struct Way {
    std::string Trigger;
    int State;
  };
  struct State {
    std::string Name;
    int Clip = -1;
    float Speed = 1;
    std::string Times;  // the float that multiplies it
    std::vector<Way> On;
    int Then = -1;
  };
  struct Float {
    std::string Name;
    float Value;
  };

  std::string Name;
  std::vector<std::string> Paths;
  std::vector<AnimationClip> Clips;
  std::vector<State> States;
  std::vector<Float> Floats;

  static constexpr const char* Folder = "animators";
  static std::shared_ptr<const AnimatorData> Find(std::string_view name) { return NamedFile<AnimatorData>::Find(name); }
  // Reads a text as if it were such a file; throws JsonError.
  static std::shared_ptr<const AnimatorData> Read(std::string name, std::string_view text);
};

template <>
struct JsonOf<std::shared_ptr<const AnimatorData>> : NamedFile<AnimatorData> {};

}  // namespace Engine
