#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

namespace Brivanta::Utility::GenericUtilities {

// Finds out whether the device draws enough frames a second, and remembers the verdict for as long as the same number
// is asked for.
class DynamicSettings : public Component {
 public:
  enum class TestResult { None, Failed, Passed };

  Event<bool> OnTestFinished;  // testPassed

  // Tells a remembered verdict at once. A test of 0 seconds runs until it is stopped.
  void Initialize(int minRequiredFPS = 40, float testDuration = 0);
  void StartTest();
  void StopTest();
  bool IsTestActive() const { return _isTestActive; }

  static TestResult SavedTestResult();
  static int SavedTestMinRequiredFPS();

  void OnFrame() override;

 private:
  bool IsTestNotRequired() const;

  int _minRequiredFPS = 0;
  float _testDuration = 0;
  double _testStartTime = 0;
  int _frameCount = 0;
  bool _isTestActive = false;

  BOOST_DESCRIBE_CLASS(DynamicSettings, (Engine::Component), (), (), ())
};

}  // namespace Brivanta::Utility::GenericUtilities
