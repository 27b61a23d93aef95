/*
 * Drives the scheduler of delayed calls frame by frame and checks which callbacks fire, in what
 * order and how often. Most tests schedule callbacks that add a letter to a shared string, step
 * the world and compare the letters of that frame. The scheduler's state is static, so ids, groups
 * and pending calls are shared by all callers until a reset.
 */
#include "engine/objects/Object.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/delayed/MicroDelayedCallManager.h"
#include "support/Allocations.h"
#include "support/GameTest.h"

using Game::Common::Utils::DelayedCall;
using testing::ElementsAre;

namespace {

class DelayedCallTest : public GameTest {
 protected:
  // An action is tied to a tracked owner and is skipped once that owner is destroyed.
  struct Owner : Tracked {};

  // The letter is recorded before "then" runs, so it is there even if "then" throws or ends other
  // calls.
  Action<> Records(std::string what, std::function<void()> then = nullptr) {
    return {&Me, [this, what, then] {
              Calls += what;
              if (then) then();
            }};
  }
  // Calls is cleared first, so the result holds only what fired in this step.
  std::string Step(float seconds = 1) {
    Calls.clear();
    World->Step(seconds);
    return Calls;
  }
  // Schedules again and again from its own callback.
  void Renew(int group) {
    ++Renewals;
    DelayedCall(1, {&Me, [this, group] { Renew(group); }}, group);
  }

