/*
 * Tests how a skeleton plays clips, poses its bones and reads its files. Most tests use a small
 * figure written as JSON, whose lengths and offsets make each expected number easy to work out.
 * Time passes in two ways: Advance moves one skeleton at once and runs its callbacks inside the
 * call, while World->Step moves it as a frame of the game does. Callbacks write to a list in the
 * fixture, so the checks cover their order as well as their number.
 */
#include "engine/data/JsonOf.h"
#include "engine/draw/Drawing.h"
#include "engine/objects/Object.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/skeleton/SkeletonTweens.h"
#include "support/Allocations.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// "shade" stands before its parent "body", so bones may be listed in any order. 100 units here are
// 1 in the world. "Jump" takes over the keys of "Wave", adds a move of the body and puts a
// constant in place of the hand's x.
constexpr const char* Figure = R"({
  "bones": {
    "shade": {"in": "body", "at": [0, -20]},
    "body":  {"pivot": [0, -10]},
    "hand":  {"in": "body", "at": [30, 10], "turn": 90}
  },
  "skins": {"red": {"body": ""}},
  "clips": {
    "Hit":   {"duration": 1, "events": [[0.5, "hit", 7]]},
    "Short": {"duration": 0.25},
    "Wave":  {"duration": 1, "bones": {"hand": {"x": [[1, 8, "Linear"]], "turn": [[0, 0], [1, 90]]}}},
    "Jump":  {"like": "Wave", "bones": {"body": {"y": [[0.5, 40, "Hold"]]}, "hand": {"x": 2}}}
  }
})";

class SkeletonTest : public EngineTest {
 protected:
  SkeletonRenderer& Make() {
    SkeletonRenderer& made = Object::New("figure").Add<SkeletonRenderer>();
    made.SetData(SkeletonData::Read("figure", Figure));
    return made;
  }
  // Records the events and completions of an entry.
  SkeletonEntry Record(SkeletonEntry entry) {
    // Written as name and value in one, so the event of "Hit" appears as "hit7" and cannot be
    // mistaken for the completion, which is written as the clip's name.
    entry.OnEvent(&_owner, [this](const SkeletonEntry&, const AnimationEvent& event) {
      Recorded.push_back(event.Name + ToText(event.Value));
    });
    entry.OnComplete(&_owner, [this](const SkeletonEntry& which) { Recorded.push_back(which.Name()); });
    return entry;
  }
  std::vector<std::string> Take() { return std::exchange(Recorded, {}); }

  std::vector<std::string> Recorded;
  Tracked _owner;
};

TEST_F(SkeletonTest, AdvancingRunsEventsThenCompletionsInsideTheCall) {
  SkeletonRenderer& figure = Make();
  Record(figure.Play("Hit"));
  figure.Advance(1);
  EXPECT_THAT(Take(), ElementsAre("hit7", "Hit"));
  figure.Advance(1);
  EXPECT_THAT(Take(), IsEmpty()) << "an end comes once";

  const SkeletonEntry looping = Record(figure.Play("Hit", true));
  // Two whole rounds and 0.4 of a third, which stops short of its event at 0.5.
  figure.Advance(2.4f);
  EXPECT_THAT(Take(), ElementsAre("hit7", "Hit", "hit7", "Hit"));
  EXPECT_NEAR(looping.Time(), 0.4f, 1e-4);
}

