/*
 * Checks a counting label, the styling of a premium name and the lookup of cosmetics, using one
 * label that the fixture creates on a canvas object. Time moves only through World->Run, so a
 * label can be read at an exact point of its animation.
 */
#include "engine/canvas/RectTransform.h"
#include "engine/text/Label.h"
#include "foundation/utils/Labels.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "store/season_pass/PremiumName.h"
#include "support/GameTest.h"

using namespace Game::Common::Utils;

namespace {

class LabelsTest : public GameTest {
 protected:
  Engine::Label& Text = Engine::RectTransform::Of(Object::New("text")).GetObject().Add<Engine::Label>();
};

TEST_F(LabelsTest, IncrementTextValueCountsAfterItsDelay) {
  Text.text = "before";
  IncrementTextValue(Text, 10, 20, " moves", 1, 0.5f).SetEase(Engine::Ease::Linear);
  World->Run(0.45);
  EXPECT_EQ(Text.text, "before");
  // The total is now 1.0 s, half a second after the delay ended. That is half of the one-second
  // count, and linear easing makes it 15.
  World->Run(0.55, 0.01f);
  EXPECT_EQ(Text.text, "15 moves");
  World->Run(1);
  EXPECT_EQ(Text.text, "20 moves");
}

TEST_F(LabelsTest, ASeasonWithoutCosmeticsLeavesNamesUnstyled) {
  Object::New("season").Add<JourneyPassEventManager>();
  MakeTextForPremiumUser(Text, "gold");
  EXPECT_FALSE(Text.hasGradient);
}

TEST(CosmeticInfoTest, AnUnknownKeyGivesTheFirstCosmetic) {
  JourneyPassEventMetaInformationContainer container;
  EXPECT_EQ(container.GetCosmeticInfo("a"), nullptr);
  // "b" is added before "a", so the fallback below shows that first means first added, not first
  // in the alphabet.
  container.journeyPassEventMetaCosmeticInfoDictionary["b"].characterSpacing = 1;
  container.journeyPassEventMetaCosmeticInfoDictionary["a"].characterSpacing = 2;
  EXPECT_EQ(container.GetCosmeticInfo("a")->characterSpacing, 2);
  EXPECT_EQ(container.GetCosmeticInfo("none")->characterSpacing, 1);
}

}  // namespace
