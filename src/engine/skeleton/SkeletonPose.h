#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/Mesh.h"
#include "engine/draw/Sprite.h"
#include "engine/skeleton/SkeletonData.h"

namespace Engine {

// The current pose of one skeleton: its bone transforms and meshes. They are computed on demand, so a headless game
// never computes them.
class SkeletonPose {
 public:
  // A 2D affine transform: two axes and an origin, in pixels.
  struct Place {
    Vec2 X{1, 0}, Y{0, 1}, Origin;
    Vec2 Point(Vec2 p) const { return X * p.x + Y * p.y + Origin; }
  };
  // A mesh with one texture. Parts are drawn from back to front.
  struct Part {
    std::shared_ptr<Texture> texture;
    Mesh mesh;
  };

  void Show(std::shared_ptr<const SkeletonData> data);
  void SetSkin(const SkeletonData::Skin& skin);

  void RestBones();
  void RestPictures();
  void Apply(const AnimationClip& clip, float time);
  // Resets everything that the clip animates to the setup pose.
  void Release(const AnimationClip& clip);

  // A counter that changes whenever the pose may have changed.
  std::uint32_t Changes() const { return _changes; }
  const Place& BonePlace(int bone);
  std::span<const Part> Parts();

 private:
  struct Bone {
    ChannelValues Values;
    const std::string* Picture;
    int Order;
    const std::string* Found = nullptr;  // the name for which Sprite was looked up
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
  std::vector<Part> _parts;  // never shrinks, so that the meshes keep their memory
  std::size_t _partCount = 0;
  std::uint32_t _changes = 1;
  bool _isPlaced = false, _isBuilt = false;
};

}  // namespace Engine
