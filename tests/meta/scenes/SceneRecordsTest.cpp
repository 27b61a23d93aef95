/*
 * Checks the scene data and landing steps of the meta game, first on records made by hand, then on
 * the shipped assets. The landing test writes its inputs into static settings and the global save,
 * so it rebuilds the steps for each case before it walks through them. The last test loads real
 * scenes from two places and carries task ids and costs from task to task, so it fails when a
 * change to the data breaks the order or the economy.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Terms.h"
#include "meta/scenes/MetaSceneCatalog.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneRemoteSettings.h"
#include "player/GlobalSaveData.h"
#include "support/GameTest.h"

namespace {

class SceneRecordsTest : public GameTest {};

TEST_F(SceneRecordsTest, IdsLoseTheirVersionAndReplayOrdersMustNameEveryTask) {
  MetaSceneInformation scene;
  for (const auto& [id, shortId] : {std::pair{"A3_v2", "A3"}, {"A3", "A3"}, {"A1_v2_v3", "A1"}}) {
    scene.id = id;
    EXPECT_EQ(scene.GetVersionIndependentId(), shortId);
  }
  scene.metaSceneTaskInformations.resize(3);
  // The scene has three tasks, so "3,1" is too short and gives an empty list. In "3,1x,2" the
  // count is right, and the unreadable "1x" becomes 0 while its neighbours keep their places.
  const std::pair<const char*, std::vector<int>> orders[] = {{"3, 1,2", {3, 1, 2}}, {"3,1", {}}, {"3,1x,2", {3, 0, 2}}};
  for (const auto& [order, ids] : orders) {
    scene.replayTaskIdOrder = order;
    EXPECT_EQ(scene.GetReplayTaskIds(), ids) << order;
  }
}

TEST_F(SceneRecordsTest, LandingStepsFollowTheSequenceTheMetaOptionAndTheLevel) {
  using enum MetaSceneLandingStepType;
  using Landing = MetaSceneLandingConfiguration;
  // System types 1 and 3 bring the two meta steps, while 0 and 2 leave them out. Sequence 4 has no
  // landing in level 1 and ends by forcing level 1 instead of level 2. An unlisted sequence such
  // as 7, or a player at level 2, gets no steps.
  const struct {
    int Sequence, SystemType, Level;
    std::vector<MetaSceneLandingStepType> Steps;
  } cases[] = {
      {5, 3, 1, {LandIntoLevel1, MetaTutorialForceEnter, ForceBuyMetaStep1, ForcePressLevel2}},
      {2, 1, 1, {LandIntoLevel1, MetaTutorialForceEnter, ForceBuyMetaStep1}},
      {4, 3, 1, {MetaTutorialForceEnter, ForceBuyMetaStep1, ForcePressLevel1}},
      {5, 0, 1, {LandIntoLevel1, ForcePressLevel2}},
      {5, 2, 1, {LandIntoLevel1, ForcePressLevel2}},
      {7, 3, 1, {}},
      {5, 3, 2, {}},
  };
  for (const auto& given : cases) {
    MetaSceneRemoteSettings::MetaLandingSequence = given.Sequence;
    MetaSceneRemoteSettings::MetaSystemType = given.SystemType;
    GlobalSaveData::_level = given.Level;
    // The index and the steps are static, so the case before would leave them at its end.
    Landing::ResetStaticVariables();
    Landing::InitWithConfiguration();
    std::vector<MetaSceneLandingStepType> steps;
    for (; Landing::CurrentMetaSceneLandingStepType() != None; Landing::IncrementIndex())
      steps.push_back(Landing::CurrentMetaSceneLandingStepType());
    EXPECT_EQ(steps, given.Steps) << given.Sequence << " " << given.SystemType;
  }
}

TEST_F(SceneRecordsTest, EveryShippedSceneCanBeBoughtToItsEndAndHasItsTexts) {
  auto scenes = Engine::Resources::LoadAll<MetaSceneInformation>("addressed/MetaScenes");
  for (const std::string& id : Game::MetaScene::MetaSceneCatalog::Load()->builtInMetaSceneIds)
    scenes.push_back(Engine::Resources::Load<MetaSceneInformation>("MetaScenes/" + id));
  std::map<std::string, int> costs;
  for (const auto& scene : scenes) {
    SCOPED_TRACE(scene->id);
    std::set<int> earlier;
    for (const MetaSceneTaskInformation& task : scene->metaSceneTaskInformations) {
      // A prerequisite must stand earlier in the list. The task's own id is inserted only
      // afterwards, so a task that requires itself fails too.
      EXPECT_THAT(task.prerequisiteIds, testing::IsSubsetOf(earlier));
      // The insertion reports false for a task id that the scene already has.
      EXPECT_TRUE(earlier.insert(task.taskId).second);
      EXPECT_TRUE(Engine::Terms::Current().Has(task.taskDescription));
      EXPECT_TRUE(task.sprite && task.sprite.Name().starts_with(scene->ArtFolder()));
      EXPECT_FALSE(task.metaSceneObjects.empty());
      // Versions share one total: if A3 and A3_v2 were both loaded at 30 each, A3 would come to 60
      // and fail. The expected sum is 10 + 20 + 20 × 30 = 630.
      costs[scene->GetVersionIndependentId()] += task.cost;
    }
    EXPECT_TRUE(scene->dialog);
    EXPECT_FALSE(scene->idleMetaSceneItemInformations.empty());
  }
  // 22 scenes then cost 630 stars, which the 650 levels pay for.
  for (const auto& [id, cost] : costs) EXPECT_EQ(cost, id == "A1" ? 10 : id == "A2" ? 20 : 30) << id;
}

}  // namespace
