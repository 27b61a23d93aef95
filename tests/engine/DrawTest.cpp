/*
 * Checks drawing at two levels. The first tests need no picture: they look at the collected draw
 * order and call count, camera conversions, trail points, tweens and picture files. The
 * PictureTest cases build a small scene, draw it and compare pictures, or read single pixels. Both
 * share the helpers AddCamera and AddAt, which fill the scene with a generated disc. Later tests
 * follow when texture pages are loaded, halved, freed and brought back.
 */
#include "engine/data/Record.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/BlurSource.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Device.h"
#include "engine/draw/DrawTweens.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteMask.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/objects/Object.h"
#include "support/PictureTest.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

// A shaded disc of one unit with a dark rim, so that rotation, mirroring and clipping are visible.
Sprite Disc() {
  // Made once, so that all discs share one texture; the test of batching depends on that.
  static const Sprite disc = [] {
    constexpr int Size = 64;
    auto texture = std::make_shared<Texture>(Size, Size);
    for (int y = 0; y < Size; ++y)
      for (int x = 0; x < Size; ++x) {
        // Reach is 0 in the middle and 1 at the edge of the square. Inside the rim, light grows
        // with x and twice as fast with y, for example 0.5 + 96 / 384 = 0.75 at (32, 32), so that
        // a turned or mirrored disc looks different.
        const float reach = Length(Vec2(x + 0.5f, y + 0.5f) - Vec2(Size / 2, Size / 2)) / (Size / 2);
        const float light = reach > 0.8f ? 0.3f : 0.5f + static_cast<float>(x + 2 * y) / (6 * Size);
        texture->SetPixel(x, y, {light, light, light, reach < 0.96f ? 1.0f : 0.0f});
      }
    return Sprite::Make(texture, Size);
  }();
  return disc;
}

// Size is half the height seen on a screen of 2337.77 units. The visible width does not depend on
// the window: size 6 shows 6 * 1080 / 2337.77, about 2.77 units, to either side of the middle.
Camera& AddCamera(float size, Color background = {0.16f, 0.42f, 0.5f, 1}) {
  Camera& camera = Object::New("camera").Add<Camera>();
  camera.size = size;
  camera.clears = true;
  camera.background = background;
  camera.GetTransform().SetPosition({0, 0, -10});
  return camera;
}

template <class T = SpriteRenderer>
T& AddAt(Vec3 place, Color color = Color::White, int order = 0) {
  T& renderer = Object::New("thing").Add<T>();
  renderer.GetTransform().SetPosition(place);
  renderer.order = order;
  renderer.color = color;
  // The other renderer types set up their own look in the tests, and T need not have a sprite at
  // all.
  if constexpr (std::is_same_v<T, SpriteRenderer>) renderer.sprite = Disc();
  return renderer;
}

// A renderer that records when it is drawn.
class RecordingRenderer : public Renderer {
 public:
  // Draw uses it without a check, so it must be set before the first Collect.
  std::vector<std::string>* notes = nullptr;
  void Draw(DrawList&) override { notes->push_back(GetObject().Name()); }
  Rect Bounds() const override { return {-1, -1, 2, 2}; }
};

constexpr Color Red{0.95f, 0.25f, 0.2f, 1}, Green{0.3f, 0.85f, 0.35f, 1}, Yellow{1, 0.85f, 0.2f, 1};

}  // namespace

class DrawTest : public EngineTest {};

TEST_F(DrawTest, SortsByLayerOrderDepthAndHierarchy) {
  std::vector<std::string> notes;
  const auto add = [&](const char* name, SortingLayer layer, int order, float z, Object* parent = nullptr) -> Object& {
    Object& object = Object::New(name, parent);
    object.GetTransform().SetPosition({0, 0, z});
    RecordingRenderer& recorder = object.Add<RecordingRenderer>();
    recorder.sortingLayer = layer;
    recorder.order = order;
    recorder.notes = &notes;
    return object;
  };
  Camera& camera = AddCamera(5);
  // The values pull against each other to show which rule wins. The layer beats the order, so
  // effects comes last despite -100. The order beats the depth, so "behind all" comes first
  // although it is nearest. Depth beats the hierarchy, which decides between equals: parent, its
  // child, then the next sibling.
  add("ui", SortingLayer::UI, -5, 9);
  add("effects", SortingLayer::TransparentFX, -100, 0);
  add("animation", SortingLayer::Animations, 3, 0);
  Object& parent = add("first", SortingLayer::Default, 0, 0);
  add("second", SortingLayer::Default, 0, 0);
  add("child of first", SortingLayer::Default, 0, 0, &parent);
  add("behind all", SortingLayer::Default, -1, -3);
  add("far", SortingLayer::Default, 0, 0.02f);
  add("near", SortingLayer::Default, 0, -0.02f);
  add("other render layer", SortingLayer::Default, 0, 0).SetLayer(5);
  camera.layers.Set(5, false);

  Drawing::Current().Collect();
  EXPECT_THAT(notes, ElementsAre("behind all", "far", "first", "child of first", "second", "near", "animation", "ui",
                                 "effects"));
  notes.clear();
  // The child moves behind second together with its parent, but keeps its own order of 0, so it is
  // still drawn before near while the parent comes after.
  parent.SetLastSibling();
  parent.Get<RecordingRenderer>()->order = 1;
  Drawing::Current().Collect();
  EXPECT_THAT(notes, ElementsAre("behind all", "far", "second", "child of first", "near", "first", "animation", "ui",
                                 "effects"));
}

