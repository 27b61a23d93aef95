/*
 * Builds objects from JSON templates and checks that their TweenPlayer components start, loop,
 * stop and report errors as their fields ask. Each test writes a template, copies it, and then
 * steps the world or reads the error log. Copying already reads the fields and applies starting
 * values, so some checks come before the first step.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/tween/Spline.h"
#include "engine/tween/TweenPlayer.h"
#include "engine/tween/Tweens.h"
#include "support/AssetFolder.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Flyer : public Component {
 public:
  Spline way;
  BOOST_DESCRIBE_CLASS(Flyer, (Component), (way), (), ())
};
ENGINE_COMPONENT(Flyer);

class TweenPlayerTest : public EngineTest {
 protected:
  AssetFolder Assets;
};

TEST_F(TweenPlayerTest, PlaysWhileEnabled) {
  Assets.Write("templates/Pulse.json", R"({"name": "Pulse", "components": [
    {"type": "TweenPlayer", "on": false, "fields": {"kind": "Scale", "to": 1.5, "seconds": 0.5, "ease": "linear"}},
    {"type": "TweenPlayer", "fields": {"target": "@sign", "kind": "MoveLocalBy", "from": [1, 1], "to": [2, 0, 0],
                                       "seconds": 1, "loops": 1, "ease": [[0, 0], [1, 1]]}},
    {"type": "Flyer", "fields": {"way": [{"position": [1, 0]}, {"position": {"x": 3}, "in": [0, 2]}]}}],
    "children": [{"name": "sign"}]})");
  Object& pulse = Templates::Find("Pulse")->Copy();
  EXPECT_EQ(pulse.Get<Flyer>()->way.At(1), Vec3(3, 0));
  Transform& place = pulse.GetTransform();
  const Transform& sign = pulse.Child(0).GetTransform();
  // The from value is in place as soon as the copy exists.
  EXPECT_EQ(sign.LocalPosition(), Vec3(1, 1));
  World->Step(1);
  // The first player is off, so the scale has not moved, while the sign went from (1, 1) by (2, 0)
  // to (3, 1).
  EXPECT_EQ(place.LocalScale(), Vec3(1, 1, 1));
  EXPECT_EQ(sign.LocalPosition(), Vec3(3, 1));
  TweenPlayer& player = *pulse.Get<TweenPlayer>();
  player.SetOn(true);
  // Without a loops field the tween keeps going back and forth: half a second up to 1.5, then half
  // a second down to 1.
  const float scales[] = {1.25f, 1.5f, 1.25f, 1, 1.25f};
  for (const float scale : scales) {
    World->Step(0.25f);
    EXPECT_FLOAT_EQ(place.LocalScale().x, scale);
  }
  // Switching off in the middle of a loop, at 1.25, puts the starting scale back.
  player.SetOn(false);
  EXPECT_EQ(place.LocalScale(), Vec3(1, 1, 1));
  World->Step(0.25f);
  EXPECT_EQ(place.LocalScale(), Vec3(1, 1, 1));
  player.SetOn(true);
  pulse.DestroyNow();
  EXPECT_FALSE(Tweens::IsActive(TweenKey::All));
}

TEST_F(TweenPlayerTest, FadesACanvasGroupAndReportsAMissingRenderer) {
  Assets.Write("templates/Blink.json", R"({"name": "Blink", "components": [{"type": "CanvasGroup"},
    {"type": "TweenPlayer", "fields": {"kind": "FadeGroup", "to": 0, "ease": "linear"}},
    {"type": "TweenPlayer", "fields": {"kind": "FadeSprite"}}]})");
  const Object& blink = Templates::Find("Blink")->Copy();
  // The player without its renderer logs an error, yet the other one still fades: no seconds are
  // given, and a quarter of a second takes alpha from 1 to 0.75.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("SpriteRenderer")));
  World->Step(0.25f);
  EXPECT_EQ(blink.Get<CanvasGroup>()->alpha, 0.75f);
}

TEST_F(TweenPlayerTest, InvalidFieldsLogErrors) {
  Assets.Write("templates/Wrong.json",
               R"({"name": "Wrong", "components": [{"type": "TweenPlayer", "fields": {"kind": "Fly", "to": [1]}}]})");
  Templates::Find("Wrong")->Copy();
  // Both bad fields are reported, in this order; the first does not stop the reading of the
  // second.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("a kind of tween"), HasSubstr("two to four numbers")));
}

}  // namespace
