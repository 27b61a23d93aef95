/*
 * Steps a simulated world and checks the order of hooks, the lifetime of objects and routines, and
 * the delivery of events. Recorders append each hook to one shared list, which Take empties, so an
 * expectation sees what happened since the last Take. Hooks that destroy, move or throw are
 * injected through Then. Simulated time advances with Step and Run, whereas jobs on the thread
 * pool need real time.
 */
#include <future>

#include "engine/base/Random.h"
#include "engine/objects/EverySecond.h"
#include "engine/objects/Objects.h"
#include "engine/tween/Tweens.h"
#include "support/Allocations.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> hookCalls;

class Recorder : public Component {
 public:
  std::string Label = "?";
  std::function<void(const std::string&)> Then;
  // Records first and then runs Then, so a hook that throws or destroys its object is still
  // listed.
  void Say(const std::string& what) {
    hookCalls.push_back(Label + " " + what);
    if (Then) Then(what);
  }
  void OnCreated() override { Say("created"); }
  void OnEnabled() override { Say("enabled"); }
  void OnDisabled() override { Say("disabled"); }
  void OnStarted() override { Say("started"); }
  void OnFrame() override { Say("frame"); }
  void OnLate() override { Say("late"); }
  void OnDestroyed() override { Say("destroyed"); }
};

class First : public Recorder {
 public:
  // The lower order goes first: "a" is made after "b", yet it is started and gets its frame before
  // it.
  static constexpr int Order = -99;
};

class ObjectsTest : public EngineTest {
 protected:
  void SetUp() override { hookCalls.clear(); }
  template <class T = Recorder>
  T& Make(const std::string& label, Object* parent = nullptr) {
    Object& object = Object::New(label, parent);
    // Runs OnCreated and OnEnabled before it returns, while the label is still "?", which is why
    // the first test expects question marks.
    T& made = object.Add<T>();
    made.Label = label;
    return made;
  }
  std::vector<std::string> Take() { return std::exchange(hookCalls, {}); }
};

TEST_F(ObjectsTest, HooksRunInTheirOrder) {
  Make("b");
  Make<First>("a");
  EXPECT_THAT(Take(), ElementsAre("? created", "? enabled", "? created", "? enabled"));
  World->Step(0.1f);
  EXPECT_THAT(Take(), ElementsAre("a started", "b started", "a frame", "b frame", "a late", "b late"));
}

TEST_F(ObjectsTest, DeactivationReachesChildrenAndDestroyWaitsForTheFrameEnd) {
  Recorder& top = Make("top");
  Recorder& low = Make("low", &top.GetObject());
  World->Step(0.1f);
  Take();
  top.GetObject().SetActive(false);
  // The object's own switch stays on. It is inactive because of its parent, and so comes back with
  // it.
  EXPECT_TRUE(low.GetObject().IsSetActive());
  EXPECT_FALSE(low.GetObject().IsActive());
  EXPECT_THAT(Take(), ElementsAre("top disabled", "low disabled"));
  top.GetObject().SetActive(true);
  // Takes effect at the end of the frame, so both objects still get their frame and late hooks
  // first.
  top.GetObject().Destroy();
  Ref<Recorder> ref(low);
  World->Step(0.1f);
  EXPECT_THAT(Take(), ElementsAre("top enabled", "low enabled", "top frame", "low frame", "top late", "low late",
                                  "top disabled", "low disabled", "top destroyed", "low destroyed"));
  EXPECT_FALSE(ref);
  EXPECT_THROW(ref->Label.clear(), EmptyReference);
}

TEST_F(ObjectsTest, AHookMayDestroyItsOwnObjectAndOthers) {
  Recorder& a = Make("a");
  Recorder& b = Make("b");
  Recorder& c = Make("c");
  World->Step(0.1f);
  Take();
  b.Then = [&](const std::string& what) {
    // Destroying calls further hooks of b, which would come back here and destroy again.
    if (what != "frame") return;
    b.GetObject().DestroyNow();
    // The turn of c has not come yet in this frame, so it gets no frame hook at all.
    c.GetObject().DestroyNow();
  };
  World->Step(0.1f);
  EXPECT_THAT(Take(),
              ElementsAre("a frame", "b frame", "b disabled", "b destroyed", "c disabled", "c destroyed", "a late"));
  // Thrown in the frame hook and again in the late hook: the first error must not cost the object
  // its second hook, and each one is reported.
  a.Then = [](const std::string&) { throw std::runtime_error("broken hook"); };
  World->Step(0.1f);
  EXPECT_THAT(Take(), ElementsAre("a frame", "a late"));
  EXPECT_THAT(TakeErrors(), ElementsAre("broken hook", "broken hook"));
  a.Then = nullptr;
}

