#pragma once
#include <functional>

#include "engine/data/JsonOf.h"
#include "engine/skeleton/AnimationClip.h"

namespace Engine {

// How motion is written down, in skeletons and state machines alike.
//
// A value is a number, a list of numbers or a colour "#ffcc00":
//   x y move turn scaleX scaleY scale squash shear alpha color
// In a clip it may be a list of keys instead, [time, value..., "Ease"], where the ease says how the key is reached:
// softly when none is named, "Hold" jumps. Before the first key the target moves on from its rest; a clip with "loop"
// comes back to where it began.
//
//   "Idle": {
//     "duration": 1, "loop": true, "events": [[0.5, "blink"], [0.8, 1]],
//     "bones": {"body": {"squash": [[0.4, 0.1]], "sprite": [[0.5, "closed"], [0.6, "open"]]}}
//   }

// What stands still: the value a target has when nothing moves it.
struct ClipTarget {
  int Index;
  const ChannelValues& Rest;
  std::string_view Picture;
  int Order;
};

// Reads one of the values above; false when the name is none of them.
bool ReadRestValue(const JsonMember& from, ChannelValues& into, JsonReader& reader);

// `targets` is the name of the member that lists what is moved; `find` gives the target of a name, or fails.
AnimationClip ReadClip(const std::string& name, const JsonValue& from, std::string_view targets,
                       const std::function<ClipTarget(const std::string&)>& find, JsonReader& reader);

// All clips of an object. One that is "like" another has everything of it that it does not say anew.
std::vector<AnimationClip> ReadClips(const JsonValue& from, std::string_view targets,
                                     const std::function<ClipTarget(const std::string&)>& find, JsonReader& reader);

// Lays one text over another: objects member by member, anything else is replaced.
void Overlay(JsonValue& onto, const JsonValue& later);

}  // namespace Engine