  Owner Me;
  std::string Calls;
  int Renewals = 0;
};

// "A" comes first although its delay is the longest, because it was scheduled in an earlier frame.
// Then -1 and 0.2 follow by duration, while 0.5, 0.5 and 0.49995 count as equal and keep the order
// of their ids: b, d, e.
TEST_F(DelayedCallTest, DueCallsFireByFrameThenDurationThenId) {
  EXPECT_EQ(DelayedCall(2.5f, Records("A")), 2);
  EXPECT_EQ(DelayedCall(9, Records("never")), 3);
  EXPECT_EQ(Step(2), "");
  DelayedCall(0.5f, Records("b"));
  DelayedCall(0.2f, Records("c"));
  DelayedCall(0.5f, Records("d"));
  DelayedCall(0.49995f, Records("e"));  // within the tolerance of 0.5
  DelayedCall(-1, Records("f"));
  EXPECT_EQ(Step(1), "Afcbde");
}

// Both new calls are due at once but must wait, or a callback that schedules itself with no delay
// would never let the frame end. In the next frame -5 sorts before 0.
TEST_F(DelayedCallTest, ACallFromACallbackWaitsForTheNextFrame) {
  DelayedCall(0, Records("a", [this] {
                DelayedCall(0, Records("b"));
                DelayedCall(-5, Records("c"));
              }));
  EXPECT_EQ(Step(), "a");
  EXPECT_EQ(Step(), "cb");
}

TEST_F(DelayedCallTest, TimeScaleCountsUnlessIgnored) {
  Time::SetScale(0);
  World->Step(1);
  MicroDelayedCall::DelayedCall(1.5f, Records("real"), true);
  DelayedCall(0.5f, Records("game"));
  EXPECT_EQ(Step() + Step(), "real");
  // Half speed turns 0.1 and 0.9 seconds into 0.05 and 0.45, which just reaches the 0.5 of "game".
  Time::SetScale(0.5f);
  World->Step(0.1f);
  EXPECT_EQ(Step(0.9f), "game");
}

TEST_F(DelayedCallTest, ACallOfSeveralDaysEnds) {
  constexpr int days = 3 * 86400;
  DelayedCall(days, Records("a"));
  for (int passed = 0; passed < days - 50; passed += 50) EXPECT_EQ(Step(50), "");
  std::string calls;
  // Near 259200 seconds a float moves in steps of 1/64, so adding 1/144 to a time kept in one
  // would change nothing and the call would never end. The 51 seconds of small frames cover the 50
  // that are left.
  for (int frame = 0; frame < 144 * 51; ++frame) calls += Step(1.0f / 144);  // a small part of the time so far
  EXPECT_EQ(calls, "a");
}

TEST_F(DelayedCallTest, EveryCallAdvancesOncePerFrameWhileOthersEnd) {
  // Every third call is killed and every fifth ends early; the others must neither be skipped nor counted twice.
  std::vector<int> fired(300), ids;
  // Each step lasts one second, so a call fires in the frame that equals its delay: number 5 in
  // frame 3, number 7 in frame 5. Number 3 is killed and stays at 0.
  for (int i = 0; i < 300; ++i)
    ids.push_back(DelayedCall(i % 5 ? 4 + i % 2 : 1 + i % 3, {&Me, [&fired, i] { fired[i] = int(Time::Frame()); }}));
  for (int i = 0; i < 300; i += 3) MicroDelayedCall::Kill(ids[i]);
  for (int i = 0; i < 6; ++i) World->Step(1);
  for (int i = 0; i < 300; ++i) EXPECT_EQ(fired[i], i % 3 == 0 ? 0 : i % 5 ? 4 + i % 2 : 1 + i % 3) << i;
}

TEST_F(DelayedCallTest, KillEndsOneCall) {
  int own = 0;
  const int silent = DelayedCall(1, Records("a"));
  // Killing with true fires the callback at once. This one kills itself again from inside, which
  // must not fire it a second time, and neither must the repeated kill below. The ids 0 and -1
  // belong to no call and are ignored.
  own = DelayedCall(1, Records("b", [&] { MicroDelayedCall::Kill(own, true); }));
  MicroDelayedCall::Kill(0);
  MicroDelayedCall::Kill(-1, true);
  MicroDelayedCall::Kill(silent);
  MicroDelayedCall::Kill(own, true);
  MicroDelayedCall::Kill(own, true);
  EXPECT_EQ(Calls, "b");
  EXPECT_EQ(Step(2), "");
}

TEST_F(DelayedCallTest, ACallThatIsDueFiresThoughItIsKilledInTheSameRun) {
  int second = 0;
  // The calls that are due are settled when the run begins, so killing "b" now comes too late.
  DelayedCall(0, Records("a", [&] { MicroDelayedCall::Kill(second); }));
  second = DelayedCall(0, Records("b"));
  EXPECT_EQ(Step(), "ab");
}

TEST_F(DelayedCallTest, FinishingAGroupIncludesCallsThatItsCallbacksAdd) {
  DelayedCall(5, Records("a", [this] { DelayedCall(5, Records("b"), 7); }), 7);
  // The last argument makes this call end without firing when its group is finished.
  DelayedCall(5, Records("silent"), 7, false);
  DelayedCall(1, Records("other"), 8);
  DelayedCall(1, Records("none"));
  MicroDelayedCall::FinishGroupInstantly(7);
  EXPECT_EQ(Calls, "ab");
  // This ends the calls that have no group, so "none" is no longer pending in the next step, while
  // "other" in group 8 is untouched.
  MicroDelayedCall::FinishGroupInstantly(MicroDelayedCall::NoGroup);
  EXPECT_EQ(Step(9), "other");
}

TEST_F(DelayedCallTest, AGroupFinishedFromACallbackLeavesNothingForTheNextLevel) {
  DelayedCall(5, Records("b", [this] { DelayedCall(0, Records("c"), 7); }), 7);
  // Finishing a group inside a run also takes in "c", which "b" adds to it on the way. Nothing of
  // the group may be left for a later frame.
  DelayedCall(0, Records("a", [] { MicroDelayedCall::FinishGroupInstantly(7); }));
  EXPECT_EQ(Step(), "abc");
  EXPECT_EQ(Step(9), "");
}

TEST_F(DelayedCallTest, CallsThatRenewThemselvesComeToAnEnd) {
  Renew(7);
  MicroDelayedCall::FinishGroupInstantly(7);
  // The first Renew counts 1 and finishing goes through 100 renewals, then drops what is left.
  // KillAll below has the same limit, so another 1 + 100 makes 202.
  EXPECT_EQ(Renewals, 101);
  EXPECT_EQ(Step(9), "");
  Renew(MicroDelayedCall::NoGroup);
  MicroDelayedCall::KillAll(true);
  World->Step(9);
  EXPECT_EQ(Renewals, 202);
}

TEST_F(DelayedCallTest, AnExceptionOrADestroyedOwnerDoesNotStopOtherCalls) {
  auto gone = std::make_unique<Owner>();
  DelayedCall(0, {gone.get(), [this] { Calls += "gone"; }});
  gone.reset();
  DelayedCall(0, Records("a", [this] {
                // This call is scheduled before the exception and must survive it, firing in the
                // next frame.
                DelayedCall(0, Records("c"));
                throw std::runtime_error("broken");
              }));
  DelayedCall(0, nullptr);
  DelayedCall(0, Records("b"));
  EXPECT_EQ(Step(), "ab");
  EXPECT_THAT(TakeErrors(), ElementsAre("broken"));
  EXPECT_EQ(Step(), "c");
}

TEST_F(DelayedCallTest, AResetFromACallbackDropsTheRest) {
  DelayedCall(0, Records("a", [this] {
                // The reset drops "b" although it was due in this very run, and numbering starts
                // over, so the new call gets id 2 again.
                MicroDelayedCall::ResetStaticVariables();
                EXPECT_EQ(DelayedCall(0, Records("new")), 2);
              }));
  DelayedCall(0, Records("b"));
  EXPECT_EQ(Step(), "a");
  EXPECT_EQ(Step(), "new");
}

TEST_F(DelayedCallTest, GrowingIsLogged) {
  std::vector<std::string> lines;
  const int listener = Log::AddListener([&](Engine::LogLevel, const std::string& line) { lines.push_back(line); });
  // The first 256 calls fit; the 257th doubles the capacity once, which gives exactly one line. A
  // call without an action takes a place too.
  for (int i = 0; i < 257; ++i) DelayedCall(1, nullptr);
  Log::RemoveListener(listener);
  EXPECT_THAT(lines, ElementsAre("MicroDelayCall Capacity is increased to : 512"));
}

TEST_F(DelayedCallTest, CallsAndSignalsAllocateNothingAfterWarmUp) {
  struct Bell : ASignal<int> {};
  int sum = 0;
  Signals::Get<Bell>().AddListener(&Me, [&sum](int by) { sum += by; });
  const auto round = [&] {
    for (int i = 0; i < 100; ++i) DelayedCall(0, {&Me, [] { Signals::Get<Bell>().Dispatch(1); }});
    MicroDelayedCall::Run();
  };
  // The first round lets the containers grow to the size they need, so the second can reuse the
  // memory. Both rounds dispatch 100 times, hence the sum of 200.
  round();
  const Allocations allocations;
  round();
  EXPECT_EQ(allocations.Count(), 0);
  EXPECT_EQ(sum, 200);
}

TEST(MicroDelayedCallManagerTest, RunsFromItsSecondFrameOn) {
  Engine::Loop world;
  // This test has its own loop and no fixture, so calls left in the static state have to be
  // cleared by hand.
  MicroDelayedCall::ResetStaticVariables();
  Object::New("calls").Add<MicroDelayedCallManager>();
  int fired = 0;
  struct : Tracked {
  } owner;
  DelayedCall(0, {&owner, [&] { ++fired; }});
  world.Step(1);
  EXPECT_EQ(fired, 0);
  world.Step(1);
  EXPECT_EQ(fired, 1);
}

}  // namespace
