/*
 * Checks which calls reach the haptic device after button clicks, direct requests and a pause. The
 * tests add a HapticManager to a new object, trigger haptics through a button or the manager's
 * static methods, and then take the recorded device calls. Taking them empties the record, so a
 * check sees just what happened since the last one.
 */
#include "engine/device/Haptics.h"
#include "engine/objects/Objects.h"
#include "guidance/haptics/HapticManager.h"
#include "player/GlobalSaveData.h"
#include "support/GameTest.h"
#include "ui/widgets/controls/GenericButton.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class HapticsTest : public GameTest {
 protected:
  std::vector<std::string> TakeDeviceCalls() { return Engine::Calls::Current().Take(); }
};

TEST_F(HapticsTest, ButtonClicksPlayHaptics) {
  Object::New("haptics").Add<HapticManager>();
  GenericButton& button = Object::New("button").Add<GenericButton>();
  button.Click();
  EXPECT_THAT(TakeDeviceCalls(), ElementsAre("LightImpact()"));
  button.buttonId = "quiet";
  button.Click();
  // Neither the click with the id "quiet" nor this request may reach the device, so one check
  // covers both.
  HapticManager::PlayEmphasisHaptic(1, 1);
  EXPECT_THAT(TakeDeviceCalls(), IsEmpty());
  HapticManager::TransientHapticTest();
  World->Run(0.3, 0.02f);
  EXPECT_EQ(TakeDeviceCalls().size(), 3);
}

TEST_F(HapticsTest, APauseReleasesTheDevice) {
  struct Case {
    bool IsAdvanced, IsWanted, IsFeltAfter;
  } const cases[] = {{true, true, true},
                     {true, false, false},
                     {false, false, true}};  // In the last case the pause comes too early to matter.
  for (const Case& c : cases) {
    Engine::Haptics::Current().isAdvanced = c.IsAdvanced;
    Object& object = Object::New("haptics");
    auto& haptics = object.Add<HapticManager>();
    GlobalSaveData::_isVibrationEnabled = c.IsWanted;
    haptics.OnPaused(true);
    haptics.OnPaused(false);
    HapticManager::FakeButtonClickRequested(Game::Enum::ButtonClickType::ButtonClick);
    EXPECT_EQ(!TakeDeviceCalls().empty(), c.IsFeltAfter);
    // Destroyed within the round, so that the next case starts with a manager of its own.
    object.DestroyNow();
  }
}

}  // namespace
