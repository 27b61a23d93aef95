/*
 * Puts single scene items on a stage, without the menu around them, and checks how they animate,
 * restore and report. Items come from templates by name, are placed on the shared stage and then
 * played directly or through a task. Completion callbacks raise one counter, which the tests read
 * right after a call, after some game time and after hiding the stage. The rule behind most of it
 * is that a callback arrives exactly once, whatever interrupts the item.
 */
#include "engine/assets/Templates.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "meta/scenes/MetaSceneCatalog.h"
#include "meta/scenes/MetaSceneUtils.h"
#include "meta/scenes/items/EndlessLeagueMetaSceneSpineItem.h"
#include "meta/scenes/items/IndiaFirework.h"
#include "meta/scenes/items/IndiaPoolMetaSceneItem.h"
#include "meta/scenes/items/MultiPlayableMetaSceneItem.h"
#include "meta/scenes/items/ReflectionItems.h"
#include "meta/scenes/items/SceneryItems.h"
#include "meta/scenes/items/SpineTransitionMetaSceneItem.h"
#include "support/GameTest.h"

namespace {

using Game::MetaScene::MetaSceneUtils;
using testing::ElementsAre;

// One item of every kind that a task can play.
constexpr const char* ItemOfEachKind[] = {"town/Well",        "harbour/Boat", "harbour/Lighthouse",
                                          "harbour/Lamps",    "garden/Path",  "camp/Campfire",
                                          "fair/PictureShow", "fair/Water",   "fair/Fireworks"};

class SceneItemsTest : public GameTest, public Tracked {
 protected:
  SceneItemsTest() { Stage.container = Engine::RectTransform::Of(Object::New("stage")).GetObject(); }

  static Ref<AMetaSceneItem> Template(const std::string& name) {
    return Engine::Templates::Find<AMetaSceneItem>("scenes/" + name);
  }
  template <class T = AMetaSceneItem>
  T& Place(const std::string& name) {
    // A template that is already on the stage is not placed twice; its existing item is returned.
    // Tests rely on this to reach items that a task has placed. Asking for the wrong type throws
    // std::bad_cast.
    return dynamic_cast<T&>(Stage.Place(*Template(name)));
  }
  Action<> Counted() {
    return {this, [this] { ++Completions; }};
  }
  int LivingParticles() const {
    int count = 0;
    for (const auto* system : Stage.container->GetAllInChildren<Engine::ParticleSystem>()) count += system->Count();
    return count;
  }
  std::vector<std::string> ChildNames() const {
    std::vector<std::string> names;
    for (int i = 0; i < Stage.container->ChildCount(); ++i) names.push_back(Stage.container->Child(i).Name());
    return names;
  }

