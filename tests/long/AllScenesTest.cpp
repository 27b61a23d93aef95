#include "engine/draw/Atlas.h"
#include "support/MetaSceneTest.h"
#include "support/PictureTest.h"

namespace {

class AllScenesTest : public MetaSceneTest {};

TEST_F(AllScenesTest, EveryTaskIsBoughtByTouchesAcrossRestarts) {
  constexpr int AllStars = 10 + 20 + 30 + 45 + 60 + 75;
  ASSERT_TRUE(BeginWithStars(AllStars));
  int purchases = 0;
  for (int scene = 1; scene <= 6; ++scene) {
    SCOPED_TRACE(scene);
    ASSERT_EQ(MetaSceneSaveData::CurrentMetaSceneId(), Format("A{}", scene));
    const int gold = GlobalSaveData::PlayerGold();
    const int prize =
        Manager().GetCurrentMetaSceneInformation()->metaSceneRewardInformation.rewardInformations.at(0).amount;
    while (!Manager().IsSceneCompleted()) {
      const int starsAfter = Stars() - Manager().GetAvailableTasks().at(0).cost;
      ASSERT_TRUE(TapFirstTask());
      const std::vector<int> bought = BoughtTasks();
      if (Manager().IsSceneCompleted()) {
        ASSERT_TRUE(CollectSceneReward());
        World->Run(Manager().GetCurrentMetaSceneTaskCount() * 1.5 + 3);
      } else if (++purchases % 3 == 0) {
        World->Run(0.1 * purchases);  // killed at another moment of the animation each time
        ASSERT_TRUE(Restart());
      } else {
        ASSERT_TRUE(WaitFor("MetaSceneTaskPopup"));
      }
      ASSERT_EQ(BoughtTasks(), bought);
      ASSERT_EQ(Stars(), starsAfter);
    }
    if (scene % 2 == 0) ASSERT_TRUE(Restart());
    if (scene < 6) ASSERT_TRUE(UnlockNextScene());
    if (scene % 2 == 1) ASSERT_TRUE(Restart());
    EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + prize);
  }
  EXPECT_EQ(Stars(), 0);
  EXPECT_TRUE(Manager().AreaAllScenesCompleted());

  // The game goes on: the button says that more is coming, and a level can be started.
  Do("tap MenuPanel/build");
  EXPECT_FALSE(IsOpen("MetaSceneTaskPopup") || IsOpen("MetaSceneUnlockNextChapterPopup"));
  EXPECT_TRUE(TapIntoLevel());
}

TEST_F(AllScenesTest, OnlyThePicturesOfTheSceneOnScreenAreInMemory) {
  PictureTest::Window();
  Engine::Screen::Current().SetWindow({108, 192});
  Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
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
  for (const char* folder : {"town", "harbour", "garden", "farm", "camp", "fair"}) {
    EXPECT_THAT(loaded(), testing::ElementsAre(Format("scenes/{}", folder)));
    RecordProperty(folder, Engine::Atlas::Get().LoadedOnDemand()[Format("scenes/{}", folder)]);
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
  EXPECT_THAT(loaded(), testing::ElementsAre("scenes/fair"));
}

}  // namespace