TEST_F(DrawTest, MasksCoverTheirRange) {
  SpriteMask& mask = Object::New("mask").Add<SpriteMask>();
  EXPECT_TRUE(mask.Covers(SortingLayer::UI, 1000));
  mask.hasRange = true;
  EXPECT_FALSE(mask.Covers(SortingLayer::Default, 0));  // an empty range
  // The back end is excluded and the front end included, so this range holds just order 20.
  mask.backOrder = 19;
  mask.frontOrder = 20;
  for (const auto& [order, isCovered] : {std::pair(19, false), {20, true}, {21, false}, {30, false}})
    EXPECT_EQ(mask.Covers(SortingLayer::Default, order), isCovered) << order;
  // The range now runs from order 19 in Default to order 20 in UI. Animations lies between these
  // layers, so its order does not matter.
  mask.frontLayer = SortingLayer::UI;
  EXPECT_TRUE(mask.Covers(SortingLayer::Animations, -7));
}

TEST_F(DrawTest, CamerasAgreeAtEveryAspectRatio) {
  Camera& board = AddCamera(9);
  board.GetTransform().SetPosition({3.5f, 4, -10});
  Camera& interface = AddCamera(2337.77f / 2);
  struct Case {
    Vec2Int Window;
    float Height;
    Rect Column;
  };
  // The screen is 1080 units wide, so 540 by 1200 pixels give a height of 1200 * 2 = 2400. The
  // wide window keeps a height of 1920 and centers a column of 540 pixels, which starts at (1600 -
  // 540) / 2 = 530.
  for (const Case& c : {Case{{1080, 1920}, 1920, {0, 0, 1080, 1920}}, Case{{540, 1200}, 2400, {0, 0, 540, 1200}},
                        Case{{1600, 960}, 1920, {530, 0, 540, 960}}}) {
    Screen& screen = Screen::Current();
    screen.SetWindow(c.Window);
    EXPECT_FLOAT_EQ(screen.Height(), c.Height);
    EXPECT_EQ(screen.Column(), c.Column);
    EXPECT_FLOAT_EQ(board.HalfSize().x, 9 * 1080 / 2337.77f);
    EXPECT_NEAR(interface.HalfSize().y, c.Height / 2, 0.01f);

    const Vec3 cell(1.2f, 6.7f, 0);
    const Vec3 over = interface.ScreenToWorld(board.WorldToScreen(cell));
    EXPECT_LT(Distance(Vec2(board.ScreenToWorld(interface.WorldToScreen(over))), Vec2(cell)), 1e-3f);
    // Window pixels count y from the top and screen units from the bottom, so the top right of the
    // column is the full screen size.
    const Vec2 corner = screen.FromWindow({c.Column.x + c.Column.width, 0});
    EXPECT_LT(Distance(corner, screen.Size()), 0.01f);
  }
}

TEST_F(DrawTest, ABoardIsBatchedIntoAFewDrawCalls) {
  AddCamera(12);
  const Sprite other = Sprite::Make(std::make_shared<Texture>(8, 8), 8);
  // Makes 300 sprites. Taken strictly in order, the texture would change with each of the 200
  // upper ones. As cells do not overlap each other, equal sprites can be gathered across them,
  // which leaves three calls: green discs, the other sprites, red discs.
  for (int i = 0; i < 100; ++i) {
    const Vec3 place(static_cast<float>(i % 10) - 5, static_cast<float>(i / 10) - 5, 0);
    AddAt(place, Green);
    AddAt(place, Red, 1).sprite = other;
    AddAt(place, Red, 1).sprite = Disc();  // overlaps the previous sprite, but no other cell
  }
  EXPECT_EQ(Drawing::Current().Collect().CallCount(), 3);
}

