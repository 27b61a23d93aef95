/*
 * Draws whole canvas scenes and compares the frames with pictures known by name. The fixture sets
 * up a portrait window and a camera with a plain background, and AddImage places sprites in canvas
 * units from the lower left corner. Most tests add their graphics and end in one comparison; the
 * last one reuses its scene for several window sizes. Drawing order matters in all of them, since
 * later graphics cover earlier ones.
 */
#include <regex>

#include "CanvasScene.h"
#include "engine/assets/Templates.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CutOut.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/RectMask.h"
#include "support/PictureTest.h"

using namespace Engine;

namespace {

class CanvasPictureTest : public PictureTest {
 protected:
  CanvasPictureTest() {
    SetWindow(540, 960);
    Scene.emplace();
    // The CanvasScene constructor sets a window of 1080 x 2000, so the size has to be set again.
    // At 540 x 960 the canvas measures 1080 x 1920, which the places below rely on.
    SetWindow(540, 960);
    Scene->Eye.clears = true;
    Scene->Eye.background = {0.25f, 0.5f, 0.6f, 1};
    World->Step(0);
  }
  Image& AddImage(const char* sprite, Rect place, ImageType type = ImageType::Simple, Object* parent = nullptr) {
    Image& image = Scene->Add(sprite, place, parent);
    image.sprite = Sprite::Find(sprite);
    image.type = type;
    return image;
  }

