#pragma once
#include <functional>

#include "engine/data/JsonOf.h"
#include "engine/skeleton/AnimationClip.h"

namespace Engine {

// The JSON format of animation clips, for both skeletons and animators.
//
// These properties take a number, a list of numbers or a colour "#ffcc00":
//   x y move turn scaleX scaleY scale squash shear alpha color
// In a clip a property may be a list of keys instead, [time, value..., "Ease"]. The ease says how the key is reached:
// smoothly if none is named, and with a jump for "Hold". Before the first key the target moves from its rest value. A
// clip with "loop" returns to its first value at the end.
//
//   "Idle": {
//     "duration": 1, "loop": true, "events": [[0.5, "blink"], [0.8, 1]],
//     "bones": {"body": {"squash": [[0.4, 0.1]], "sprite": [[0.5, "closed"], [0.6, "open"]]}}
//   }

// A target of a clip, with the values it has when it is not animated.
struct ClipTarget {
  int Index;
  const ChannelValues& Rest;
  std::string_view Picture;
  int Order;
};

// Reads one of the properties above. Returns false if the name is not one of them.
bool ReadRestValue(const JsonMember& from, ChannelValues& into, JsonReader& reader);

// `targets` names the JSON member that lists the animated targets. `find` returns the target of a name, or throws.
AnimationClip ReadClip(const std::string& name, const JsonValue& from, std::string_view targets,
                       const std::function<ClipTarget(const std::string&)>& find, JsonReader& reader);

// Reads all clips of a JSON object. A clip that is "like" another inherits everything it does not override.
std::vector<AnimationClip> ReadClips(const JsonValue& from, std::string_view targets,
                                     const std::function<ClipTarget(const std::string&)>& find, JsonReader& reader);

// Merges `later` into `onto`: objects member by member; any other value is replaced.
void Overlay(JsonValue& onto, const JsonValue& later);

}  // namespace Engine