TEST_F(DrawTest, TrailPointsFollowTheObjectAndExpire) {
  TrailRenderer& trail = AddAt<TrailRenderer>({});
  trail.time = 1;
  for (int i = 0; i < 10; ++i) {
    trail.GetTransform().SetPosition({static_cast<float>(i), 0, 0});
    // An eighth of a second is exact in binary, so the limit is hit precisely: nine points span 8
    // * 0.125 = 1 second, and the tenth is too old.
    World->Step(0.125f);
  }
  EXPECT_EQ(trail.PointCount(), 9);  // the points of the last second
  trail.emitting = false;
  World->Run(2);
  EXPECT_EQ(trail.PointCount(), 0);

  // With a time of 0, points do not expire, and AddPoint works although emitting is off.
  trail.time = 0;
  trail.AddPoint({7, 1, 0});
  trail.AddPoint({8, 1, 0});
  World->Run(5);
  ASSERT_EQ(trail.PointCount(), 2);
  EXPECT_EQ(trail.Point(1), Vec3(8, 1, 0));
}

TEST_F(DrawTest, ColoursAndMaterialPropertiesCanBeTweened) {
  SpriteRenderer& disc = AddAt({}, Red);
  disc.material = Material::Find("Shine");
  Tweens::Fade(disc, 0, 1).SetEase(Ease::Linear);
  // OwnMaterial gives the disc a copy of its own. Without it the tween would change the shared
  // Shine material, which the last line expects to be untouched.
  Tweens::Change(disc.OwnMaterial(), "_ShineAmount", 1, 1).SetEase(Ease::Linear);
  Tweens::Tint(disc.OwnMaterial(), "_Color", Color::Black, 0.25f);
  World->Run(0.5);
  EXPECT_NEAR(disc.color.a, 0.5f, 0.02f);
  EXPECT_NEAR(disc.material->GetFloat("_ShineAmount"), 0.5f, 0.02f);
  EXPECT_EQ(disc.material->GetColor("_Color"), Color::Black);
  EXPECT_EQ(Material::Find("Shine")->GetFloat("_ShineAmount"), 0);
}

TEST_F(DrawTest, FieldsAreReadByName) {
  SpriteRenderer renderer;
  std::string error;
  const auto read = [&](const char* text) {
    JsonValue json;
    return ParseJson(text, json, error) && ReadValue(ValueTypeOf<SpriteRenderer>(), &renderer, json, error);
  };
  EXPECT_TRUE(read(R"({"sprite": "pieces/red", "color": "#ff000080", "sortingLayer": "UI", "order": 7,
                       "maskMode": "VisibleOutside", "material": "Shine"})"))
      << error;
  EXPECT_EQ(renderer.sprite, Sprite::Find("pieces/red"));
  EXPECT_EQ(renderer.sortingLayer, SortingLayer::UI);
  EXPECT_EQ(renderer.maskMode, MaskMode::VisibleOutside);
  EXPECT_EQ(renderer.material, Material::Find("Shine"));
  EXPECT_FALSE(read(R"({"sprite": "pieces/nothing"})"));
  EXPECT_FALSE(read(R"({"material": "nothing"})"));
}

TEST_F(DrawTest, PictureDifferenceIgnoresEdgesShiftedByOnePixel) {
  const auto square = [](int left, int side, int light) {
    Picture picture(32, 32);
    for (int y = 0; y < 32; ++y)
      for (int x = 0; x < 32; ++x) {
        const bool isInside = x >= left && x < left + side && y >= 8 && y < 8 + side;
        std::fill_n(picture.At(x, y), 3, isInside ? light : 0);
        picture.At(x, y)[3] = 255;
      }
    return picture;
  };
  EXPECT_EQ(Difference(square(8, 8, 255), square(9, 8, 255)), 0);
  // The squares differ in few of the 1024 pixels, so an average would stay far below 50. The
  // difference follows the worst spot, as the next line shows too: 255 - 235 = 20.
  EXPECT_GT(Difference(square(8, 8, 255), square(10, 8, 255)), 50);
  EXPECT_EQ(Difference(square(8, 8, 255), square(8, 8, 235)), 20);
  EXPECT_GT(Difference(square(8, 2, 255), square(8, 0, 255)), 50);
}

