/*
 * Swaps the generated asset folder under a running AssetWatch and checks that an Image made
 * earlier shows the new atlas's sprite size, page and texture coordinates.
 */
#include "engine/assets/AssetWatch.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Image.h"
#include "support/AssetFolder.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

class AssetWatchTest : public EngineTest {};

TEST_F(AssetWatchTest, NewArtShowsInAnImageThatExists) {
  const std::filesystem::path before = GeneratedRoot();
  Image& image = Object::New("image").Add<Image>();
  image.sprite = Sprite::Find("characters/frog/whole");
  // Builds a mesh from the old atlas first, so the last check fails if that mesh is kept.
  image.GetMesh();
  World->Get<AssetWatch>();
  World->Run(2);

  const AssetFolder built;
  built.Write("atlas.json", R"({"pages": [{"file": "a.png", "halfFile": "b.png", "size": [64, 64]}],
      "sprites": {"characters/frog/whole": {"page": 0, "rect": [0, 0, 16, 32], "size": [16, 32]}}})");
  UseGeneratedRoot(AssetRoot());
  World->Run(2);
  EXPECT_EQ(image.sprite.Size(), Vec2(16, 32));
  EXPECT_EQ(image.GetTexture()->Width(), 64);
  // The sprite covers the top 32 of 64 rows, so its lower edge lies at 32 / 64 = 0.5.
  EXPECT_EQ(image.GetMesh().vertices[0].uv, Vec2(0, 0.5f)) << "lower left";
  UseGeneratedRoot(before);
  World->Run(2);  // reads the real atlas again, which outlives this test
}

}  // namespace
