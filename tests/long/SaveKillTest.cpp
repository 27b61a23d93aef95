// Kills the game at each change of a saved file while a level is won, a product is bought and a reward is claimed. The
// player then has everything that belongs together or nothing of it, and the server agrees.
#include <sqlite3.h>

#include "engine/device/Alert.h"
#include "engine/objects/Objects.h"
#include "engine/storage/Files.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "player/OwnedBalance.h"
#include "sdk/core/save/SaveClasses.h"
#include "server/core/Backend.h"
#include "server/players/Player.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/DataImage.h"
#include "support/FullDisk.h"
#include "support/StoreFixture.h"

namespace {

// Calls back before SQLite changes a file.
class FileChanges {
 public:
  // The callback is stored before the first call is replaced, as SQLite may use a replacement at
  // once. It is static, so only one FileChanges may exist at a time.
  explicit FileChanges(std::function<void()> before) {
    _before = std::move(before);
    Replace<&pwrite64>("pwrite64");
    Replace<&pwrite>("pwrite");
    Replace<&write>("write");
    Replace<&ftruncate>("ftruncate");
    Replace<&unlink>("unlink");
  }
  // A null name makes SQLite restore all its default system calls.
  ~FileChanges() { Disk()->xSetSystemCall(Disk(), nullptr, nullptr); }
  FileChanges(const FileChanges&) = delete;
  FileChanges& operator=(const FileChanges&) = delete;

 private:
  static sqlite3_vfs* Disk() { return sqlite3_vfs_find(nullptr); }

  // The real function is a template argument because SQLite takes a plain function pointer, which
  // cannot carry it as state. Each call thus gets a wrapper of its own.
  template <auto Call, class Result, class... Args>
  static Result CallAfterwards(Args... args) {
    // Held over the callback and the change, so no other hooked call can alter a file while it is
    // being copied. The mutex is not recursive: the callback must not write through SQLite itself.
    const std::lock_guard lock(_mutex);
    _before();
    return Call(args...);
  }
  template <auto Call, class Result, class... Args>
  static void Replace(const char* name, Result (*)(Args...)) {
    Disk()->xSetSystemCall(Disk(), name, reinterpret_cast<sqlite3_syscall_ptr>(&CallAfterwards<Call, Result, Args...>));
  }
  template <auto Call>
  static void Replace(const char* name) {
    Replace<Call>(name, Call);
  }

  static inline std::mutex _mutex;
  static inline std::function<void()> _before;
};

class SaveKillTest : public StoreFixture {
 protected:
  using Owned = BackendServiceManager::UserData;

  SaveKillTest() { UsesServer = true; }
  ~SaveKillTest() override { std::filesystem::remove_all(_images); }

  void SetUp() override {
    StartAtLevel(40);
    ASSERT_TRUE(World->RunUntil([] { return Season().has_value(); }, 20));
    JourneyPassEventManager::Join();
    // Gives the season points, so that the claim test can find a step whose free reward is open.
    JourneyPassEventManager::Instance()->ProcessGainedPoints(100);
    World->Run(5);
  }

  static std::optional<JourneyPassEventData>& Season() { return JourneyPassEventSaveData::JourneyPassEventData; }

  // What the player owns and has claimed.
  static Owned State() {
    Owned state;
    OwnedBalance::AddAll(state);
    // Timers change with time alone and would make equal states look different.
    std::erase_if(state, [](const auto& balance) { return balance.first.ends_with("Timer"); });
    int claimed = 0;
    for (const JourneyPassEventStepData& step : Season()->journeyPassEventStepDatas)
      claimed += step.freeRewardsAreCollected;
    // Counted along with the balances, so a claim saved without its reward, or the reverse,
    // matches neither valid state.
    state["claimed"] = std::to_string(claimed);
    return state;
  }

