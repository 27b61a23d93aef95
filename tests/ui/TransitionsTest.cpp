/*
 * Plays the slide transitions on small templates written by the test itself and checks where the
 * parts stand and when the end is reported. Make puts a fresh copy under the window layer, Animate
 * starts its transition, and the world is then run by hand, so the timing is exact. Screen and
 * IsOver are shared: Make replaces the first, and Animate clears the second before each start.
 */
#include "FrameScene.h"
#include "engine/assets/Templates.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/ATransitionComponent.h"

namespace {

// A body that stands at (10, -200), and a row of gold at (30, 0).
class TransitionsTest : public FrameTest {
 protected:
  // The fields are pasted into the JSON unchecked, so they must already be valid members, such as
  // "a": "@body", where @body names the child.
  void Make(const std::string& type, const std::string& fields) {
    Assets.Write("templates/" + type + ".json", Format(R"({"components": [{"type": "{}", "fields": {{}}}], "children": [
        {"name": "body", "rect": {"position": [10, -200]}}, {"name": "gold", "rect": {"position": [30, 0]}}]})",
                                                       type, fields));
    Screen = Engine::Templates::Find(type)->Copy(Frame->windowLayer.Get());
  }
  // The flag is cleared before the start, because a transition may report its end during the call
  // itself, as on level one.
  void Animate() {
    IsOver = false;
    Screen->Get<ATransitionComponent>()->Animate(Screen->GetTransform(),
                                                 Action<>(Screen.Get(), [this] { IsOver = true; }));
  }
  Vec2 PlaceOf(const char* part) const { return Screen->Find(part)->GetRect().AnchoredPosition(); }

  Ref<Object> Screen;
  bool IsOver = false;
};

TEST_F(TransitionsTest, PartsSlideInToTheirTemplatePositions) {
  const struct {
    const char *Type, *Fields, *Moves;
    Vec2 From;
    double Seconds;
  } cases[] = {
      {"BoardInTransitionComponent", R"("topContainerTransformGo": "@body")", "body", {10, 200}, 0.35},
      {"SuperPowerSelectedPanelInTransitionComponent", R"("topContainerTransformGo": "@body")", "body", {10, 200}, 0.3},
      {"OutOfMoveInTransitionComponent",
       R"("windowContainer": "@body", "goldContainer": "@gold")",
       "body",
       {-1080, -200},
       0.6},
      {"NoMoreLivesPopupInTransitionComponent",
       R"("containerTransform": "@body", "goldContainer": "@gold")",
       "gold",
       {-1080, 0},
       0.45},
      {"BasePurchasePopupTransitionComponent",
       R"("windowContainer": "@body", "goldContainer": "@gold")",
       "gold",
       {-1080, 0},
       0.45},
  };
  // Any level but one will do here, because the top bar does not slide on level one.
  GlobalSaveData::_level = 2;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Type);
    Make(c.Type, c.Fields);
    // Read before the start, since the part leaves its template position as soon as the transition
    // begins.
    const Vec2 place = PlaceOf(c.Moves);
    Animate();
    World->Run(0.1);
    Animate();  // restarted halfway
    EXPECT_EQ(PlaceOf(c.Moves), c.From);
    IsOver = false;  // the first one has ended by now
    // Brackets the duration: for 0.35 seconds the transition must still run after 0.31 and be over
    // after 0.39, counted from the restart.
    World->Run(c.Seconds - 0.04);
    EXPECT_FALSE(IsOver);
    World->Run(0.08);
    EXPECT_TRUE(IsOver);
    EXPECT_LT(Engine::Distance(PlaceOf(c.Moves), place), 0.01f);
  }
}

TEST_F(TransitionsTest, TheTopBarDoesNotSlideInOnLevelOne) {
  bool isTold = false;
  // Copies IsOver at the moment of the signal, so the test also fails if the signal comes before
  // the end is reported.
  Signals::Get<BoardGamePlayWindowTopPartAnimFinishedSignal>().AddListener(Frame.Get(), [&] { isTold = IsOver; });
  GlobalSaveData::_level = 1;
  Make("BoardInTransitionComponent", R"("topContainerTransformGo": "@body")");
  Animate();
  EXPECT_TRUE(isTold);
  EXPECT_EQ(PlaceOf("body"), Vec2(10, -200));
}

TEST_F(TransitionsTest, TheSuperPowerBannerSlidesOutAndIsHiddenInATutorial) {
  Make("SuperPowerSelectedPanelOutTransitionComponent", R"("topContainerTransformGo": "@body")");
  Animate();
  World->Run(0.35);
  EXPECT_TRUE(IsOver);
  EXPECT_EQ(PlaceOf("body"), Vec2(10, 200));

  Object::New("tutorials").Add<TutorialManager>().IsInTutorial = true;
  // Screen now points to this second copy, whose body has not been moved by the slide above.
  Make("SuperPowerSelectedPanelInTransitionComponent", R"("topContainerTransformGo": "@body")");
  Animate();
  EXPECT_TRUE(IsOver);
  EXPECT_FALSE(Screen->Find("body")->IsActive());
}

}  // namespace
