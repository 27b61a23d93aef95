#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

namespace Brivanta::Utility::GenericUtilities {

// Tests whether the device reaches a minimum frame rate. The result is saved and reused until that minimum changes.
class DynamicSettings : public Component {
 public:
  enum class TestResult { None, Failed, Passed };

  Event<bool> OnTestFinished;  // testPassed

  // Raises OnTestFinished immediately if there is a saved result. With a duration of 0 a test runs until StopTest.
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