TEST_F(SkeletonTest, AdvancesWithFramesUnlessFrozenOrInactive) {
  SkeletonRenderer& figure = Make();
  const SkeletonEntry entry = Record(figure.Play("Hit"));
  World->Step(0.25f);
  EXPECT_EQ(entry.Time(), 0.25f) << "set before the step: the whole frame counts";
  figure.timeScale = 0;
  World->Step(1);
  EXPECT_EQ(entry.Time(), 0.25f);
  // At double speed the next 0.25 s takes the clip from 0.25 to 0.75, past the event at 0.5,
  // although the figure is hidden.
  figure.timeScale = 2;
  figure.SetOn(false);  // only hides it
  World->Step(0.25f);
  EXPECT_THAT(Take(), ElementsAre("hit7"));
  figure.SetFrozen(true);
  World->Step(1);
  figure.SetFrozen(false);
  figure.GetObject().SetActive(false);
  World->Step(1);
  EXPECT_THAT(Take(), IsEmpty());
  figure.GetObject().SetActive(true);
  // The 0.25 that is left of the clip takes 0.125 s at double speed. Had the frozen or the
  // inactive second counted, the end would have come earlier.
  World->Run(0.13);
  EXPECT_THAT(Take(), ElementsAre("Hit"));
  EXPECT_EQ(World->In(Phase::Animation).Count(), 0u) << "at rest it costs nothing";

  // An animation that a callback sets during the step starts in the next frame.
  SkeletonEntry next;
  figure.timeScale = 1;
  figure.Play("Short").OnComplete(&figure, [&] { next = figure.Play("Hit"); });
  // "Short" ends halfway through this step, but the rest of the step is not given to the animation
  // that its callback plays. A queued one does get it, as the next test shows.
  World->Step(0.5f);
  EXPECT_EQ(next.Time(), 0);
  World->Step(0.5f);
  EXPECT_EQ(next.Time(), 0.5f);
}

TEST_F(SkeletonTest, QueuedAnimationStartsWithTheLeftoverTime) {
  SkeletonRenderer& figure = Make();
  figure.Ended.Add(&_owner, [this](const SkeletonEntry& entry) { Recorded.push_back(entry.Name() + " left"); });
  Record(figure.Play("Short"));
  const SkeletonEntry second = Record(figure.Queue("Hit", true));
  // "Short" uses 0.25 of the second and "Hit" gets the other 0.75, enough for its event. The
  // completion of the first comes before the notice that it has left the track.
  World->Step(1);
  EXPECT_THAT(Take(), ElementsAre("Short", "Short left", "hit7"));
  EXPECT_EQ(second.Time(), 0.75f);
  EXPECT_EQ(figure.Current(), second);
  // Clearing makes the entry leave without completing. From then on the handle is false, and calls
  // on it have no effect.
  figure.ClearTrack();
  EXPECT_THAT(Take(), ElementsAre("Hit left"));
  EXPECT_FALSE(second);
  second.OnComplete(&_owner, [] {});  // does nothing
}

