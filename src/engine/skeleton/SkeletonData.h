#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/skeleton/AnimationClip.h"
#include "engine/skeleton/NamedFile.h"

namespace Engine {

// A figure of bones that carry sprites, with its skins and clips, as written in assets/skeletons/NAME.json. The tool
// `preview` draws them as strips of pictures.
//
//   {
//     "bones": {
//       "body":  {"sprite": "pieces/bomb-body", "pivot": [0, -46]},
//       "spark": {"in": "body", "sprite": "spark", "at": [44, 47]}
//     },
//     "skins": {"default": {"spark": "pieces/bomb-spark"}, "cold": {"spark": null}},
//     "clips": {"Idle": {"duration": 1, "bones": {"spark": {"scale": [[0.3, 1.4], [0.6, 1]]}}}}
//   }
//
// Bones are drawn in their order, later ones on top. "at" is where a sprite's own pivot lies and "pivot" the point it
// turns and grows around (without one: the same), both in pixels of the whole drawing, whatever the bone hangs "in".
// The file's "origin" is the point of that drawing where the figure stands, and "ppu" says how many pixels are one unit
// of the world (100). A bone may "mirror" its sprite, and have the values and the "order" of ClipReader.h, which are
// its pose at rest. Sprites are named from the atlas, or by a word that the skins explain. A file that is "like"
// another says only what differs. A figure without art is nothing but clips with a duration and events.
struct SkeletonData {
  struct Bone {
    std::string Name;
    int Parent = -1;
    Vec2 Pivot;   // from the pivot of its parent
    Vec2 Sprite;  // from its pivot
    ChannelValues Rest = NeutralChannels;
    std::string Picture;
    bool IsMirrored = false;
    int Order = 0;
  };
  struct Skin {
    std::string Name;
    std::map<std::string, std::string, std::less<>> Pictures;
  };

  std::string Name;
  float PixelsPerUnit = 100;
  std::vector<Bone> Bones;  // in the order in which they are drawn
  std::vector<int> Tree;    // the same, parents first
  std::vector<Skin> Skins;  // the first one is "default"
  std::vector<AnimationClip> Clips;

  static constexpr const char* Folder = "skeletons";
  static std::shared_ptr<const SkeletonData> Find(std::string_view name) { return NamedFile<SkeletonData>::Find(name); }
  // Reads a text as if it were such a file; throws JsonError.
  static std::shared_ptr<const SkeletonData> Read(std::string name, std::string_view text);

  int FindBone(std::string_view name) const;  // -1: there is none
  const Skin* FindSkin(std::string_view name) const;
  const AnimationClip* FindClip(std::string_view name) const;
};

template <>
struct JsonOf<std::shared_ptr<const SkeletonData>> : NamedFile<SkeletonData> {};

}  // namespace Engine
