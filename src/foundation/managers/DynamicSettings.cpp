/*
 * Counts frames from StartTest to StopTest and saves the verdict together with the minimum it was
 * measured against. While that pair fits the current minimum, Initialize reports it and StartTest
 * does nothing. Listeners must therefore be added before Initialize.
 */
#include "foundation/managers/DynamicSettings.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/storage/Preferences.h"

namespace Brivanta::Utility::GenericUtilities {

using Engine::Preferences;

ENGINE_COMPONENT(DynamicSettings);

namespace {
constexpr const char* ResultKey = "DynamicSettingsSavedTestResult";
constexpr const char* MinRequiredFPSKey = "DynamicSettingsSavedTestMinRequiredFPS";
}  // namespace

DynamicSettings::TestResult DynamicSettings::SavedTestResult() {
  return static_cast<TestResult>(Preferences::GetInt(ResultKey));
}

int DynamicSettings::SavedTestMinRequiredFPS() { return Preferences::GetInt(MinRequiredFPSKey); }

bool DynamicSettings::IsTestNotRequired() const {
  // A verdict for 40 frames says nothing about 60, so another minimum calls for a new test.
  return _minRequiredFPS == SavedTestMinRequiredFPS() && SavedTestResult() != TestResult::None;
}

void DynamicSettings::Initialize(int minRequiredFPS, float testDuration) {
  _minRequiredFPS = minRequiredFPS;
  _testDuration = testDuration;
  if (IsTestNotRequired()) OnTestFinished.Raise(SavedTestResult() == TestResult::Passed);
}

void DynamicSettings::StartTest() {
  if (IsTestNotRequired()) return;
  // Starting during a test begins the measurement again.
  _frameCount = 0;
  _testStartTime = Time::Now();
  _isTestActive = true;
}

void DynamicSettings::StopTest() {
  if (!_isTestActive) return;
  _isTestActive = false;
  const double seconds = Time::Now() - _testStartTime;
  if (seconds <= 0) return;  // nothing was measured
  const double average = _frameCount / seconds;
  Log::Info("AverageFPS:{0}", static_cast<int>(average));
  // The average must exceed the minimum: 400 frames in 10 seconds fail a minimum of 40.
  const bool passed = average > _minRequiredFPS;
  Preferences::SetInt(ResultKey, static_cast<int>(passed ? TestResult::Passed : TestResult::Failed));
  Preferences::SetInt(MinRequiredFPSKey, _minRequiredFPS);
  // Raised after saving, so that listeners can already read the new verdict.
  OnTestFinished.Raise(passed);
}

void DynamicSettings::OnFrame() {
  if (!_isTestActive) return;
  ++_frameCount;
  if (_testDuration > 0 && Time::Now() - _testStartTime >= _testDuration) StopTest();
}

}  // namespace Brivanta::Utility::GenericUtilities
