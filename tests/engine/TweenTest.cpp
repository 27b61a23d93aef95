/*
 * Checks when tweens and sequences run, which callbacks fire in what order, and what ends them.
 * The fixture's listener collects callback names; a test steps the world, then takes the names
 * gathered since the last check and compares them with the expected order. Handles are tested too:
 * they turn false once a tween is gone, and calls on them then do nothing. Further tests cover
 * kept tweens, which survive their end and can be replayed, lookup by id or target, time scales,
 * and tweens that are controlled from callbacks or while the world closes.
 */
#include "engine/base/Random.h"
#include "engine/objects/Objects.h"
#include "engine/tween/Tweens.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::UnorderedElementsAre;

namespace {

class TweenTest : public EngineTest {
 protected:
  // Records the names of the callbacks that fire.
  struct Listener : Tracked {
    std::vector<std::string> Calls;
    float Number = 0;
    Action<> Records(std::string what) {
      // The listener goes along as the owner of the callback, next to the function that captures
      // it.
      return {this, [this, what] { Calls.push_back(what); }};
    }
  };

  Object& NewObject(const char* name = "moved") { return Object::New(name); }
  // Empties the list while returning it, so each check sees just the callbacks since the one
  // before.
  std::vector<std::string> Take() { return std::exchange(_listener->Calls, {}); }
  Action<> Records(std::string what) { return _listener->Records(std::move(what)); }
  Tween RecordedTween(float seconds, const std::string& name) {  // records its start and its completion
    // The tween writes to the listener's Number, so it has a real target whose lifetime is that of
    // the listener.
    return Tweens::To(_listener.get(), &Listener::Number, 1, seconds)
        .OnStart(Records(name + "("))
        .OnComplete(Records(name + ")"));
  }

