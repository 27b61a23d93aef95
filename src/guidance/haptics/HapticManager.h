#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"

enum class HapticPreset { Success, Failure };

// What the hand feels: a light touch for every button. The component listens to the buttons; everybody else calls the
// static operations.
class HapticManager : public Component {
 public:
  static inline int VibrateCount = 3, VibrateDelay = 4;  // of the test, the delay in fiftieths of a second
  static inline float Amplitude = 0.5f, Frequency = 0.5f;

  // As if a button had been pressed.
  static void FakeButtonClickRequested(Game::Enum::ButtonClickType type);
  static void SetEnabled(bool isEnabled);  // the player's setting

  // Asked for all over the board. It would be too much: nothing shakes.
  static void PlayEmphasisHaptic(float /*amplitude*/, float /*frequency*/, int /*count*/ = 1,
                                 float /*delayAmount*/ = 0) {}
  static void BlockEmphasisHaptic() {}

  static void PlayPreset(HapticPreset preset);

  // The buttons of the test panel; only the first is felt.
  static void TransientHapticTest();
  static void SoftImpactTest() {}
  static void LightImpactTest() {}
  static void MediumImpactTest() {}
  static void HeavyImpactTest() {}

  void OnCreated() override;
  void OnPaused(bool isPaused) override;

 private:
  static void OnButtonClicked(const std::string& buttonId);
  bool _isAdvanced = false;
  BOOST_DESCRIBE_CLASS(HapticManager, (Component), (), (), ())
};
