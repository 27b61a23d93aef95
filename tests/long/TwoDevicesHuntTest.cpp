// The hunts of a player whose two devices are in different time zones, or whose clocks are wrong. They play on their
// own for hours or weeks, with and without a network. KNOTWELL_SEEDS=FIRST-LAST plays other seeds.
#include <random>
#include <set>

#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "long/robustness/RandomPlayer.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "support/DevicesTest.h"

namespace {

class TwoDevicesHuntTest : public DevicesTest, public testing::WithParamInterface<int> {
 protected:
  using Saved = PlayerEventSaveData;
  using Hunt = std::pair<int, DateTime>;  // its event and its end
  using Reached = std::pair<int, int>;    // step and progress

  // The end belongs to the key because the same event can come again, and its steps then start
  // anew. CurrentEvent must be set.
  static Hunt Now() {
    const EventItem& event = PlayerEventProgression::CurrentEvent.value();
    return {event.eventId, event.endDate};
  }
  // Gives 0 to count - 1. The standard fixes the numbers of mt19937 but not those of its
  // distributions, so the plain remainder keeps the choices of a seed the same across libraries.
  int Pick(int count) { return static_cast<int>(_random() % static_cast<unsigned>(count)); }

  void Open(const std::string& device, DateTime time, bool isOnline = true) {
    SCOPED_TRACE(device);
    const bool isSecond = device == "second";
    Time::UseSteppedClock(time + (isSecond ? _ahead : std::chrono::hours(0)), std::chrono::hours(isSecond ? 9 : -8));
    ASSERT_TRUE(Start(device, isOnline));
    ASSERT_TRUE(PlayerEventProgression::JoinedCurrentEvent);
    // A hunt that this device has not played yet starts at {0, 0}. Pairs compare the step first,
    // so {3, 10} is further than {2, 200}.
    const Reached own = _own[{device, Now()}];
    EXPECT_GE(Shown(), own) << "the other device has taken something back";
  }
  static Reached Shown() { return {Saved::CurrentMissionStep(), Saved::ProgressAmount()}; }

  void WinLevel(const std::string& device, int items) {
    const int before = Saved::CurrentMissionStep();
    PlayerEventProgression::VirtualProgress = items;
    PlayerEventProgression::OnLevelFinished(true, "1", GlobalSaveData::Level());
    PlayerEventProgression::HasWaitingProgress = false;  // as after the rewards
    // One win can pass several steps: from 2 to 5 it pays 2, 3 and 4. The set is kept per device,
    // as two devices that play apart may each pay the same step.
    for (int step = before; step < Saved::CurrentMissionStep(); ++step) {
      EXPECT_TRUE(_paid[device].insert({Now(), step}).second) << "step " << step << " is paid again";
      _paidByAny.insert({Now(), step});
    }
    _own[{device, Now()}] = Shown();
    _furthest[Now()] = std::max(_furthest[Now()], Shown());
    SaveManager::SaveClassAtFrameEnd<Saved>();
    World->Run(Pick(2) ? 0.1 : 5);
  }

  std::mt19937 _random{static_cast<std::uint32_t>(GetParam())};
  // Drawn from _random, which must therefore be declared before it. The second clock is right for
  // two of the five choices, else 1, 7 or 28 days ahead.
  const std::chrono::hours _ahead{std::array{0, 0, 24, 7 * 24, 28 * 24}[static_cast<std::size_t>(Pick(5))]};
  std::map<std::pair<std::string, Hunt>, Reached> _own;
  std::map<Hunt, Reached> _furthest;
  std::map<std::string, std::set<std::pair<Hunt, int>>> _paid;
  std::set<std::pair<Hunt, int>> _paidByAny;
};

TEST_P(TwoDevicesHuntTest, EveryStepIsReachedAndPaidOnce) {
  SCOPED_TRACE(Format("KNOTWELL_SEEDS={}", GetParam()));
  DateTime time = std::chrono::sys_days(std::chrono::year(2026) / 3 / 1) + std::chrono::hours(Pick(24 * 14));
  for (const char* device : {"first", "second"}) {
    Time::UseSteppedClock(time);
    ASSERT_TRUE(Start(device));
    ASSERT_TRUE(Link());
    if (device == std::string("first")) Do("debug level 60");
    Exchange();
  }
  for (int session = 0; session < 8; ++session) {
    time += std::chrono::hours(std::array{1, 1, 8, 24, 72, 168}[static_cast<std::size_t>(Pick(6))]);
    const std::string device = Pick(2) ? "first" : "second";
    ASSERT_NO_FATAL_FAILURE(Open(device, time, Pick(2)));
    for (int levels = Pick(4); levels > 0; --levels)
      WinLevel(device, std::array{3, 12, 60, 300}[static_cast<std::size_t>(Pick(4))]);
  }
  // Each device comes twice, since what the second one brings to the server can reach the first
  // one only when that is opened again.
  for (const char* device : {"first", "second", "first", "second"}) {
    time += std::chrono::minutes(1);
    ASSERT_NO_FATAL_FAILURE(Open(device, time));
  }
  for (const char* device : {"first", "second"}) {
    ASSERT_NO_FATAL_FAILURE(Open(device, time));
    EXPECT_EQ(Shown(), _furthest[Now()]) << device;
    // Either device may have paid a step, so the union of both is asked.
    for (int step = 0; step < Saved::CurrentMissionStep(); ++step)
      EXPECT_TRUE(_paidByAny.contains({Now(), step})) << "step " << step << " was never paid";
    EXPECT_EQ(Owned(), OnServer());
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, TwoDevicesHuntTest, RandomPlayer::Seeds(4), testing::PrintToStringParamName());

}  // namespace
