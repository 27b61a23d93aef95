#include "engine/objects/Objects.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "support/GameTest.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> heard;

struct Listener : Component {
  void OnFocusChanged(bool) override { heard.push_back("focus"); }
  void OnPaused(bool) override { heard.push_back("pause"); }
};

class StartTest : public GameTest, public Tracked {};

TEST_F(StartTest, TheManagersFindTheSavesAndHearOfEverythingFirst) {
  SaveManager::Start();
  UserUtilsSave::CountryCode = "TR";
  SaveManager::SaveAll();
  World.reset();
  World.emplace();

  heard.clear();
  Object::New("listener").Add<Listener>();
  MarketingSDK::OnManagersCreated.Add(this, [] { heard.push_back(UserUtilsSave::CountryCode); });
  MarketingSDK::OnApplicationPreFocus.Add(this, [](bool) { heard.push_back("before focus"); });
  MarketingSDK::OnApplicationPrePause.Add(this, [](bool) { heard.push_back("before pause"); });
  MarketingSDK::Start();
  Engine::Objects::Current().ChangeFocus(false);
  Engine::Objects::Current().Pause(true);
  EXPECT_THAT(heard, ElementsAre("TR", "before focus", "focus", "before pause", "pause"));
  World->Step(0.1f);
  EXPECT_TRUE(MarketingSDK::RemoteConfig().IsRemoteFetched());
}

}  // namespace
