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

// The bones, skins and clips of a skeleton, read from assets/skeletons/NAME.json. The `preview` tool draws the clips as
// strips of frames.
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
// Bones are drawn in order, later ones on top, and "in" names the parent bone. "at" is the position of the sprite's own
// pivot, and "pivot" is the point that the bone rotates and scales around (default: "at"). Both are in pixels of the
// whole artwork, not relative to the parent. The file's "origin" is the point of the artwork that lies at the object's
// position, and "ppu" is the pixels per world unit (default 100). A bone may "mirror" its sprite, and may have the
// properties and the "order" of ClipReader.h, which make its setup pose. A "sprite" is an atlas name, or a placeholder
// that the skins map to one. A file that is "like" another lists only the differences. A skeleton without art has only
// clips with a duration and events.
struct SkeletonData {
  struct Bone {
    std::string Name;
    int Parent = -1;
    Vec2 Pivot;   // relative to the parent's pivot
    Vec2 Sprite;  // relative to this bone's pivot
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
  std::vector<Bone> Bones;  // in draw order
  std::vector<int> Tree;    // bone indices, parents first
  std::vector<Skin> Skins;  // the first one is "default"
  std::vector<AnimationClip> Clips;

  static constexpr const char* Folder = "skeletons";
  static std::shared_ptr<const SkeletonData> Find(std::string_view name) { return NamedFile<SkeletonData>::Find(name); }
  // Parses the text of a skeleton file. Throws JsonError.
  static std::shared_ptr<const SkeletonData> Read(std::string name, std::string_view text);

  int FindBone(std::string_view name) const;  // -1 if not found
  const Skin* FindSkin(std::string_view name) const;
  const AnimationClip* FindClip(std::string_view name) const;
};

template <>
struct JsonOf<std::shared_ptr<const SkeletonData>> : NamedFile<SkeletonData> {};

}  // namespace Engine