  std::unique_ptr<Listener> _listener = std::make_unique<Listener>();
};

TEST_F(TweenTest, RunsItsCallbacksInOrder) {
  Object& moved = NewObject();
  const Tween tween = Tweens::MoveLocal(moved, {4, 0}, 1)
                          .SetEase(Ease::Linear)
                          .SetDelay(0.5f)
                          .SetLoops(2)
                          .OnKill(Records("kill"))
                          .OnComplete(Records("complete"))
                          .OnStepComplete(Records("step"))
                          .OnUpdate(Records("update"))
                          .OnStart(Records("start"));
  // The delay comes before both loops. After 0.75 seconds in all, the first loop is a quarter done
  // and x is 1. After 2 seconds the loops have run for 1.5, so one has ended and the second is
  // halfway, at x 2.
  World->Step(0.25f);
  EXPECT_THAT(Take(), IsEmpty());
  World->Step(0.5f);
  EXPECT_THAT(Take(), ElementsAre("start", "update"));
  EXPECT_EQ(moved.GetTransform().LocalPosition(), Vec3(1, 0));
  World->Step(1.25f);
  // The frame crosses a loop's end: an update for the finished loop, its step, then an update for
  // the part of the next loop.
  EXPECT_THAT(Take(), ElementsAre("update", "step", "update"));
  EXPECT_EQ(moved.GetTransform().LocalPosition(), Vec3(2, 0));
  EXPECT_TRUE(tween.IsPlaying());
  World->Step(10);
  EXPECT_THAT(Take(), ElementsAre("update", "step", "complete", "kill"));
  EXPECT_EQ(moved.GetTransform().LocalPosition(), Vec3(4, 0));
  EXPECT_FALSE(tween);
  tween.Restart().PlayBackward().GoTo(0).Complete();  // a stale handle does nothing
  World->Step(1);
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(TweenTest, SequenceRunsItsItemsAtTheirTimes) {
  Sequence sequence = Tweens::NewSequence();
  // Join starts an item together with the one before it, and Append starts after the longest so
  // far. So a runs from 0 to 1, b from 0.5 to 1.5 because of its delay, and c from 1.5 to 2.5. The
  // interval puts the call at 3.5, and the late call ends everything at 4. Insert places d at 0.25
  // whatever was added before.
  sequence.Append(RecordedTween(1, "a"))
      .Join(RecordedTween(1, "b").SetDelay(0.5f))
      .Append(RecordedTween(1, "c"))
      .AppendInterval(1)
      .AppendCall(Records("call"))
      .Append(Tweens::Call(0.5f, Records("late call")))
      .Insert(0.25f, RecordedTween(0, "d"))
      .OnComplete(Records("end"));
  const std::pair<float, std::vector<std::string>> moments[] = {
      {0.2f, {"a("}}, {0.4f, {"d(", "d)"}}, {0.6f, {"b("}},
      {1.4f, {"a)"}}, {1.6f, {"b)", "c("}}, {2.4f, {}},
      {2.6f, {"c)"}}, {3.6f, {"call"}},     {4.1f, {"late call", "end"}},
  };
  float now = 0;
  for (const auto& [moment, calls] : moments) {
    // The moments are absolute times, so each step is the difference to the previous one.
    World->Step(moment - std::exchange(now, moment));
    EXPECT_EQ(Take(), calls) << moment;
  }
  EXPECT_FALSE(sequence);
}

// The order of callbacks and the end values do not depend on the frame length.
TEST_F(TweenTest, LongFramesRunLikeManyShortOnes) {
  struct Outcome {
    std::vector<std::string> Calls;
    Vec3 Place, Scale;
    float Number;
    bool operator==(const Outcome&) const = default;
  };
  const auto play = [this](float frame) {
    // A fresh listener starts each run with an empty list and Number at zero, so the outcomes can
    // be compared.
    _listener = std::make_unique<Listener>();
    Object& moved = NewObject();
    Sequence inner = Tweens::NewSequence();
    inner.Append(RecordedTween(0.3f, "i").SetLoops(2, LoopType::Yoyo)).AppendCall(Records("inner call"));
    Sequence sequence = Tweens::NewSequence();
    sequence.Append(Tweens::MoveLocalX(moved, 3, 0.7f).OnComplete(Records("there")))
        .Join(Tweens::Scale(moved, 2, 0.4f).OnComplete(Records("big")))
        .Append(inner)
        .Join(Tweens::MoveLocalX(moved, 1, 0.2f).SetDelay(0.1f).OnComplete(Records("back")))
        .SetLoops(3)
        .OnStepComplete(Records("round"));
    // One round of the sequence lasts 0.7 + 0.6 = 1.3 seconds, three last 3.9. Starting at 4.5,
    // this tween does not overlap the other scaling, so the final scale is its 5.
    Tweens::Scale(moved, 5, 0.5f).SetDelay(4.5f).OnComplete(Records("huge"));
    Tweens::MoveLocalBy(moved, {0, 1}, 0.45f).SetLoops(4, LoopType::Incremental).OnStepComplete(Records("up"));
    Tweens::Call(1.25f, Records("tick")).SetLoops(3);
    Tweens::Call(0.95f, Records("tock"));
    // Six seconds outlast all the tweens above; the last one ends at 5.
    World->Run(6, frame);
    const Transform& end = moved.GetTransform();
    return Outcome{Take(), end.LocalPosition(), end.LocalScale(), _listener->Number};
  };
  const Outcome smooth = play(0.001f);
  EXPECT_EQ(smooth.Place, Vec3(1, 4));
  EXPECT_EQ(smooth.Scale, Vec3(5, 5, 5));
  EXPECT_THAT(smooth.Calls, IsSupersetOf({"i(", "i)", "inner call", "there", "big", "back", "round", "huge", "up"}));
  for (const float frame : {1.0f / 60, 0.1f, 0.333f, 1.0f, 6.0f}) {
    const Outcome outcome = play(frame);
    EXPECT_EQ(outcome.Calls, smooth.Calls) << frame;
    // The comparison is exact, floats included, so end values must not gather rounding errors from
    // the number of frames. The last frame length runs all six seconds in a single step.
    EXPECT_TRUE(outcome == smooth) << frame;
  }
}

TEST_F(TweenTest, CompleteFiresRemainingCallbacksBeforeItReturns) {
  Object& moved = NewObject();
  const struct {
    const char* Name;
    std::function<Tween()> Make;
    std::vector<std::string> Calls;
    Vec3 Place;
  } cases[] = {
      {"running", [&] { return Tweens::MoveLocalX(moved, 2, 1).OnComplete(Records("done")); }, {"done"}, {2, 0}},
      {"waiting",
       [&] { return Tweens::MoveLocalX(moved, 3, 1).SetDelay(9).OnStart(Records("start")); },
       {"start"},
       {3, 0}},
      {"call", [&] { return Tweens::Call(1, Records("called")).OnKill(Records("kill")); }, {"called", "kill"}, {3, 0}},
      {"endless",
       [&] {
         return Tweens::MoveLocalX(moved, 5, 0.4f)
             .SetLoops(-1, LoopType::Yoyo)
             .OnStepComplete(Records("loop"))
             .OnComplete(Records("done"));
       },
       {"loop", "loop", "done"},
       {3, 0}},
      {"sequence",
       [&] {
         return Tweens::NewSequence()
             .Append(Tweens::MoveLocalX(moved, 7, 1).OnComplete(Records("a")))
             .AppendCall(Records("b"))
             .SetLoops(2)
             .OnComplete(Records("end"));
       },
       {"a", "b", "a", "b", "end"},
       {7, 0}},
  };
  // The object is shared, so places carry over: the call leaves x at 3. The endless yoyo has
  // finished one 0.4 second loop after half a second, and Complete ends the running second loop,
  // which leads back to 3. The sequence still fires the callbacks of both its loops.
  for (const auto& test : cases) {
    const Tween tween = test.Make();
    World->Step(0.5f);
    tween.Complete();
    EXPECT_EQ(Take(), test.Calls) << test.Name;
    EXPECT_EQ(moved.GetTransform().LocalPosition(), test.Place) << test.Name;
    EXPECT_FALSE(tween) << test.Name;
  }
}

TEST_F(TweenTest, CallbacksCanSafelyControlOrKillTweens) {
  Object& moved = NewObject();
  Ref<Object> other;
  Tween tween;
  const std::pair<const char*, std::function<void()>> actions[] = {
      {"kill", [&] { tween.Kill(); }},
      {"complete", [&] { tween.Complete(); }},
      {"restart", [&] { tween.Restart(); }},
      {"rewind", [&] { tween.Rewind(); }},
      {"pause", [&] { tween.Pause(); }},
      {"back", [&] { tween.PlayBackward(); }},
      {"replace", [&] { tween.OnComplete(Records("new")).OnUpdate(Records("new")).OnStart(Records("new")); }},
      {"kill all", [] { Tweens::KillAll(); }},
      {"complete all", [] { Tweens::Complete(TweenKey::All); }},
      {"kill by target", [&] { Tweens::Kill(moved, true); }},
      {"destroy", [&] { other->DestroyNow(); }},
      {"more",
       [&] {
         // The set of tweens grows a lot while it is being worked through.
         for (int i = 0; i < 200; ++i) Tweens::Scale(moved, 2, 0.1f);
       }},
      {"fail", [] { throw std::runtime_error("fails"); }},
  };
  using Hook = Tween (Tween::*)(Action<>) const;
  // Naming the Action<> form of each method gives them one common type, so they fit in one array.
  const Hook hooks[] = {&Tween::OnStart<Action<>>,    &Tween::OnUpdate<Action<>>, &Tween::OnStepComplete<Action<>>,
                        &Tween::OnComplete<Action<>>, &Tween::OnPause<Action<>>,  &Tween::OnKill<Action<>>};
  // Runs each action from each hook, once on a tween of its own and once on an item of a sequence.
  for (const auto& [name, action] : actions)
    for (const Hook hook : hooks)
      for (const bool isItem : {false, true}) {
        SCOPED_TRACE(name);
        int done = 0;
        // Made anew each time, because the destroy action removes it.
        other = NewObject();
        Tween part = Tweens::MoveLocal(moved, {1, 1}, 0.3f).SetLoops(2);
        (part.*hook)({_listener.get(), [&] {
                        // The action runs on the first call alone; otherwise a restart from a
                        // completion callback could go on for ever.
                        if (++done == 1) action();
                      }});
        tween = part;
        if (isItem)
          tween = Tweens::NewSequence().Append(part).Join(Tweens::Scale(other, 2, 0.4f)).AppendCall(Records("x"));
        // The part lasts 0.6 seconds, so it is still running here unless the action changed that.
        // The calls that follow then lead it through pausing, completing and being killed.
        World->Run(0.5f, 0.1f);
        tween.Pause();
        tween.Complete();
        World->Run(2, 1);
        Tweens::KillAll();
        World->Step(0.1f);
        // Just the pause hook may stay silent: for an item, Pause goes to the sequence and not to
        // the part.
        EXPECT_TRUE(done > 0 || hook == &Tween::OnPause<Action<>>);
      }
  TakeErrors();
}

TEST_F(TweenTest, IsKilledWithItsTargetOrBoundObject) {
  Object& target = NewObject();
  Object& bound = NewObject();
  Object& inactive = NewObject();
  const Tween onTarget = Tweens::Scale(target, 2, 1).SetDelay(0.5f).OnKill(Records("target gone"));
  const Tween onBound = Tweens::Call(1, Records("called")).BindTo(bound).OnKill(Records("bound gone"));
  Tweens::Scale(inactive, 2, 1);
  // The setter throws on the first frame that applies a value. The message ends up in the error
  // log and the tween is removed, while the others go on.
  const Tween failing = Tweens::To(
      _listener.get(), [] { return 0.0f; }, [](float) { throw std::runtime_error("no place for it"); }, 1, 1);
  // An inactive object keeps its tweens running, so its scale still reaches 2 after a full second.
  inactive.SetActive(false);
  target.DestroyNow();
  bound.DestroyNow();
  EXPECT_FALSE(onTarget || onBound);
  World->Step(0.5f);
  EXPECT_THAT(Take(), UnorderedElementsAre("target gone", "bound gone"));
  EXPECT_THAT(TakeErrors(), ElementsAre("no place for it"));
  EXPECT_FALSE(failing);
  World->Step(0.5f);
  EXPECT_EQ(inactive.GetTransform().LocalScale(), Vec3(2, 2, 2));

  // When one item's target is destroyed, the other items and the sequence continue.
  Object& shortLived = NewObject();
  Tweens::NewSequence()
      .Append(Tweens::Scale(shortLived, 2, 1))
      .Join(Tweens::ScaleX(inactive, 4, 1))
      .OnComplete(Records("end"));
  World->Step(0.5f);
  shortLived.DestroyNow();
  World->Step(0.5f);
  EXPECT_THAT(Take(), ElementsAre("end"));
  EXPECT_EQ(inactive.GetTransform().LocalScale(), Vec3(4, 2, 2));
}

TEST_F(TweenTest, KeptTweensPlayAgain) {
  Object& moved = NewObject();
  Transform& place = moved.GetTransform();
  place.SetLocalPosition({1, 0});
  const Tween tween = Tweens::MoveLocalX(moved, 3, 1)
                          .SetEase(Ease::Linear)
                          .Keep()
                          .OnStart(Records("start"))
                          .OnComplete(Records("complete"))
                          .OnPause(Records("pause"))
                          .OnKill(Records("kill"));
  World->Run(2, 0.5f);
  // A kept tween pauses at its end instead of being killed, so the handle stays valid.
  EXPECT_THAT(Take(), ElementsAre("start", "complete", "pause"));
  EXPECT_TRUE(tween);
  EXPECT_FALSE(tween.IsPlaying());
  _listener->BeginNewUse();  // as when its owner is taken from a pool again
  // Restart goes back to the start value found on the first run, 1, and ignores the new position.
  place.SetLocalPosition({9, 0});
  tween.Restart();
  EXPECT_EQ(place.LocalPosition().x, 1);
  World->Step(0.5f);
  EXPECT_EQ(place.LocalPosition().x, 2);
  tween.Pause();
  EXPECT_THAT(Take(), ElementsAre("start", "pause"));
  // Time 0.75 is x 2.5; a quarter of a second backwards leads to time 0.5 and x 2.
  tween.GoTo(0.75f).PlayBackward();
  World->Step(0.25f);
  EXPECT_EQ(place.LocalPosition().x, 2);
  // Playing backwards stops at the start and does not kill a kept tween.
  World->Step(5);
  EXPECT_EQ(place.LocalPosition().x, 1);
  EXPECT_FALSE(tween.IsPlaying());
  tween.GoTo(0.25f).PlayForward();
  World->Step(0.25f);
  EXPECT_EQ(place.LocalPosition().x, 2);
  tween.Rewind();
  EXPECT_EQ(place.LocalPosition().x, 1);
  Take();
  // Kill with true completes first. After the rewind this counts as a new run, so start fires
  // again before complete and kill.
  tween.Kill(true);
  EXPECT_EQ(place.LocalPosition().x, 3);
  EXPECT_THAT(Take(), ElementsAre("start", "complete", "kill"));
}

TEST_F(TweenTest, SequencesPlayBackwardsAndLoop) {
  Object& moved = NewObject();
  Transform& place = moved.GetTransform();
  Sequence sequence = Tweens::NewSequence();
  sequence.Append(Tweens::MoveLocalX(moved, 2, 1).SetEase(Ease::Linear))
      .Append(Tweens::MoveLocalX(moved, 8, 1).SetEase(Ease::Linear).OnStart(Records("fast")))
      .AppendCall(Records("call"));
  sequence.Keep().SetLoops(3, LoopType::Yoyo);
  // Both frame lengths must give the same places. Three loops of 2 seconds make the twelve
  // samples, and the middle loop runs backwards from 8 to 0.
  for (const float frame : {0.25f, 0.5f}) {
    const float at[] = {1, 2, 5, 8, 5, 2, 1, 0, 1, 2, 5, 8};
    for (int i = 0; i < 12; ++i) {
      World->Run(0.5f, frame);
      EXPECT_EQ(place.LocalPosition().x, at[i]) << i;
    }
    EXPECT_FALSE(sequence.IsPlaying());
    // The backward loop fires neither callback, so three loops give two pairs.
    EXPECT_THAT(Take(), ElementsAre("fast", "call", "fast", "call"));
    sequence.Restart();
    EXPECT_EQ(place.LocalPosition().x, 0);
  }
  // Jumping to 1.5 passes the start of the second item, yet no callback fires. The place is 2 + 6
  // / 2 = 5.
  sequence.GoTo(1.5f);
  EXPECT_EQ(place.LocalPosition().x, 5);
  EXPECT_THAT(Take(), IsEmpty());
  sequence.PlayBackward();
  World->Step(1);
  EXPECT_EQ(place.LocalPosition().x, 1);
  sequence.Kill();

  // An ease applies to the whole sequence, and an incremental sequence continues from the current value.
  place.SetLocalPosition({});
  // At half the time the quadratic ease gives 0.25, which is the time the linear item is then
  // shown at.
  Tweens::NewSequence().Append(Tweens::MoveLocalX(moved, 1, 1).SetEase(Ease::Linear)).SetEase(Ease::InQuad);
  World->Step(0.5f);
  EXPECT_EQ(place.LocalPosition().x, 0.25f);
  World->Step(0.5f);
  Tweens::NewSequence()
      .Append(Tweens::MoveLocalX(moved, 2, 0.5f))
      .Append(Tweens::MoveLocalX(moved, 4, 0.5f))
      .SetLoops(3, LoopType::Incremental);
  // Each round goes on from where the last one ended and adds the same 3, the way from 1 to 4, so
  // x ends at 1 + 3 * 3 = 10.
  World->Run(3, 0.1f);
  EXPECT_NEAR(place.LocalPosition().x, 10, 1e-4);
}

TEST_F(TweenTest, KeptSequencesKeepTheirItems) {
  Object& moved = NewObject();
  const Tween kept = Tweens::NewSequence()
                         .Append(Tweens::MoveLocalX(moved, 4, 1).SetEase(Ease::Linear))
                         .AppendCall(Records("end"))
                         .Keep();
  for (const float step : {0.25f, 0.5f}) {
    World->Step(step);
    // Killing by target stops the item for this run alone: x stays at 4 times the time played, and
    // the sequence runs on to its call. Restart brings the item back, or the final Complete could
    // not reach 4.
    Tweens::Kill(moved);
    World->Step(1);
    EXPECT_EQ(moved.GetTransform().LocalPosition().x, 4 * step);
    EXPECT_THAT(Take(), ElementsAre("end"));
    kept.Restart();
    EXPECT_EQ(moved.GetTransform().LocalPosition().x, 0);
  }
  kept.Complete();
  EXPECT_EQ(moved.GetTransform().LocalPosition().x, 4);
}

TEST_F(TweenTest, KeptTweensAreKilledWithTheirTargets) {
  Object& moved = NewObject();
  const Tween single = Tweens::Scale(moved, 2, 1).Keep().OnKill(Records("single"));
  Sequence inner = Tweens::NewSequence();
  inner.Append(Tweens::Scale(moved, 2, 1));
  const Tween sequence =
      Tweens::NewSequence().AppendCall(Records("call")).Append(inner).Keep().OnKill(Records("sequence"));
  World->Step(0.5f);
  // Even a paused tween goes away with its target.
  single.Pause();
  moved.DestroyNow();
  EXPECT_FALSE(single);
  EXPECT_TRUE(sequence);  // runs on to its end
  World->Run(2, 0.01f);
  // Kept or not, a sequence that lost its target's items is removed at its end, since it could not
  // be replayed in full.
  EXPECT_FALSE(sequence);
  EXPECT_THAT(Take(), UnorderedElementsAre("call", "single", "sequence"));
}

class UsesTweensOnDestroy : public Component {
 public:
  Tween Running;
  void OnCreated() override { Running = Tweens::Scale(GetObject(), 2, 1).Keep(); }
  void OnDestroyed() override {
    // The target is being destroyed at this point, so these calls have to cope with a tween that
    // may already be gone.
    Running.Rewind().Complete();
    Tweens::Kill(GetObject(), true);
    Tweens::Call(1, this, [] {}).Complete();
  }
};

TEST_F(TweenTest, MayBeUsedWhileTheGameCloses) {
  NewObject().Add<UsesTweensOnDestroy>();
  World->Step(0.5f);
  const Tween left = Tweens::Call(1, Records("never"));
  // Closing the world destroys the component above, whose OnDestroyed then still uses tweens. The
  // waiting call must end without firing, and must not turn up in the next world.
  World.reset();
  EXPECT_FALSE(left);
  left.Complete();
  World.emplace();
  World->Step(2);
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(TweenTest, FoundByIdTargetOrAll) {
  Object& moved = NewObject();
  Object& other = NewObject();
  // Sets up the same tweens for each case. The names that KillAll caused are taken away at the
  // end, so the case starts with an empty list.
  const auto make = [&] {
    Take();
    Tweens::KillAll();
    Tweens::Scale(moved, 2, 1).SetId(7).OnComplete(Records("number")).OnKill(Records("-"));
    Tweens::Scale(other, 2, 1).SetId("particle_3").OnComplete(Records("text")).OnKill(Records("-"));
    Tweens::Call(1, Records("object")).SetId(moved).OnKill(Records("-"));
    Tweens::NewSequence()
        .Append(Tweens::Scale(moved, 3, 1).SetId(7).OnComplete(Records("item")).OnKill(Records("-")))
        .AppendCall(Records("rest"));
    Take();
  };
  // An id given as text matches by its content, since one key is put together at run time. An
  // object matches tweens that target it as well as those that have it as their id, which is why
  // moved also finds the plain call.
  const struct {
    TweenKey Which;
    std::vector<std::string> Calls;
  } cases[] = {
      {7, {"number", "-", "item"}},
      {std::string("particle_") + "3", {"text", "-"}},
      {moved, {"number", "-", "object", "-", "item"}},
      {other, {"text", "-"}},
      {8, {}},
      {TweenKey(), {}},
      {TweenKey::All, {"number", "-", "text", "-", "object", "-", "item", "rest", "-"}},
  };
  // Completing an item through its key fires its completion but no kill, because it lives until
  // its sequence ends. Just the case for all tweens shows that kill, after the rest.
  for (const auto& test : cases) {
    make();
    EXPECT_EQ(Tweens::IsActive(test.Which), !test.Calls.empty());
    Tweens::Complete(test.Which);
    EXPECT_EQ(Take(), test.Calls);
  }
  make();
  // Pausing by target stops the two tweens of their own but not the item, which goes on with its
  // sequence.
  Tweens::Pause(moved);
  World->Step(2);
  EXPECT_THAT(Take(), ElementsAre("text", "-", "item", "rest", "-"));
  EXPECT_FALSE(Tweens::IsPlaying(moved));
  Tweens::Play(moved);
  World->Step(2);
  EXPECT_THAT(Take(), ElementsAre("number", "-", "object", "-"));

  // Tweens that callbacks create during the call are not affected.
  Tweens::Call(1, _listener.get(), [this] { Tweens::Call(1, Records("second")).SetId(1); }).SetId(1);
  // The callback creates a new tween with the same id. It is left alone by this call and found by
  // the next.
  Tweens::Complete(1);
  EXPECT_THAT(Take(), IsEmpty());
  Tweens::Complete(1);
  EXPECT_THAT(Take(), ElementsAre("second"));
}

TEST_F(TweenTest, FollowsTheGlobalAndItsOwnTimeScale) {
  Time::SetScale(0);
  // Even a call without any duration waits while the scale is zero, unless it is unscaled.
  Tweens::Call(0, Records("scaled"));
  Tweens::Call(0, Records("unscaled")).SetUnscaled();
  World->Step(1);  // the scale counts from this frame
  EXPECT_THAT(Take(), ElementsAre("unscaled"));
  Time::SetScale(0.5f);
  const Tween slow = Tweens::Call(1, Records("slow"));
  Tweens::Call(1, Records("quick")).SetTimeScale(4);
  // One second at half speed gives the slow call 0.5 and the quick one 0.5 * 4 = 2, enough for its
  // one second. The slow call gets the missing 0.5 after its own scale is set back to 1.
  World->Step(1);
  EXPECT_THAT(Take(), ElementsAre("scaled", "quick"));
  slow.SetTimeScale(0);
  World->Step(5);
  slow.SetTimeScale(1);
  EXPECT_THAT(Take(), IsEmpty());
  World->Step(1);
  EXPECT_THAT(Take(), ElementsAre("slow"));

  // A tween started before the tween phase gets the whole frame. One started in or after it begins in the next frame.
  Time::SetScale(1);
  const auto once = [this](const char* name) {
    // The phases below may copy or repeat the function, so the flag is shared between copies and
    // lets it create its tween once.
    return [this, name, done = std::make_shared<bool>()] {
      if (!std::exchange(*done, true)) Tweens::Call(1, Records(name));
    };
  };
  Tweens::Call(0, _listener.get(), once("during"));
  World->In(Phase::Hooks).Add(_listener.get(), once("before"));
  World->In(Phase::Late).Add(_listener.get(), once("after"));
  // The step is as long as the tweens, so a tween that gets the whole frame ends in it, and the
  // other two need one more.
  World->Step(1);
  EXPECT_THAT(Take(), ElementsAre("before"));
  World->Step(1);
  EXPECT_THAT(Take(), ElementsAre("during", "after"));
}

}  // namespace