TEST_F(SkeletonTest, UnknownAnimationCompletesInTheNextFrame) {
  SkeletonRenderer& figure = Make();
  // Plays from inside a step, to show that the completion does not come in that same step. The
  // hook is removed right after it, or each later step would play the clip again.
  const Subscription once = World->In(Phase::Hooks).Add(&_owner, [&] { Record(figure.Play("Fly")); });
  World->Step(0.01f);
  World->In(Phase::Hooks).Remove(once);
  EXPECT_THAT(TakeErrors(), ElementsAre("Skeleton figure has no animation Fly"));
  // Advancing by hand does not bring the completion either; only the next frame does, and only
  // once.
  figure.Advance(1);
  EXPECT_THAT(Take(), IsEmpty());
  World->Step(0.01f);
  EXPECT_THAT(Take(), ElementsAre("Fly"));
  World->Step(0.01f);
  EXPECT_THAT(Take(), IsEmpty());
  // An unknown skin is refused with one error, and the skin in use stays.
  EXPECT_FALSE(figure.SetSkin("blue"));
  EXPECT_EQ(figure.skin, "default");
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(SkeletonTest, CallbacksMayReplaceTheAnimationOrDestroyTheSkeleton) {
  SkeletonRenderer& figure = Make();
  SkeletonEntry entry = figure.Play("Hit");
  Subscription own;
  // Added before the listeners of Record, so it runs first. It removes itself and then goes on
  // using what it captured, so a callback has to outlive its own removal while it runs.
  own = entry.OnEvent(&_owner, [&] {
    entry.Remove(own);
    figure.Play("Short");  // the replaced animation does not complete
    figure.Advance(0.25f);
    Recorded.push_back("event");
  });
  Record(entry);
  figure.Completed.Add(&_owner, [this](const SkeletonEntry& which) { Recorded.push_back(which.Name() + " done"); });
  figure.Advance(1);
  // The inner Advance completes "Short" before the outer event is finished. The second listener of
  // that event still gets its call, but "Hit" itself never completes, as it has been replaced.
  EXPECT_THAT(Take(), ElementsAre("Short done", "event", "hit7"));

  // The check is that Advance returns properly after its own skeleton is gone. The reference must
  // not be used after that call.
  figure.Play("Hit").OnEvent(&figure, [&] { figure.GetObject().DestroyNow(); });
  figure.Advance(1);
}

TEST_F(SkeletonTest, PoseFollowsTheClipAndReturnsToRest) {
  SkeletonRenderer& figure = Make();
  figure.GetTransform().SetPosition({1, 0, 0});
  const int hand = figure.FindBone("hand");
  const auto at = [&](int bone) { return figure.BoneToWorld(bone); };
  // The figure stands at 1 and the hand 30 units beside it: 1 + 0.3.
  EXPECT_NEAR(at(hand).x, 1.3f, 1e-5);

  figure.Play("Wave");
  EXPECT_NEAR(at(hand).x, 1.3f, 1e-5) << "nothing moves before it is advanced";
  // Half of the way to 8 is 4 units, or 0.04.
  figure.Advance(0.5f);
  EXPECT_NEAR(at(hand).x, 1.34f, 1e-5);
  figure.ClearTrack();
  figure.Advance(1);
  EXPECT_NEAR(at(hand).x, 1.34f, 1e-5) << "the pose stays";
  figure.SetupPose();
  EXPECT_NEAR(at(hand).x, 1.3f, 1e-5);

  figure.Play("Jump");
  // The "Hold" key jumps by 40 at exactly 0.5, so y is 0.1 + 0.4. The constant 2 replaces the x of
  // "Wave", so x is 1.3 + 0.02.
  figure.Advance(0.5f);
  EXPECT_NEAR(at(hand).y, 0.5f, 1e-5);
  EXPECT_NEAR(at(hand).x, 1.32f, 1e-5);
  // "Hit" moves no bones. The old pose remains until the first advance, even one by 0, puts the
  // bones back.
  figure.Play("Hit");
  EXPECT_NEAR(at(hand).y, 0.5f, 1e-5);
  figure.Advance(0);
  EXPECT_NEAR(at(hand).y, 0.1f, 1e-5) << "the previous clip is reset";

  // Mirrored around the figure's own position, the hand is at 1 - 0.3 = 0.7. The follower takes
  // over x but keeps its own depth.
  figure.scale.x = -1;
  BoneFollower& follower = Object::New("follower").Add<BoneFollower>();
  follower.GetTransform().SetPosition({5, 5, 5});
  follower.skeleton = figure;
  EXPECT_FALSE(follower.SetBone("tail"));
  follower.bone = "hand";
  World->Step(0.1f);
  EXPECT_NEAR(follower.GetTransform().Position().x, 0.7f, 1e-5);
  EXPECT_EQ(follower.GetTransform().Position().z, 5);
}

TEST_F(SkeletonTest, CanvasAndWorldSkeletonsHaveTheSameBounds) {
  SkeletonRenderer& figure = Object::New("world").Add<SkeletonRenderer>();
  Object& rectangle = Object::New("canvas");
  RectTransform::Of(rectangle);
  SkeletonGraphic& graphic = rectangle.Add<SkeletonGraphic>();
  const auto show = [](Skeleton& skeleton) {
    skeleton.SetData("bomb");
    skeleton.scale.x = -1;
    skeleton.Play("Idle");
    skeleton.Advance(0.3f);
  };
  show(figure);
  show(graphic);
  const Rect world = figure.Bounds(), canvas = graphic.GetMesh().Bounds();
  // Two empty meshes would have equal bounds too, so the size is checked first. One world unit is
  // 125 canvas units here.
  EXPECT_GT(canvas.height, 100);
  EXPECT_NEAR(world.x * 125, canvas.x, 0.01f);
  EXPECT_NEAR(world.height * 125, canvas.height, 0.01f);
  Tweens::TimeScale(graphic, 3, 1);
  World->Step(1);
  EXPECT_EQ(graphic.timeScale, 3);
}

TEST_F(SkeletonTest, PlayingAllocatesNothing) {
  SkeletonRenderer& figure = Object::New("bird").Add<SkeletonRenderer>();
  figure.SetData("bird");
  figure.Play("Idle", true);
  const auto run = [&] {
    for (int i = 0; i < 100; ++i) {
      World->Step(0.02f);
      figure.Parts();
    }
  };
  Drawing::Current().drawsOnlyWhenNeeded = true;  // a driver may allocate
  // The first run lets buffers grow to the size they need, and only the second is counted. Each
  // lasts 100 * 0.02 = 2 s, longer than one round of the clip.
  run();
  const Allocations allocations;
  run();
  EXPECT_EQ(allocations.Count(), 0);
}

TEST_F(SkeletonTest, KeysInterpolateWithTheirEase) {
  // Puts the keys into a clip of 2 s for a bone that rests at x = 1. Text in `more` goes before
  // another member, so it has to end with a comma.
  const auto clip = [](const std::string& keys, const std::string& more = "") {
    return SkeletonData::Read("x", R"({"bones": {"a": {"x": 1}}, "clips": {"c": {"duration": 2, )" + more +
                                       R"("bones": {"a": {"x": )" + keys + "}}}}}");
  };
  // A plain number holds for the whole clip. Before the first key the value comes from the rest
  // value: with a linear key of 3 at 1, time 0.25 gives 1 + 2 * 0.25 = 1.5.
  const struct {
    std::string Keys;
    float Time, Value;
  } cases[] = {
      {"3", 1, 3},
      {"[[1, 3]]", 0.5f, 2},  // smoothly from the rest value
      {"[[1, 3]]", 2, 3},     // holds the last key
      {"[[1, 3, \"Linear\"]]", 0.25f, 1.5f},
      {"[[1, 3, \"Hold\"]]", 0.99f, 1},
      {"[[1, 3, \"OutBack\"]]", 1, 3},
      {"[[0, 0], [1, 1], [2, 2]]", 1, 1},
  };
  for (const auto& c : cases)
    EXPECT_NEAR(clip(c.Keys)->Clips[0].Moves[0].Keys.At(c.Time), c.Value, 1e-4) << c.Keys << " at " << c.Time;
  // In a loop the value returns to rest after the last key, so that the next round joins on: 1.5
  // is midway between the key at 1 and the end at 2, which gives 2.
  EXPECT_NEAR(clip("[[1, 3]]", "\"loop\": true, ")->Clips[0].Moves[0].Keys.At(1.5f), 2, 1e-4) << "comes back";
}

TEST_F(SkeletonTest, ErrorsInFilesNameTheirLocation) {
  // Each text has one mistake, and the message has to contain the given part, in most cases the
  // path to the faulty place.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"bonez": {}})", "bonez"},
      {R"({"bones": {"a": {"in": "b"}}})", "bones.a: there is no bone b"},
      {R"({"bones": {"a": {"in": "b"}, "b": {"in": "a"}}})", "hang in each other"},
      {R"({"bones": {"a": {"sprit": "x"}}})", "bones.a.sprit"},
      {R"({"clips": {"c": {"duration": 1, "events": [[2, "x"]]}}})", "outside of the clip"},
      {R"({"clips": {"c": {"duration": 1, "bones": {"a": {}}}}})", "there is no bone a"},
      {R"({"clips": {"c": {"like": "d"}}})", "clips.c"},
      {R"({"bones": {"a": {}}, "clips": {"c": {"duration": 1, "bones": {"a": {"move": [[0, 1, 2, 3]]}}}}})",
       "clips.c.bones.a.move[0]: expected 2 numbers, found 3"},
      {R"({"bones": {"a": {}}, "clips": {"c": {"duration": 1, "bones": {"a": {"x": [[0, 1, "Slow"]]}}}}})",
       "there is no ease Slow"},
  };
  for (const auto& [text, error] : cases) {
    try {
      SkeletonData::Read("x", text);
      ADD_FAILURE() << text;
    } catch (const JsonError& caught) {
      EXPECT_THAT(caught.what(), HasSubstr(error));
    }
  }
  // A missing file is treated differently from a faulty one: nothing is thrown, one error is
  // logged and the data is empty.
  EXPECT_TRUE(SkeletonData::Find("no such figure")->Clips.empty());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("skeletons/no such figure")));
}

}  // namespace
