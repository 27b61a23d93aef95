/*
 * Checks the order of events while the SDK starts and when the application loses focus or pauses.
 * A first world stores a country code, and a second one starts the SDK and collects every callback
 * in one shared list, whose sequence is then compared.
 */
#include "engine/objects/Objects.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "support/GameTest.h"

using testing::ElementsAre;

namespace {

// Global because the engine creates Listener itself and the lambdas capture nothing; cleared
// before the part being measured.
std::vector<std::string> startCalls;

struct Listener : Component {
  void OnFocusChanged(bool) override { startCalls.push_back("focus"); }
  void OnPaused(bool) override { startCalls.push_back("pause"); }
};

class StartTest : public GameTest, public Tracked {};

TEST_F(StartTest, TheSdkLoadsSavesFirstAndRaisesItsPreEventsFirst) {
  SaveManager::Start();
  UserUtilsSave::CountryCode = "TR";
  SaveManager::SaveAll();
  World.reset();
  World.emplace();

  startCalls.clear();
  // Created before the SDK starts, so the SDK's pre-events must come first even against an older
  // component.
  Object::New("listener").Add<Listener>();
  MarketingSDK::OnManagersCreated.Add(this, [] { startCalls.push_back(UserUtilsSave::CountryCode); });
  MarketingSDK::OnApplicationPreFocus.Add(this, [](bool) { startCalls.push_back("before focus"); });
  MarketingSDK::OnApplicationPrePause.Add(this, [](bool) { startCalls.push_back("before pause"); });
  MarketingSDK::Start();
  Engine::Objects::Current().ChangeFocus(false);
  Engine::Objects::Current().Pause(true);
  EXPECT_THAT(startCalls, ElementsAre("TR", "before focus", "focus", "before pause", "pause"));
  World->Step(0.1f);
  EXPECT_TRUE(MarketingSDK::RemoteConfig().IsRemoteFetched());
}

}  // namespace