TEST_F(DrawTest, PicturesRoundTripThroughPngAndJpegAndBadDataIsReported) {
  Picture picture(40, 30);
  for (int y = 0; y < 30; ++y)
    for (int x = 0; x < 40; ++x) {
      std::uint8_t* pixel = picture.At(x, y);
      // The largest values are 39 * 6 = 234 and 29 * 8 = 232, so they fit into a byte without
      // wrapping.
      pixel[0] = static_cast<std::uint8_t>(x * 6), pixel[1] = static_cast<std::uint8_t>(y * 8), pixel[3] = 255;
    }
  EXPECT_EQ(Picture::Decode(picture.ToPng()).bytes, picture.bytes);
  EXPECT_LT(Difference(Picture::Decode(picture.ToJpeg()), picture), 6);
  EXPECT_GT(Difference(Picture(40, 30), picture), 100);

  const std::string png = picture.ToPng(), jpeg = picture.ToJpeg();
  // Text, a cut PNG, a cut JPEG and no data at all each give an empty picture and one error that
  // carries the given name.
  for (const std::string& broken : {std::string("text"), png.substr(0, 60), jpeg.substr(0, 40), std::string()})
    EXPECT_TRUE(Picture::Decode(broken, "avatar.png").IsEmpty());
  const auto errors = TakeErrors();
  EXPECT_EQ(errors.size(), 4u);
  for (const std::string& error : errors) EXPECT_THAT(error, testing::StartsWith("avatar.png cannot be read: "));
}

TEST_F(PictureTest, Looks) {
  AddCamera(6);
  const auto add = [](int column, int row, const char* look, Color color) -> Material& {
    SpriteRenderer& disc = AddAt({column * 1.2f - 1.8f, row * 1.2f - 3, 0}, color);
    disc.material = Material::Find(look);
    // Each disc needs its own material, or the properties set for one column would show in the
    // others.
    return disc.OwnMaterial();
  };
  for (int column = 0; column < 4; ++column) {
    const float part = static_cast<float>(column) / 3;
    add(column, 0, "Water", {part, 0, 0, 1});
    add(column, 1, "Shine", Red).SetFloat("_ShineAmount", part);
    add(column, 2, "Sprite", Green.WithAlpha(1 - part / 2)).SetColor("_Color", {1, 1, 1 - part, 1});
    Material& dissolve = add(column, 3, "Dissolve", Yellow);
    dissolve.SetFloat("_InvadeAmount", 0.55f);
    const char* keywords[][2] = {{"_AXIS_HORIZONTAL", "_HORIZONTALDIRECTION_RIGHT"},
                                 {"_AXIS_HORIZONTAL", "_HORIZONTALDIRECTION_LEFT"},
                                 {"_AXIS_VERTICAL", "_VERTICALDIRECTION_UP"},
                                 {"_AXIS_VERTICAL", "_VERTICALDIRECTION_DOWN"}};
    for (const char* keyword : keywords[column]) dissolve.SetKeyword(keyword, true);
    add(column, 4, column < 2 ? "Highlight" : column == 2 ? "Additive" : "Glow", Red);
  }
  ExpectLooksLike("looks");
}