TEST_F(ObjectsTest, ReparentingKeepsTheWorldTransform) {
  Object& parent = Object::New("parent");
  Object& child = Object::New("child");
  parent.GetTransform().SetLocalPosition({10, 0});
  parent.GetTransform().SetLocalAngle(90);
  parent.GetTransform().SetLocalScale(2);
  child.GetTransform().SetLocalPosition({1, 2});
  // The world position stays (1, 2), so the local values have to undo the parent: the scale
  // becomes 1 / 2 = 0.5 and the angle 0 - 90, given as 270.
  child.SetParent(&parent);
  EXPECT_NEAR(child.GetTransform().Position().x, 1, 1e-5);
  EXPECT_NEAR(child.GetTransform().Position().y, 2, 1e-5);
  EXPECT_NEAR(child.GetTransform().LocalScale().x, 0.5f, 1e-5);
  EXPECT_NEAR(child.GetTransform().LocalEuler().z, 270, 1e-3);
  parent.GetTransform().SetLocalPosition({11, 0});
  EXPECT_NEAR(child.GetTransform().Position().x, 2, 1e-5);
  // A parent below its own child would make a loop.
  EXPECT_THROW(parent.SetParent(&child), std::logic_error);
}

TEST_F(ObjectsTest, ARoutineFollowsTheScaledClockAndStopsWithItsObject) {
  Recorder& owner = Make("owner");
  int steps = 0;
  const auto wait = [&steps]() -> Task<> {
    steps = 1;
    co_await Seconds(1);
    steps = 2;
    co_await NextFrame();
    steps = 3;
  };
  // Runs up to the first wait at once, so steps is already 1 before any frame.
  Routine routine = owner.StartRoutine(wait);
  EXPECT_EQ(steps, 1);
  World->Step(0.4f);
  World->Step(0.4f);
  EXPECT_EQ(steps, 1);
  // The clock reaches 1.2 here, after 0.8 in the step before, and so passes the wait of one
  // second.
  World->Step(0.4f);
  EXPECT_EQ(steps, 2);
  World->Step(0.4f);
  EXPECT_EQ(steps, 3);
  EXPECT_FALSE(routine.IsRunning());

  routine = owner.StartRoutine(wait);
  // Deactivation ends the routine for good. Activating the object again does not resume it, so
  // steps stays at 1.
  owner.GetObject().SetActive(false);
  owner.GetObject().SetActive(true);
  World->Run(3, 0.4f);
  EXPECT_EQ(steps, 1);

  Time::SetScale(0.5f);
  World->Step(0);
  routine = owner.StartRoutine(wait);
  // At half speed 1.5 seconds count as 0.75, and the 0.5 that follow bring the clock to exactly 1.
  World->Run(1.5, 0.25f);
  EXPECT_EQ(steps, 1);
  World->Run(0.5, 0.25f);
  EXPECT_EQ(steps, 2);
}

class Waiter : public Component {
 public:
  static inline int Steps = 0;
  void OnCreated() override {
    StartRoutine([]() -> Task<> {
      co_await NextFrame();
      ++Steps;
    });
  }
};

TEST_F(ObjectsTest, ARoutineCanStartInOnCreated) {
  const auto tree = Object::NewPrototype("tree");
  // The waiting component sits on a child, so it depends on the active state of the copied root
  // above it.
  Object::NewInPrototype("child", *tree).Add<Waiter>();
  for (const bool active : {true, false}) {
    Waiter::Steps = 0;
    tree->CopyWith(nullptr, [active](Object& copy) { copy.SetActive(active); });
    World->Run(1, 0.1f);
    // Compares a count with a bool: one step for the active copy, none for the inactive one. The
    // first copy does not count again in the second pass, because its routine has ended.
    EXPECT_EQ(Waiter::Steps, active);
  }
}

