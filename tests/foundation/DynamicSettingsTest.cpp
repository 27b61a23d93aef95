/*
 * Runs the frame rate test of DynamicSettings in simulated time and checks when its saved result
 * is reused. Both saved preferences are deleted before and after a test, so no result leaks from
 * one test into the next. Each pass or fail that the settings announce is appended to Results, so
 * an expectation on that list also covers the earlier calls of the same test.
 */
#include "engine/objects/Object.h"
#include "engine/storage/Preferences.h"
#include "foundation/managers/DynamicSettings.h"
#include "support/GameTest.h"

using Brivanta::Utility::GenericUtilities::DynamicSettings;
using testing::ElementsAre;
using Result = DynamicSettings::TestResult;

namespace {

class DynamicSettingsTest : public GameTest {
 protected:
  void SetUp() override {
    ClearSavedResult();
    Settings.OnTestFinished.Add(&Settings, [this](bool passed) { Results.push_back(passed); });
  }
  void TearDown() override {
    ClearSavedResult();
    GameTest::TearDown();
  }
  static void ClearSavedResult() {
    Engine::Preferences::Delete("DynamicSettingsSavedTestResult");
    Engine::Preferences::Delete("DynamicSettingsSavedTestMinRequiredFPS");
  }
  // Runs a test of five seconds at the given frame rate.
  void Measure(int required, int frames) {
    Settings.Initialize(required, 5);
    Settings.StartTest();
    // The extra half second lets the five-second test end within this run. A step lasts one frame,
    // so 58 frames give steps of about 0.017 s.
    World->Run(5.5, 1.0f / static_cast<float>(frames));
    EXPECT_FALSE(Settings.IsTestActive());
  }
  DynamicSettings& Settings = Object::New("settings").Add<DynamicSettings>();
  std::vector<bool> Results;
};

TEST_F(DynamicSettingsTest, TheResultIsReusedForTheSameMinimum) {
  Settings.Initialize(40);
  EXPECT_THAT(Results, ElementsAre());
  Measure(40, 58);
  EXPECT_EQ(DynamicSettings::SavedTestResult(), Result::Passed);
  // The saved pass for 40 is announced again by Initialize alone, which explains the second true,
  // and StartTest then measures nothing.
  Settings.Initialize(40);
  Settings.StartTest();
  EXPECT_FALSE(Settings.IsTestActive());
  EXPECT_THAT(Results, ElementsAre(true, true));
  Measure(64, 64);  // exactly the minimum fails
  Settings.Initialize(64);
  EXPECT_THAT(Results, ElementsAre(true, true, false, false));
}

TEST_F(DynamicSettingsTest, ATestOfZeroTimeGivesNoResult) {
  Settings.StopTest();
  Settings.Initialize(40, 0);
  Settings.StartTest();
  Settings.StopTest();
  EXPECT_FALSE(Settings.IsTestActive());
  EXPECT_EQ(DynamicSettings::SavedTestResult(), Result::None);
  EXPECT_THAT(Results, ElementsAre());
}

}  // namespace
