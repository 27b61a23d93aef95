/*
 * Runs one small state machine through an Animator and its clips through a Timeline, stepping the
 * world by exact times. Clip events call methods of a component on the animated object, which
 * write to a shared list that each check empties. The fixture builds the objects first, because
 * their starting pose is what the clips move from.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/skeleton/Animator.h"
#include "engine/skeleton/Timeline.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Rest has no clip and waits for the trigger; Up goes on to Turn by itself at its end. Up runs at
// speed times Pace, so a Pace of 2 plays it at 4 clip seconds per second.
constexpr const char* Jumping = R"({
  "floats": {"Pace": 1},
  "states": {
    "Rest": {"on": {"Jump": "Up"}},
    "Up":   {"clip": "Up", "speed": 2, "times": "Pace", "then": "Turn"},
    "Turn": {"clip": "Turn"}
  },
  "clips": {
    "Up":   {"duration": 2, "events": [[0, "Begin"], [1, "Top"], [2, "End"]], "objects": {"body": {"y": [[2, 4, "Linear"]]}}},
    "Turn": {"duration": 1, "loop": true, "events": [[0.5, "Half"]], "objects": {".": {"turn": [[1, 360, "Linear"]]}}}
  }
})";

// Global so that the components can reach it; the fixture clears it before each test.
std::vector<std::string> heardEvents;

class Jumper : public Component {
 public:
  void Begin() { heardEvents.push_back("begin"); }
  void Top() { heardEvents.push_back("top"); }
  void Half() { heardEvents.push_back("half"); }
  void End() {
    heardEvents.push_back("end");
    // Switches the object off from within its own event, in the middle of a step.
    if (leaves) GetObject().SetActive(false);
  }
  bool leaves = false;

 private:
  // The description lets code find the methods by the names that the clip events use.
  BOOST_DESCRIBE_CLASS(Jumper, (Component), (leaves, Begin, Top, Half, End), (), ())
};
ENGINE_COMPONENT(Jumper);

class SkeletonAnimatorTest : public EngineTest {
 protected:
  SkeletonAnimatorTest() {
    heardEvents.clear();
    Root.Add<Jumper>();
    Body.GetTransform().SetLocalPosition({1, 1, 0});
  }
  std::vector<std::string> Take() { return std::exchange(heardEvents, {}); }
  float Height() { return Body.GetTransform().LocalPosition().y; }

  std::shared_ptr<const AnimatorData> Data = AnimatorData::Read("jumping", Jumping);
  // Must stay above Body, which is created as its child.
  Object& Root = Object::New("jumper");
  Object& Body = Object::New("body", &Root);
};

TEST_F(SkeletonAnimatorTest, TriggersAndClipEndsChangeTheState) {
  // Off while the animator is added, so that it has its data when it is switched on.
  Root.SetActive(false);
  Animator& animator = Root.Add<Animator>();
  animator.data = Data;
  Root.SetActive(true);
  animator.SetFloat("Pace", 2);
  World->Step(1);
  EXPECT_EQ(animator.State(), "Rest");
  animator.SetTrigger("Jump");
  // 0.25 s at speed 4 is clip time 1, which reaches the events at 0 and 1. The key rises by 4 over
  // 2 s, so the height is 1 + 2 = 3.
  World->Step(0.25f);
  EXPECT_THAT(Take(), ElementsAre("begin", "top"));
  EXPECT_NEAR(Height(), 3, 1e-4) << "from where the template put it";
  // Up needs only 0.25 s more. The other 0.25 s goes to Turn: a quarter of 360 degrees is 90, and
  // the body is back at its own height.
  World->Step(0.5f);
  EXPECT_THAT(Take(), ElementsAre("end"));
  EXPECT_EQ(animator.State(), "Turn");
  EXPECT_NEAR(Height(), 1, 1e-4);
  EXPECT_NEAR(Root.GetTransform().LocalEuler().z, 90, 1e-2) << "with the time that was left";
  // Turn goes from 0.25 to 1.75 and so passes 0.5 in two rounds.
  World->Step(1.5f);
  EXPECT_THAT(Take(), ElementsAre("half", "half"));

  Root.SetActive(false);
  Root.SetActive(true);
  EXPECT_EQ(animator.State(), "Rest") << "switched on again it begins anew";
  Root.Get<Jumper>()->leaves = true;
  animator.SetTrigger("Jump");
  // Long enough for many rounds of Turn, yet no "half" may follow once End has switched the object
  // off.
  World->Step(5);
  EXPECT_THAT(Take(), ElementsAre("begin", "top", "end"));
}

TEST_F(SkeletonAnimatorTest, TimelinePlaysOnceAndCanSeek) {
  Timeline& timeline = Root.Add<Timeline>();
  timeline.data = Data;
  timeline.Ended.Add(&timeline, [] { heardEvents.push_back("over"); });
  EXPECT_EQ(timeline.Duration(), 2);
  // Seeking poses the body but runs none of the events it skips, and playing on from 1 does not
  // run the one at 1 either.
  timeline.SetTime(1);
  EXPECT_NEAR(Height(), 3, 1e-4);
  timeline.Play();
  World->Step(0.5f);
  timeline.Stop();
  World->Step(5);
  EXPECT_NEAR(Height(), 4, 1e-4);
  EXPECT_THAT(Take(), IsEmpty());
  timeline.Play();
  World->Step(0.5f);
  EXPECT_THAT(Take(), ElementsAre("end", "over"));
  EXPECT_FALSE(timeline.IsPlaying());
}

}  // namespace
