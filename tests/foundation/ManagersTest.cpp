/*
 * Checks the single instance kept by ManagerBase and the life of a CoroutineTimer. Managers are
 * counted through static numbers, and destruction is checked after a world step. The timer tests
 * share a fixture whose timer reads and writes Value through a pair of functions and logs each
 * callback, so the lists show the exact order of updates and ends.
 */
#include "foundation/managers/CoroutineTimer.h"
#include "foundation/managers/ManagerBase.h"
#include "support/EngineTest.h"

using testing::ElementsAre;
using testing::FloatNear;

namespace {

struct Slow : ManagerBase<Slow> {
  static inline int starts = 0, resets = 0;
  void Initialize() override { ++starts; }
  void ResetStaticVariables() override { ++resets; }
  using ManagerBase::SetInitializationCompleted;
};

struct Host : Component {};

class ManagersTest : public EngineTest, public Tracked {};

TEST_F(ManagersTest, ASecondManagerIsDestroyedWithoutAffectingTheFirst) {
  // The counts are static and would otherwise carry over from an earlier test.
  Slow::starts = Slow::resets = 0;
  Slow& first = Object::New("first").Add<Slow>();
  const Ref<Object> second = Object::New("second");
  second->Add<Slow>();
  World->Step(0.1f);
  EXPECT_FALSE(second);
  EXPECT_EQ(Slow::Instance().Get(), &first);
  EXPECT_EQ(Slow::starts, 1);
  // Destroying the duplicate must not reset the static state that the first manager still uses.
  EXPECT_EQ(Slow::resets, 0);

  EXPECT_FALSE(first.IsInitialized());
  first.SetInitializationCompleted();
  EXPECT_TRUE(first.IsInitialized());

  first.GetObject().Destroy();
  World->Step(0.1f);
  EXPECT_FALSE(Slow::Instance());
  EXPECT_EQ(Slow::resets, 1);
}

class CoroutineTimerTest : public ManagersTest {
 protected:
  CoroutineTimerTest() {
    Timer.OnUpdate({this, [this] { Updates.push_back(Value); }}).OnComplete({this, [this] { Ends.push_back(Value); }});
  }

  float Value = 0;
  std::vector<float> Updates, Ends;
  Object& Home = Object::New("host");
  // Members are built in the order of declaration, so Value and Home have to stand above the timer
  // that uses them.
  CoroutineTimer Timer{Home.Add<Host>(), Ref<float>([this] { return Value; }, [this](float v) { Value = v; }), 10};
};

TEST_F(CoroutineTimerTest, AddsTheElapsedTimeAndEndsOnItsTarget) {
  Value = 7.6f;
  Timer.Start();
  Timer.Start();  // it must not count twice
  World->Run(6, 1.5f);
  // Start reports 7.6 at once, then each step adds 1.5. The update at 10.6 is past the target, but
  // the value is set to exactly 10 before completion is reported.
  EXPECT_THAT(Updates, ElementsAre(7.6f, FloatNear(9.1f, 1e-4f), FloatNear(10.6f, 1e-4f)));
  EXPECT_THAT(Ends, ElementsAre(10));

  // Starting at the target completes immediately and sends no update.
  Timer.Start();
  EXPECT_EQ(Updates.size(), 3u);
  EXPECT_THAT(Ends, ElementsAre(10, 10));
}

TEST_F(CoroutineTimerTest, RestartsAfterItsHostWasInactiveAndStopFiresNoCallback) {
  Timer.Start();
  World->Run(2, 1);
  Home.SetActive(false);
  World->Run(2, 1);
  EXPECT_EQ(Value, 2);
  Home.SetActive(true);
  Timer.Start();
  World->Run(1, 1);
  Timer.Stop();
  World->Run(20, 1);
  // The first start gives 0, 1, 2. Inactivity ends the count at 2, the new start reports 2 again,
  // and one step gives 3. The 20 seconds after Stop add nothing.
  EXPECT_THAT(Updates, ElementsAre(0, 1, 2, 2, 3));
  EXPECT_TRUE(Ends.empty());
}

TEST_F(CoroutineTimerTest, CanBeRestartedFromItsCompletionCallback) {
  Value = 9;
  Timer.OnComplete({this, [this] {
                      Value = 0;
                      Timer.Start();
                    }});
  Timer.Start();
  World->Run(3, 1);
  // The first step reaches 10 and restarts the timer from 0, and the two steps left count to 2.
  EXPECT_EQ(Value, 2);
}

}  // namespace
