/*
 * Plays the meta scenes from first to last in two ways. One test buys the tasks by touch and
 * compares stars, gold and bought tasks across restarts. The other completes tasks straight
 * through the manager and checks which picture folders are loaded. Both walk the default scene
 * order, so the manager's current scene has to keep step with the loop.
 */
#include "engine/base/Text.h"
#include "engine/draw/Atlas.h"
#include "support/MetaSceneTest.h"
#include "support/PictureTest.h"

namespace {

class AllScenesTest : public MetaSceneTest {
 protected:
  const std::vector<std::string_view> _order = Engine::Split(MetaSceneRemoteSettings::DefaultMetaSceneOrder, ',');
};

TEST_F(AllScenesTest, EveryTaskIsBoughtByTouchesAcrossRestarts) {
  const int count = static_cast<int>(_order.size());
  // This is the price of all tasks together, so the last purchase leaves zero stars. Five scenes,
  // for example, need 10 + 20 + 30 * 3 = 120.
  ASSERT_TRUE(BeginWithStars(10 + 20 + 30 * (count - 2)));
  int purchases = 0;
  for (int scene = 1; scene <= count; ++scene) {
    SCOPED_TRACE(_order[scene - 1]);
    ASSERT_EQ(MetaSceneSaveData::CurrentMetaSceneId(), _order[scene - 1]);
    const int gold = GlobalSaveData::PlayerGold();
    const int prize =
        Manager().GetCurrentMetaSceneInformation()->metaSceneRewardInformation.rewardInformations.at(0).amount;
    while (!Manager().IsSceneCompleted()) {
      // The cost is read before the tap, since afterwards the bought task no longer heads the
      // list.
      const int starsAfter = Stars() - Manager().GetAvailableTasks().at(0).cost;
      ASSERT_TRUE(TapFirstTask());
      const std::vector<int> bought = BoughtTasks();
      if (Manager().IsSceneCompleted()) {
        ASSERT_TRUE(CollectSceneReward());
        World->Run(Manager().GetCurrentMetaSceneTaskCount() * 1.5 + 3);
      } else if (++purchases % 3 == 0) {
        // Purchases 3, 6 and 9 restart after 0.3, 0.6 and 0.9 seconds. A purchase that completes
        // its scene is not counted.
        World->Run(0.1 * purchases);  // killed at another moment of the animation each time
        ASSERT_TRUE(Restart());
      } else {
        ASSERT_TRUE(WaitFor("MetaSceneTaskPopup"));
      }
      ASSERT_EQ(BoughtTasks(), bought);
      ASSERT_EQ(Stars(), starsAfter);
    }
    // Even scenes restart before the next scene is unlocked and odd ones after it, so both saved
    // states get loaded.
    if (scene % 2 == 0) ASSERT_TRUE(Restart());
    if (scene < count) ASSERT_TRUE(UnlockNextScene());
    if (scene % 2 == 1) ASSERT_TRUE(Restart());
    EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + prize);
  }
  EXPECT_EQ(Stars(), 0);
  EXPECT_TRUE(Manager().AreaAllScenesCompleted());

  // The game goes on: the button says that all is restored, and a level can be started.
  Do("tap MenuPanel/build");
  EXPECT_FALSE(IsOpen("MetaSceneTaskPopup") || IsOpen("MetaSceneUnlockNextChapterPopup"));
  EXPECT_TRUE(TapIntoLevel());
}

TEST_F(AllScenesTest, OnlyThePicturesOfTheSceneOnScreenAreInMemory) {
  PictureTest::Window();
  Engine::Screen::Current().SetWindow({108, 192});
  Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
  // Draws a frame first, because pictures are loaded when a drawing needs them.
  const auto loaded = [] {
    Engine::Drawing::Current().Shoot();
    std::vector<std::string> folders;
    for (const auto& [folder, bytes] : Engine::Atlas::Get().LoadedOnDemand())
      if (folder != "scenes/covers") folders.push_back(folder);
    return folders;
  };
  for (const auto& [folder, bytes] : Engine::Atlas::Get().LoadedOnDemand()) Engine::Atlas::Get().Unload(folder);
  ASSERT_TRUE(BeginWithStars(0));
  loaded();
  EXPECT_FALSE(Engine::Atlas::Get().LoadedOnDemand().contains("scenes/covers"));  // until the diary is opened
  // Declared outside the loop because the last scene's folder is compared once more after the
  // popup is closed.
  std::string folder;
  for (std::size_t scene = 0; scene < _order.size(); ++scene) {
    folder = Manager().GetCurrentMetaSceneInformation()->ArtFolder();
    EXPECT_THAT(loaded(), testing::ElementsAre(folder));
    RecordProperty(folder, Engine::Atlas::Get().LoadedOnDemand()[folder]);
    Manager().CompleteAllTasksExceptLast__Editor();  // which fetches the next record, but not its pictures
    Manager().CompleteTask(Manager().GetAvailableTasks().at(0).taskId);
    Manager().SwitchToNextMetaScene();
    World->Run(0.5);
  }

  Do("tap tab4");
  Do("tap completed/view");
  ASSERT_TRUE(WaitFor("MetaScenePopup"));
  EXPECT_EQ(loaded().size(), 2u);
  Do("key back");
  World->Run(1);
  EXPECT_THAT(loaded(), testing::ElementsAre(folder));
}

}  // namespace
