#pragma once
#include <string_view>

#include "engine/skeleton/SkeletonGraphic.h"
#include "foundation/Names.h"

// Draws a still copy of one pose of a skeleton. All sprites of that pose must lie on one atlas page.
class BakedSkeletonGraphic : public Engine::Graphic {
 public:
  BakedSkeletonGraphic() { isTouchTarget = false; }

  Ref<Engine::SkeletonGraphic> skeletonGraphic;

  void BakeCurrent(bool useSkeletonGraphicMaterial);
  // Poses the skeleton; `deltaTime` is the fraction of the animation, from 0 to 1.
  void SetAnimation(std::string_view animation, float deltaTime);
  void BakeAnimation(std::string_view animation, float deltaTime, std::string_view skinName = {});
  void Clear();

  const Engine::Texture* GetTexture() const override { return _mainTexture.get(); }

 protected:
  void BuildMesh(Engine::Mesh& mesh) override;

 private:
  std::shared_ptr<Engine::Texture> _mainTexture;
  Engine::Mesh _bakedMesh;

  BOOST_DESCRIBE_CLASS(BakedSkeletonGraphic, (Engine::Graphic), (skeletonGraphic), (), ())
};