  std::optional<CanvasScene> Scene;
};

TEST_F(CanvasPictureTest, Images) {
  AddImage("kit/popup", {40, 1380, 480, 500}, ImageType::Sliced);
  AddImage("kit/popup", {560, 1380, 480, 500}, ImageType::Sliced).pixelsPerUnitMultiplier = 2;
  Image& hollow = AddImage("kit/popup", {620, 1440, 360, 380}, ImageType::Sliced);
  hollow.fillsMiddle = false;
  hollow.color = {0.6f, 0.8f, 1, 0.8f};
  AddImage("kit/tile", {40, 1040, 480, 300}, ImageType::Tiled);

  int column = 0;
  for (const float amount : {0.2f, 0.45f, 0.8f}) {
    // The columns start at 560, 725 and 890, which leaves gaps of 15 between images 150 wide.
    const auto x = static_cast<float>(560 + 165 * column++);
    Image& radial = AddImage("kit/round-red", {x, 1190, 150, 150}, ImageType::Filled);
    radial.fillMethod = FillMethod::Radial;
    radial.fillAngle = 90;
    radial.fillAmount = amount;
    // The amounts 0.2 and 0.45 fill clockwise and 0.8 the other way, so three columns cover both
    // directions. The straight fills below switch their angle at the same point.
    radial.fillsClockwise = amount < 0.5f;
    Image& straight = AddImage("kit/round-red", {x, 1030, 150, 150}, ImageType::Filled);
    straight.fillAngle = amount < 0.5f ? 0 : 90;
    straight.fillAmount = amount;
  }

  // A mask that clips a rotated image, and a group that fades its children.
  Object& window = AddImage("kit/popup", {40, 600, 480, 400}, ImageType::Sliced).GetObject();
  window.Add<RectMask>();
  // The ribbon reaches from x = 100 to 700 before it is turned, well past the window's right edge
  // at 520, so the mask has something to clip.
  AddImage("kit/ribbon-blue", {100, 700, 600, 200}, ImageType::Simple, &window).GetTransform().SetLocalAngle(30);
  Object& faint = Scene->Add("faint", {560, 600, 480, 400}).GetObject();
  faint.Add<CanvasGroup>().alpha = 0.5f;
  AddImage("kit/round-red", {600, 650, 300, 300}, ImageType::Simple, &faint).keepsAspect = true;

  // Point filtering keeps the edges of the 16 pixels sharp when they are enlarged to 250 units.
  auto texture = std::make_shared<Texture>(4, 4, Filter::Point);
  // Red grows with the column and green with the row, both from 0 to 1. The row i / 4 must stay an
  // integer division, so the cast comes after it.
  for (int i = 0; i < 16; ++i) texture->SetPixel(i % 4, i / 4, {i % 4 / 3.0f, static_cast<float>(i / 4) / 3, 0.5f, 1});
  Scene->Add<RawImage>("raw", {40, 300, 250, 250}).texture = texture;
  RawImage& part = Scene->Add<RawImage>("part", {320, 300, 250, 250});
  part.texture = texture;
  // The part is given in fractions of the texture: half its width and height, starting at the
  // middle column, which is 2 x 2 pixels.
  part.part = {0.5f, 0, 0.5f, 0.5f};
  ExpectLooksLike("canvas-images");
}

TEST_F(CanvasPictureTest, HolesInADarkenedScreen) {
  Image& button = AddImage("kit/button-green", {140, 1300, 500, 160}, ImageType::Sliced);
  Image& other = AddImage("kit/round-red", {700, 900, 220, 220});
  other.GetTransform().SetLocalAngle(20);
  Object& dark = Scene->Add("dark", {0, 0, 1080, 1920}).GetObject();
  dark.Get<Image>()->color = {0, 0, 0, 0.75f};
  dark.Add<CutOutLayer>();
  for (Image* target : {&button, &other}) {
    // The initial place is arbitrary, because FitOnto moves and sizes the shape to match its
    // target. Sprite and type are copied so that the hole also gets the target's outline.
    Image& shape = Scene->Add("hole", {0, 0, 10, 10}, &dark);
    shape.sprite = target->sprite;
    shape.type = target->type;
    shape.GetObject().Add<CutOut>().FitOnto(target->GetRect());
  }
  // A graphic drawn over the cut-out layer gets no holes.
  AddImage("kit/popup", {500, 1000, 300, 400}, ImageType::Sliced);
  ExpectLooksLike("canvas-holes");
}

TEST_F(CanvasPictureTest, TheUiKitShowcase) {
  AddImage("scenes/level", {0, 0, 1080, 1920});
  const Ref<Object> screen = Templates::Find("kit/Showcase");
  // Stops the test here, since the next line would dereference an empty reference.
  ASSERT_TRUE(screen);
  screen->Copy(&Scene->Main.GetObject());
  World->Step(0);
  ExpectLooksLike("canvas-kit");
}

TEST_F(CanvasPictureTest, TheUiKitAndAllPiecesAtEveryAspectRatio) {
  Image& sky = AddImage("scenes/level", {});
  // Stretches the sky with the canvas, so it still covers the screen after each change of window
  // size below.
  sky.GetRect().Fill();
  Object& pieces = *Templates::Find("kit/Sampler")->Copy(&Scene->Main.GetObject()).Find("popup/content/pieces");
  // The search matches anywhere in a name, so a sprite called "cup" would be left out too, because
  // of "up".
  const std::regex parts("core|ring|body|spark|wheel|blades|blur|dart|hub|left|right|up|down");  // of animated pieces
  for (const std::string& name : Sprite::Names()) {
    if (!name.starts_with("pieces/") || std::regex_search(name, parts)) continue;
    Image& piece = Object::New(name, &pieces).Add<Image>();
    piece.sprite = Sprite::Find(name);
    piece.keepsAspect = true;
  }
  // A wide window shows the same picture in a column.
  const std::pair<Vec2Int, const char*> shapes[] = {
      {{540, 960}, "sampler"}, {{720, 960}, "sampler"}, {{540, 1260}, "sampler-tall"}};
  for (const auto& [size, wanted] : shapes) {
    SetWindow(size.x, size.y);
    World->Step(0);
    // Both sides are halved before the comparison. The leading :: picks the free function, which
    // the inherited member of the same name would otherwise hide.
    const Picture seen = Shoot();
    ::ExpectLooksLike(wanted, seen.Scaled(seen.width / 2, seen.height / 2));
  }
}

}  // namespace
