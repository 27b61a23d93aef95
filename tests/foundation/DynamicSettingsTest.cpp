#include "engine/data/Preferences.h"
#include "engine/objects/Object.h"
#include "foundation/generic/DynamicSettings.h"
#include "support/GameTest.h"

using Brivanta::Utility::GenericUtilities::DynamicSettings;
using testing::ElementsAre;
using Result = DynamicSettings::TestResult;

namespace {

class DynamicSettingsTest : public GameTest {
 protected:
  void SetUp() override {
    Forget();
    Settings.OnTestFinished.Add(&Settings, [this](bool passed) { Told.push_back(passed); });
  }
  void TearDown() override {
    Forget();
    GameTest::TearDown();
  }
  static void Forget() {
    Engine::Preferences::Delete("DynamicSettingsSavedTestResult");
    Engine::Preferences::Delete("DynamicSettingsSavedTestMinRequiredFPS");
  }
  // A test of five seconds with so many frames a second.
  void Measure(int required, int frames) {
    Settings.Initialize(required, 5);
    Settings.StartTest();
    World->Run(5.5, 1.0f / static_cast<float>(frames));
    EXPECT_FALSE(Settings.IsTestActive());
  }
  DynamicSettings& Settings = Object::New("settings").Add<DynamicSettings>();
  std::vector<bool> Told;
};

TEST_F(DynamicSettingsTest, AVerdictIsRememberedForItsMinimum) {
  Settings.Initialize(40);
  EXPECT_THAT(Told, ElementsAre());
  Measure(40, 58);
  EXPECT_EQ(DynamicSettings::SavedTestResult(), Result::Passed);
  Settings.Initialize(40);
  Settings.StartTest();
  EXPECT_FALSE(Settings.IsTestActive());
  EXPECT_THAT(Told, ElementsAre(true, true));
  Measure(64, 64);  // just the minimum is too little
  Settings.Initialize(64);
  EXPECT_THAT(Told, ElementsAre(true, true, false, false));
}

TEST_F(DynamicSettingsTest, WithoutTimeThereIsNoVerdict) {
  Settings.StopTest();
  Settings.Initialize(40, 0);
  Settings.StartTest();
  Settings.StopTest();
  EXPECT_FALSE(Settings.IsTestActive());
  EXPECT_EQ(DynamicSettings::SavedTestResult(), Result::None);
  EXPECT_THAT(Told, ElementsAre());
}

}  // namespace