TEST_F(PictureTest, MasksMeshesLinesAndTrails) {
  AddCamera(6);
  // One pixel per board cell, as in the mask of the board's outline.
  const auto holes = std::make_shared<Texture>(4, 2, Filter::Point);
  for (const auto& [x, y] : {std::pair(0, 0), {2, 1}, {3, 1}}) holes->SetPixel(x, y, Color::White);
  SpriteMask& mask = Object::New("mask").Add<SpriteMask>();
  // At one pixel per unit with its origin in the corner, the mask covers x from -2 to 2 and y from
  // -4 to -2, one pixel under each disc.
  mask.sprite = Sprite::Make(holes, {0, 0, 4, 2}, {0, 0}, 1);
  mask.GetTransform().SetPosition({-2, -4, 0});
  mask.hasRange = true;
  mask.backOrder = 19;
  mask.frontOrder = 20;
  for (int i = 0; i < 8; ++i) {
    const Vec3 place(static_cast<float>(i % 4) - 1.5f, static_cast<float>(i / 4) - 3.5f, 0);
    // Both discs share a place and the mask picks one: green at i = 0, 6 and 7, where the pixels
    // (0, 0), (2, 1) and (3, 1) are set, and red elsewhere.
    AddAt(place, Red, 20).maskMode = MaskMode::VisibleOutside;
    AddAt(place, Green, 20).maskMode = MaskMode::VisibleInside;
    if (i != 5) continue;
    // Order 30 lies beyond the mask's range of 20, so this disc is not affected by it.
    SpriteRenderer& above = AddAt(place, Yellow, 30);
    above.maskMode = MaskMode::VisibleOutside;
    above.GetTransform().SetLocalScale(0.5f);
  }

  MeshRenderer& curtain = AddAt<MeshRenderer>({0, 0, 0}, Yellow);
  curtain.sprite = Disc();
  curtain.textureRepeat = {5, 1.5f};
  curtain.GetTransform().SetLocalScale({4, 1.5f, 1});
  curtain.GetTransform().SetAngle(10);

  LineRenderer& line = AddAt<LineRenderer>({0, 2, 0}, Red.WithAlpha(0.7f));
  line.points = {{-2, 0, 0}, {-1, 1, 0}, {0, 0, 0}, {2, 0, 0}};
  line.width = 0.4f;

  TrailRenderer& trail = AddAt<TrailRenderer>({}, Green);
  trail.endColor = Green.WithAlpha(0);
  trail.time = 1;
  trail.width = 0.8f;
  // Thirty steps make one second, the lifetime of the trail, so nearly its whole path is still
  // there to be drawn.
  for (int i = 0; i < 30; ++i) {
    trail.GetTransform().SetPosition({i / 8.0f - 1.8f, 4 + 0.7f * std::sin(i / 4.0f), 0});
    World->Step(1 / 30.0f);
  }
  ExpectLooksLike("masks-and-bands");
}

TEST_F(PictureTest, BlursTheBackgroundInAWideWindow) {
  SetWindow(600, 480);
  Camera& back = AddCamera(6);
  // Keeps the glass in layer 5 out of the picture that is blurred. The front camera draws that
  // layer afterwards and does not clear, so it adds the glass to what the back camera drew.
  back.layers.Set(5, false);
  BlurSource& blur = back.GetObject().Add<BlurSource>();
  Camera& front = AddCamera(6);
  front.clears = false;
  front.drawOrder = 1;
  front.layers = {5};
  for (int i = 0; i < 12; ++i)
    AddAt({i % 4 * 1.2f - 1.8f, i / 4 * 2.0f - 2, 0}, i % 2 ? Red : Yellow).GetTransform().SetLocalScale(1.2f);
  MeshRenderer& glass = AddAt<MeshRenderer>({0, 1.5f, 0}, {0.9f, 0.9f, 1, 1});
  glass.GetObject().SetLayer(5);
  glass.GetTransform().SetLocalScale({5, 4, 1});
  glass.material = Material::Find("Translucent");

  // Allows one capture per second, so 0.1 seconds after the first one none is due.
  blur.maxUpdateRate = 1;
  EXPECT_TRUE(blur.IsDue());
  World->Step(0.1f);
  EXPECT_FALSE(blur.IsDue());
  blur.SetOn(false);  // the last capture is kept
  AddAt({0, -4, 0}, Green);
  ExpectLooksLike("blur");
}

TEST_F(PictureTest, AMaterialsPicturePropertyReplacesTheTexture) {
  AddCamera(6);
  Material& own = AddAt({}).OwnMaterial();
  const auto red = std::make_shared<Texture>(1, 1);
  red->SetPixel(0, 0, {1, 0, 0, 1});
  // A property that the material does not know is dropped, and the texture does not end up in
  // another property either.
  own.SetTexture("_Unknown", red);
  EXPECT_FALSE(own.GetTexture("_Unknown") || own.GetTexture("_Picture"));
  own.SetTexture("_Picture", red);
  EXPECT_EQ(own.GetTexture("_Picture"), red);
  const Picture seen = Shoot();
  const std::uint8_t* middle = seen.At(seen.width / 2, seen.height / 2);
  EXPECT_THAT(std::vector(middle, middle + 3), ElementsAre(255, 0, 0));
}

