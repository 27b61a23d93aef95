/*
 * Checks helpers that change how objects look: pivots, fill amounts, fades, effects and mirrored
 * badges. The tests build the component they need on the fixture's single object, Thing. Animated
 * changes are run for slightly longer than their duration before the end value is read, while the
 * others are read at once.
 */
#include "engine/canvas/CanvasGroup.h"
#include "foundation/utils/Looks.h"
#include "support/GameTest.h"
#include "ui/widgets/images/ImageExtensions.h"
#include "ui/widgets/images/SlicedFilledImage.h"
#include "ui/widgets/images/TeamSpriteData.h"

using namespace Game::Common;

namespace {

class LooksTest : public GameTest {
 protected:
  Object& Thing = Object::New("thing");
};

TEST_F(LooksTest, SetPivotKeepsTheRectangleInPlace) {
  auto& rect = Engine::RectTransform::Of(Thing);
  rect.SetSize({100, 50});
  const Vec3 start = rect.LocalPosition();
  SetPivot(rect, {0.5f, 0.5f});
  EXPECT_EQ(rect.LocalPosition(), start);
  rect.SetLocalScale({2, 1, 1});
  const auto corners = rect.WorldCorners();
  SetPivot(rect, {0, 0});
  // The pivot moves by half the size, (-50, -25), and the scale of 2 doubles the horizontal part
  // to -100. The position has to follow by that amount for the corners to stay where they were.
  EXPECT_EQ(rect.LocalPosition(), start + Vec3(-100, -25));
  for (int i = 0; i < 4; ++i) EXPECT_NEAR(Distance(rect.WorldCorners()[i], corners[i]), 0, 0.001f);
}

TEST_F(LooksTest, TheFillAmountIsClamped) {
  Engine::RectTransform::Of(Thing);
  auto& bar = Thing.Add<SlicedFilledImage>();
  // The bar keeps its fill between the rounds, so each animation starts from the previous end
  // value. Targets below 0 or above 1 end at the limit.
  for (const auto& [wanted, filled] : std::vector<std::pair<float, float>>{{-0.2f, 0}, {0.3f, 0.3f}, {1.7f, 1}}) {
    DOFillAmount(bar, wanted, 0.5f);
    World->Run(0.6);
    EXPECT_FLOAT_EQ(bar.fillAmount, filled);
  }
}

TEST_F(LooksTest, ACanvasGroupFadesAndCallsBack) {
  auto& group = Thing.Add<Engine::CanvasGroup>();
  int completed = 0;
  ChangeFadeValue(group, 0.25f, 1, {&group, [&] { ++completed; }});
  // A fade may also be started without a callback; the count of one below comes from the first
  // fade.
  ChangeFadeValue(Thing.Add<Engine::CanvasGroup>(), 0, 1);
  World->Run(1.1);
  EXPECT_FLOAT_EQ(group.alpha, 0.25f);
  EXPECT_EQ(completed, 1);
}

TEST_F(LooksTest, PlayAtPositionMovesAndActivatesTheEffect) {
  struct Effect : Component {
    // Records the state at the moment of the call, which proves that the object is activated
    // before the effect plays, not after.
    void Play() { WasActive = GetObject().IsActive(); }
    bool WasActive = false;
  };
  auto& effect = Thing.Add<Effect>();
  Thing.SetActive(false);
  PlayAtPosition(effect, {1, 2, 3});
  EXPECT_TRUE(effect.WasActive);
  EXPECT_EQ(Thing.GetTransform().Position(), Vec3(1, 2, 3));
}

TEST_F(LooksTest, ABadgeMayBeMirrored) {
  Engine::RectTransform::Of(Thing);
  auto& image = Thing.Add<AdvancedImage>();
  TeamSpriteData badge;
  badge.mirrorMode = AdvancedImage::MirrorMode::YAxis;
  UpdateAdvancedImageWithTeamSpriteData(image, badge);
  EXPECT_EQ(image.type, Engine::ImageType::Sliced);
  EXPECT_EQ(image.mirrorMode, AdvancedImage::MirrorMode::YAxis);
  EXPECT_TRUE(image.scaleSpriteSize);
  // The same image is used again, so default data must also undo the sliced type set by the
  // mirrored badge.
  UpdateAdvancedImageWithTeamSpriteData(image, {});
  EXPECT_EQ(image.type, Engine::ImageType::Simple);
}

}  // namespace
