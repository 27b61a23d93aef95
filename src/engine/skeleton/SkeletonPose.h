#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/Mesh.h"
#include "engine/draw/Sprite.h"
#include "engine/skeleton/SkeletonData.h"

namespace Engine {

// Where the bones of one figure stand and what it shows. Values wait until somebody looks: a game without a window
// never computes them.
class SkeletonPose {
 public:
  // A flat map: two axes and an origin, in pixels.
  struct Place {
    Vec2 X{1, 0}, Y{0, 1}, Origin;
    Vec2 Point(Vec2 p) const { return X * p.x + Y * p.y + Origin; }
  };
  // What is drawn in one go, from back to front.
  struct Part {
    std::shared_ptr<Texture> texture;
    Mesh mesh;
  };

  void Show(std::shared_ptr<const SkeletonData> data);
  void SetSkin(const SkeletonData::Skin& skin);

  void RestBones();
  void RestPictures();
  void Apply(const AnimationClip& clip, float time);
  // Back to rest with everything that the clip moves.
  void Release(const AnimationClip& clip);

  // Differs whenever the figure may look different.
  std::uint32_t Changes() const { return _changes; }
  const Place& BonePlace(int bone);
  std::span<const Part> Parts();

 private:
  struct Bone {
    ChannelValues Values;
    const std::string* Picture;
    int Order;
    const std::string* Found = nullptr;  // the picture that the sprite was looked up for
    Engine::Sprite Sprite;
    Place At;
    Color Tint;
  };

  void Change();
  void PlaceBones();
  const Sprite& SpriteOf(Bone& bone);
  void Build();
  void Add(Bone& bone, const SkeletonData::Bone& rest);

  std::shared_ptr<const SkeletonData> _data;
  const SkeletonData::Skin* _skin = nullptr;
  std::vector<Bone> _bones;
  std::vector<int> _order;
  std::vector<Part> _parts;  // keep their room
  std::size_t _partCount = 0;
  std::uint32_t _changes = 1;
  bool _isPlaced = false, _isBuilt = false;
};

}  // namespace Engine
