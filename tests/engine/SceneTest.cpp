/*
 * Checks in which order scenes are loaded, added, unloaded and reloaded. Each scene template holds
 * one manager that writes its label to a shared list when it is created and destroyed, and the
 * callbacks write there too, so one list shows the whole order. Requests wait for the world to
 * step.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/objects/Scenes.h"
#include "support/AssetFolder.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// This outlives the single tests, as components write to it without knowing the fixture. SetUp
// therefore empties it.
std::vector<std::string> sceneCalls;

class TestManager : public Component {
 public:
  std::string label;
  void OnCreated() override { sceneCalls.push_back("+" + label); }
  void OnDestroyed() override { sceneCalls.push_back("-" + label); }
  BOOST_DESCRIBE_CLASS(TestManager, (Component), (label), (), ())
};
ENGINE_COMPONENT(TestManager);

class SceneTest : public EngineTest {
 protected:
  void SetUp() override {
    sceneCalls.clear();
    for (const std::string scene : {"0", "1", "2", "3"})
      _assets.Write(
          "templates/scenes/" + scene + ".json",
          R"({"children": [{"name": "manager", "components": [{"type": "TestManager", "fields": {"label": ")" + scene +
              R"("}}]}]})");
  }
  std::vector<std::string> Take() { return std::exchange(sceneCalls, {}); }

 private:
  AssetFolder _assets;
};

void HearDone() { sceneCalls.push_back("done"); }

TEST_F(SceneTest, LoadUnloadsAllOtherScenesFirst) {
  Scenes::Load(Scenes::Loading, HearDone);
  Scenes::Add(Scenes::Sdk, HearDone);
  EXPECT_THAT(Take(), IsEmpty());
  World->Step(0.1f);
  // Each step carries out one request, so the added scene comes a step later.
  EXPECT_THAT(Take(), ElementsAre("+0", "done"));
  World->Step(0.1f);
  EXPECT_THAT(Take(), ElementsAre("+1", "done"));
  // New objects without a parent go to the loaded scene, not to one added afterwards.
  EXPECT_EQ(Object::New("loose").Parent(), Scenes::Find(Scenes::Loading));
  // The kept manager survives its scene, which is why no "-1" follows.
  Scenes::Keep(Scenes::Find(Scenes::Sdk)->Child(0));
  Scenes::Load(Scenes::Game);
  World->Step(0.1f);
  EXPECT_THAT(Take(), ElementsAre("-0", "+2"));
  EXPECT_FALSE(Scenes::IsLoaded(Scenes::Sdk));

  Scenes::Add(Scenes::Loading);
  Scenes::Unload(Scenes::Game);
  World->Run(0.2, 0.1f);
  EXPECT_THAT(Take(), ElementsAre("+0", "-2"));
  EXPECT_EQ(Object::New("loose").Parent(), Scenes::Find(Scenes::Loading));
}

TEST_F(SceneTest, ReloadPassesThroughTheEmptySceneAndSkipsADestroyedCaller) {
  Scenes::Load(Scenes::Game);
  World->Step(0.1f);
  Component& manager = *Scenes::Find(Scenes::Game)->GetInChildren<TestManager>();
  Take();
  // The manager that owns the callback is destroyed by the reload itself, so "done" must not
  // appear. Scene 3 is the empty one in between, loaded and left before scene 2 returns.
  Scenes::Reload(Scenes::Game, {&manager, [] { HearDone(); }});
  World->Run(0.2, 0.1f);
  EXPECT_THAT(Take(), ElementsAre("-2", "+3", "-3", "+2"));
  Scenes::Load(9);
  World->Step(0.1f);
  EXPECT_THAT(TakeErrors(), ElementsAre("there is no template scenes/9"));
}

}  // namespace
