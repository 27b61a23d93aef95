#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"

enum class HapticPreset { Success, Failure };

// Plays haptic feedback. The component listens to button clicks; all other callers use the static functions.
class HapticManager : public Component {
 public:
  static inline int VibrateCount = 3, VibrateDelay = 4;  // for the haptic test; the delay is in 1/50 s
  static inline float Amplitude = 0.5f, Frequency = 0.5f;

  // Plays the haptic of a button click.
  static void FakeButtonClickRequested(Game::Enum::ButtonClickType type);
  static void SetEnabled(bool isEnabled);  // the player's setting

  // Emphasis haptics are requested so often that they are switched off: both functions do nothing.
  static void PlayEmphasisHaptic(float /*amplitude*/, float /*frequency*/, int /*count*/ = 1,
                                 float /*delayAmount*/ = 0) {}
  static void BlockEmphasisHaptic() {}

  static void PlayPreset(HapticPreset preset);

  // The buttons of the haptic test panel. Only the first one has an effect.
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