TEST_F(ObjectsTest, ARoutineCanDeactivateOrDestroyItsOwnObject) {
  for (const bool destroy : {false, true}) {
    Recorder& owner = Make("owner");
    // Serves as the counter and as a probe: its use count falls back to 1 once the routine and
    // what it captured are destroyed.
    auto alive = std::make_shared<int>(0);
    owner.StartRoutine([&owner, destroy, alive]() -> Task<> {
      co_await NextFrame();
      if (destroy)
        owner.GetObject().DestroyNow();
      else
        owner.GetObject().SetActive(false);
      ++*alive;  // the routine still runs up to its next wait
      co_await NextFrame();
      ++*alive;
    });
    World->Run(1, 0.1f);
    EXPECT_EQ(*alive, 1);
    EXPECT_EQ(alive.use_count(), 1);
  }
}

TEST_F(ObjectsTest, TasksAwaitOtherTasksAndThreadPoolJobs) {
  std::vector<int> results;
  // The returned handle is dropped, and the task goes on without it.
  RunTask([&results]() -> Task<> {
    const auto number = [](int value) -> Task<int> {
      co_await NextFrame();
      co_return value;
    };
    results.push_back(co_await number(1));
    results.push_back(co_await OnPool([] { return 2; }));
    std::vector<Task<>> tasks;
    // These lambdas must capture nothing. A coroutine reads captures from the closure, which is
    // gone at the end of the statement, long before the wait is over.
    tasks.push_back([]() -> Task<> { co_await Seconds(5); }());
    tasks.push_back([]() -> Task<> { co_await Seconds(1); }());
    // Yields the index of the task that ends first: the one of 1 second at index 1, not the one of
    // 5 seconds at index 0.
    results.push_back(co_await FirstOf(std::move(tasks)));
    try {
      // The error crosses from the pool thread to the awaiting task, where it can be caught as
      // usual.
      co_await OnPool([] { throw std::runtime_error("lost"); });
    } catch (const std::runtime_error&) {
      results.push_back(4);
    }
  });
  for (int i = 0; i < 2000 && results.size() < 4; ++i) {
    World->Step(0.01f);
    // Gives the pool threads real time to finish, as the simulated steps alone would pass too
    // quickly.
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_THAT(results, ElementsAre(1, 2, 1, 4));
}

TEST_F(ObjectsTest, WhatHappensEverySecondGoesOnAfterAnError) {
  for (const int delay : {0, 1, 3}) {
    int calls = 0;
    const auto fail = [&calls] {
      ++calls;
      throw std::runtime_error("lost");
    };
    Routine routine = RunTask(EverySecond(fail, delay));
    // Ends halfway between two calls, so rounding in the steps of 0.1 cannot change the count.
    // With a delay of 3 the calls come at 3 and 4, which makes 5 - 3 = 2.
    World->Run(4.5f, 0.1f);
    routine.Stop();
    EXPECT_EQ(calls, 5 - delay);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(calls));
  }
}

// A lock that is held meanwhile would stop the test for ever.
TEST_F(ObjectsTest, WhatAPoolJobCapturesMayPostWhileItIsDestroyed) {
  // Shared, because the pool may still be using the promise when the test has returned from its
  // wait.
  const auto done = std::make_shared<std::promise<void>>();
  const auto post = [done](void*) { PostToPool([done] { done->set_value(); }); };
  // The job itself is empty. Destroying it releases the last pointer, whose deleter runs even for
  // a null pointer and posts the second job.
  PostToPool([captured = std::shared_ptr<void>(nullptr, post)] {});
  done->get_future().wait();
}

TEST_F(ObjectsTest, ADispatchUsesTheInitialListenersAndSkipsDestroyedOwners) {
  struct Owner : Tracked {
    std::vector<int>* Calls = nullptr;
    void Hear(int number) { Calls->push_back(number); }
  };
  std::vector<int> calls;
  Event<int> event;
  auto a = std::make_unique<Owner>(), b = std::make_unique<Owner>();
  a->Calls = b->Calls = &calls;
  Owner last;
  last.Calls = &calls;
  // Changes the list while it is being dispatched. In the first round a still hears 7 although it
  // was removed, b is skipped because it is gone, and the new listener has to wait for the next
  // round, where it supplies the 8.
  event.Add(&last, [&](int number) {
    b.reset();
    event.Remove(a.get(), &Owner::Hear);
    event.Add(&last, &Owner::Hear);
    calls.push_back(-number);
  });
  event.Add(a.get(), &Owner::Hear);
  event.Add(b.get(), &Owner::Hear);
  event.Raise(7);
  EXPECT_THAT(calls, ElementsAre(-7, 7));
  calls.clear();
  event.Raise(8);
  EXPECT_THAT(calls, ElementsAre(-8, 8));

  a->BeginNewUse();
  const Action<int> once(a.get(), &Owner::Hear), lasting = Action<int>::Persistent(a.get(), &Owner::Hear);
  // Ends the use in which the actions were made. The object still lives, but just the persistent
  // action survives the change.
  a->BeginNewUse();
  EXPECT_FALSE(once.IsAlive());
  EXPECT_TRUE(lasting.IsAlive());
}

