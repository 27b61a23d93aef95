/*
 * Checks the helpers that reuse objects and lists, spread work over frames and hand it to another
 * thread. Spread and the work queue behave differently under the test's stepped clock and the
 * device's clock, so their tests go through the stepped case first and then switch.
 */
#include <future>
#include <thread>

#include "engine/frame/Time.h"
#include "engine/objects/Borrowed.h"
#include "engine/objects/Objects.h"
#include "engine/objects/Pool.h"
#include "engine/objects/Spread.h"
#include "engine/objects/WorkQueue.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

class PoolTest : public EngineTest {};

TEST_F(PoolTest, TheLastReturnedIsTheFirstTaken) {
  std::vector<std::string> calls;
  int made = 0;
  const auto say = [&calls](const char* what) {
    return [&calls, what](Object& object) { calls.push_back(what + object.Name()); };
  };
  Pool<Object> pool({[&]() -> Object& { return Object::New(ToText(made++)); }, say("take "), say("return "),
                     [&](Object& object) { object.Destroy(); }},
                    2, 2);
  // Fill takes all three before it returns any, otherwise it would get the same object again and
  // again. Only two may stay idle, so object 2 is not kept and object 1 lies on top.
  pool.Fill(3);
  EXPECT_THAT(std::exchange(calls, {}), ElementsAre("take 0", "take 1", "take 2", "return 0", "return 1", "return 2"));
  EXPECT_EQ(pool.IdleCount(), 2);
  Object& one = pool.Take();
  EXPECT_EQ(one.Name(), "1");
  pool.Return(one);
  pool.Return(one);
  EXPECT_THAT(TakeErrors(), ElementsAre("An object is returned to its pool twice"));

  one.DestroyNow();  // as when its scene is unloaded
  // The pool still holds the destroyed object 1 and must pass over it. After 0 it is empty, so the
  // next Take makes number 3.
  EXPECT_EQ(pool.Take().Name(), "0");
  EXPECT_EQ(pool.Take().Name(), "3");
}

TEST_F(PoolTest, BorrowedListsComeBackEmpty) {
  const int* memory;
  {
    Borrowed<std::vector<int>> list;
    list->assign(100, 1);
    memory = list->data();
  }
  Borrowed<std::vector<int>> again, other;
  again->push_back(2);
  // The list comes back without its contents but with its memory. The old pointer is only
  // compared, never read.
  EXPECT_EQ(again->data(), memory);
  EXPECT_THAT(*again, ElementsAre(2));
  EXPECT_TRUE(other->empty());
}

TEST_F(PoolTest, SpreadContinuesInTheNextFrameWhenItsBudgetIsUsed) {
  std::vector<int> done;
  const auto steps = [&done] {
    std::vector<std::function<void()>> steps;
    for (int i = 0; i < 4; ++i)
      steps.push_back([&done, i] {
        done.push_back(i);
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
      });
    return steps;
  };
  // Under the stepped clock no time passes within a frame, so the budget is never used up and all
  // steps run at once.
  RunTask(Spread(steps(), 0.005));
  EXPECT_EQ(done.size(), 4u);

  done.clear();
  Time::UseDeviceClock();
  RunTask(Spread(steps(), 0.005));
  EXPECT_LT(done.size(), 4u);
  // Even if a slow machine manages just one step per frame, one before and three here make four.
  for (int i = 0; i < 3; ++i) World->Step(0.1f);
  EXPECT_THAT(done, ElementsAre(0, 1, 2, 3));
}

TEST_F(PoolTest, QueuedWorkKeepsFramesWaitingOnlyWithASteppedClock) {
  WorkQueue queue;
  std::vector<std::thread::id> threads;
  const auto note = [&threads] { threads.push_back(std::this_thread::get_id()); };
  queue.Add(note);
  EXPECT_THAT(threads, ElementsAre(std::this_thread::get_id()));

  Time::UseDeviceClock();
  std::promise<void> begins, mayEnd;
  queue.Add([&] {
    begins.set_value();
    // The limit keeps a failing test from hanging for ever.
    mayEnd.get_future().wait_for(std::chrono::seconds(10));
    note();
  });
  begins.get_future().wait();  // by now another thread does it
  // This is added while the first piece of work is held up, so it has to queue behind it. It
  // leaves an empty id, which marks its turn without saying which thread did it.
  queue.Add([&threads] { threads.emplace_back(); });
  mayEnd.set_value();
  // Finish must come before the list is read, since another thread writes to it without a lock.
  queue.Finish();
  EXPECT_THAT(threads,
              ElementsAre(std::this_thread::get_id(), testing::Ne(std::this_thread::get_id()), std::thread::id()));
}

}  // namespace