  Game::MetaScene::MetaSceneStage Stage;
  int Completions = 0;
};

TEST_F(SceneItemsTest, EveryKindCompletesOnceWhetherAnimatedRestoredOrHidden) {
  enum class Way { Animated, Restored, HiddenBefore, HiddenMidway };
  for (const char* name : ItemOfEachKind) {
    for (const Way way : {Way::Animated, Way::Restored, Way::HiddenBefore, Way::HiddenMidway}) {
      SCOPED_TRACE(Format("{}, way {}", name, static_cast<int>(way)));
      Stage.DestroyAll();
      Completions = 0;
      // An item in an inactive container cannot animate, so its callback has to come from Play
      // itself.
      Stage.container->SetActive(way != Way::HiddenBefore);
      Place(name).Play({.forceLastFrame = way == Way::Restored, .OnComplete = Counted()});
      // Read before any frame runs: restored and hidden items report within Play, the other two
      // must not have reported yet.
      EXPECT_EQ(Completions, way == Way::Restored || way == Way::HiddenBefore ? 1 : 0);
      World->Run(0.2);
      // A restored item appears in its final look without the particles of its completion.
      if (way == Way::Restored) EXPECT_EQ(LivingParticles(), 0);
      if (way == Way::HiddenMidway) Stage.container->SetActive(false);
      // Longer than any of these items takes, so the animated ones have finished by now.
      World->Run(4, 0.05f);
      EXPECT_EQ(Completions, 1);
      Stage.container->SetActive(true);
      // Showing the container again must not resume the animation and report a second time.
      World->Run(3, 0.1f);
      EXPECT_EQ(Completions, 1);
    }
  }
}

TEST_F(SceneItemsTest, ProgressTrailCallsBackOnArrivalOrWhenTheItemIsHidden) {
  int trails = 0;
  Signals::Get<UI::FX::PlayMetaProgressTrailParticle>().AddListener(this, [&trails] { ++trails; });
  for (const char* name : ItemOfEachKind) {
    SCOPED_TRACE(name);
    Completions = trails = 0;
    AMetaSceneItem& item = Place(name);
    item.Play({.forceLastFrame = true});
    item.PlayItemCompleteParticle(Counted());
    World->Run(0.1);
    // The trail has been requested once, but the callback still waits for its arrival.
    EXPECT_EQ(std::pair(trails, Completions), std::pair(1, 0));
    // The second arrival belongs to no pending callback and must change nothing.
    for (int arrivals = 0; arrivals < 2; ++arrivals)
      Signals::Get<UI::FX::MetaProgressTrailParticleCompleted>().Dispatch();
    EXPECT_EQ(Completions, 1);

    item.PlayItemCompleteParticle(Counted());
    // Hidden while the trail is under way. Its arrival is never signalled here, so the callback
    // has to be released by the hiding.
    item.GetObject().SetActive(false);
    World->Run(0.1);
    EXPECT_EQ(Completions, 2);
    // The item is already hidden, so the callback comes at once, before a frame runs.
    item.PlayItemCompleteParticle(Counted());
    EXPECT_EQ(Completions, 3);
  }
}

TEST_F(SceneItemsTest, TheLongestObjectOfATaskCarriesTheCallbackTheFirstOfEquals) {
  // The well and the cottage take 2 s each, the picture show 2.5 s. Hiding the carrier releases its callback.
  const struct {
    const char *First, *Second, *Carrier;
  } cases[] = {{"town/Well", "fair/PictureShow", "fair/PictureShow"},
               {"fair/PictureShow", "town/Well", "fair/PictureShow"},
               {"town/Cottage", "town/Well", "town/Cottage"}};
  for (const auto& given : cases) {
    Stage.DestroyAll();
    Completions = 0;
    MetaSceneInformation scene;
    scene.metaSceneTaskInformations = {
        {.taskId = 1, .metaSceneObjects = {{0, Template(given.First)}, {0, Template(given.Second)}}}};
    MetaSceneUtils::CompleteTaskByTaskId(scene, Stage, 1, {.onComplete = Counted()});
    // Just the expected carrier is hidden. The count can reach 1 this early only if that item
    // holds the callback.
    Place(given.Carrier).GetObject().SetActive(false);
    World->Run(0.1);
    EXPECT_EQ(Completions, 1) << given.First << " and " << given.Second;
    // The other object plays to its end in this time and must not report as well.
    World->Run(3, 0.1f);
    EXPECT_EQ(Completions, 1);
  }
}

TEST_F(SceneItemsTest, ChildrenAreSortedAndTasksHideAndTriggerPlacedItems) {
  MetaSceneInformation scene;
  scene.idleMetaSceneItemInformations = {{Template("town/Tree"), true, 7}, {Template("town/Clouds")}};
  scene.additionalBackgrounds = {{.sortingOrder = 4}};
  // The last flag puts the well on the stage together with the idle items, although its task is
  // never completed here.
  scene.metaSceneTaskInformations = {
      {.taskId = 1, .metaSceneObjects = {{9, Template("town/Well"), 0, false, {}, true}}},
      {.taskId = 2,
       .metaSceneObjects = {{2, Template("town/Cottage")}},
       .mustHideAnotherMetaSceneItem = true,
       .metaSceneItemsToHide = {Template("town/Tree"), Template("town/Stall")},
       .mustTriggerAnotherMetaScenesAnimations = true,
       .mustTriggerMetaSceneItemStepIndexContainers = {{Template("town/Well")}, {Template("town/Stall")}}}};
  MetaSceneUtils::PlaceAdditionalBackgrounds(
      scene, *Stage.container, *Game::MetaScene::MetaSceneCatalog::Load()->metaSceneAdditionalBgImageTemplate);
  MetaSceneUtils::PlaceInitialItems(scene, Stage);
  MetaSceneUtils::CompleteTaskByTaskId(scene, Stage, 2, {.forceLastFrame = true});

  // Sorted by order: the clouds without one come first, then 2 for the cottage, 4 for the
  // background, 7 for the tree and 9 for the well. The cottage was placed last and still moves to
  // its position.
  EXPECT_THAT(ChildNames(), ElementsAre("Clouds", "Cottage", "AdditionalBackground", "Tree", "Well"));
  EXPECT_FALSE(Place("town/Tree").GetObject().IsActive());
  EXPECT_EQ(Place<SpineMetaSceneItem>("town/Well").skeletonGraphic->Current().Name(), "Build");
  World->Run(2.2);
  EXPECT_EQ(LivingParticles(), 0);  // a triggered step has no completion particle

  // No task has this id. The callback comes at once, so a caller does not wait forever.
  MetaSceneUtils::CompleteTaskByTaskId(scene, Stage, 99, {.onComplete = Counted()});
  EXPECT_EQ(Completions, 1);
}

TEST_F(SceneItemsTest, IdleCyclesAlternateAndAnItemWithoutOneFreezes) {
  const struct {
    bool StartsOnce;
    // Clip S is played after every two of L, with one L at the beginning: L, S, L, L, S, L, L.
    // With StartsOnce, S comes a single time at the start and L repeats from then on.
    const char* Expected;
  } cases[] = {{false, "LSLLSLL"}, {true, "SLLLLLL"}};
  for (const auto& given : cases) {
    Stage.DestroyAll();
    auto& item = Place<SpineMetaSceneItem>("town/Well");
    // Each idle clip lasts 0.2 s, the same as one step of the loop below, so each letter stands
    // for one clip played in full.
    item.skeletonGraphic->SetData(Engine::SkeletonData::Read(
        "idles", R"({"clips": {"Build": {"duration": 1}, "S": {"duration": 0.2}, "L": {"duration": 0.2}}})"));
    item.spineMetaSceneItemStepInformations[0].spineMetaSceneItemIdleInformation = {"S", "L", 2, given.StartsOnce};
    item.Play({.forceLastFrame = true});
    std::string seen;
    for (int i = 0; i < 7; ++i) {
      seen += item.skeletonGraphic->Current().Name();
      item.skeletonGraphic->Advance(0.2f);
    }
    EXPECT_EQ(seen, given.Expected);
  }

  auto& fences = Place<SpineMetaSceneItem>("fair/Fences");
  fences.Play({});
  World->Run(2.1);
  // Still moving at 2.1 s; the freeze has to come before 2.4 s.
  EXPECT_FALSE(fences.skeletonGraphic->IsFrozen());
  EXPECT_GT(fences.GetObject().GetInChildren<Engine::ParticleSystem>()->Bounds().width, 250);  // all over them
  World->Run(0.3);
  EXPECT_TRUE(fences.skeletonGraphic->IsFrozen());
}

TEST_F(SceneItemsTest, ReflectionLakeAndPoolAppearOnTheirOwnTiming) {
  auto& boat = Place<VeniceGondolaMetaSceneItem>("harbour/Boat");
  auto& path = Place<ZenGardenStonePathSpineItem>("garden/Path");
  auto& pool = Place<IndiaPoolMetaSceneItem>("fair/Water");
  // The three pointers have different types, so the element type of the list must be spelled out.
  for (AMetaSceneItem* item : std::initializer_list<AMetaSceneItem*>{&boat, &path, &pool})
    item->Play({.isPlayingForReplay = true, .playSpeedMultiplier = 2});

  World->Run(0.6);
  EXPECT_EQ(boat.reflectionFXImage->Alpha(), 0);
  EXPECT_EQ(pool.poolWaterImages[0]->color.r, 0);
  World->Run(0.5);  // the event comes after 0.65 s, and the fade of 0.7 s is halved too
  // The clock stands at 1.1 s, and the fade is over at 0.65 + 0.7 / 2 = 1.0 s.
  EXPECT_EQ(boat.reflectionFXImage->Alpha(), 1);
  EXPECT_EQ(path.lakeImage->Alpha(), 0);
  // At 1.8 s the lake and the pool are both in the middle of their fade; at 2.4 s both are done.
  World->Run(0.7);
  EXPECT_THAT(path.lakeImage->Alpha(), testing::AllOf(testing::Gt(0), testing::Lt(1)));
  EXPECT_THAT(pool.poolWaterImages[0]->color.r, testing::AllOf(testing::Gt(0), testing::Lt(1)));
  World->Run(0.6);
  EXPECT_EQ(path.lakeImage->Alpha(), 1);
  EXPECT_EQ(pool.poolWaterImages[0]->color.r, 1);
  EXPECT_EQ(boat.skeletonGraphic->timeScale, 1);  // it idles at normal speed after a replay
}

TEST_F(SceneItemsTest, TransitionFadesABakedCopyOfTheOldLook) {
  auto& item = Place<SpineTransitionMetaSceneItem>("harbour/Lighthouse");
  // A copy taken before playing. The texture coordinate of the first vertex serves to tell the old
  // look from the new one.
  const auto oldLook = item.skeletonGraphic->GetMesh().vertices.at(0).uv;
  item.Play({.OnComplete = Counted()});
  World->Run(0.9);
  EXPECT_EQ(item.bakedSkeletonGraphic->GetMesh().vertices.at(0).uv, oldLook);
  EXPECT_NE(item.skeletonGraphic->GetMesh().vertices.at(0).uv, oldLook);
  // Halfway through the fade the copy still shows the old look, while the item below already has
  // the new one.
  EXPECT_NEAR(item.bakedSkeletonGraphic->Alpha(), 0.5f, 0.05f);
  World->Run(1);
  // The baked mesh is emptied after the fade, so nothing invisible is left to draw.
  EXPECT_TRUE(item.bakedSkeletonGraphic->GetMesh().IsEmpty());
  EXPECT_EQ(Completions, 1);
}

TEST_F(SceneItemsTest, GroupsOfPiecesPlayInTurnAndAnInterruptedItemEndsUpComplete) {
  auto& show = Place<MultiPlayableMetaSceneItem>("fair/PictureShow");
  const Engine::Image& screen = *show.GetObject().GetInChildren<BarcelonaScreenPlayable>()->screenImage;
  show.Play({});
  World->Run(1.9);
  // The screen belongs to a later group of pieces, which has not had its turn after 1.9 of the 2.5
  // s.
  EXPECT_EQ(screen.Alpha(), 0);
  // Hidden and shown again without a frame in between. The interruption takes the item straight to
  // its final look instead of leaving it half built.
  Stage.container->SetActive(false);
  Stage.container->SetActive(true);
  EXPECT_EQ(screen.Alpha(), 1);
  show.Play({.OnComplete = Counted()});
  // Playing the completed item again reports at once, without repeating the show.
  EXPECT_EQ(Completions, 1);
}

TEST_F(SceneItemsTest, FireworksFanOutAndKeepLaunchingAfterTheyWereHidden) {
  auto& item = Place<IndiaFireworkMetaSceneItem>("fair/Fireworks");
  IndiaFireworkController& controller = *item.indiaFireworkController;
  controller.angleRangeInDegrees = {30, 150};
  item.Play({.OnComplete = Counted()});
  ASSERT_TRUE(World->RunUntil([this] { return Completions == 1; }, 5));
  std::vector<int> angles;
  for (const auto& firework : controller.indiaFireworks) {
    const Vec3 burst = firework->fireworkExplosion->GetTransform().LocalPosition();
    angles.push_back(static_cast<int>(std::lround(std::atan2(burst.y, burst.x) / Engine::DegreesToRadians)));
  }
  // Four fireworks share the range evenly, beginning at its upper end: (150 - 30) / 3 = 40 degrees
  // apart. Rounding removes the small errors of atan2.
  EXPECT_THAT(angles, ElementsAre(150, 110, 70, 30));

  Stage.container->SetActive(false);
  Stage.container->SetActive(true);
  controller.OnRandomComplete.Add(Counted());
  World->Run(10, 0.05f);
  // One completion was counted before the stage was hidden, so 3 means that the random launches
  // finished twice more.
  EXPECT_EQ(Completions, 3);
}

TEST_F(SceneItemsTest, ArenaFiresAreLitInPairsOnlyByTheBackground) {
  auto& arena = Place<EndlessLeagueMetaSceneSpineItem>("arena/Arena");
  arena.Initialize(EndlessLeagueMetaSceneSpineItemType::Trophy);
  // The same step is played in both roles. As the trophy, the item leaves the fires switched off.
  arena.Play({.stepIndex = 1, .forceLastFrame = true});
  EXPECT_FALSE(arena.arenaFireImages[0]->GetObject().IsActive());

  arena.Initialize(EndlessLeagueMetaSceneSpineItemType::Bg);
  arena.Play({.stepIndex = 1, .forceLastFrame = true});
  // The fires are still lit one pair after another although the last frame is forced. After 0.39 s
  // the first pair burns fully, the second is fading in and the third has hardly begun.
  World->Run(0.39);
  EXPECT_EQ(arena.arenaFireImages[1]->Alpha(), 1);
  EXPECT_THAT(arena.arenaFireImages[2]->Alpha(), testing::AllOf(testing::Gt(0), testing::Lt(1)));
  EXPECT_LT(arena.arenaFireImages[4]->Alpha(), 0.1f);
}

}  // namespace
