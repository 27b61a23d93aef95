/*
 * Checks how characters are placed along curves and how a label reveals them. The pose functions
 * are tested as plain calculations on an index, a count and two curves. The reveal runs on a label
 * in the fixture's world, and its progress is read from the scale and alpha of single characters.
 */
#include "engine/objects/Object.h"
#include "engine/text/WorldLabel.h"
#include "foundation/utils/TextReveal.h"
#include "support/GameTest.h"

using namespace Game::Common;
using Engine::Curve;

namespace {

TEST(TextPoseTest, CharactersFollowTheBend) {
  const Curve up({{0, 1, 1, 1}, {1, 2, 1, 1}});
  const Curve& turn = Curve::Linear();
  EXPECT_EQ(PoseInLine(0, 1, 4, up, turn), CharacterPose());
  EXPECT_EQ(PoseInLine(2, 3, 6, up, turn), (CharacterPose{20, 0.5f}));  // half the bend of the longest line
  EXPECT_EQ(PoseInText(0, 3, 10, up, turn), (CharacterPose{0, 0}));
  // The middle of three characters samples both curves at 0.5: up gives 1.5, times 10 is 15, and
  // turn gives 0.5.
  EXPECT_EQ(PoseInText(1, 3, 10, up, turn), (CharacterPose{15, 0.5f}));
  // The end characters stay at height 0 although up is 2 here.
  EXPECT_EQ(PoseInText(2, 3, 10, up, turn), (CharacterPose{0, 1}));
  EXPECT_EQ(PoseInText(0, 1, 10, up, Curve({{0, 3}, {1, 9}})), (CharacterPose{0, 3}));
}

class TextRevealTest : public GameTest {
 protected:
  Engine::WorldLabel& Label = Object::New("label").Add<Engine::WorldLabel>();
};

TEST_F(TextRevealTest, CharactersPopUpOneAfterAnother) {
  Label.text = " AB";
  const Engine::Sequence reveal = AnimateText(Label, Curve::Linear(), Curve::Linear());
  EXPECT_EQ(Label.text, " ab");
  EXPECT_EQ(Label.Look(1).alpha, 0);
  EXPECT_EQ(Label.Look(2).alpha, 0);
  World->Run(0.05 + 0.2);
  EXPECT_NEAR(Label.Look(1).scale, 2.2f, 0.01f);
  EXPECT_EQ(Label.Look(1).alpha, 1);
  // B starts after A, so it is still short of the peak that A has reached.
  EXPECT_LT(Label.Look(2).scale, 2.1f);
  World->Run(0.6);
  EXPECT_FALSE(reveal.IsActive());
  EXPECT_FLOAT_EQ(Label.Look(1).scale, 1);
  EXPECT_FLOAT_EQ(Label.Look(2).scale, 1);
}

TEST_F(TextRevealTest, AnEmptyTextIsNoError) {
  AnimateText(Label, Curve::Linear(), Curve::Linear(), 10, 2, 0.1f, Engine::Ease::Linear, 0.1f, Engine::Ease::Linear,
              1);
  World->Run(1);
}

}  // namespace