TEST_F(PictureTest, HalfSizePagesLookTheSameAtHalfScaleAndALargeWindowReplacesThem) {
  const Sprite sprite = Sprite::Find("characters/frog/whole");
  const Texture& page = *sprite.GetTexture();
  const Vec2Int fullSize(page.Width(), page.Height());
  AddCamera(Screen::ReferenceHeight / 400);  // 50 pixels per unit in this window; the sprite has 100
  AddAt({}).sprite = sprite;
  const Picture full = Shoot();

  Atlas::Get().UseHalfSize(true);
  // Half-size pages are still kept at this width; the 600 pixels further down are what brings back
  // the full size.
  SetWindow(1000, 960);  // the game area is 540 pixels wide
  SetWindow(270, 480);
  EXPECT_EQ(page.StoredSize().x, fullSize.x / 2);
  EXPECT_LT(Difference(Shoot(), full), 1);

  SetWindow(600, 1080);
  EXPECT_EQ(page.StoredSize(), fullSize);
  // A page that has been read in full size is not halved again by a smaller window, so the picture
  // matches the first one exactly.
  SetWindow(270, 480);
  EXPECT_EQ(Difference(Shoot(), full), 0);
}

TEST_F(PictureTest, PagesOutOfSightAreFreedAndComeBack) {
  const Sprite sprite = Sprite::Find("characters/frog/whole");
  Texture& page = *sprite.GetTexture();
  SetWindow(1080, 1920);
  AddCamera(5);
  SpriteRenderer& heart = AddAt({});
  heart.sprite = sprite;
  AddAt({2, 0, 0});
  const Picture before = Shoot();
  // Hides the sprite for 8 * 6 = 48 seconds of game time while frames are still presented, long
  // enough for its page to be freed.
  const auto stayAway = [&] {
    heart.GetObject().SetActive(false);
    for (int i = 0; i < 8; ++i) {
      World->Step(6);
      Window().Present();
    }
    heart.GetObject().SetActive(true);
  };
  stayAway();
  EXPECT_FALSE(page.IsLoaded());
  EXPECT_EQ(Difference(Shoot(), before), 0);  // with a stepped clock it is there at once

  // For a player, the last frame stays on the screen until the new one is complete.
  stayAway();
  Time::UseDeviceClock();
  const Picture without = Device::Get()->Read();
  // Makes the new frame differ from the old one even if the sprite were still missing. The loop
  // would then stop at an incomplete frame, and the comparison after it would fail.
  AddAt({2, 3, 0});
  Picture seen;
  do {
    World->Step(0);
    Window().Present();
    seen = Device::Get()->Read();
  } while (Difference(seen, without) == 0);
  EXPECT_EQ(Difference(seen, Shoot()), 0);
}

TEST_F(PictureTest, ALargeWindowReadsOnlyTheArtThatItShowsOrAsksFor) {
  const auto isLoaded = [](const char* name) { return Sprite::Find(name).GetTexture()->IsLoaded(); };
  SetWindow(1080, 1920);
  Atlas::Get().LoadAhead();
  AddCamera(5);
  AddAt({}).sprite = Sprite::Find("characters/frog/whole");
  Shoot();
  EXPECT_TRUE(isLoaded("characters/frog/whole"));
  EXPECT_FALSE(isLoaded("board/cell"));
  // Naming a group loads it without anything being drawn, and leaves the art of other groups
  // unread.
  Atlas::Get().LoadAhead("board");
  EXPECT_TRUE(isLoaded("board/cell"));
  EXPECT_FALSE(isLoaded("season_pass/header-sea"));
}

// Darkens the screen except for some holes, as a tutorial overlay does.
class Darkness : public Renderer {
 public:
  void Draw(DrawList& list) override {
    // Erasing works on this separate layer, so the holes remove darkness and not the scene below.
    // EndLayer then lays the result over the scene at an opacity of 0.7.
    list.BeginLayer();
    Mesh all;
    all.AddQuad({-9, -9, 18, 18}, {0, 0, 1, 1}, Color::Black);
    list.Add(all, Matrix(), nullptr);
    for (const float x : {-1.0f, -0.4f, 1.2f})
      list.Add(Disc(), Matrix::From({x, x, 0}, Quaternion(), {1, 1, 1}), Color::White, Material::Find("Erase").get());
    list.EndLayer(0.7f);
    list.PushClip({-1, -3, 2, 1});
    for (const float angle : {0.0f, 30.0f})
      list.Add(Disc(), Matrix::From({angle / 20 - 1, -3, 0}, Quaternion::AroundZ(angle), {2, 2, 1}), Red);
    list.PopClip();
  }
  Rect Bounds() const override { return {-9, -9, 18, 18}; }
};

TEST_F(PictureTest, LayersCanBeErasedAndDrawingCanBeClipped) {
  AddCamera(6, Yellow);
  Object::New("darkness").Add<Darkness>();
  ExpectLooksLike("holes");
}
