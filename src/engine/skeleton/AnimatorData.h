#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/skeleton/AnimationClip.h"
#include "engine/skeleton/NamedFile.h"

namespace Engine {

// The states and clips of an Animator, read from assets/animators/NAME.json:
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
// The first state is the initial one. "on" maps triggers to next states, and "then" is the next state after the clip
// ends. ClipReader.h describes clips. Their values are relative to an object's transform in the template, and objects
// are named by path ("." is the animator's own object). An event calls the operation of that name.
struct AnimatorData {
  struct Transition {
    std::string Trigger;
    int State;
  };
  struct State {
    std::string Name;
    int Clip = -1;
    float Speed = 1;
    std::string Times;  // the name of the float parameter that multiplies Speed
    std::vector<Transition> On;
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
  // Parses the text of an animator file. Throws JsonError.
  static std::shared_ptr<const AnimatorData> Read(std::string name, std::string_view text);
};

template <>
struct JsonOf<std::shared_ptr<const AnimatorData>> : NamedFile<AnimatorData> {};

}  // namespace Engine