TEST_F(ObjectsTest, NoSiblingIsSkippedWhenAHookMovesItsObject) {
  Object &list = Object::New("list"), &pool = Object::New("pool");
  Recorder &mover = Make("mover", &list), &other = Make("other", &list);
  mover.Then = [&](const std::string& what) {
    // Puts other in the place that the loop over the children has just passed, so a plain index
    // would miss it.
    if (what == "enabled") mover.GetObject().SetLastSibling();
  };
  list.SetActive(false);
  list.SetActive(true);
  EXPECT_TRUE(other.IsEnabled());

  // Back to the front, so that leaving the list shifts other once more.
  mover.GetObject().SetFirstSibling();
  pool.SetActive(false);
  mover.Then = [&](const std::string& what) {
    if (what == "disabled") mover.GetObject().SetParent(&pool);
  };
  list.SetActive(false);
  EXPECT_FALSE(other.IsEnabled());
  // The function refers to locals of this test, so no later hook may find it.
  mover.Then = nullptr;
}

TEST_F(ObjectsTest, OnDestroyedCanDestroyObjectsThatAreBeingDestroyed) {
  Object& list = Object::New("list");
  Recorder &first = Make("first", &list), &second = Make("second", &list);
  Make("third", &list);
  // Inactive objects get no disabled hook on destruction, which leaves just the destroyed ones to
  // compare.
  list.SetActive(false);
  Take();
  // Destroys an object whose hook has already run, then its own and the parent that is being
  // destroyed. None of these calls may repeat a hook or skip the third object.
  second.Then = [&](const std::string&) {
    first.GetObject().DestroyNow();
    second.GetObject().DestroyNow();
    list.DestroyNow();
  };
  list.DestroyNow();
  EXPECT_THAT(Take(), ElementsAre("first destroyed", "second destroyed", "third destroyed"));
}

TEST_F(ObjectsTest, ARoutineStopsWhenItsConditionThrows) {
  const Ref<Object> gone;
  const Routine routine =
      Make("owner").StartRoutine([&gone]() -> Task<> { co_await Until([&gone] { return gone->IsActive(); }); });
  World->Run(0.1);
  EXPECT_FALSE(routine.IsRunning());
  // A single error shows that the condition is not tried again after it threw on the empty
  // reference.
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(ObjectsTest, AFrameOfHooksRoutinesTweensAndEventsAllocatesNothing) {
  struct Busy : Component {
    Event<int> Stepped;
    int Sum = 0;
    // Looks itself up each frame, so that finding a component is part of what is measured.
    void OnFrame() override { GetObject().Get<Busy>()->Stepped.Raise(1); }
  };
  Busy& busy = Object::New("busy").Add<Busy>();
  busy.Stepped.Add(&busy, [&busy](int by) { busy.Sum += by; });
  busy.StartRoutine([]() -> Task<> {
    while (true) co_await Seconds(0.05);
  });
  Tweens::NewSequence()
      .Append(Tweens::MoveLocal(busy.GetObject(), {1, 1}, 0.1f))
      .AppendCall(&busy, [] {})
      .SetLoops(-1, LoopType::Yoyo);
  Drawing::Current().drawsOnlyWhenNeeded = true;
  // A warm-up of one second in which buffers can grow to their size. The tween of 0.1 and the wait
  // of 0.05 seconds both repeat many times in it, so the measured frames bring nothing new.
  for (int i = 0; i < 50; ++i) World->Step(0.02f);
  const Allocations allocations;
  for (int i = 0; i < 50; ++i) World->Step(0.02f);
  EXPECT_EQ(allocations.Count(), 0);
  // One for each of the 50 + 50 frames, which proves that the event did arrive.
  EXPECT_EQ(busy.Sum, 100);
}

}  // namespace
