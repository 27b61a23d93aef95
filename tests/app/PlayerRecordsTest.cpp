/*
 * Checks how gold, stars, boosters, super powers, lives and levels change, who is told about it,
 * and how the records survive restarts and crashes. The fixture is at once the listener for the
 * game's signals, the backend and the receiver of analytics events, and it writes a line for each
 * into one list, so a test can compare contents and order together. Tests often set the static
 * save fields directly, which makes no line, then call the public methods and compare the list.
 * The last two tests end the world and start the save system again to see what was really stored.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <limits>

#include "engine/base/Random.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/SecurityUtils.h"
#include "support/AssetFolder.h"
#include "support/GameTest.h"
#include "support/RecordedAnalytics.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int Most = std::numeric_limits<int>::max();
// In the expected analytics lines the id DL12 appears as d_l12, followed by the step 7. The two
// enum values become level_end/complete_level, while the backend gets just complete_level.
const DiffInfo Won{DiffReason::level_end, DiffReasonAction::complete_level, "DL12", 7};

// Records the signals, backend calls and analytics events in their order.
class PlayerRecordsTest : public GameTest, public BackendServiceManager, public Tracked {
 protected:
  PlayerRecordsTest() {
    MarketingSDK::UseBackend(this);
    Analytics.OnEvent.Add(this, &PlayerRecordsTest::NoteDiffEvent);
    Signals::Get<PlayerGoldChanged>().AddListener(this,
                                                  [this](bool isIncrease) { Note(isIncrease ? "gold+" : "gold-"); });
    Signals::Get<PlayerStarChanged>().AddListener(this, [this] { Note("star"); });
    Signals::Get<UIManagerBoosterCountsChangedSignal>().AddListener(
        this, [this](BoosterType type) { Note("booster {}", static_cast<int>(type)); });
    Signals::Get<SuperPowerCountUpdated>().AddListener(
        this, [this](SuperPowerType type, int count) { Note("power {} {}", static_cast<int>(type), count); });
    Signals::Get<LevelChanged>().AddListener(this, [this] { Note("level"); });
  }
  // The backend was registered as a plain pointer to this fixture, so it has to be withdrawn
  // before the fixture is gone.
  ~PlayerRecordsTest() override { MarketingSDK::UseBackend(nullptr); }

  // The first word of the line tells whether the change is to be sent at once or later. The quotes
  // keep an empty source visible, as in "sync star none '' 1 2". The unnamed last argument is not
  // recorded.
  void SyncData(const std::string& reward, const std::string& consumeType, const std::string& source, int value,
                int count, bool syncImmediately, const std::string&) override {
    Note("{} {} {} '{}' {} {}", syncImmediately ? "sync" : "later", reward, consumeType, source, value, count);
  }
  // Events other than "diff" are skipped. A member that is missing leaves an empty place in the
  // line, except the step, which becomes -1; texts are written without their JSON quotes.
  void NoteDiffEvent(const Engine::JsonValue& envelope) {
    if (envelope["event_name"] != "diff") return;
    const auto text = [&](const char* member, const char* otherwise = "") {
      const Engine::JsonValue& value = envelope["event_data"][member];
      return value.IsNull() ? otherwise : value.IsText() ? *value.AsText() : ToText(value);
    };
    Note("{} {} {} {} {}/{} {} {} {}", text("diff_type"), text("item_id"), text("item_type"), text("item_amount"),
         text("reason"), text("reason_action"), text("last_value"), text("reason_id"), text("reason_step", "-1"));
  }

  template <class... Args>
  void Note(const char* pattern, const Args&... args) {
    Heard.push_back(Format(pattern, args...));
  }
  std::vector<std::string> Heard;
  RecordedAnalytics Analytics;
};

TEST_F(PlayerRecordsTest, InventoryChangesAreClampedSyncedAndReported) {
  using Lines = std::vector<std::string>;
  struct Case {
    int Before;
    std::function<void()> Change;
    int After;
    Lines Heard;
  };
  // A reference to the stored number lets each case set its starting gold without a signal, a sync
  // or an event.
  int& gold = GlobalSaveData::_playerGold;
  const std::string source = " level_end/complete_level ", where = " d_l12 7";
  // What is reported is the change that took place, not the one that was asked for. Taking 30 from
  // 20 ends at 0 and reports -20; adding 50 to five below the largest int reports 5. A stored -1
  // counts as 0, so adding 1000 gives 1000, not 999, and the event names 0 as the last value.
  for (const auto& [before, change, after, heard] : std::vector<Case>{
           {100,
            [] { GlobalSaveData::IncreaseGold(50, Won, true); },
            150,
            {"gold+", "sync coin none 'complete_level' 1 50", "source gold currency 50" + source + "100" + where}},
           {100,
            [] { GlobalSaveData::DecreaseGold(30, Won, false); },
            70,
            {"gold-", "later coin none 'complete_level' 1 -30", "sink gold currency -30" + source + "100" + where}},
           {20,
            [] { GlobalSaveData::DecreaseGold(30, Won, true); },
            0,
            {"gold-", "sync coin none 'complete_level' 1 -20", "sink gold currency -20" + source + "20" + where}},
           {-1,
            [] { GlobalSaveData::IncreaseGold(1000, Won, false); },
            1000,
            {"gold+", "later coin none 'complete_level' 1 1000", "source gold currency 1000" + source + "0" + where}},
           {Most - 5,
            [] { GlobalSaveData::IncreaseGold(50, Won, false); },
            Most,
            {"gold+", "later coin none 'complete_level' 1 5",
             "source gold currency 5" + source + std::to_string(Most - 5) + where}}}) {
    Heard.clear();
    gold = before;
    change();
    EXPECT_EQ(gold, after) << before;
    EXPECT_EQ(Heard, heard) << before;
  }
  // The two purchases above took 30 and 20. The second had asked for 30, but the sum counts what
  // was really taken.
  EXPECT_EQ(GlobalSaveData::GoldSinkAmount, 50);
  EXPECT_THAT(Errors, IsEmpty());

  Heard.clear();
  // A negative amount is refused with an error. If it were subtracted, it would add gold, here
  // even beyond the largest int.
  GlobalSaveData::DecreaseGold(-50, Won, true);
  EXPECT_EQ(gold, Most);
  EXPECT_THAT(Heard, IsEmpty());
  EXPECT_EQ(TakeErrors().size(), 1u);

  // A change of zero is silent: it makes no line, and the single error that is taken below comes
  // from the next call.
  GlobalSaveData::IncreaseStar(0, Won, true);
  EXPECT_THAT(Heard, IsEmpty());
  // Without a DiffInfo the stars are still granted and synced, with an empty source, but there is
  // an error in place of the analytics event.
  GlobalSaveData::IncreaseStar(2, std::nullopt, true);
  EXPECT_EQ(GlobalSaveData::PlayerStar(), 2);
  EXPECT_THAT(Heard, ElementsAre("star", "sync star none '' 1 2"));
  EXPECT_THAT(TakeErrors(), ElementsAre("DiffInfo can not be null!"));

  Heard.clear();
  GlobalSaveData::BombBooster.IncreaseBoosterCount(3, Won, true);
  SuperPowerSaveData::IncreaseSuperPowerCount(SuperPowerType::RowBreaker, 3, Won, true);
  SuperPowerSaveData::DecreaseSuperPowerCount(SuperPowerType::RowBreaker, 1, Won, false);
  // The number after "booster" is the type, while "power" is followed by the type and the new
  // count. Each change makes its lines in the order signal, sync, event, and the last event has 3
  // as the value before the change.
  EXPECT_THAT(Heard, ElementsAre("booster 1", "sync bombBooster none 'complete_level' 1 3",
                                 "source bomb_booster property 3" + source + "0" + where, "power 1 3",
                                 "sync rowBreakerPower none 'complete_level' 1 3",
                                 "source row_breaker property 3" + source + "0" + where, "power 1 2",
                                 "later rowBreakerPower none 'complete_level' 1 -1",
                                 "sink row_breaker property -1" + source + "3" + where));
}

TEST_F(PlayerRecordsTest, TheBackendKnowsTheSecondInWhichUnlimitedLivesEndAlsoAfterTheClockWasSetBack) {
  const Engine::DateTime now = std::chrono::floor<std::chrono::seconds>(Time::Utc());
  // The first grant ends at now + 3600.2 s + 600 s. After the clock goes back, the ten minutes
  // count from the new time, so with five more the end is now + 900.9 s. The backend counts in
  // whole seconds of the end, 4200 and then 900, hence -3300. Rounding the difference of -3299.3 s
  // toward zero instead would leave it one second off.
  Time::UseSteppedClock(now + 3600s + 200ms);
  PlayerHealthSaveData::AddUnlimitedHealthDurationInMinutes(10, Won, true);
  Time::UseSteppedClock(now + 900ms);
  PlayerHealthSaveData::AddUnlimitedHealthDurationInMinutes(5, Won, true);
  EXPECT_EQ(std::chrono::floor<std::chrono::seconds>(PlayerHealthSaveData::UnlimitedHealthDateTime()), now + 15min);
  EXPECT_THAT(Heard, testing::IsSupersetOf({"sync healthTimer none 'complete_level' 600 1",
                                            "sync healthTimer none 'complete_level' -3300 1"}));
}

TEST_F(PlayerRecordsTest, UnlimitedBoosterTimeAddsUp) {
  using std::chrono::minutes;
  BoosterData& booster = GlobalSaveData::RocketBooster;
  booster.AddUnlimitedTime(30, Won, true);
  EXPECT_FALSE(booster.IsInsideUnlimitedTime()) << "it is locked";
  EXPECT_THAT(Heard, IsEmpty());

  booster.isUnlocked = true;
  const DateTime start = Time::Utc();
  // The second grant is added to the end of the first: 30 and 15 minutes give 45. The backend gets
  // seconds, 1800 and 900, while the events have minutes and name the 30 minutes still left as the
  // last value of the second grant.
  booster.AddUnlimitedTime(30, Won, true);
  booster.AddUnlimitedTime(15, Won, false);
  EXPECT_EQ(booster.unlimitedTime, start + minutes(45));
  EXPECT_THAT(Heard, ElementsAre("booster 0", "sync rocketBoosterTimer none 'complete_level' 1800 1",
                                 "source unlimited_rocket_booster property 30 level_end/complete_level 0 d_l12 7",
                                 "booster 0", "later rocketBoosterTimer none 'complete_level' 900 1",
                                 "source unlimited_rocket_booster property 15 level_end/complete_level 30 d_l12 7"));
  // The end itself no longer belongs to the unlimited time. A grant after the end starts from the
  // present, so one more minute gives start + 46 minutes.
  Time::UseSteppedClock(start + minutes(45));
  EXPECT_FALSE(booster.IsInsideUnlimitedTime());
  booster.AddUnlimitedTime(1, Won, false);
  EXPECT_EQ(booster.unlimitedTime, start + minutes(46));
  booster.ResetUnlimitedTime();
  EXPECT_FALSE(booster.IsInsideUnlimitedTime());
}

TEST_F(PlayerRecordsTest, ReachingALevelUnlocksBoostersAndSuperPowers) {
  Engine::Preferences::SetInt("Knotwell_InstalledBuildNumber_New", 600);
  RemoteConfigs::BoosterBombUnlockLevel = 12;
  RemoteConfigs::WinStreakUnlockLevel = 12;
  // Level 11 unlocks the rocket booster, which then receives the 20 minutes bought too early. The
  // bomb was moved to level 12, where the tile breaker opens too, with its 4 pieces. The win
  // streak also opens at 12, so of the two wins counted here both enter the total, but just the
  // second enters the booster streak.
  GlobalSaveData::_level = 10;
  GlobalSaveData::IncrementPrematureBoughtRocketBoosterMinutes(20);
  GlobalSaveData::IncreaseWinStreakCount();
  GlobalSaveData::IncrementLevel();
  EXPECT_TRUE(GlobalSaveData::RocketBooster.IsInsideUnlimitedTime());
  EXPECT_FALSE(GlobalSaveData::BombBooster.isUnlocked);
  EXPECT_FALSE(SuperPowerSaveData::IsSuperPowerTypeUnlocked(SuperPowerType::TileBreaker));
  GlobalSaveData::IncrementLevel();
  GlobalSaveData::IncreaseWinStreakCount();
  EXPECT_EQ(GlobalSaveData::Level(), 12);
  EXPECT_EQ(GlobalSaveData::_previousLevel, 11);
  EXPECT_TRUE(GlobalSaveData::BombBooster.isUnlocked);
  EXPECT_EQ(SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::TileBreaker), 4);
  EXPECT_EQ(SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker), 0);
  EXPECT_EQ(GlobalSaveData::_winStreakCount, 2);
  GlobalSaveData::ResetWinStreakCount();
  EXPECT_EQ(GlobalSaveData::_boosterWinStreakCount, 0);
  EXPECT_EQ(GlobalSaveData::PreviousBoosterWinStreakCount, 1);
  // The level signal comes after the lines of the unlocks, so its listeners find the new goods in
  // place.
  EXPECT_EQ(Heard.back(), "level");
  EXPECT_THAT(Heard, testing::Contains("sync levelv2 none '' 12 1"));
}

// Each field is judged by itself. The negative star count and the text that is no number make one
// error each and leave 6 and 7 as they were, while the valid fields beside them are still taken.
TEST_F(PlayerRecordsTest, BackendDataReplacesOnlyValidFields) {
  GlobalSaveData::_playerGold = 5;
  GlobalSaveData::_playerStar = 6;
  GlobalSaveData::RocketBooster.boosterCount = 7;
  GlobalSaveData::UpdateUserDataByBackend({{"coin", "120"},
                                           {"star", "-3"},
                                           {"rocketBooster", "a few"},
                                           {"bombBoosterTimer", "4102444800"},
                                           {"hammerPower", "9"},
                                           {"level", "33"}});
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 120);
  EXPECT_EQ(GlobalSaveData::PlayerStar(), 6);
  EXPECT_EQ(GlobalSaveData::RocketBooster.boosterCount, 7);
  EXPECT_TRUE(GlobalSaveData::BombBooster.IsInsideUnlimitedTime());
  EXPECT_EQ(SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::TileBreaker), 9);
  EXPECT_EQ(GlobalSaveData::Level(), 33);
  EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(PlayerRecordsTest, OldSavesAreConvertedOnce) {
  const AssetFolder assets;
  assets.Write("MarketingSettings.json", R"({"legacySavePassPhrase": "by the well"})");
  const auto startAnew = [this] {
    // The old world has to end before the new one is made. Preferences and files stay, so the new
    // world finds what the old one left.
    World.reset();
    World.emplace();
    SaveManager::Start();
  };
  // Each record has another old form: plain JSON in the preferences, an encrypted file and a
  // damaged file. The unknown member "gone" is ignored, and the damaged record makes one error
  // without keeping the others from loading.
  Engine::Preferences::SetText("GlobalSaveData", R"({"_level": 40, "BombBooster": {"boosterCount": 2}, "gone": 1})");
  Engine::Files::Write("SuperPowerSaveData.save", SecurityUtils::Encrypt(R"({"_counts": [0, 7, 0]})", "by the well"));
  Engine::Files::Write("PlayerHealthSaveData.save", "damaged");
  startAnew();
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("PlayerHealthSaveData")));
  EXPECT_EQ(GlobalSaveData::Level(), 40);
  EXPECT_EQ(SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker), 7);

  GlobalSaveData::BombBooster.IncreaseBoosterCount(1, Won, false);
  // The first line heard belongs to this change, so loading the old saves has raised no signal of
  // its own.
  EXPECT_EQ(Heard.front(), "booster 1");
  GlobalSaveData::ToggleMusic();
  World->Step(0.1f);
  // Converting the old preferences a second time would bring back a bomb count of 2 in place of 3.
  // There is no call of SaveAll before this restart: the frame and the end of the world must be
  // enough to store the changes.
  startAnew();
  EXPECT_EQ(GlobalSaveData::Level(), 40);
  EXPECT_EQ(GlobalSaveData::BombBooster.boosterCount, 3);
  EXPECT_FALSE(GlobalSaveData::_isMusicEnabled);
}

// Kills the game repeatedly while it spends gold on goods that are saved in another record.
TEST_F(PlayerRecordsTest, ACrashDuringAPurchaseLosesNeitherGoldNorGoods) {
  constexpr int Deaths = 30, Fortune = 1'000'000'000, Price = 900;
  const DiffInfo bought{DiffReason::store_currency, DiffReasonAction::purchase_booster};
  for (int death = 0; death < Deaths; ++death) {
    // The parent ends its world before the fork, so the child inherits no open saves and the two
    // processes do not use them at the same time.
    World.reset();
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t child = fork();
    if (child == 0) {
      alarm(120);  // a blocked save store fails the test instead of hanging it
      World.emplace();
      SaveManager::Start();
      // Gold below zero means that nothing has been stored yet, so the fortune is granted once.
      // Later children go on with what the earlier ones left.
      if (GlobalSaveData::_playerGold < 0) GlobalSaveData::IncreaseGold(Fortune, bought, false);
      for (int sale = 1;; ++sale) {
        GlobalSaveData::DecreaseGold(Price, bought, false);
        GlobalSaveData::RocketBooster.IncreaseBoosterCount(1, bought, false);
        SuperPowerSaveData::IncreaseSuperPowerCount(SuperPowerType::RowBreaker, 1, bought, false);
        World->Step(0.01f);
        // Each 20th sale is saved explicitly, and its count is sent after SaveAll has returned.
        // The parent may therefore demand at least that many sales after the kill.
        if (sale % 20 != 0) continue;
        SaveManager::SaveAll();
        if (write(ends[1], &GlobalSaveData::RocketBooster.boosterCount, sizeof(int)) < 0) _exit(1);
      }
    }
    // As long as the parent held a writing end itself, the pipe would not report its end after the
    // child's death, and the loop that empties it would wait forever.
    close(ends[1]);
    int safe = 0;
    const auto listen = [&] { return read(ends[0], &safe, sizeof(safe)) == sizeof(safe); };
    const bool hasSold = listen();  // the delay before the kill starts here, however slow the disk is
    usleep(static_cast<useconds_t>(Engine::Random().Range(0, 30'000)));
    kill(child, SIGKILL);
    // Reports may still be in the pipe when the child dies. They are read after its end, so that
    // the last complete one is the number that must have survived.
    waitpid(child, nullptr, 0);
    while (listen()) continue;
    close(ends[0]);

    World.emplace();
    ASSERT_TRUE(hasSold);
    SaveManager::Start();
    const int sales = GlobalSaveData::RocketBooster.boosterCount;
    // Sales after the last report may be lost, but only as a whole: boosters, super powers, gold
    // and the sum spent must name the same number. With 40 sales the gold is 999,964,000 and the
    // sum spent is 36,000.
    ASSERT_GE(sales, safe) << "after death " << death;
    ASSERT_EQ(SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker), sales) << "after death " << death;
    ASSERT_EQ(GlobalSaveData::_playerGold, Fortune - sales * Price) << "after death " << death;
    ASSERT_EQ(GlobalSaveData::GoldSinkAmount, sales * Price) << "after death " << death;
  }
}

}  // namespace