  // Copies the data folder before each file change during the action, then starts the save system
  // from every copy. Each must show the state before or after the action: gold without its star,
  // for example, equals neither.
  void KillAtEachChangeDuring(const std::function<void()>& action) {
    const Owned before = State();
    int images = 0;
    {
      const FileChanges changes([&] { CopyData(Engine::DataRoot(), _images / std::to_string(images++)); });
      action();
      World->Run(3);
      // Waits while the hooks are still in place, so late writes are copied as well.
      Engine::Loop::Of<SaveStores>().WaitForSaves();
    }
    const Owned after = State();
    ASSERT_NE(before, after);
    // Guards against hooks that catch nothing, which would leave the loop below with little to
    // check.
    EXPECT_GT(images, 10);
    std::set<Owned> seen;
    for (int image = 0; image < images; ++image) {
      SCOPED_TRACE(Format("change {} of {}", image, images));
      Kill();
      CopyData(_images / std::to_string(image), Engine::DataRoot());
      // Clears what the previous copy has loaded, so that State tells only what this one holds.
      SaveClasses::ResetStaticVariables();
      SaveManager::Start();
      const Owned found = State();
      ASSERT_TRUE(found == before || found == after) << testing::PrintToString(found);
      // The server check restarts the game and runs it for 15 seconds, so it is done once per
      // distinct state.
      if (seen.insert(found).second) ExpectServerToAgree();
    }
    // Both states must occur, which shows that the copies span the moment of saving.
    EXPECT_EQ(seen.size(), 2u);
    TakeErrors();
  }

  void ExpectServerToAgree() {
    Restart();
    World->Run(15);
    Owned owned;
    OwnedBalance::AddAll(owned);
    // The game is shut down before a second backend opens its server folder, and a new World is
    // made afterwards for the steps that follow.
    World.reset();
    {
      Server::Backend backend(Engine::DataRoot() / "server");
      auto stored = backend.NewCall({}, {}).Records.List<Server::PlayerLedger>().front().second.UserData;
      for (const auto& [key, balance] : owned)
        if (!key.ends_with("Timer")) EXPECT_EQ(balance, Engine::ToText(stored[key])) << key;
    }
    World.emplace();
  }

 private:
  const std::filesystem::path _images = Engine::DataRoot().string() + "-images";
};

TEST_F(SaveKillTest, AWonLevelIsSavedWithItsGoldAndStar) {
  KillAtEachChangeDuring([this] { ASSERT_TRUE(WinLevel()); });
}

TEST_F(SaveKillTest, APurchaseIsSavedWithItsGoods) {
  Do("tap tab0");
  World->Run(1);
  Do("tap bundle_one_time_offer/buy");
  // The sale is left waiting for its answer, so the copies begin with the answer and not with the
  // way to the dialog.
  ASSERT_TRUE(World->RunUntil([] { return Engine::ProductStore::Current().ProductAwaitingAnswer(); }, 2));
  KillAtEachChangeDuring([] { Engine::ProductStore::Current().Answer(true); });
}

TEST_F(SaveKillTest, AClaimedRewardIsSavedWithItsClaim) {
  KillAtEachChangeDuring([] {
    const auto& steps = Season()->journeyPassEventStepDatas;
    const auto step = std::ranges::find_if(steps, [](const JourneyPassEventStepData& each) {
      return each.CanCollectFreeRewards() && !each.freeRewardsAreCollected;
    });
    ASSERT_NE(step, steps.end());
    Signals::Get<JourneyPassEventFreeRewardsAreCollected>().Dispatch(*step);
  });
}

TEST_F(SaveKillTest, OnAFullDiskNothingIsWonAndNothingIsLost) {
  // Puts the starting state on disk while there is still room; the restart must come back to it.
  SaveManager::SaveAll();
  const Owned before = State();
  {
    const FullDisk disk(1);
    ASSERT_TRUE(StartLevel());
    Do("debug win");
    World->Run(10);
    // The win has to show in memory, or the equality after the restart would prove nothing.
    EXPECT_NE(State(), before);
    ASSERT_TRUE(Engine::Alert::Current().Shown());
    EXPECT_EQ(Engine::Alert::Current().Shown()->title, "Your progress cannot be saved");
    Engine::Objects::Current().Quit();
    // Killed while the disk is still full, so that closing the game cannot save the win either.
    Kill();
  }
  TakeErrors();
  Restart();
  World->Run(5);
  EXPECT_EQ(State(), before);
  ExpectServerToAgree();
}

}  // namespace
